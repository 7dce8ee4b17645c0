/*
 * Turns board statistics and game events into gains for an event's score. Most coordinators here
 * add a handler for the pre-win event when a level loads, then read a finished count at the win,
 * add it to the total and report it. The booster coordinator adds to the total at each use, but
 * also waits for the win to report. The explosive one listens to the boards' command executors
 * instead of the event bus, and reports differences between two readings of a running count.
 */
#include "Game/EventKit/Coordinators/InLevelProgressCoordinators.h"

#include "Game/Events/BoosterEvents.h"
#include "Game/Events/ScoreEvents.h"
#include "Game/Powers/IPowerManagerService.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace MatchGame;
using Norvex::ServiceRef;
using Norvex::Services;

// --- Pieces ---

int32_t BlockCollectProgressCoordinator::CountBroken(std::string_view block, std::string_view variant) {
    return ServiceRef<IBoardStatsCollector>()->GetBlocksCollectedByName(block, variant);
}

void BlockCollectProgressCoordinator::SubscribeGameEvents(Norvex::BusHandlers &levelHandlers) {
    // OnLevelWin is virtual, so this handler also runs the override in
    // MultiBlockCollectProgressCoordinator, which needs no subscription of its own.
    levelHandlers.Add<LevelPreWinEvent>(this, &BlockCollectProgressCoordinator::OnLevelWin);
}

void BlockCollectProgressCoordinator::OnLevelWin() {
    // For "Rainbow" the result is this count plus that of "SuperRainbow" in the same variant.
    // Longer names that begin with "Rainbow" get the same prefix.
    int32_t count = CountBroken(blockName, variantName);
    // Rainbow and chocolate pieces have further forms, which count, too.
    if (blockName.starts_with("Rainbow"))
        count += CountBroken("Super" + blockName, variantName);
    // This is an exact match, unlike the prefix test above. Both further forms are looked up under
    // variant names of their own, so variantName doesn't narrow them.
    if (blockName == "Chocolate")
        count += CountBroken("ChocolatePuddle", "ChocolatePuddleVariant") +
                 CountBroken("ChocolateFountain", "ChocolateFountainVariant");
    AddAndReport(count);
}

// The base method isn't called, so further forms such as "SuperRainbow" count only if
// additionalBlocks lists them. Duplicates aren't filtered: an entry that repeats the main kind is
// counted twice.
void MultiBlockCollectProgressCoordinator::OnLevelWin() {
    int32_t count = CountBroken(blockName, variantName);
    for (const BlockAndVariant &kind : additionalBlocks)
        count += CountBroken(kind.blockName, kind.variantName);
    AddAndReport(count);
}

// Makes a coordinator in code for a blocker that has no configured asset at hand. The name serves
// as the asset's name, as the id and as the key for the collected count. It is moved only in the
// second step, because the first still needs it.
Owned<BlockersProgressCoordinator> BlockersProgressCoordinator::For(std::string blockerName) {
    Owned<BlockersProgressCoordinator> made = CreateAsset<BlockersProgressCoordinator>(blockerName);
    made->blockerName = std::move(blockerName);
    return made;
}

void BlockersProgressCoordinator::SubscribeGameEvents(Norvex::BusHandlers &levelHandlers) {
    levelHandlers.Add<LevelPreWinEvent>(this, &BlockersProgressCoordinator::OnLevelWin);
}

void BlockersProgressCoordinator::OnLevelWin() {
    AddAndReport(ServiceRef<IBoardStatsCollector>()->GetDooberCollectedByName(blockerName));
}

// --- Explosive pieces ---

static int32_t Explosiveness() { return ServiceRef<IBoardStatsCollector>()->Explosiveness(); }

// Runs the action on the command executor of each board in the current level. Without a level
// manager or a board controller it does nothing, so callers needn't check for them.
template <typename Action>
static void ForEachBoard(Action action) {
    IBoardController *level = ServiceRef<ILevelManager>() ? ServiceRef<ILevelManager>()->GetBoardController() : nullptr;
    if (level)
        for (BoardController *board : level->Boards())
            action(board->Commands());
}

