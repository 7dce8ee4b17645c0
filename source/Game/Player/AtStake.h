#pragma once

#include "Game/EventKit/IEventTraits.h"

namespace Tarrowby {

// Handles values that a level puts at stake, such as a streak. While the level is played, the event's state holds the
// value that remains if the game ends within the level, and beside it the value from before the level. The player's
// other devices go on with the value from before. A StateRecord does the same for the player's own results.
class AtStake {
public:
    // The suffix of the name under which the value from before the level is kept.
    static constexpr std::string_view BEFORE_LEVEL = "BeforeLevel";

    // Puts the value at stake when a level begins. ifNeverEnded is the value that remains if the level never ends.
    static void Put(IHasStateData &event, std::string_view name, const Value &ifNeverEnded);
    // Sets the value for good: after the level, and for every change that has nothing to do with a level.
    static void Settle(IHasStateData &event, std::string_view name, const Value &value);
    // For a flag that only tells whether a level is being played: true puts it at stake, false settles it.
    static void SetPlayed(IHasStateData &event, std::string_view name, bool isPlayed);
    // Called when the game starts: if it has ended in a level on this device, what was at stake is now lost on all
    // devices.
    static void GiveUp(IHasStateData &event, std::string_view name);
    // Whether the value is at stake on this device, and no other device has changed it since.
    static bool IsHere(const IHasStateData &event, std::string_view name);

    // The value from before a level that is being played on another device, if there is one.
    static std::optional<Value> FindElsewhere(const IHasStateData &event, std::string_view name);
    static Value Get(const IHasStateData &event, std::string_view name, const Value &defaultValue);
    template <typename T>
    static T Get(const IHasStateData &event, std::string_view name, const std::type_identity_t<T> &defaultValue) {
        return TryConvert<T>(Get(event, name, Value(defaultValue))).value_or(defaultValue);
    }
};

// A record of the player's state that belongs to no event, in the form that AtStake needs. A STORED_KEY for a whole
// number needs no StateRecord: its getter already returns the value that counts on this device, and its setter settles
// the value.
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
