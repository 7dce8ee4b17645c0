#pragma once

#include "Game/EventKit/IEventTraits.h"

namespace Tarrowby {

// What a level puts at stake: its event's state holds what is left if the game ends within the level, and beside it
// what was there before. That counts on the player's other devices, where he may open the game while the level still
// waits.
class AtStake {
public:
    // When a level begins.
    static void Put(IHasStateData &event, std::string_view name, const Value &ifNeverEnded);
    // Once it has ended, and for all other changes.
    static void Settle(IHasStateData &event, std::string_view name, const Value &value);
    // At a start: what a level of this device has taken along when the game ended is lost on all of them.
    static void GiveUp(IHasStateData &event, std::string_view name);
    // Whether a level of this device has it. If another device has gone on since, that stays.
    static bool IsHere(const IHasStateData &event, std::string_view name);

    static Value Get(const IHasStateData &event, std::string_view name, const Value &defaultValue);
    template <typename T>
    static T Get(const IHasStateData &event, std::string_view name, const std::type_identity_t<T> &defaultValue) {
        return TryConvert<T>(Get(event, name, Value(defaultValue))).value_or(defaultValue);
    }
};

}
