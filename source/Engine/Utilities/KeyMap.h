#pragma once

#include "Foundation/Asset.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Norvex {

// Designers' pairs of a number and a name for the same thing.
class KeyMap : public DataAsset {
public:
    std::optional<std::string> TryGetStringKey(int32_t intKey) const;
    std::optional<int32_t> TryGetIntKey(std::string_view stringKey) const;

    static void Describe(TypeDescription<KeyMap> type);

protected:
    // Either key occurring twice is a DuplicateKeyError.
    void OnLoaded() override;

private:
    struct Mapping {
        std::string stringKey;
        int32_t intKey = 0;

        static void Describe(TypeDescription<Mapping> type);
    };

    std::vector<Mapping> mappings;
    std::map<int32_t, std::string> intMap;
    std::map<std::string, int32_t, std::less<>> stringMap;
};

}
