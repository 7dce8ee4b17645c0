#pragma once

#include "Game/EventKit/IEventTraits.h"

namespace Tarrowby {

// What a level puts at stake: its event's state holds what is left if the game ends within the level, and beside it
// what was there before. That counts on the player's other devices, where he may open the game while the level still
// waits. So does a StateRecord with the numbers of the player's own results.
class AtStake {
public:
    // How the name ends under which that is kept.
    static constexpr std::string_view BEFORE_LEVEL = "BeforeLevel";

    // When a level begins.
    static void Put(IHasStateData &event, std::string_view name, const Value &ifNeverEnded);
    // Once it has ended, and for all other changes.
    static void Settle(IHasStateData &event, std::string_view name, const Value &value);
    // The same for a flag that only tells that a level is played.
    static void SetPlayed(IHasStateData &event, std::string_view name, bool isPlayed);
    // At a start: what a level of this device has taken along when the game ended is lost on all of them.
    static void GiveUp(IHasStateData &event, std::string_view name);
    // Whether a level of this device has it. If another device has gone on since, that stays.
    static bool IsHere(const IHasStateData &event, std::string_view name);

    // What was there before a level that waits on another device, if there is one.
    static std::optional<Value> FindElsewhere(const IHasStateData &event, std::string_view name);
    static Value Get(const IHasStateData &event, std::string_view name, const Value &defaultValue);
    template <typename T>
    static T Get(const IHasStateData &event, std::string_view name, const std::type_identity_t<T> &defaultValue) {
        return TryConvert<T>(Get(event, name, Value(defaultValue))).value_or(defaultValue);
    }
};

// A record of the player's state that belongs to no event. Whoever has a STORED_KEY for a whole number in it need not
// know that a level can put it at stake: reading gets what counts on this device, and setting settles it.
class StateRecord final : public IHasStateData {
public:
    explicit StateRecord(const Dictionary &record) : record(record) {}

    using IHasStateData::GetStateData;
    Value GetStateData(std::string_view name, const Value &defaultValue) const override;
    void SetStateData(std::string_view name, const Value &value) override;

private:
    Dictionary record;
};

}
