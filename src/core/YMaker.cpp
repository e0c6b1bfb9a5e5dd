/*
 * Defines the maker's constant data and builds page addresses from it.
 */
#include "core/YMaker.h"

constinit const YMaker kMaker{"Arvenlab", MAKER_WEB, MAKER_MAIL, MAKER_KEY};

YString YMaker::GetPage(std::u16string_view path) const { return *web ? YString(web) + path : YString(); }
