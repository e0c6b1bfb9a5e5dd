/*
 * Finds an installed font for a letter through fontconfig, which is loaded at run time. The calls
 * are looked up once; a search then writes its wish as a pattern, lets the system complete it and
 * returns the file and index of the best match. Without the library it returns nothing.
 */
#include "graphics/YFontSearch.h"

#include <fontconfig/fontconfig.h>

#include <cstdio>
#include <memory>

#include "platform/window/OptionalCalls.h"

namespace {

struct FontConfig : native::OptionalCalls {
    static const FontConfig& Get() {
        static const FontConfig calls;
        return calls;
    }

    decltype(&FcNameParse) parse = nullptr;
    decltype(&FcConfigSubstitute) substitute = nullptr;
    decltype(&FcDefaultSubstitute) addDefaults = nullptr;
    decltype(&FcFontMatch) match = nullptr;
    decltype(&FcPatternGetString) getString = nullptr;
    decltype(&FcPatternGetInteger) getInteger = nullptr;
    decltype(&FcPatternDestroy) destroy = nullptr;

private:
    FontConfig() {
        void* library = dlopen("libfontconfig.so.1", RTLD_NOW);
        Find(library, "FcNameParse", parse);
        Find(library, "FcConfigSubstitute", substitute);
        Find(library, "FcDefaultSubstitute", addDefaults);
        Find(library, "FcFontMatch", match);
        Find(library, "FcPatternGetString", getString);
        Find(library, "FcPatternGetInteger", getInteger);
        Find(library, "FcPatternDestroy", destroy);
    }
};

}  // namespace

std::optional<YFontFace> YFindFontWith(char16_t character, bool bold) {
    const FontConfig& system = FontConfig::Get();
    if (!system.isThere)
        return {};
    // Gives a pattern back with the library's own call on every way out.
    const auto own = [&](FcPattern* pattern) {
        return std::unique_ptr<FcPattern, void (*)(FcPattern*)>(pattern, system.destroy);
    };
    // The longest wish, bold with charset=ffff, takes 44 characters and the closing zero.
    char wanted[64];
    std::snprintf(wanted, sizeof wanted, ":scalable=true:color=false%s:charset=%x", bold ? ":bold" : "",
                  unsigned{character});
    const auto pattern = own(system.parse(reinterpret_cast<const FcChar8*>(wanted)));
    if (!pattern)
        return {};
    // Both steps must come before the match: first the configured rules, then defaults for what is
    // still open.
    system.substitute(nullptr, pattern.get(), FcMatchPattern);
    system.addDefaults(pattern.get());
    FcResult result;
    const auto font = own(system.match(nullptr, pattern.get(), &result));
    FcChar8* path = nullptr;
    if (!font || system.getString(font.get(), FC_FILE, 0, &path) != FcResultMatch)
        return {};
    // The string belongs to the matched pattern, so it is copied before that goes.
    YFontFace face{reinterpret_cast<const char*>(path)};
    system.getInteger(font.get(), FC_INDEX, 0, &face.index);
    return face;
}
