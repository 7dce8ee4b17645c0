#pragma once

#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/Player/PlayStats.h"
#include "Game/Player/User.h"
#include "Game/PresentedLevel.h"
#include "MatchGame/Levels/LevelTuning.h"

#include "Engine/Services/Services.h"

namespace Tarrowby {

// The tuning that the running game has for a player who has come to the level and lost it nine times.
inline MatchGame::TuningDataList TuningForLosingPlayer(int32_t level) {
    constexpr int32_t losses = 9;
    User &player = *Norvex::ServiceRef<User>();
    player.SetUnlockedLevel(level);
    auto &progression = *player.GetComponent<ILevelProgressionManager>();
    progression.Levels()[level].SetFailedAttemptsToWin(losses);
    player.GetComponent<PlayStats>()->SetConsecutiveLosses(losses);
    const Norvex::ServiceRef<ILevelDataPayload> payload;
    payload->SetCurrentLevel(level);
    payload->SetLevelDefinition(
        ContentLoader::Current().Load<LevelDefinition>(progression.GetLevelBundleMapping(level)));
    return Norvex::ServiceRef<MatchGame::ILevelTuningManager>()->Apply(level);
}

}
