#pragma once

#include "Foundation/Asset.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Norvex {

// An asset that maps numbers to names and back.
class KeyMap : public DataAsset {
public:
    std::optional<std::string> TryGetStringKey(int32_t intKey) const;
    std::optional<int32_t> TryGetIntKey(std::string_view stringKey) const;

    static void Describe(TypeDescription<KeyMap> type);

protected:
    // Throws a DuplicateKeyError if a number or name occurs twice.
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
