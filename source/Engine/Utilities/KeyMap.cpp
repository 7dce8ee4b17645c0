/*
 * Builds two lookup maps from one list of pairs when the asset loads; until then both lookups
 * return nothing.
 */
#include "Engine/Utilities/KeyMap.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Norvex {

std::optional<std::string> KeyMap::TryGetStringKey(int32_t intKey) const {
    const auto found = intMap.find(intKey);
    return found == intMap.end() ? std::nullopt : std::optional(found->second);
}

std::optional<int32_t> KeyMap::TryGetIntKey(std::string_view stringKey) const {
    const auto found = stringMap.find(stringKey);
    return found == stringMap.end() ? std::nullopt : std::optional(found->second);
}

void KeyMap::OnLoaded() {
    // The number is inserted first: after {a, 1}, the pair {b, 1} throws before b reaches
    // stringMap. The maps aren't cleared here, so they must be empty beforehand.
    for (const auto &[stringKey, intKey] : mappings)
        if (!intMap.try_emplace(intKey, stringKey).second || !stringMap.try_emplace(stringKey, intKey).second)
            throw DuplicateKeyError("\"" + Name() + "\" maps " + stringKey + " or " + ToText(intKey) + " twice");
}

void KeyMap::Mapping::Describe(TypeDescription<Mapping> type) { type.Fields<&Mapping::stringKey, &Mapping::intKey>(); }

// Describes only the list, since OnLoaded derives both maps from it.
void KeyMap::Describe(TypeDescription<KeyMap> type) { type.Base<DataAsset>().Fields<&KeyMap::mappings>(); }
DESCRIBED_TYPE(KeyMap, "Norvex.KeyMap")

}
