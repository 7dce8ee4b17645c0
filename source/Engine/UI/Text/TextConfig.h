#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

#include <map>

namespace Norvex {

using TextTable = std::map<std::string, std::string, std::less<>>;

// What the live configuration changes about the texts:
//
//     { "textKeyOverrides": { "old_key": "new_key" }, "kvo": { "en_us": { "shop_title": "Market" } } }
class TextConfig final : public AbstractConfigRoot {
public:
    // Which key is looked up in place of another.
    const TextTable &TextKeyOverrides() const { return textKeyOverrides; }
    // Other texts, by locale.
    const std::map<std::string, TextTable> &TextKeyValueOverrides() const { return textKeyValueOverrides; }

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<TextConfig> type);

private:
    TextTable textKeyOverrides;
    std::map<std::string, TextTable> textKeyValueOverrides;
};

// With its values as texts.
TextTable ToTextTable(const Dictionary &entries);

}
