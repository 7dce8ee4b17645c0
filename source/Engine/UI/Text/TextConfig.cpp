/*
 * Turns the live configuration's object into two lookup tables, one for replaced keys and one for
 * replaced texts by locale. Sections or locales of the wrong type are skipped without an error.
 */
#include "Engine/UI/Text/TextConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Norvex {

TextTable ToTextTable(const Dictionary &entries) {
    TextTable table;
    for (const auto &[key, text] : entries)
        if (!text.IsNull() && !text.IsDictionary() && !text.IsList())
            table.emplace(key, Convert<std::string>(text));
    return table;
}

void TextConfig::FromObject(const Value &value) {
    const ConfigReader root(value);
    // Without a usable root, the earlier overrides stay in force.
    if (!root)
        return;
    // Both tables are emptied first, so a section missing from the new object doesn't keep its old
    // entries.
    textKeyOverrides.clear();
    textKeyValueOverrides.clear();
    if (const Value *keys = root.Find("textKeyOverrides"); keys && keys->IsDictionary())
        textKeyOverrides = ToTextTable(keys->AsDictionary());
    if (const Value *locales = root.Find("kvo"); locales && locales->IsDictionary())
        for (const auto &[locale, texts] : locales->AsDictionary())
            if (texts.IsDictionary())
                textKeyValueOverrides.emplace(locale, ToTextTable(texts.AsDictionary()));
}

void TextConfig::Describe(TypeDescription<TextConfig> type) { type.Mark(ConfigRootAttribute{"textConfig"}); }
DESCRIBED_TYPE(TextConfig, "Norvex.TextConfig")
DESCRIBED_TYPE(ConfigRootHandler<TextConfig>, "Norvex.TextConfigHandler")

}
