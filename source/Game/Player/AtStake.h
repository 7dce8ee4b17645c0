#pragma once

#include "Game/EventKit/IEventTraits.h"

namespace Tarrowby {

// Handles values that a level puts at stake, such as a streak. They are saved as lost while the level is played, so
// that closing the app doesn't rescue them; only the player's other devices still read the old value.
class AtStake {
public:
    // The suffix of the name under which the value from before the level is kept.
    static constexpr std::string_view BEFORE_LEVEL = "BeforeLevel";

    // Puts the value at stake when a level begins. ifNeverEnded is the value that remains if the level never ends.
    static void Put(IHasStateData &event, std::string_view name, const Value &ifNeverEnded);
    // Sets the value for good: after the level, and for every change that has nothing to do with a level.
    static void Settle(IHasStateData &event, std::string_view name, const Value &value);
    // Sets a flag that tells whether a level is being played. During the level, the player's other devices still read
    // false.
    static void SetPlayed(IHasStateData &event, std::string_view name, bool isPlayed);
    // Gives up what is still at stake on this device: all devices lose it. Called when the game starts, in case it
    // ended within a level.
    static void GiveUp(IHasStateData &event, std::string_view name);
    // Whether a level on this device puts the value at stake, and no other device has changed it since the level began.
    static bool IsHere(const IHasStateData &event, std::string_view name);

    // If a level is still unfinished on another device, returns the value from before that level; otherwise nullopt.
    static std::optional<Value> FindElsewhere(const IHasStateData &event, std::string_view name);
    static Value Get(const IHasStateData &event, std::string_view name, const Value &defaultValue);
    template <typename T>
    static T Get(const IHasStateData &event, std::string_view name, const std::type_identity_t<T> &defaultValue) {
        return TryConvert<T>(Get(event, name, Value(defaultValue))).value_or(defaultValue);
    }
};

// Lets AtStake work on a record of the player's state that belongs to no event. An int32_t that is declared by
// STORED_KEY doesn't need this: its getter and setter already use AtStake.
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
