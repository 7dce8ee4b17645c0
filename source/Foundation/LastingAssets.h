#pragma once

#include <cstdint>
#include <typeinfo>
#include <utility>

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

    LastingAssets(const std::type_info &type, Kind kind) : type(type), kind(kind), next(std::exchange(newest, this)) {}

    // None for all other classes.
    static const LastingAssets *Find(const std::type_info &type) {
        const LastingAssets *found = newest;
        while (found && found->type != type)
            found = found->next;
        return found;
    }
    Kind GetKind() const { return kind; }

private:
    static inline constinit const LastingAssets *newest = nullptr;

    const std::type_info &type;
    const Kind kind;
    const LastingAssets *const next;
};

}

using namespace Foundation;
