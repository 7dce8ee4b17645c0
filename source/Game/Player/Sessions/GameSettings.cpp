/*
 * Stores a setting first and then announces it, so that handlers of the event already find the new
 * value.
 */
#include "Game/Player/Sessions/GameSettings.h"

#include "Game/Events/PlayerEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

// Numbers and texts fall through to IsNull() and count as different, so setting 2 over 2 still
// sends the event; null over null doesn't.
static bool IsSameObject(const Value &a, const Value &b) {
    if (a.Kind() != b.Kind())
        return false;
    if (a.IsDictionary())
        return a.AsDictionary() == b.AsDictionary();
    return a.IsList() ? a.AsList() == b.AsList() : a.IsNull();
}

void GameSettings::Set(std::string_view key, const Value &value) const {
    if (const Value *stored = dict.Find(key); stored && IsSameObject(*stored, value))
        return;
    GameSettingChanged changed;
    changed.Key = key;
    changed.Value = value;
    dict.Set(key, value);
    Norvex::Services::Event()->Dispatch(changed);
}

}
