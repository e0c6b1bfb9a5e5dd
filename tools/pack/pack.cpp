#include <cstdio>

#include "io/YPath.h"
#include "io/YResourcePack.h"
#include "io/YStdFileStream.h"

// Packs the files that an index document names, as seen from its own folder.
int main(int argc, char** argv) {
    if (argc != 3) {
        std::fputs("Usage: quellform-pack INDEX.xml PACKAGE.yrf\n", stderr);
        return 2;
    }
    try {
        const YString indexPath = YMakeAbsolutePath(YPathFromBytes(argv[1]));
        YXMLItem index;
        index.LoadFile(indexPath);
        YResourcePack pack;
        pack.Build(index, YGetPathDirectory(indexPath));
        YStdFileStream package(YPathFromBytes(argv[2]), YStdFileStream::Mode::Replace);
        pack.Save(package);
        package.Close();
        return 0;
    } catch (const YException& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
}
