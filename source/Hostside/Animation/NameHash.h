#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Hostside {

// The 32-bit number that stands for a name where names are compared often: the parameters and states of animators. A
// function that takes a NameHash can be given the name itself.
struct NameHash {
    constexpr NameHash(std::string_view name) {
        uint32_t hash = 2166136261;
        for (const char letter : name)
            hash = (hash ^ uint8_t(letter)) * 16777619;
        value = int32_t(hash);
    }
    constexpr NameHash(const char *name) : NameHash(std::string_view(name)) {}
    NameHash(const std::string &name) : NameHash(std::string_view(name)) {}
    constexpr NameHash(int32_t value) : value(value) {}

    bool operator==(const NameHash &) const = default;

    int32_t value;
};

}

using namespace Hostside;