// The handler list stays unused because ResolveEnd comes from the boards' executors. The base
// class can't remove these subscriptions through its list, so UnsubscribeGameEvents has to undo
// them one by one.
void ExplosiveBlockLiveCollectProgressCoordinator::SubscribeGameEvents(Norvex::BusHandlers &) {
    Reset();
    ForEachBoard([this](Executor &commands) {
        commands.Subscribe(Delegate(this, &ExplosiveBlockLiveCollectProgressCoordinator::OnResolveEnd));
    });
}

void ExplosiveBlockLiveCollectProgressCoordinator::UnsubscribeGameEvents() {
    // The delegate must name the same object and method as the one subscribed above, since it is
    // built anew here.
    ForEachBoard([this](Executor &commands) {
        commands.Unsubscribe(Delegate(this, &ExplosiveBlockLiveCollectProgressCoordinator::OnResolveEnd));
    });
}

// Explosiveness() is a running count, so a move's share is the difference from the last reading.
// If that was 3 and the count is now 5, the subscriber gets 2. A move without explosions reports
// 0. Total() isn't changed by any of this.
void ExplosiveBlockLiveCollectProgressCoordinator::OnResolveEnd(ResolveEnd &) {
    const int32_t explosiveness = Explosiveness();
    const int32_t increase = std::max(explosiveness - previousExplosiveness, 0);
    previousExplosiveness = previousTempProgress = explosiveness;
    Report(increase);
}

void ExplosiveBlockLiveCollectProgressCoordinator::SubscribeToTempScoreUpdates(ScoreUpdateCallback callback) {
    // A second subscription replaces the first one, and the load handler isn't added twice.
    // Updates begin with the next level load, not in a level that is already running.
    UnsubscribeFromTempScoreUpdates();
    tempProgressUpdateCallback = std::move(callback);
    tempHandlers.Add<LevelLoadComplete>(this,
                                        &ExplosiveBlockLiveCollectProgressCoordinator::SubscribeTempProgressEvents);
}

void ExplosiveBlockLiveCollectProgressCoordinator::UnsubscribeFromTempScoreUpdates() {
    tempProgressUpdateCallback = nullptr;
    tempHandlers.Remove();
}

void ExplosiveBlockLiveCollectProgressCoordinator::SubscribeTempProgressEvents() {
    using Self = ExplosiveBlockLiveCollectProgressCoordinator;
    // SubscribeGameEvents resets the counts as well, but either subscription can exist without the
    // other.
    Reset();
    tempLevelHandlers.Remove();
    tempLevelHandlers.Add<BoardStatsUpdated>(this, &Self::OnBoardStatsUpdated);
    tempLevelHandlers.Add<LevelUnloadComplete>(this, &Self::UnsubscribeTempProgressEvents);
}

void ExplosiveBlockLiveCollectProgressCoordinator::OnBoardStatsUpdated() {
    const int32_t explosiveness = Explosiveness();
    if (explosiveness == previousTempProgress)
        return;
    // Gives the progress since the last finished move: with 5 at its end and 7 now, the callback
    // gets 2.
    previousTempProgress = std::max(explosiveness - previousExplosiveness, 0);
    // A copy, because the callback may unsubscribe while it runs, which clears the field.
    const ScoreUpdateCallback callback = tempProgressUpdateCallback;
    callback(previousTempProgress);
}

// --- Boosters ---

void BoosterUseProgressCoordinator::SubscribeGameEvents(Norvex::BusHandlers &levelHandlers) {
    levelHandlers.Add<BoosterUseCompletedEvent>(this, &BoosterUseProgressCoordinator::OnBoosterUseCompleted);
    levelHandlers.Add<LevelPreWinEvent>(this, &BoosterUseProgressCoordinator::OnLevelWin);
}

