#include "Game/Player/Runs.h"

#include "Engine/State/Versions.h"
#include "Foundation/Lenient.h"

#include <algorithm>

namespace Tarrowby {

static constexpr std::string_view key = "run";

void BeginRun(IHasStateData &event, int32_t step) {
    event.SetStateData(key, event.GetStateData<int32_t>(key, 0) + step);
}
int32_t RunIn(const Dictionary &data) { return Lenient<int32_t>(data, key).value_or(0); }

// Whether this change in an event's data shows that the player has played. Flags and times don't, because they also
// change when the event's popup opens.
static bool IsPlay(const Value &value, const Value &before) {
    static constexpr double firstTime = 1e9;
    if (value.IsNumber())
        return Convert<double>(value) < firstTime && Convert<double>(value) != TryConvert<double>(before).value_or(0);
    return (value.IsList() || value.IsDictionary()) && !Norvex::Versions::AreSame(value, before);
}

bool HasPlayed(const Dictionary &data, const Dictionary &before) {
    return data && std::any_of(data.begin(), data.end(), [&before](const Dictionary::Entry &entry) {
               return IsPlay(entry.value, ValueAt(before, entry.key));
           });
}

}
