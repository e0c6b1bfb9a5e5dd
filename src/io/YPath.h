#pragma once

#include "core/YStringList.h"

// Paths are texts with '/' between their parts and none at the end. "/" stands for the whole disk and keeps its
// slash; the empty path stands for the machine with all its disks. Paths of the form "C:\folder", as other systems
// write them into documents, follow the same rules.

YString YMakeAbsolutePath(const YString& path);  // the empty path stays empty
YString YGetCurrentDirectory();

// Joins a folder with a path inside it. "../" at the start of that path leads out of the folder.
YString YCombinePath(const YString& folder, std::u16string_view relative);
YString YGetPathDirectory(const YString& path);                       // "/a/b.txt": "/a"; "b.txt": ""
YStringList YSplitPath(const YString& path);                          // "/a/b": "/", "a", "b"
YString YMakeRelativePath(const YString& path, const YString& base);  // the path itself when they share nothing

// File names of the system are bytes, UTF-8 by custom only. Bytes that aren't UTF-8 become lone surrogates, so every
// name that a listing shows can be opened again.
YString YPathFromBytes(std::string_view bytes);
std::string YPathToBytes(std::u16string_view path);
