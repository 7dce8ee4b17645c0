/*
 * Runs one timed side event for the player, from waiting for its trigger through its stages to the
 * payment of its last rewards. Initialize restores the saved win count and sets up the optional
 * components, and Activate stores the start time from which the end is reckoned. While the player
 * is at the stages, the progress coordinator reports scores to OnUpdateScore, which updates the
 * win count, the last result and the figures for the progress display. Rewards are looked up in a
 * cache built from the definition, so CacheTierRewards has to run again before a claim shows
 * there. A check on the second ticker ends an expired event, and Dispose undoes the registrations.
 */
#include "Game/LiveEvents/SideContent/FlexibleSideContentGemModel.h"

#include "Game/EventKit/Coordinators/ProgressCoordinatorIds.h"
#include "Game/EventKit/Coordinators/ProgressCoordinatorSelectorComponent.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/EventKit/Gem/GemUtil.h"
#include "Game/EventKit/Popups/EventsInPopups.h"
#include "Game/Flow/Greeting.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentLevelProgression.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentTrackingComponent.h"
#include "Game/Rewards/Tables/NestedPayoutUtil.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/LastHeardTime.h"
#include "Foundation/TimeLeft.h"

#include <algorithm>

namespace Tarrowby {

using namespace Norvex;

// One id serves both as the key in the stored Scores and as the id given to the coordinator
// selector, so what is counted and what is restored stay the same score.
static const std::string levelWinScore(ProgressCoordinatorIds::LEVEL_WIN);
static constexpr std::string_view lostStageKey = "lostStage";
// The wait after a failed final claim before TerminateEvent may try again.
static constexpr float secondsToNextClaim = 10;

// --- Lifecycle ---

void FlexibleSideContentGemModel::InitializeComponents() {
    // The exchange sets the flag before the base call, so a repeated or nested call does nothing.
    if (!std::exchange(initializedComponents, true))
        AbstractGemModel::InitializeComponents();
}

// The base class takes the user event on each call, but the setup below runs only once. The saved
// win count and loss are restored first, and the activation check comes last, when the components
// and the reward cache are in place.
void FlexibleSideContentGemModel::Initialize(UserEvent userEvent) {
    AbstractGemModel::Initialize(std::move(userEvent));
    if (initialized)
        return TypedLogger().Warn(
            "FlexibleSideContentGemModel.Initialize() called multiple times. Skipping re-initialization.");
    // CustomData reads the definition at each call, so one copy is taken here and handed to the
    // setup methods.
    const FlexibleSideContentCustomData data = CustomData();
    if (IsRunning()) {
        // Only a running event takes over stored progress; otherwise the count stays at 0. Of the
        // last result only a loss is saved, so a win not yet shown comes back as None.
        currentWinCount = StoredWinCount();
        if (GetStateData<bool>(lostStageKey, false))
            currentlevelProgressState = LevelProgressState::Lose;
    }
    OnGemUserEventSet();
    if (!data.DynamicAssetBundles.empty())
        SetUpBundles(data);
    if (!data.LevelPool.empty())
        SetUpLevelPool(data);
    CacheTierRewards();
    // The ticker holds on to this model until Dispose leaves it with the same object and method.
    SecondTicker::Follow({this, &FlexibleSideContentGemModel::CheckTimeRemaining});
    WhenTimeIsKnown(Delegate(this, &FlexibleSideContentGemModel::SettleStart));
    initialized = true;
    // Catches up on an activation that is missing because the game was closed, or the servers' answer was lost.
    if (GemUserEvent()->State == GemUserEventState::InProgress && StartTime() == 0)
        Activate();
    else if (IsRunning())
        JoinWorlds();
}

// The event may become ready only after the model was made, so this also sets up its triggers.
void FlexibleSideContentGemModel::OnGemUserEventSet() {
    // A trigger only matters while the event waits to start. The second condition keeps a later
    // call from setting up the same component again.
    if (GemUserEvent()->State != GemUserEventState::Ready || eventTriggerComponent)
        return;
    if (const FlexibleSideContentCustomData data = CustomData(); !data.Triggers.empty())
        SetUpTriggers(data);
}

void FlexibleSideContentGemModel::SetUpTriggers(const FlexibleSideContentCustomData &data) {
    eventTriggerComponent = GetComponent<EventTriggerComponent>();
    if (!eventTriggerComponent)
        return TypedLogger().Warn("EventTriggerComponent not found on {0}. Trigger-based activation will not work.",
                                  Name());
    std::vector<TriggerCondition> conditions;
    for (const FlexibleSideContentTrigger &trigger : data.Triggers)
        conditions.push_back({trigger.Type, trigger.Point});
    eventTriggerComponent->Initialize(conditions);
    // Set only when the component was found, so UsesTriggerActivation stays false for an event
    // whose definition has triggers but whose component is missing.
    usesTriggerActivation = true;
    TypedLogger().Debug("Initialized {0} streak triggers", conditions.size());
}

void FlexibleSideContentGemModel::SetUpBundles(const FlexibleSideContentCustomData &data) {
    bundleComponent = GetComponent<DynamicAssetBundleComponent>();
    // Without the component AreDynamicAssetBundlesReady returns true, so the event can still
    // become active. With it, IsActive stays false until the bundles are ready.
    if (!bundleComponent)
        return TypedLogger().Warn(
            "DynamicAssetBundleComponent not found on {0}. Dynamic asset bundles will not be loaded.", Name());
    bundleComponent->Initialize(data.DynamicAssetBundles);
    bundleComponent->TryDownloadAll(
        {this, [this](bool isReady) {
             if (isReady)
                 TypedLogger().Debug("[FlexibleSideContentGemModel] Dynamic asset bundles ready.");
             else
                 TypedLogger().Warn(
                     "[FlexibleSideContentGemModel] Dynamic asset bundle download failed; event may not activate.");
         }});
}

void FlexibleSideContentGemModel::SetUpLevelPool(const FlexibleSideContentCustomData &data) {
    levelPoolComponent = GetComponent<RandomLevelPoolComponent>();
    if (levelPoolComponent)
        levelPoolComponent->Initialize(data.LevelPool);
    else
        TypedLogger().Warn("RandomLevelPoolComponent not found on {0}. Level pool will not be available.", Name());
}

// Stores the start time and round before registering with the worlds, calling the base class and
// tracking, so each of them finds the values of the new round. The first activation raises the
// round from 0 to 1.
void FlexibleSideContentGemModel::Activate() {
    // The event is starting, so there is no streak left to wait for. The component is kept,
    // because the header's streak getters still ask it.
    if (eventTriggerComponent)
        eventTriggerComponent->StopTracking();
    // Takes the later of the two times, since the device's clock may be behind.
    SetStartTime(std::max(ServersTime::Now().UnixMilliseconds(), LastHeardTime::Now()));
    // Remembered until SettleStart, which applies its correction only to a start time taken
    // without the servers' time.
    isStartEarly = !ServersTime::IsKnown();
    SetCurrentRound(CurrentRound() + 1);
    JoinWorlds();
    AbstractGemModel::Activate();
    if (auto *tracking = GetComponent<FlexibleSideContentTrackingComponent>())
        tracking->Activate(*this);
}

// Corrects the start time once the servers' time is known. The state holds milliseconds but
// SettledStart works in seconds, hence the division and the multiplication.
void FlexibleSideContentGemModel::SettleStart(TimeSpan ahead) {
    const int64_t start = StartTime() / 1000;
    // The exchange clears the flag, so the difference is passed on at most once for each early
    // start; otherwise a zero span is passed.
    const int64_t settled = SettledStart(start, std::exchange(isStartEarly, false) ? ahead : TimeSpan());
    // Comparing in seconds keeps the milliseconds of an unchanged start: 5,400 becomes 5, and if 5
    // comes back, nothing is written and 5,400 remains.
    if (settled != start)
        SetStartTime(settled * 1000);
}

// Takes over stages that were won on another device.
void FlexibleSideContentGemModel::Refresh() {
    AbstractGemModel::Refresh();
    if (!IsRunning())
        return;
    JoinWorlds();
    // While the player is at this event's stages, OnUpdateScore keeps the count, and taking the
    // stored one here would bypass its win and loss handling.
    if (StoredWinCount() == currentWinCount || FlexibleSideContentLevelProgression::CurrentGemModel() == this)
        return;
    currentWinCount = StoredWinCount();
    CacheTierRewards();
}

// Reads without adding an entry; missing scores or a missing id count as 0 wins.
int32_t FlexibleSideContentGemModel::StoredWinCount() const {
    const int32_t *wins = GemUserEvent()->Scores ? GemUserEvent()->Scores->Find(levelWinScore) : nullptr;
    return wins ? *wins : 0;
}

bool FlexibleSideContentGemModel::IsActive() const {
    // A start time of 0 means that Activate has not run yet, so such an event isn't active
    // whatever the base class says.
    return AbstractGemModel::IsActive() && StartTime() > 0 && AreDynamicAssetBundlesReady();
}

// Joins the event id and the theme's bundle, so the same event with another theme gets another id:
// "bakery" with the bundle "moon" gives "bakery_moon".
std::string FlexibleSideContentGemModel::AlternateID() const { return GemUserEvent()->Id + "_" + ThemeBundleName(); }

int64_t FlexibleSideContentGemModel::TimeLeft() const { return MillisecondsLeft(EndTime()); }

std::shared_ptr<ILevelProgression> FlexibleSideContentGemModel::CreateProgression() {
    return std::make_shared<FlexibleSideContentLevelProgression>(*this);
}

// Called from Initialize, Activate and Refresh, so RegisterModel has to accept a model that it
// already knows. Without the service nothing happens.
void FlexibleSideContentGemModel::JoinWorlds() {
    if (const ServiceRef<IFlexibleSideContentTransitionFlowService> worlds; worlds)
        worlds->RegisterModel(*this);
}
void FlexibleSideContentGemModel::LeaveWorlds() {
    if (const ServiceRef<IFlexibleSideContentTransitionFlowService> worlds; worlds)
        worlds->UnRegisterModel(*this);
}

// Ends the event when its time is over, even if its badge never appears. Waits while the player is at the event's
// stages or popups, which lead him out first.
void FlexibleSideContentGemModel::CheckTimeRemaining() {
    // The start time must be checked before IsEnded: with a start of 0 the end time would be just
    // the duration, a moment in 1970, and the event would end at once.
    if (IsRunning() && StartTime() > 0 && IsEnded() && FlexibleSideContentLevelProgression::CurrentGemModel() != this &&
        !EventsInPopups::Has(Id()))
        TerminateEvent();
}

void FlexibleSideContentGemModel::TerminateEvent() {
    // The ticker comes back each second while a claim is under way; the flag keeps it from sending
    // a second one.
    if (isClaimingLastRewards)
        return;
    // An event that isn't running has nothing to claim here and goes straight to FinishEvent. With
    // 5 wins and rewards at 3, 5 and 8, of which 3 is claimed, only "5" is left to claim.
    const std::vector<std::string> unclaimed = IsRunning() ? UnclaimedTiers() : std::vector<std::string>();
    if (unclaimed.empty())
        return FinishEvent();
    isClaimingLastRewards = true;
    const Action finish(this, [this] {
        Greeting::GoOn();
        FinishEvent();
    });
    // Runs when the claim fails. If none of the unclaimed tiers is still available for payment,
    // waiting would gain nothing, so the event ends. The tiers are worked out anew, since their
    // claimed marks may have changed meanwhile.
    const Action finishUnlessDue(this, [this, finish] {
        const std::vector<std::string> due = GemUtil::GetAvailableRewardIds(GemUserEvent().get());
        if (std::ranges::none_of(UnclaimedTiers(), [&](const auto &tier) { return std::ranges::count(due, tier) > 0; }))
            return finish();
        // The claim has failed, because of a full disk, for example, and is repeated later. The event ends once the
        // rewards are paid.
        Services::Async()->AfterDelay(secondsToNextClaim, {this, [this] { isClaimingLastRewards = false; }});
    });
    Client().ClaimReward({this, unclaimed}, finish, finishUnlessDue);
}

void FlexibleSideContentGemModel::FinishEvent() {
    // Cleared here as well, since a successful claim comes straight to this method without passing
    // the delay.
    isClaimingLastRewards = false;
    if (usesTriggerActivation && eventTriggerComponent)
        eventTriggerComponent->StopTracking();
    if (auto *tracking = GetComponent<FlexibleSideContentTrackingComponent>()) {
        tracking->ResetLastUpdateEvent();
        // The state applies to this one report, so it is set before Complete and reset afterwards.
        tracking->SetTrackingState("END");
        tracking->Complete(*this);
        tracking->ResetTrackingState();
    }
    // TerminateEvent may be called for an event that is already Rewarded, and then the state is
    // not moved again.
    if (GemUserEvent()->State != GemUserEventState::Rewarded)
        MoveTo(GemUserEventState::Rewarded, "FlexibleSideContentGemModel TerminateEvent Fail");
}

void FlexibleSideContentGemModel::Dispose() {
    SecondTicker::Leave({this, &FlexibleSideContentGemModel::CheckTimeRemaining});
    LeaveWorlds();
    UnRegisterLevelWinProgressCoordinator();
    cachedThemeData = nullptr;
    tierRewards.clear();
    sortedTierKeys.clear();
    // The member is emptied before the component is stopped, so the getters see no trigger from
    // then on and a repeated Dispose skips this step. The bundles below are handled the same way.
    if (const auto trigger = std::exchange(eventTriggerComponent, nullptr))
        trigger->StopTracking();
    if (const auto bundles = std::exchange(bundleComponent, nullptr))
        bundles->Cleanup();
    AbstractGemModel::Dispose();
}

// A template has no event, and so nothing to dispose of.
void FlexibleSideContentGemModel::OnDestroyed() {
    if (GemUserEvent())
        Dispose();
    AbstractGemModel::OnDestroyed();
}

// --- Stages ---

void FlexibleSideContentGemModel::RegisterLevelWinProgressCoordinator() {
    auto *selector = GetComponent<ProgressCoordinatorSelectorComponent>();
    if (!selector)
        return;
    selector->SetProgressCoordinatorData(
        levelWinScore, *CreateProgressCoordinatorDataContext(levelWinScore, ProgressCoordinatorConfig()));
    int32_t score = 0;
    if (const auto &scores = GemUserEvent()->Scores)
        score = (*scores)[levelWinScore];
    selector->SubscribeToScoreUpdates(levelWinScore, score,
                                      Delegate(this, &FlexibleSideContentGemModel::OnUpdateScore));
}

void FlexibleSideContentGemModel::UnRegisterLevelWinProgressCoordinator() {
    if (auto *selector = GetComponent<ProgressCoordinatorSelectorComponent>())
        selector->UnsubscribeFromScoreUpdates();
}

void FlexibleSideContentGemModel::UpdateScore(const std::string &progressCoordinatorId, int32_t score) {
    Client().UpdateScore({this, progressCoordinatorId, score}, {},
                         {this, [this] { TypedLogger().Info("FlexibleSideContentGemModel OnUpdateScore Fail"); }});
}

// Receives the new total, not the number of wins added. A higher total is a win; an equal or lower
// one counts as a loss, and it too becomes the current count.
void FlexibleSideContentGemModel::OnUpdateScore(int32_t score) {
    UpdateScore(levelWinScore, score);
    if (score > currentWinCount) {
        preWinCount = currentWinCount;
        SetLevelProgressState(LevelProgressState::Win);
        // Must run before currentWinCount changes, as it needs the old count. With tiers 3 and 8
        // and a win from 4 to 5, it gives progress 1 of 5, and GetProgressTarget then returns 5 +
        // 1 - 4 = 2.
        if (!FindSegment(currentWinCount, preProgress, preTarget)) {
            // No reward lies ahead, so the old win count itself stands as the progress, with a
            // target of 1.
            preProgress = currentWinCount;
            preTarget = 1;
        }
    } else {
        SetLevelProgressState(LevelProgressState::Lose);
    }
    currentWinCount = score;
    if (auto *tracking = GetComponent<FlexibleSideContentTrackingComponent>())
        tracking->Progress(*this);
}

void FlexibleSideContentGemModel::SetLevelProgressState(LevelProgressState state) {
    // Must be assigned before the comparison, because HasLostProgress reads this field. State data
    // is written only when the loss flag changes, so going from None to Win saves nothing.
    currentlevelProgressState = state;
    if (GetStateData<bool>(lostStageKey, false) != HasLostProgress())
        SetStateData(lostStageKey, HasLostProgress());
}

// Clears the counters, the stored score and the level history, then restarts the counting.
void FlexibleSideContentGemModel::ResetProgression() {
    SetLevelProgressState(LevelProgressState::None);
    preProgress = currentWinCount = preWinCount = preTarget = 0;
    UpdateScore(levelWinScore, 0);
    // The score in memory is zeroed directly, because RegisterLevelWinProgressCoordinator reads it
    // a few lines below and would otherwise start from the old count.
    if (const auto &scores = GemUserEvent()->Scores)
        (*scores)[levelWinScore] = 0;
    // The subscription was given its starting score when it was made, so it is renewed to count
    // from 0.
    UnRegisterLevelWinProgressCoordinator();
    RegisterLevelWinProgressCoordinator();
    CacheTierRewards();
    ResetLevelPoolHistory();
}

// --- Rewards ---

static bool IsRewardClaimed(const Kelvane::GemSdk::GemUserEvent &event, std::string_view id) {
    const auto *reward = event.Rewards ? event.Rewards->Find(id) : nullptr;
    return reward && reward->Claimed;
}

// Collects the rewards that are still unclaimed. Claimed ones are left out, which is why
// DoesTierHasReward turns false for them after a rebuild.
void FlexibleSideContentGemModel::CacheTierRewards() {
    tierRewards.clear();
    const auto &event = GemUserEvent()->Event;
    if (event && event->Rewards) {
        for (const auto &[id, reward] : *event->Rewards) {
            if (IsRewardClaimed(*GemUserEvent(), id))
                continue;
            // The entry is added even when the reward has no items, so GetRewardsForTier returns
            // an empty list for it rather than null.
            RewardList &rewards = tierRewards.emplace_back(id, RewardList()).second;
            if (reward.Items)
                for (const auto &[key, quantity] : *reward.Items)
                    rewards.emplace_back(key, quantity);
        }
    }
    RebuildSortedTierKeys();
}

// Has to follow each change of tierRewards, since FindSegment and UnclaimedTiers go by these keys
// alone. A reward whose id isn't a number can still be looked up by its id, but takes no part in
// progress.
void FlexibleSideContentGemModel::RebuildSortedTierKeys() {
    sortedTierKeys.clear();
    for (const auto &[id, rewards] : tierRewards) {
        if (const auto key = TryParse<int32_t>(id))
            sortedTierKeys.push_back(*key);
        else
            TypedLogger().Warn("[FlexibleSideContentGemModel] Reward key '{0}' is not a valid integer.", id);
    }
    // Sorted as numbers, because as text "10" would come before "9".
    std::ranges::sort(sortedTierKeys);
}

// The pointer leads into tierRewards and is invalid after the next CacheTierRewards or Dispose.
const FlexibleSideContentGemModel::RewardList *
FlexibleSideContentGemModel::GetRewardsForTier(const std::string &tierKey) const {
    const auto found = std::ranges::find(tierRewards, tierKey, &std::pair<std::string, RewardList>::first);
    return found == tierRewards.end() ? nullptr : &found->second;
}

FlexibleSideContentGemModel::RewardList
FlexibleSideContentGemModel::GetExpandedRewardsForTier(const std::string &tierKey) const {
    const RewardList *rewards = GetRewardsForTier(tierKey);
    // The seed is made for this tier's key, and a tier without cached rewards gives an empty list.
    return rewards ? NestedPayoutUtil::ExpandRewards(*rewards, RewardSeed({tierKey})) : RewardList();
}

// Walks the ascending keys to the first one above winCount. With keys 3 and 8, 4 wins give
// progress 1 and target 5, while exactly 3 wins give 0 of 5, as a reached tier opens the next
// segment. When it returns false, both outputs are untouched and the caller must fill them.
bool FlexibleSideContentGemModel::FindSegment(int32_t winCount, int32_t &progress, int32_t &target) const {
    int32_t reached = 0;
    for (const int32_t key : sortedTierKeys) {
        if (key > winCount) {
            target = key - reached;
            progress = winCount - reached;
            return true;
        }
        reached = key;
    }
    return false;
}

void FlexibleSideContentGemModel::GetCurrentProgressToNextReward(int32_t &progress, int32_t &target) const {
    if (!FindSegment(currentWinCount, progress, target)) {
        progress = 0;
        target = 1;
    }
}

// Lists the tiers in ascending order. The claimed mark is checked again here, because the cache
// may be older than the latest claim.
std::vector<std::string> FlexibleSideContentGemModel::UnclaimedTiers() const {
    std::vector<std::string> unclaimed;
    for (const int32_t key : sortedTierKeys)
        if (key <= currentWinCount && !IsRewardClaimed(*GemUserEvent(), ToText(key)))
            unclaimed.push_back(ToText(key));
    return unclaimed;
}

std::string FlexibleSideContentGemModel::GetUnclaimedTier() const {
    const std::vector<std::string> unclaimed = UnclaimedTiers();
    return unclaimed.empty() ? "" : unclaimed.front();
}

void FlexibleSideContentGemModel::ClaimTierReward(const std::string &tierKey, Action success, Action fail) {
    // GetUnclaimedTier returns an empty key when nothing is left, so that result can be passed in
    // directly; fail is then called at once, without a request.
    if (tierKey.empty())
        return fail();
    Client().ClaimReward({this, {tierKey}},
                         {this,
                          [this, success] {
                              // The claim is tracked before the caller's callback, which may go on
                              // to change the event's state.
                              OnRewardClaimed();
                              success();
                          }},
                         std::move(fail));
}

void FlexibleSideContentGemModel::OnRewardClaimed() {
    auto *tracking = GetComponent<FlexibleSideContentTrackingComponent>();
    if (!tracking)
        return;
    tracking->ResetLastUpdateEvent();
    // Marks only this one progress report as a claim; without the reset, later reports would carry
    // the same state.
    tracking->SetTrackingState("CLAIM");
    tracking->Progress(*this);
    tracking->ResetTrackingState();
}

// --- Theme ---

DynamicAssetBundleComponent *FlexibleSideContentGemModel::BundlesForTheme(const std::string &bundleName,
                                                                          const std::string &guid) const {
    if (!bundleComponent)
        TypedLogger().Warn("[FlexibleSideContentGemModel] DynamicAssetBundleComponent not present - cannot load asset "
                           "'{0}' from bundle '{1}'",
                           guid, bundleName);
    return bundleComponent.Get();
}

// A cached theme is handed over at once, before this method returns, so callers can't count on the
// callback coming later.
void FlexibleSideContentGemModel::LoadThemeData(ThemeLoaded onComplete) {
    if (cachedThemeData)
        return onComplete(cachedThemeData.Get());
    LoadThemeAssetFromBundle<FlexibleSideContentThemeData>(
        ThemeBundleName(), ConfigData<std::string>(FlexibleSideContentConstants::THEME_ASSET_GUID, ""),
        {this, [this, onComplete](FlexibleSideContentThemeData *theme) {
             // Only a loaded theme is kept, so after a failure the next call tries again. It is
             // stored before the callback runs, so ThemeData already returns it there.
             if (theme)
                 cachedThemeData = theme;
             onComplete(theme);
         }});
}

// --- Level pool and bundles ---

std::string FlexibleSideContentGemModel::GetRandomLevelFromTier(std::string_view tierKey) const {
    return levelPoolComponent ? levelPoolComponent->GetRandomLevelFromTier(tierKey) : "";
}
void FlexibleSideContentGemModel::MarkLevelAsPlayed(const std::string &levelName) {
    if (levelPoolComponent)
        levelPoolComponent->MarkLevelAsPlayed(levelName);
}
// Without the pool there are no tiers, so MaxAvailableTiers is 0 and HasReachedLastTier is true
// from the first stage on.
std::vector<std::string> FlexibleSideContentGemModel::GetAvailableTiers() const {
    return levelPoolComponent ? levelPoolComponent->GetTierKeys() : std::vector<std::string>();
}
int32_t FlexibleSideContentGemModel::GetUnplayedCountInTier(std::string_view tierKey) const {
    return levelPoolComponent ? levelPoolComponent->GetUnplayedCountInTier(tierKey) : 0;
}
std::vector<std::string> FlexibleSideContentGemModel::GetLevelsInTier(std::string_view tierKey) const {
    return levelPoolComponent ? levelPoolComponent->GetLevelsInTier(tierKey) : std::vector<std::string>();
}
// Also called by ResetProgression, so a player who is led back to the first stage begins with a
// fresh history.
void FlexibleSideContentGemModel::ResetLevelPoolHistory() {
    if (levelPoolComponent)
        levelPoolComponent->ResetHistory();
}
std::vector<std::string> FlexibleSideContentGemModel::GetDynamicAssetBundleNames() const {
    return bundleComponent ? bundleComponent->GetBundleNames() : std::vector<std::string>();
}

// Declares the settings and their types for the definition. They have to agree with the types used
// for reading: Duration, for one, reads an int64_t.
void FlexibleSideContentGemModel::Describe(TypeDescription<FlexibleSideContentGemModel> type) {
    type.Base<AbstractGemModel>().Mark(
        EventSettings()
            .Reads<FlexibleSideContentCustomData>()
            .Has<std::string>("theme_asset_guid", "theme_bundle")
            .Has<bool>("allowRetries")
            .Has<Dictionary>("progressCoordinatorConfig", ProgressCoordinatorSettings())
            .Has<int64_t>("duration")
            .Has<List>("levelPool", EventSettings().Has<std::string>("stageKey").Has<List>("levels")));
}
DESCRIBED_TYPE(FlexibleSideContentGemModel, "Tarrowby.FlexibleSideContentGemModel")

}
