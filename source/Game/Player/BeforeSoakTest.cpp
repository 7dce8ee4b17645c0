/*
 * Keeps a backup under one key of the state. WriteDown must run before the test changes anything,
 * since it replaces an earlier backup. PutBack takes the backup out again, so it works once, and a
 * value that wasn't saved stays as it is.
 */
#include "Game/Player/BeforeSoakTest.h"

#include "Game/Player/InsistOnState.h"
#include "Game/Player/StoredKey.h"

#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"

namespace Tarrowby::BeforeSoakTest {

using Norvex::ServiceRef;
using Norvex::SoundSettings;

constexpr std::string_view record = "beforeSoakTest", unlockedLevel = "unlockedLevel", sfx = "sfxOn", music = "musicOn";

void WriteDown(const Dictionary &state, bool withLevel) {
    const Dictionary before;
    if (const ServiceRef<SoundSettings> sound; sound) {
        before.Set(sfx, sound->SfxOn());
        before.Set(music, sound->MusicOn());
    }
    if (withLevel)
        before.Set(unlockedLevel, ReadStored<int32_t>(state, unlockedLevel, 1, IfMissing::LeaveMissing));
    state.Set(record, before);
}

bool PutBack(const Dictionary &state) {
    const Value *const stored = state.Find(record);
    if (!stored)
        return false;
    // Taken before Remove, as stored points into the state. A record of another kind counts as
    // empty.
    const Dictionary before = stored->IsDictionary() ? stored->AsDictionary() : Dictionary();
    state.Remove(record);
    if (const ServiceRef<SoundSettings> sound; sound) {
        sound->SetSfxOn(ReadStored<bool>(before, sfx, sound->SfxOn(), IfMissing::LeaveMissing));
        sound->SetMusicOn(ReadStored<bool>(before, music, sound->MusicOn(), IfMissing::LeaveMissing));
    }
    const auto present = ReadStored<int32_t>(state, unlockedLevel, 1, IfMissing::LeaveMissing);
    // The present level is the fallback, so a backup without a level changes nothing. With 12
    // saved and 40 present, 12 is written and the result is true.
    const auto level = ReadStored<int32_t>(before, unlockedLevel, present, IfMissing::LeaveMissing);
    if (level == present)
        return false;
    state.Set(unlockedLevel, level);
    InsistOnState();
    return true;
}

}
