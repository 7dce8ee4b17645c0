/*
 * Moves a tester's player about the map by changing the saved progress, the statistics and the map
 * together. The work is done on whichever world is current, so a change that is meant for another
 * world has to switch the model before it sets a level. Where the rainbow run is entered or left
 * through its own methods, it is forced on or off before that switch. The map's flight and the
 * DebugLevelChange event then bring the display and the listeners into line.
 */
#include "Game/Debug/LevelCheats.h"

#include "Game/Debug/CurrentLevelTools.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Levels/LevelStateManager.h"
#include "Game/Map/IIslandTransitions.h"
#include "Game/Map/Island/BaseIsland.h"
#include "Game/Map/Worlds/IIslandManager.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/InsistOnState.h"
#include "Game/Player/LevelStars.h"
#include "Game/Player/RainbowRun.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/RainbowRun/RainbowRunManager.h"
#include "Game/UI/DebugTools/DebugForm.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Utilities/DateTimeUtil.h"

#include <algorithm>

namespace Tarrowby {

using namespace Norvex;

static User &ThePlayer() { return Require(FindFeature<User>(), "player"); }
static ILevelProgressionManager &TheWorlds() {
    return Require(FindFeature<ILevelProgressionManager>(), "level progression");
}

// Reads the level back from the current world, so the caller must have set it before.
static void TellOfNewLevel() {
    DebugLevelChange change;
    change.level = TheWorlds().UnlockedLevel();
    Services::Event()->Dispatch(change);
}

static void FlyTo(int32_t worldType) {
    if (auto *const islands = FindFeature<IIslandTransitions>())
        islands->TransitionToIsland(worldType);
}

// Takes the player to a world. SwitchModel would do nothing if the world is already the current one.
static void GoTo(int32_t worldType) {
    if (TheWorlds().Type() == worldType)
        FlyTo(worldType);
    else
        TheWorlds().SwitchModel(worldType, false, true);
}

// Null if the feature is absent or is another implementation of the interface. Callers have to
// check for it.
RainbowRunManager *LevelCheats::RainbowRun() {
    return dynamic_cast<RainbowRunManager *>(FindFeature<IRainbowRunManager>());
}

bool LevelCheats::IsInRainbowRun() { return RainbowRun() && RainbowRun()->IsActive(); }
int32_t LevelCheats::MaxLevel() { return ThePlayer().MaxLevel(); }
void LevelCheats::ShowCurrentWorld() { FlyTo(TheWorlds().Type()); }
void LevelCheats::ResetIslandTutorial() { ThePlayer().Tutorials().ResetCompletion("FTUE_ISLANDCANVAS_V2LAYOUT"); }

// Within a level the change runs after this call has returned, so it must hold its values itself
// and not refer to the caller's locals.
void LevelCheats::AfterLevel(const Action &change) {
    CloseShownPopup();
    if (!LevelStateManager::IsInLevel())
        return change();
    Services::Event()->Dispatch<MatchGame::DebugMenuQuickWinLevel>();
    Services::Async()->AfterDelay(2, change);
}

// Writes the state itself, as the player's own setter never lowers the level.
void LevelCheats::WriteUnlockedLevel(int32_t level) {
    ThePlayer().StateData().Set("unlockedLevel", level);
    InsistOnState();
}

static void RemoveLockedRecords(int32_t level, int32_t previous) {
    if (level >= previous)
        return;
    const Dictionary state = ThePlayer().StateData();
    const Dictionary records = UntypedDictionaryHelper::GetSubDictionary(state, "levels", true);
    // Both ends are included: going from level 50 down to 47 removes the records of 47, 48, 49 and
    // 50.
    for (int32_t locked = level; locked <= previous; ++locked)
        records.Remove(ToText(locked));
    LevelStars(state).Forget(level);
}

void LevelCheats::ProcessNewUnlockedLevel(int32_t value) {
    if (value < 1)
        return;
    User &user = ThePlayer();
    ILevelProgressionManager &progression = TheWorlds();
    // Must come before the type is read below. A player from the rainbow run then counts as being
    // on the main map, and the level is set and limited there.
    LeaveRainbowRun();
    const bool isMainMap = progression.Type() == WorldType::DEFAULT;
    // Only the main map has the upper limit: if its last level is 3000, a value of 5000 becomes
    // 3000.
    const int32_t level = isMainMap ? std::min(value, user.MaxLevel()) : value;
    // Read before anything is written, since the removal of records and the count of beaten levels
    // both need the old level.
    const int32_t previous = progression.UnlockedLevel();
    if (isMainMap) {
        WriteUnlockedLevel(level);
        RemoveLockedRecords(level, previous);
    }
    progression.SetUnlockedLevel(level);
    auto &stats = *user.GetComponent<Stats>();
    // The count moves by the same distance as the level: with 120 beaten levels, a step from level
    // 100 to 90 leaves 110. Side content does not touch it.
    if (!progression.IsSideContentActive())
        stats.SetBeatenLevels(stats.BeatenLevels() + level - previous);
    user.SetUnlockedEpisodeTimestamp(DateTimeUtil::GetUnixTime());
    user.ApplyChanges();
    ShowCurrentWorld();
    TellOfNewLevel();
}

// Does nothing if another world is current, even when the run itself is active.
void LevelCheats::LeaveRainbowRun() {
    auto *const run = RainbowRun();
    ILevelProgressionManager &progression = TheWorlds();
    if (!run || progression.Type() != WorldType::RAINBOW_RUN)
        return;
    run->ForceActive(false);
    // Switches without a transition: during one, the rainbow run would still be the current world, and the caller would
    // change that instead of the main map.
    progression.SwitchModel(WorldType::DEFAULT, false, false);
}

void LevelCheats::EnterRainbowRun(int32_t level) {
    auto *const run = RainbowRun();
    if (!run || level < 1)
        return;
    User &user = ThePlayer();
    ILevelProgressionManager &progression = TheWorlds();
    run->ForceActive(true);
    // The model must be switched first, so that the next line sets the level of the run and not
    // that of the main map.
    progression.SwitchModel(WorldType::RAINBOW_RUN, false, false);
    progression.SetUnlockedLevel(level);
    TellOfNewLevel();
    // The run counts on from the whole main map: with 3000 levels there, level 5 of the run means
    // 3004 beaten ones.
    user.GetComponent<Stats>()->SetBeatenLevels(user.MaxLevel() + progression.UnlockedLevel() - 1);
    user.GetComponent<Tarrowby::RainbowRun>()->SetUnlockedTimestamp(DateTimeUtil::GetUnixTime());
    user.ApplyChanges();
    // If the player is in the rainbow run already, its map must load again to show the new level.
    if (auto *const island = dynamic_cast<BaseIsland *>(CurrentWorld::Get()))
        island->OverrideMapLayoutLoaded(false);
    // The model was switched without a transition above, so the map has to be moved separately.
    FlyTo(WorldType::RAINBOW_RUN);
}

void LevelCheats::ToggleRainbowRun() {
    auto *const run = RainbowRun();
    if (!run)
        return;
    User &user = ThePlayer();
    auto &stats = *user.GetComponent<Stats>();
    const bool wasActive = run->IsActive();
    // Raises the count to the full main map but never lowers it: with 3000 levels, 2500 becomes
    // 3000 and 3100 stays.
    if (!wasActive)
        stats.SetBeatenLevels(std::max(stats.BeatenLevels(), user.MaxLevel()));
    run->ForceActive(!wasActive);
    user.ApplyChanges();
    GoTo(wasActive ? WorldType::DEFAULT : WorldType::RAINBOW_RUN);
    TellOfNewLevel();
}

// --- The worlds ---

constinit const std::array<LevelCheats::World, 5> LevelCheats::worlds{
    {{"Default", WorldType::DEFAULT},
     {"Biscane Walk", WorldType::BISCANE_WALK},
     {"Riruriz Ida", WorldType::RAINBOW_RUN},
     {"Tier Challenge", WorldType::TIER_CHALLENGE},
     {"Default V2", WorldType::FLEXIBLE_SIDE_CONTENT}}};

int32_t LevelCheats::TryGetWorldTypeFromString(std::string_view label) {
    const auto *const world = std::ranges::find(worlds, label, &World::label);
    return world == worlds.end() ? -1 : world->type;
}

// Throws if the current world is not in the list, so a returned index can be used on it directly.
int32_t LevelCheats::GetWorldTypeDropdownSelectedIndex() {
    const auto *const world = std::ranges::find(worlds, TheWorlds().Type(), &World::type);
    if (world == worlds.end())
        throw InvalidOperationError("missing WorldType int");
    return int32_t(world - worlds.begin());
}

void LevelCheats::SwitchWorld(int32_t type) {
    if (auto *const run = RainbowRun(); run && type == WorldType::RAINBOW_RUN)
        run->ForceActive(true);
    TheWorlds().SwitchModel(type, false, true);
}

}
