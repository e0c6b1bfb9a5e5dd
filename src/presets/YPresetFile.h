#pragma once

#include <functional>

#include "io/YXMLItem.h"

// Where a document of presets is kept, and what stands for it until the user has one. All programs of the user share
// the file, so nothing of it is held in memory. Any thread; copy it for one that may outlive its owner.
struct YPresetFile {
    YString path;
    YString rootName;
    YString factoryResource;  // of the module; empty for none

    // What became of a change.
    struct Outcome {
        bool isSaved = false;
        YString backup;  // the copy of a damaged file, for the user to know; else empty
        explicit operator bool() const { return isSaved; }
    };

    // What can be read of it, or the factory presets. Raises when the system can't read the file.
    YXMLItem Read() const;
    // Reads the document, lets the function change it and saves it, while others wait to do the same. Nothing is saved
    // when the function answers false. The file is untouched when anything raises.
    Outcome Edit(const std::function<bool(YXMLItem& document)>& change) const;

private:
    bool Load(YXMLItem& document) const;  // false when the file is damaged
    YXMLItem MakeFactoryDocument() const;
};
