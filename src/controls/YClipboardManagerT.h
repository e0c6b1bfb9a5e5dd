#pragma once

#include <optional>

#include "core/YEvent.h"
#include "core/YStringList.h"
#include "io/YValueRef.h"
#include "io/YXMLArchive.h"

class YControl;

// How settings of one kind travel.
struct YClipboardFormat {
    YString type;  // of the data on the clipboard, and the root of each document
    YString name;  // of the files, for the user
    YStringList extensions;
};

// Lets the user copy, paste, load and save what a control shows, by buttons in its caption bar.
class YClipboardManager : public YEventTarget {
public:
    void AttachToControl(YControl& captioned);  // once

protected:
    explicit YClipboardManager(YClipboardFormat format) : format_(std::move(format)) {}

    virtual void Serialize(YXMLArchive& archive) = 0;

private:
    YXMLItem MakeDocument();
    std::optional<YString> AskFile(bool saves) const;  // nothing when the dialog was left
    void Copy();
    void Paste();
    void Load();
    void Save();

    YClipboardFormat format_;
    YControl* captioned_ = nullptr;
};

// An Item has Serialize(YXMLArchive&). It is exchanged as a whole, and stays what it was when something fails.
template <class Item>
class YClipboardManagerT : public YClipboardManager {
public:
    YClipboardManagerT(YClipboardFormat format, YValueRef<Item> item)
        : YClipboardManager(std::move(format)), item_(std::move(item)) {}

protected:
    void Serialize(YXMLArchive& archive) override {
        Item item = item_.Get();
        item.Serialize(archive);
        if (!archive.IsSaving())
            item_.Set(std::move(item));
    }

private:
    YValueRef<Item> item_;
};
