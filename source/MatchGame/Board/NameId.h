#pragma once

#include "Foundation/Asset.h"

#include <compare>

namespace MatchGame {

// A name as a small number: equal names have equal numbers. Definitions get theirs when they are named, so that rules
// can match them quickly.
class NameId {
public:
    constexpr NameId() = default;
    explicit NameId(std::string_view text);

    const std::string &Text() const;
    // 0 for no name. The numbers in use are dense, so they can index a table.
    constexpr uint32_t Number() const { return number; }
    constexpr explicit operator bool() const { return number != 0; }
    friend constexpr auto operator<=>(NameId, NameId) = default;

private:
    uint32_t number = 0;
};

// The base of the definitions that are matched by name: blocks, variants, modifiers, mechanics, detectors...
class NamedAsset : public DataAsset {
public:
    void SetName(std::string value) override;
    NameId Id() const { return id; }

    static void Describe(TypeDescription<NamedAsset> type);

private:
    NameId id;
};

// The number of the asset's name; 0 for null.
template <typename Asset>
NameId IdOf(const Asset &asset) {
    return asset ? asset->Id() : NameId();
}

}
