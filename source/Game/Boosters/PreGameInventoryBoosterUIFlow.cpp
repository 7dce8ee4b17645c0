/*
 * Gathers the boosters due to the player and splits them into two groups: pieces that replace
 * blocks on the board, and effects played over the screen. The board group is sent out as events
 * all at once, and numBoosters counts down as the pieces report back. At zero the effects start,
 * one after another, each calling back to start the next. When none is left, the user's changes
 * are applied and the caller is told. An exception in either group is logged and still leads to
 * that end. The timed flow at the bottom is separate and keeps no state.
 */
#include "Game/Boosters/PreGameInventoryBoosterUIFlow.h"

#include "Game/Adverts/IVideoAdService.h"
#include "Game/Boosters/BoardBoosterTweener.h"
#include "Game/Configuration/PreLevelPopupConfig.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/SelectedBoosters.h"
#include "Game/Player/User.h"
#include "Game/Player/Wallet/TimedModifier.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"

namespace Tarrowby {

using namespace MatchGame;
using Norvex::Services;

// canConsume starts as false and becomes true with LevelLoadComplete. An object created after that
// event would pass false to Use for the whole level.
PreGameInventoryBoosterUIFlow::PreGameInventoryBoosterUIFlow(const Ref<Norvex::AnimatorViewParameter> &spawnParameter)
    : boosterSpawnParameter(spawnParameter) {
    Services::Event()->AddEventHandler<LevelLoadComplete>(this, &PreGameInventoryBoosterUIFlow::OnLevelLoaded);
    Services::Event()->AddEventHandler<LevelPreLoseEvent>(this, &PreGameInventoryBoosterUIFlow::OnLevelLost);
}

// Clears what an earlier run left, but not canConsume, which follows the level events. The
// callback is stored before ProcessBoosters because, with nothing to give, the flow finishes
// within this call.
void PreGameInventoryBoosterUIFlow::Begin(Action onComplete, std::string) {
    numBoosters = 0;
    boosterContainer.clear();
    canvasEffectsToPlay.clear();
    onFlowComplete = std::move(onComplete);
    ProcessBoosters();
}

// --- The boosters to give ---

// All boosters, in the order in which they were offered; those that were not offered come last.
static std::vector<std::string> OrderedNames() {
    const auto &offered = Services::Config()->Get<PreLevelPopupConfig>()->PreGameBoosterNames;
    std::vector<std::string> names = Boosters::PreGameBoosters();
    // Sorts by the position in the offered list; a name that is not in it gets the end position.
    // With B, A offered, the names A, B, C get 1, 0, 2 and come out as B, A, C. The sort is
    // stable, so names that were not offered keep their order among themselves.
    std::ranges::stable_sort(names, {}, [&](const std::string &name) { return std::ranges::find(offered, name); });
    return names;
}

static Norvex::RewardModels TakeRewardsOfPreLevelAdvert(const User &user) {
    const bool isWalk = user.GetComponent<ILevelProgressionManager>()->Type() == WorldType::BISCANE_WALK;
    return Norvex::ServiceRef<IVideoAdService>()->TakeRewards(isWalk ? WendalVideoAdsPlacements::PIE
                                                                     : WendalVideoAdsPlacements::EAB);
}

// One booster can be added several times, once for each source, because the source is part of the
// trackable booster. Two chosen pieces and an unlimited amount of 1 make two entries, and three
// pieces to place.
void PreGameInventoryBoosterUIFlow::ProcessBoosters() {
    const User &user = *Norvex::ServiceRef<User>();
    const auto *selectedBoosters = user.GetComponent<SelectedBoosters>();
    const Norvex::RewardModels advertRewards = TakeRewardsOfPreLevelAdvert(user);
    const std::string preGame(Boosters::PREGAME_BOOSTERS);
    for (const std::string &name : OrderedNames()) {
        // The entry can be null for a name that the inventory does not know; such a name is
        // skipped.
        IBooster *booster = user.GetComponent<Inventory>()->Boosters()[name];
        if (!booster)
            continue;
        if (const int32_t count = selectedBoosters->GetCount(name); count > 0)
            Add(booster->CreateTrackableBooster(preGame, count, false, false), count);
        // Adds timed boosters only if they have a canvas effect. PreGameTimedBoostersUIFlow places the others.
        if (DefaultTimedModifier::CountsForNewLevel(*booster) && WendalPreGameBoosters::IsCanvasEffect(name))
            Add(booster->CreateTrackableBooster(preGame, 0, true, false), 1);
        // The context given here is what AddToBoard compares later to pick the advert's way of
        // showing the booster.
        for (const Norvex::RewardModel &reward : advertRewards) {
            if (reward.Key == name && reward.Quantity > 0)
                Add(booster->CreateTrackableBooster(std::string(EAB_PLACEMENT_HANDLER), 0, false, true),
                    reward.Quantity);
        }
        // While a booster is unlimited, the player gets this amount of it for free.
        if (booster->IsUnlimitedModifierActive())
            Add(booster->CreateTrackableBooster(preGame, 0, true, false), booster->UnlimitedAmount());
    }
    Apply();
}

void PreGameInventoryBoosterUIFlow::Add(const TrackableBooster &booster, int32_t count) {
    if (WendalPreGameBoosters::IsCanvasEffect(booster.Booster().Key()))
        AddCanvasEffect(booster, count);
    else
        AddBooster(booster, count);
}

void PreGameInventoryBoosterUIFlow::AddBooster(const TrackableBooster &booster, int32_t count) {
    boosterContainer.push_back({booster, count});
    // Counts pieces, not entries: an entry with a count of 3 adds 3, since AddToBoard sends three
    // events and waits for three answers.
    numBoosters += count;
}

// --- Placing boosters on the board ---

void PreGameInventoryBoosterUIFlow::Apply() {
    // Without pieces for the board OnBoosterAdded would not be called, so the effects have to be
    // started from here.
    if (numBoosters <= 0)
        return PlayCanvasEffects();
    try {
        // Loops over a copy. If the last piece reports back during its dispatch, the flow can run
        // through to OnFinished, which clears boosterContainer in the middle of this loop.
        for (const Use &use : std::vector(boosterContainer))
            AddToBoard(use);
    } catch (...) {
        Norvex::CaughtExceptionLogger::Error<PreGameInventoryBoosterUIFlow>();
        // With the count at 0, pieces that still report back later are ignored by OnBoosterAdded
        // and do not start the effects a second time.
        numBoosters = 0;
        PlayCanvasEffects();
    }
}

void PreGameInventoryBoosterUIFlow::AddToBoard(Use use) {
    using Self = PreGameInventoryBoosterUIFlow;
    // Called once for the whole entry, while the loop below sends one event for each piece: a
    // count of 2 means one Use and two events.
    use.booster.Use(canConsume, false);
    const bool isFromAdvert = use.booster.Context() == EAB_PLACEMENT_HANDLER;
    for (int32_t i = 0; i < use.count; ++i) {
        AddBoosterToBoard event;
        event.BoosterName = event.BoosterConst = use.booster.Booster().Key();
        event.OnReplaceBlock =
            Delegate(this, isFromAdvert ? &Self::ShowAdsRewardedBoardBoosterEffect : &Self::ShowBoardBoosterEffect);
        event.OnComplete = Delegate(this, &Self::OnBoosterAdded);
        Services::Event()->Dispatch(event);
    }
}

void PreGameInventoryBoosterUIFlow::OnBoosterAdded() {
    // With three pieces, the first two calls only count down to 1 and the third starts the
    // effects. The check for more than 0 drops calls that come after a failure has reset the
    // count.
    if (numBoosters > 0 && --numBoosters == 0)
        PlayCanvasEffects();
}

static void FlyBoosterTo(MorphBlock &command, BoardController &board, const Action &onComplete,
                         std::string_view effectId) {
    auto *tweener = Norvex::ServiceRef<Norvex::IUserInterfaceService>()->ComponentRegistry().Get<BoardBoosterTweener>(
        UIComponentRegistryKey::PreGameBoosterTweener);
    // If no tweener is registered, the completion is called at once, so that the replacement does
    // not wait for a flight that will not happen.
    if (tweener)
        tweener->Play(command, board, onComplete, effectId);
    else
        onComplete();
}

void PreGameInventoryBoosterUIFlow::ShowBoardBoosterEffect(MorphBlock &command, BoardController &board,
                                                           const Action &onComplete) {
    command.options.animIn = boosterSpawnParameter.Get();
    FlyBoosterTo(command, board, onComplete, {});
}

void PreGameInventoryBoosterUIFlow::ShowAdsRewardedBoardBoosterEffect(MorphBlock &command, BoardController &board,
                                                                      const Action &onComplete) {
    FlyBoosterTo(command, board, onComplete, "ads");
}

// --- Effects, one after another ---

int32_t PreGameInventoryBoosterUIFlow::GetBoosterToCanvasEffectType(const TrackableBooster &booster) const {
    // value() throws for a key without an effect, and PlayCanvasEffects catches it. Boosters that
    // come through Add have passed IsCanvasEffect first.
    return WendalPreGameBoosters::BoosterToCanvasEffect(booster.Booster().Key()).value();
}

// Also serves as the callback of the effect it starts. With two effects queued it is entered three
// times, and the third call finishes the flow.
void PreGameInventoryBoosterUIFlow::PlayCanvasEffects() {
    if (canvasEffectsToPlay.empty())
        return OnFinished();
    Use next = canvasEffectsToPlay.front();
    // Removed before the effect starts, so that the callback finds the following one in front.
    canvasEffectsToPlay.pop_front();
    try {
        // Looked up before Use, so that a key without an effect fails before the booster is used.
        const int32_t effect = GetBoosterToCanvasEffectType(next.booster);
        next.booster.Use(canConsume, false);
        Norvex::ServiceRef<Norvex::IUserInterfaceService>()->PlayCanvasEffect(
            effect, Delegate(this, &PreGameInventoryBoosterUIFlow::PlayCanvasEffects), next.count);
    } catch (...) {
        Norvex::CaughtExceptionLogger::Error<PreGameInventoryBoosterUIFlow>();
        // One failed effect ends the flow: the effects still queued are cleared, and the caller
        // gets its callback.
        OnFinished();
    }
}

void PreGameInventoryBoosterUIFlow::OnFinished() {
    canvasEffectsToPlay.clear();
    boosterContainer.clear();
    Norvex::ServiceRef<User>()->ApplyChanges();
    // The member is emptied before the call, so the callback may call Begin again and the new
    // callback is kept.
    std::exchange(onFlowComplete, {})();
}

void PreGameTimedBoostersUIFlow::Begin(Action onComplete, std::string) {
    const Wallet::Boosters &owned = Norvex::ServiceRef<User>()->GetComponent<Inventory>()->Boosters();
    // The counterpart of the test in ProcessBoosters: the same timed boosters, but those without
    // an effect of their own. Checks for null first, as the inventory may lack the name.
    const auto isTimedForBoard = [&](const std::string &name) {
        return owned[name] && DefaultTimedModifier::CountsForNewLevel(*owned[name]) &&
               !WendalPreGameBoosters::IsCanvasEffect(name);
    };
    // One shared effect stands for all the timed boosters, however many there are. If there are
    // none, the flow completes within this call.
    if (std::ranges::any_of(Boosters::PreGameBoosters(), isTimedForBoard))
        Norvex::ServiceRef<Norvex::IUserInterfaceService>()->PlayCanvasEffect(
            WendalCanvasEffectType::TIMED_BOOSTERS_PREGAME, std::move(onComplete));
    else
        onComplete();
}

}
