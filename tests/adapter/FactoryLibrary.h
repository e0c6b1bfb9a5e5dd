#pragma once

#include "adapter/TestPlugin.h"
#include "io/YPath.h"

// The library with the presets that it brings along.
class FactoryLibrary : public TestLibrary {
public:
    FactoryLibrary() {
        const YString folder(QUELLFORM_SOURCES "/resources");
        YXMLItem index;
        index.LoadFile(YCombinePath(folder, u"index.xml"));
        YGetModuleInstance().GetResources().Build(index, folder);
    }
};
