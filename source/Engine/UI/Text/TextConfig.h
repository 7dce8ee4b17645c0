#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

#include <map>

namespace Norvex {

using TextTable = std::map<std::string, std::string, std::less<>>;

// Changes to the texts by the live configuration:
//
//     { "textKeyOverrides": { "old_key": "new_key" }, "kvo": { "en_us": { "shop_title": "Market" } } }
class TextConfig final : public AbstractConfigRoot {
public:
    // Maps keys to the keys that replace them.
    const TextTable &TextKeyOverrides() const { return textKeyOverrides; }
    // Replacement texts, by locale.
    const std::map<std::string, TextTable> &TextKeyValueOverrides() const { return textKeyValueOverrides; }

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<TextConfig> type);

private:
    TextTable textKeyOverrides;
    std::map<std::string, TextTable> textKeyValueOverrides;
};

// Converts the values to text, and leaves out nulls, dictionaries and lists.
TextTable ToTextTable(const Dictionary &entries);

}
