/*
 * Turns level, round and purchase events into the stored counters. Initialize puts off registering
 * the handlers until app initialisation no longer blocks. Loading a level then fixes the unlocked
 * level that Counts compares with, so the load has to come before that level's win or loss.
 */
#include "Game/Player/PlayStats.h"

#include "Game/Events/PlayerEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/Utilities/DateTimeUtil.h"

namespace Tarrowby {

void PlayStats::Initialize() {
    Norvex::Services::Blockade()->WhenNotBlocked(Norvex::BlockadeType::AppInitialized,
                                                 Delegate(this, &PlayStats::SetupEventCallbacks));
}

void PlayStats::SetupEventCallbacks() {
    const auto events = Norvex::Services::Event();
    events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &PlayStats::OnLevelLoadComplete);
    events->AddEventHandler<MatchGame::LevelPreWinEvent>(this, &PlayStats::OnLevelPreWin);
    events->AddEventHandler<MatchGame::LevelWinEvent>(this, &PlayStats::OnLevelWin);
    events->AddEventHandler<MatchGame::LevelLoseEvent>(this, &PlayStats::OnLevelLose);
    events->AddEventHandler<RoundStartEvent>(this, &PlayStats::OnRoundStart);
    events->AddEventHandler<Norvex::PurchaseSuccessEvent>(this, &PlayStats::OnPurchaseSuccess);
}

// If level 40 was the unlocked one at loading, winning or losing 40 counts, but replaying 12
// doesn't. In worlds other than these two, nothing counts.
bool PlayStats::Counts(int32_t level) const {
    const int32_t world = user.GetComponent<ILevelProgressionManager>()->Type();
    return world == WorldType::RAINBOW_RUN || (world == WorldType::DEFAULT && level == cachedUnlockedLevel);
}

void PlayStats::OnLevelLoadComplete(MatchGame::LevelLoadComplete &event) {
    cachedUnlockedLevel = user.UnlockedLevel();
    // Nothing is won yet: adding 0 still runs the clearing of old days.
    if (Counts(event.levelId))
        AddWinsOfToday(0);
}

void PlayStats::AddWinsOfToday(int32_t count) const {
    AverageWinsData().ClearWinsByLastDays(21);
    AverageWinsData().AddWins(Norvex::DateTimeUtil::GetUnixTime(), count);
}

void PlayStats::OnLevelPreWin(MatchGame::LevelPreWinEvent &event) {
    if (!Counts(event.levelNumber))
        return;
    // A counted win or loss raises one streak and resets the other, so afterwards at least one of
    // them is 0.
    SetConsecutiveWins(ConsecutiveWins() + 1);
    SetConsecutiveLosses(0);
    AddWinsOfToday(1);
}

// Doesn't ask Counts, so winning a replayed level updates this as well.
void PlayStats::OnLevelWin() { SetReachEOC(user.IsEOC()); }

void PlayStats::OnLevelLose(MatchGame::LevelLoseEvent &event) {
    if (!Counts(event.levelNumber))
        return;
    SetConsecutiveWins(0);
    SetConsecutiveLosses(ConsecutiveLosses() + 1);
}

}
