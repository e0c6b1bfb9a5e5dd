/*
 * Looks translations up by text and then by context, and answers the text itself where either is
 * unknown. A new table is built completely before one exchange of a pointer puts it in place.
 */
#include "core/YTranslation.h"

#include <atomic>

#include "core/YException.h"
#include "core/YStringMap.h"

using Table = YStringMap<YStringMap<YString>>;  // by text and context

static std::atomic<const Table*> installed = nullptr;  // threads may still translate while the process ends

void YInstallTranslations(std::span<const YTranslation> translations) {
    auto table = std::make_unique<Table>();
    for (const auto& [text, context, translation] : translations) {
        // Only a new text gets an empty inner map; a known one adds its context to those it has.
        if (!table->Find(text))
            table->Set(text, {});
        table->Find(text)->Set(context, translation);
    }
    // YTranslate may still hold the old pointer, hence the rule about other threads.
    delete installed.exchange(translations.empty() ? nullptr : table.release());
}

YString YTranslate(const YString& text, std::u16string_view context) {
    const Table* table = installed;
    const YStringMap<YString>* contexts = table ? table->Find(text) : nullptr;
    const YString* translation = contexts ? contexts->Find(context) : nullptr;
    return translation ? *translation : text;
}
