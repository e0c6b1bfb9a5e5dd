#pragma once

#include "core/YString.h"

// Who makes the plug-in and where he can be reached. The build fills it from MAKER_WEB, MAKER_MAIL and MAKER_KEY; what
// needs an address that is empty stays out of reach.
struct YMaker {
    const char* name;
    const char* web;   // "http://host[:port]": update check, preset exchange, notes and pages
    const char* mail;  // for support
    int key;           // of the check code that keeps robots from sending notes

    YString GetPage(std::u16string_view path) const;  // "/page.php" with the server's address; empty without one
};

extern const YMaker kMaker;