void BoosterUseProgressCoordinator::OnBoosterUseCompleted(BoosterUseCompletedEvent &event) {
    if (event.BoosterId != boosterId)
        return;
    // The value can be 0 here, since unsubscribing clears it while the level's handlers stay in
    // place.
    potentialScoreDelta = DefaultScoreDelta();
    // Nothing is reported yet. With a total of 10 and a delta of 2, two uses make it 14, and the
    // subscriber first hears of that at the win.
    SetTotal(Total() + potentialScoreDelta);
}

// --- Pets ---

void PetPowerUsageProgressCoordinator::SubscribeGameEvents(Norvex::BusHandlers &levelHandlers) {
    levelHandlers.Add<LevelPreWinEvent>(this, &PetPowerUsageProgressCoordinator::OnLevelWin);
}

void PetPowerUsageProgressCoordinator::OnLevelWin() {
    const auto *powers = Services::Container().ResolveOpt<IPowerManagerService>();
    const BoardPowers::IPowerManager *manager = powers ? powers->Manager() : nullptr;
    // Without a power service or manager the gain is 0, and the unchanged total is still reported.
    AddAndReport(manager ? manager->PowersUsed() : 0);
}

void BlockCollectProgressCoordinator::Describe(TypeDescription<BlockCollectProgressCoordinator> type) {
    // InLevelProgressCoordinator and its base have no description of their own, so the next
    // described class above them is named here.
    type.Base<BaseProgressCoordinatorComponent>()
        .Fields<&BlockCollectProgressCoordinator::blockName, &BlockCollectProgressCoordinator::variantName>();
}
DESCRIBED_TYPE(BlockCollectProgressCoordinator, "Tarrowby.BlockCollectProgressCoordinator")

void MultiBlockCollectProgressCoordinator::BlockAndVariant::Describe(TypeDescription<BlockAndVariant> type) {
    type.Fields<&BlockAndVariant::blockName, &BlockAndVariant::variantName>();
}
void MultiBlockCollectProgressCoordinator::Describe(TypeDescription<MultiBlockCollectProgressCoordinator> type) {
    // The main kind's two names are described by the base, so only the extra list is added.
    type.Base<BlockCollectProgressCoordinator>().Fields<&MultiBlockCollectProgressCoordinator::additionalBlocks>();
}
DESCRIBED_TYPE(MultiBlockCollectProgressCoordinator, "Tarrowby.MultiBlockCollectProgressCoordinator")

void BlockersProgressCoordinator::Describe(TypeDescription<BlockersProgressCoordinator> type) {
    type.Base<BaseProgressCoordinatorComponent>().Fields<&BlockersProgressCoordinator::blockerName>();
}
DESCRIBED_TYPE(BlockersProgressCoordinator, "Tarrowby.BlockersProgressCoordinator")

void ExplosiveBlockLiveCollectProgressCoordinator::Describe(
    TypeDescription<ExplosiveBlockLiveCollectProgressCoordinator> type) {
    // The counts, callback and handlers are run-time state and are left out of the description.
    type.Base<BaseProgressCoordinatorComponent>();
}
DESCRIBED_TYPE(ExplosiveBlockLiveCollectProgressCoordinator, "Tarrowby.ExplosiveBlockLiveCollectProgressCoordinator")

void BoosterUseProgressCoordinator::Describe(TypeDescription<BoosterUseProgressCoordinator> type) {
    type.Base<BaseProgressCoordinatorComponent>().Fields<&BoosterUseProgressCoordinator::boosterId>();
}
DESCRIBED_TYPE(BoosterUseProgressCoordinator, "Tarrowby.BoosterUseProgressCoordinator")

void PetPowerUsageProgressCoordinator::Describe(TypeDescription<PetPowerUsageProgressCoordinator> type) {
    type.Base<BaseProgressCoordinatorComponent>();
}
DESCRIBED_TYPE(PetPowerUsageProgressCoordinator, "Tarrowby.PetPowerUsageProgressCoordinator")

}
