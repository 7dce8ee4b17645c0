#include "Game/EventKit/Level/AtStake.h"

#include "GameServices/data/Lenient.h"
#include "Hostside/Device/Device.h"

namespace Tarrowby {

static std::string BeforeLevel(std::string_view name) { return std::string(name) + "BeforeLevel"; }

static Dictionary FindBefore(const IHasStateData &event, std::string_view name) {
    return event.GetStateData<Dictionary>(BeforeLevel(name), nullptr);
}

static bool IsHere(const Dictionary &before) {
    return gs::data::Lenient<std::string>(before, "device") == Device::UniqueId();
}

void AtStake::Put(IHasStateData &event, std::string_view name, const Value &ifNeverEnded) {
    const Value before = Get(event, name, Value());
    event.SetStateData(BeforeLevel(name), Dictionary{{"device", Device::UniqueId()}, {"value", before}});
    event.SetStateData(name, ifNeverEnded);
}

void AtStake::Settle(IHasStateData &event, std::string_view name, const Value &value) {
    if (FindBefore(event, name))
        event.SetStateData(BeforeLevel(name), Value());
    event.SetStateData(name, value);
}

void AtStake::GiveUp(IHasStateData &event, std::string_view name) {
    if (const Dictionary before = FindBefore(event, name); before && IsHere(before))
        event.SetStateData(BeforeLevel(name), Value());
}

Value AtStake::Get(const IHasStateData &event, std::string_view name, const Value &defaultValue) {
    const Dictionary before = FindBefore(event, name);
    if (!before || IsHere(before))
        return event.GetStateData(name, defaultValue);
    const Value value = gs::data::ValueAt(before, "value");
    return value.IsNull() ? defaultValue : value;
}

}
