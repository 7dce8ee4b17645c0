/*
 * Stores in advance what an event's value will be if a begun level never ends, while other devices
 * still read the value from before. Put writes that outcome and keeps a record beside it with the
 * device, the old value and the value left. Get reads through the record, and Settle or GiveUp
 * removes it.
 */
#include "Game/Player/AtStake.h"

#include "Engine/State/Versions.h"
#include "Foundation/Lenient.h"
#include "Hostside/Device/Device.h"

namespace Tarrowby {

static std::string BeforeLevel(std::string_view name) { return std::string(name).append(AtStake::BEFORE_LEVEL); }

static Dictionary FindBefore(const IHasStateData &event, std::string_view name) {
    return event.GetStateData<Dictionary>(BeforeLevel(name), nullptr);
}

static bool IsOfThisDevice(const Dictionary &before) {
    return Lenient<std::string>(before, "device") == Device::UniqueId();
}

// Whether the event's value is still the one that was stored when the level began. If two devices began levels without
// a connection, the other one may have changed it since.
static bool IsLeft(const IHasStateData &event, std::string_view name, const Dictionary &before) {
    return Norvex::Versions::AreSame(ValueAt(before, "left"), event.GetStateData(name, Value()));
}

bool AtStake::IsHere(const IHasStateData &event, std::string_view name) {
    const Dictionary before = FindBefore(event, name);
    return IsOfThisDevice(before) && IsLeft(event, name, before);
}

void AtStake::Put(IHasStateData &event, std::string_view name, const Value &ifNeverEnded) {
    // Must be read before the record is replaced. With 5 stored and 0 as the outcome, the record
    // holds value 5 and left 0; Get then gives 0 here and 5 on another device.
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

void AtStake::SetPlayed(IHasStateData &event, std::string_view name, bool isPlayed) {
    // Settling to false first makes false the old value, which other devices read while this one
    // reads true.
    Settle(event, name, false);
    if (isPlayed)
        Put(event, name, true);
}

// Lets the value that Put stored stand for all devices. Another device's record stays.
void AtStake::GiveUp(IHasStateData &event, std::string_view name) {
    if (IsOfThisDevice(FindBefore(event, name)))
        event.SetStateData(BeforeLevel(name), Value());
}

std::optional<Value> AtStake::FindElsewhere(const IHasStateData &event, std::string_view name) {
    const Dictionary before = FindBefore(event, name);
    const bool waits = before && !IsOfThisDevice(before) && IsLeft(event, name, before);
    return waits ? std::optional(ValueAt(before, "value")) : std::nullopt;
}

Value AtStake::Get(const IHasStateData &event, std::string_view name, const Value &defaultValue) {
    const Value value = FindElsewhere(event, name).value_or(event.GetStateData(name, defaultValue));
    // The old value is null if nothing was stored before Put, so the default applies here too.
    return value.IsNull() ? defaultValue : value;
}

Value StateRecord::GetStateData(std::string_view name, const Value &defaultValue) const {
    const Value value = ValueAt(record, name);
    return value.IsNull() ? defaultValue : value;
}

void StateRecord::SetStateData(std::string_view name, const Value &value) {
    // Null removes the key; without a record nothing is written.
    if (record && value.IsNull())
        record.Remove(name);
    else if (record)
        record.Set(name, value);
}

}
