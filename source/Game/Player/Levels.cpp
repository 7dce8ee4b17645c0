#include "Game/Player/Levels.h"

namespace Tarrowby {

void LevelData::AddFailedAttempts(int32_t count) const {
    SetFailedAttemptsToWin(FailedAttemptsToWin() + count);
    SetFailedAttemptsSinceWin(FailedAttemptsSinceWin() + count);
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

void Levels::Reset() {
    ClearDictionary();
    SendState();
}

}
