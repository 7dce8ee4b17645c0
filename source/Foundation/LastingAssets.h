#pragma once

#include <cstdint>
#include <optional>
#include <typeindex>
#include <typeinfo>
#include <unordered_map>

namespace Foundation {

// A class whose assets serve the next start of the game in the same process too, as long as their files stay the same:
// tests and tours start it hundreds of times.
//
//     static const LastingAssets sprites(typeid(Sprite), LastingAssets::Kind::Unchanging);
//
// What an unchanging one refers to must last as well, or else it is loaded anew.
class LastingAssets {
public:
    enum class Kind : uint8_t {
        // Nobody writes to it once it has been read. OnLoaded is called again at each start.
        Unchanging,
        // All that it holds stands in its fields, or is made from them by OnLoaded. They are read again.
        ReadAgain
    };

    LastingAssets(const std::type_info &type, Kind kind) { Kinds().emplace(type, kind); }

    // None for all other classes.
    static std::optional<Kind> Find(const std::type_info &type) {
        const auto found = Kinds().find(type);
        return found != Kinds().end() ? std::optional(found->second) : std::nullopt;
    }

private:
    static std::unordered_map<std::type_index, Kind> &Kinds() {
        static auto &kinds = *new std::unordered_map<std::type_index, Kind>;
        return kinds;
    }
};

}

using namespace Foundation;
