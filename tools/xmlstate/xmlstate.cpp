// Turns a settings document into the block that hosts store in their projects, and such a block back into a document.
#include <cstdio>
#include <cstring>

#include "io/YPath.h"
#include "io/YStdFileStream.h"
#include "io/YXMLItem.h"

int main(int argc, char** argv) {
    const bool packs = argc == 4 && std::strcmp(argv[1], "pack") == 0;
    const bool unpacks = argc == 4 && std::strcmp(argv[1], "unpack") == 0;
    if (!packs && !unpacks) {
        std::fprintf(stderr,
                     "usage: quellform-xmlstate pack   SETTINGS.xml STATE\n"
                     "       quellform-xmlstate unpack STATE SETTINGS.xml\n");
        return 2;
    }
    try {
        YXMLItem settings;
        YStdFileStream source(YPathFromBytes(argv[2]), YStdFileStream::Mode::Read);
        settings.LoadCompressed(source);
        if (packs)
            settings.SaveCompressedFile(YPathFromBytes(argv[3]));
        else
            settings.SaveFile(YPathFromBytes(argv[3]), YXMLLayout::Indented);
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
    return 0;
}
