/*
 * Changes the record of a single level and hands out records by level number. A record that
 * doesn't exist yet is filled from LevelStars when it is first asked for, so that results kept
 * from a removed record return.
 */
#include "Game/Player/Levels.h"

#include "Game/Player/AtStake.h"
#include "Game/Player/LevelStars.h"

#include "Engine/Services/Services.h"
#include "GameServices/Client.h"

namespace Tarrowby {

void LevelData::AddFailedAttempts(int32_t count) const {
    StateRecord record(dict);
    // Both counts are read before the first one is written. A rise is put at stake, while a
    // decrease is settled.
    for (const auto &[name, before] : {std::pair(FAILED_ATTEMPTS_TO_WIN, FailedAttemptsToWin()),
                                       std::pair(FAILED_ATTEMPTS_SINCE_WIN, FailedAttemptsSinceWin())}) {
        // Never below 0: an attempt may be taken back after a win on another device has reset the count.
        const int32_t now = std::max(before + count, 0);
        if (count > 0)
            AtStake::Put(record, name, now);
        else
            AtStake::Settle(record, name, now);
    }
}

void LevelData::Reset() const {
    SetScore(0);
    SetStars(0);
    SetFirstAttemptAt(0);
    SetLastAttemptAt(0);
    SetAttempts(0);
    SetFailedAttemptsToWin(0);
    SetLikes(0);
    SetGoldMedalState(GoldMedalStateEnum::NotAttempted);
    SetFailedAttemptsSinceWin(0);
}

LevelData Levels::GetLevelData(int32_t id) const {
    // Must be checked before the LevelData is made, because that creates the entry; afterwards no
    // level would look new and nothing would be restored.
    const bool isNew = !dict.Has(ToText(id));
    const LevelData record(dict, ToText(id));
    if (isNew)
        LevelStars(Norvex::Services::Client()->State()).Restore(id, record);
    return record;
}

void Levels::Reset() {
    ClearDictionary();
    SendState();
}

}
