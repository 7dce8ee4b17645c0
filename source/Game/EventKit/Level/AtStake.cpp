/*
 * Keeps a value that a level puts at stake under two keys of the event's state: the name itself,
 * and a record beside it with the device, the value before the level and the value left. Put
 * writes both, Settle and GiveUp clear the record, and Get decides by device and by later changes
 * which of the two values counts.
 */
#include "Game/EventKit/Level/AtStake.h"

#include "Engine/State/Versions.h"
#include "GameServices/data/Lenient.h"
#include "Hostside/Device/Device.h"

namespace Tarrowby {

using gs::data::Lenient, gs::data::ValueAt;

static std::string BeforeLevel(std::string_view name) { return std::string(name) + "BeforeLevel"; }

static Dictionary FindBefore(const IHasStateData &event, std::string_view name) {
    return event.GetStateData<Dictionary>(BeforeLevel(name), nullptr);
}

static bool IsOfThisDevice(const Dictionary &before) {
    return Lenient<std::string>(before, "device") == Device::UniqueId();
}
bool AtStake::IsHere(const IHasStateData &event, std::string_view name) {
    return IsOfThisDevice(FindBefore(event, name));
}

void AtStake::Put(IHasStateData &event, std::string_view name, const Value &ifNeverEnded) {
    // Must be read before the writes below. It goes through Get, so if another device's level
    // still waits, its value from before is carried over and not what that level left.
    const Value before = Get(event, name, Value());
    event.SetStateData(BeforeLevel(name),
                       Dictionary{{"device", Device::UniqueId()}, {"value", before}, {"left", ifNeverEnded}});
    event.SetStateData(name, ifNeverEnded);
}

void AtStake::Settle(IHasStateData &event, std::string_view name, const Value &value) {
    if (FindBefore(event, name))
        event.SetStateData(BeforeLevel(name), Value());
    event.SetStateData(name, value);
}

void AtStake::GiveUp(IHasStateData &event, std::string_view name) {
    // Dropping the record is enough, because Put has already stored what is left under the name
    // itself. A record of another device stays.
    if (IsHere(event, name))
        event.SetStateData(BeforeLevel(name), Value());
}

// Say 5 was put at stake with 0 left. The device that plays reads 0, and another one reads 5. Once
// the state has changed to 1, it no longer equals "left", so 1 is read on both.
Value AtStake::Get(const IHasStateData &event, std::string_view name, const Value &defaultValue) {
    const Dictionary before = FindBefore(event, name);
    // What another level has brought since counts, though both devices have begun theirs without a connection.
    const bool waits = before && !IsOfThisDevice(before) &&
                       Norvex::Versions::AreSame(ValueAt(before, "left"), event.GetStateData(name, Value()));
    const Value value = waits ? ValueAt(before, "value") : event.GetStateData(name, defaultValue);
    return value.IsNull() ? defaultValue : value;
}

}
