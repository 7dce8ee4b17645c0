/*
 * Watches how levels end and prepares the change between the main map and the rainbow run. Each
 * change is written to the player's data and saved at once, while the flags that tell the map what
 * to show live only in memory until IslandFlowComplete. In the rainbow run a win, a loss and a
 * quit all lead to the check for new main map levels; on the main map only a first win of the last
 * level counts.
 */
#include "Game/RainbowRun/RainbowRunManager.h"

#include "Game/Accounts/ICrossPlayManager.h"
#include "Game/Achievements/AchievementValidators.h"
#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/Events/MapEvents.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/Player/RainbowRun.h"
#include "Game/Player/User.h"
#include "Game/RainbowRun/RainbowRunTrackerModel.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

static User &RunningPlayer() { return *ServiceRef<User>(); }
static ILevelProgressionManager &Worlds() { return *RunningPlayer().GetComponent<ILevelProgressionManager>(); }

RainbowRunManager::RainbowRunManager() {
    const auto events = Services::Event();
    events->AddEventHandler<MatchGame::LevelPreWinEvent>(this, &RainbowRunManager::OnLevelPreWinEvent);
    events->AddEventHandler<MatchGame::LevelLoseEvent>(this, &RainbowRunManager::OnLevelNotWon);
    events->AddEventHandler<MatchGame::LevelQuitEvent>(this, &RainbowRunManager::OnLevelNotWon);
    events->AddEventHandler<IslandFlowComplete>(this, &RainbowRunManager::OnIslandFlowComplete);
}

// Comes from the player's progress and not from the transition flags, so it stays as it is when
// those are reset.
bool RainbowRunManager::IsActive() const { return RunningPlayer().IsEOC(); }

int32_t RainbowRunManager::minLevel() const { return Services::Config()->Get<RainbowRunConfig>()->MinLevelOffset; }

// --- Back to the main map ---

bool RainbowRunManager::ValidatedForDefaultWorld() const {
    // The unlocked level must end its episode, have a level after it and have been won. If level
    // 100 was the last and has a score, raising the maximum to 120 makes this true.
    // PrepareTransitionToDefault then unlocks 101, so a second check fails until that is won too.
    const ILevelProgression &map = *Worlds().GetModel(WorldType::DEFAULT);
    const int32_t level = map.UnlockedLevel();
    return level == map.GetLastEpisodeLevelFromLevel(level) && level < map.MaxLevel() &&
           map.Levels()[level].Score() > 0;
}

void RainbowRunManager::CheckForEndState() {
    if (ValidatedForDefaultWorld())
        PrepareTransitionToDefault();
}

void RainbowRunManager::PrepareTransitionToDefault() {
    // The run is only marked as over here. Its score goes into the records when the tracker's
    // OnEnd runs, which also takes the mark away.
    if (auto *tracker = FindFirstAchievement<RainbowRunTrackerModel>())
        tracker->SetEndNeeded(true);
    ILevelProgression &map = *Worlds().GetModel(WorldType::DEFAULT);
    map.SetUnlockedLevel(map.UnlockedLevel() + 1);
    RunningPlayer().SetUnlockedEpisodeTimestamp(DateTimeUtil::GetUnixTime());
    RunningPlayer().ApplyChanges();
    transitionToDefault = unlockedNewIsland = true;
}

void RainbowRunManager::OnLevelNotWon() {
    if (Worlds().Type() == WorldType::RAINBOW_RUN)
        CheckForEndState();
}

// --- To the rainbow run ---

// Reads the player's records, which already include the win when this event is raised.
void RainbowRunManager::OnLevelPreWinEvent(MatchGame::LevelPreWinEvent &event) {
    const int32_t world = Worlds().Type();
    // isLevelingUp keeps a replay of the last level from starting the transition again.
    if (world == WorldType::RAINBOW_RUN)
        CheckForEndState();
    else if (world == WorldType::DEFAULT && event.isLevelingUp && event.levelNumber == RunningPlayer().MaxLevel())
        PrepareTransitionToRainbowRun();
}

void RainbowRunManager::PrepareTransitionToRainbowRun() {
    RunningPlayer().GetComponent<RainbowRun>()->SetUnlockedTimestamp(DateTimeUtil::GetUnixTime());
    RunningPlayer().ApplyChanges();
    if (const ServiceRef<ICrossPlayManager> platform; platform)
        platform->TransitionToRainbowRun();
    transitionToRainbowRun = true;
}

void RainbowRunManager::OnIslandFlowComplete() {
    transitionToRainbowRun = transitionToDefault = unlockedNewIsland = false;
}

// The last level is unlocked even if its score already fits and the method returns early. No
// transition flag is set, so the map isn't told to show a change.
void RainbowRunManager::ForceActive(bool active) {
    User &user = RunningPlayer();
    user.SetUnlockedLevel(user.MaxLevel());
    const LevelData last = (*user.GetComponent<Levels>())[user.MaxLevel()];
    if (active == (last.Score() > 0))
        return;
    last.SetScore(active ? 1 : 0);
    if (active)
        user.GetComponent<RainbowRun>()->SetUnlockedTimestamp(DateTimeUtil::GetUnixTime());
}

void RainbowRunManager::Describe(TypeDescription<RainbowRunManager> type) { type.Interface<IRainbowRunManager>(); }
DESCRIBED_TYPE(RainbowRunManager, "Tarrowby.RainbowRunManager")

}
