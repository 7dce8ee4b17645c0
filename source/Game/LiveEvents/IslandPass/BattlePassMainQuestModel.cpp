/*
 * Runs a season of the pass: won levels give items, items reach tiers, and tiers hold rewards on a
 * regular and a paid track. OnLevelWin stores the new items and leaves a view event with the same
 * numbers, from which the map's badge later shows the gain. ClaimReward checks a tier, stores the
 * claim and then pays it. Purchase and PurchaseComplete open the paid track and tell listeners
 * through onPurchaseComplete. Activate starts a season by clearing claims, items and timestamps,
 * while Initialize only rebuilds what isn't stored.
 */
#include "Game/LiveEvents/IslandPass/BattlePassMainQuestModel.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Airships/IAirshipService.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/EventKit/Quests/PaidSeasons.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Rewards/ShownRewards.h"
#include "Game/Store/IPurchaseService.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Store/StoreItem.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/TimeLeft.h"
#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

using namespace Norvex;

// --- A season ---

void BattlePassMainQuestModel::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                          QuestModelManager &questModelManager) {
    BaseTBQuestModel::Initialize(id, questManager, questModelManager);
    canShowProgress = true;
    LastRewardAirshipId.clear();
    PPLastShownTimeStamp = 0;
    if (BattlePassViewUIFlow *views = ViewFlow()) {
        views->Initialize(this);
        // Progress events that are still waiting would otherwise be shown again by the badge.
        views->ClearAllViewEvents();
    }
    trackController = GetComponent<ProgressRewardTracksController>();
    BuildTracks();
    OpenIfPaid();
}
void BattlePassMainQuestModel::OpenIfPaid() {
    // The callback tells open popups and elements that the paid track is unlocked.
    PaidSeasons::GoOn(*this, {this, [this] { onPurchaseComplete.Raise(true); }});
}
// Unlocks the paid track if the new state contains a paid pass.
void BattlePassMainQuestModel::OnFinishUserStateChangeEvent() {
    BaseTBQuestModel::OnFinishUserStateChangeEvent();
    OpenIfPaid();
}
void BattlePassMainQuestModel::BuildTracks() {
    // AddAirShipReward only appends, so without this a second build, as in Activate, could list
    // the same airship twice.
    airshipRewards.clear();
    if (trackController)
        trackController->Initialize(*this, ConfigData<List>("progressTrack", List(nullptr)),
                                    ConfigData<Dictionary>("rewardTracks", Dictionary()),
                                    std::string(SEASONAL_QUEST_ITEM), std::string(SEASON_PASS_TOKEN));
}
void BattlePassMainQuestModel::Activate() {
    StateObject().Remove(DATA_PATH);
    BaseTBQuestModel::Activate();
    ResetEvent();
    // Has to follow ResetEvent, which sets the pass token to 0.
    PaidSeasons::Open(*this);
    // Built again, since an airship that the player has won in the last season is now replaced by another reward.
    BuildTracks();
}
void BattlePassMainQuestModel::ResetEvent() {
    ClearAllClaimedReward();
    if (BattlePassViewUIFlow *views = ViewFlow())
        views->ClearAllViewEvents();
    SetSeasonalQuestItems(0);
    SetSeasonalPassToken(0);
    // Zero means that it hasn't happened yet, so the guide, the first session and the first login
    // of the day count anew in the new season.
    for (const std::string_view name : {"ftue_timestamp", "todayTS", "firstSeenAt"})
        SetStateData(name, 0);
}
void BattlePassMainQuestModel::RefreshLastProgress() {
    BaseTBQuestModel::RefreshLastProgress();
    // Both flags describe the last win. Until OnLevelWin sets canShowProgress again,
    // ShowShowProgress answers false.
    hasRankedUp = false;
    canShowProgress = false;
}
void BattlePassMainQuestModel::AddEventListeners() {
    BaseTBQuestModel::AddEventListeners();
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &BattlePassMainQuestModel::OnLevelWin);
    handlers.Add<UnawaitedItemGranted>(this, &BattlePassMainQuestModel::OnUnawaitedItemGranted);
}

bool BattlePassMainQuestModel::IsActive() const {
    // The feature and the age check are always needed. Beyond that, a season that is over stays
    // active as long as a reward is unclaimed, so that the player can still collect it.
    return FeatureServiceReady() && IsUnderAgeSafe() &&
           (State() == QuestModelState::RewardsGranted || BaseTBQuestModel::IsActive() ||
            (HasEnded() && HasUnclaimedReward()));
}
bool BattlePassMainQuestModel::HasEnded() const {
    return State() == QuestModelState::Completed || State() == QuestModelState::Expired;
}
bool BattlePassMainQuestModel::IsUnderAgeSafe() const {
    // Only a player who is known to be under age is kept out. An unknown age passes, and
    // underAgeSafe lets everybody in.
    return ConfigData<bool>("underAgeSafe", false) || !IAgeGateService::IsKnownToBeUnderAge();
}

// --- Items from won levels ---

Dictionary BattlePassMainQuestModel::GetTaskConfigData(int32_t difficulty) const {
    const List tasks = ConfigData<List>("tasks", List());
    // The difficulty is used as the index into the tasks. An index outside the list, or an entry
    // that isn't a dictionary, gives an empty dictionary, which ItemsForPresentLevel turns into 0
    // items.
    const bool has = difficulty >= 0 && difficulty < int32_t(tasks.Count()) && tasks[size_t(difficulty)].IsDictionary();
    return has ? tasks[size_t(difficulty)].AsDictionary() : Dictionary();
}
int32_t BattlePassMainQuestModel::ItemsForPresentLevel() const {
    const Dictionary task = GetTaskConfigData(levelDataPayload->DifficultyIndicator());
    return Lenient<int32_t>(DictionaryAt(task, "r1"), "amount").value_or(0);
}

bool BattlePassMainQuestModel::CanMakeProgressOnLevelWin() const {
    // With full progress this stays true while the badge still has granted items to show.
    return !HasEnded() && (SeasonalQuestItems() < MaxProgress() || GrantedSeasonalQuestItems() >= 1) &&
           BaseTBQuestModel::CanMakeProgressOnLevelWin();
}
int32_t BattlePassMainQuestModel::BadgeTokenCount() const {
    // Items already won but not yet shown go before the forecast for the present level.
    if (const int32_t granted = GrantedSeasonalQuestItems(); granted > 0)
        return granted;
    const int32_t items = ItemsForPresentLevel();
    const int32_t room = MaxProgress() - SeasonalQuestItems();
    // Cuts the forecast to what still fits: with 98 of 100 items and a level worth 5, the badge
    // shows 2. At 100 of 100 there is no room and the full 5 are returned.
    return items > room && room > 0 ? room : items;
}

void BattlePassMainQuestModel::OnLevelWin() {
    if (!CanMakeProgressOnLevelWin())
        return;
    const int32_t before = SeasonalQuestItems();
    // Never more than what is missing: with 95 of 100 items and a level worth 10, granted is 5 and
    // progress 100. With full progress granted is 0.
    const int32_t granted = std::min(ItemsForPresentLevel(), std::max(0, MaxProgress() - before));
    const int32_t progress = std::min(granted + before, MaxProgress());
    // The tier before the win, computed from the same capped numbers as the new one, so that the
    // difference is the number of tiers gained.
    const int32_t oldTier = GetTierFromProgress(progress - granted, true);
    const int32_t newTier = GetTierFromProgress(progress, true);
    if (BattlePassViewUIFlow *views = ViewFlow()) {
        const auto event = std::make_shared<BattlePassViewProgressEvent>();
        event->GrantedProgress = granted;
        event->CurrentProgress = progress;
        // CurrentProgress is the value after the win, but CurrentTier the tier before it. A win
        // that leads from tier 3 to tier 5 gives CurrentTier 3 and GrantedTier 2, and the badge
        // can go through the steps in between.
        event->GrantedTier = newTier - oldTier;
        event->CurrentTier = oldTier;
        views->AddViewEvent(event);
    }
    if (granted > 0) {
        // The items are stored here directly. The event below only tells others about them, with
        // SHOW_REWARDS off.
        SetSeasonalQuestItems(before + granted);
        RewardGrantedEvent event;
        event.Reward = std::make_shared<RewardModel>(std::string(SEASONAL_QUEST_ITEM), granted,
                                                     Dictionary{{RewardModelUtil::SHOW_REWARDS, false}});
        event.Source = this;
        Services::Event()->Dispatch(event);
        // One win can pass several tiers, and each is reported by itself: from tier 3 to 5, first
        // 4 and then 5.
        for (int32_t tier = oldTier + 1; tier <= newTier; ++tier)
            RankedUp(tier);
    }
    // Comes after the new item count is stored, so that the check sees it. It runs even if nothing
    // was granted.
    ServiceRef<QuestStateController>()->Check();
    if (const ServiceRef<IEventTrackingController> tracking; tracking)
        tracking->TrackProgress();
    canShowProgress = true;
}

// Reports to analytics that a reward can now be claimed. Its id names the track and the tier.
static void TellOfReward(std::string itemId) {
    RewardReceivedEvent event;
    event.ItemID = std::move(itemId);
    Services::Event()->Dispatch(event);
}
void BattlePassMainQuestModel::RankedUp(int32_t tier) {
    hasRankedUp = true;
    // RewardTrackAt returns null past the last track, which ends the loop. A track reports the
    // tier only if it lists it as available, for example as "id_4" for tier 4.
    for (int32_t index = 0; const IRewardTrack *track = RewardTrackAt(index); ++index)
        if (std::ranges::count(track->TrackTierAvailableForReward(), tier))
            TellOfReward(Format("{0}_{1}", track->Id(), tier));
}

// --- Tiers ---

const IRewardTrack *BattlePassMainQuestModel::RewardTrackAt(int32_t trackIndex) const {
    // Null without a controller and for an index outside the list. The loops over the tracks count
    // on this to stop.
    const bool has = trackController && trackIndex >= 0 && trackIndex < int32_t(trackController->RewardTracks().size());
    return has ? trackController->RewardTracks()[size_t(trackIndex)].get() : nullptr;
}
std::string BattlePassMainQuestModel::GetRewardTrackId(int32_t index) const {
    const List ids = RewardTrackId();
    const bool has = index >= 0 && index < int32_t(ids.Count()) && ids[size_t(index)].IsText();
    return has ? std::string(ids[size_t(index)].AsText()) : "";
}

BattlePassMainQuestModel::TrackTypes BattlePassMainQuestModel::TrackType() const {
    const auto hasTiers = [](const IRewardTrack *track) { return track && !track->Tracks().empty(); };
    // The regular track is tested first, so if neither track has tiers, the result is DeluxeOnly.
    return !hasTiers(RegularRewardTrack()) ? DeluxeOnly : !hasTiers(DeluxeRewardTrack()) ? RegularOnly : Both;
}
std::string BattlePassMainQuestModel::AnalyticsTrackType() const {
    const TrackTypes type = TrackType();
    return type == RegularOnly ? "nonpaid" : type == DeluxeOnly ? "paid" : "both";
}

int32_t BattlePassMainQuestModel::GetTierFromProgress(int32_t progress, bool inclusive) const {
    // The regular track sets the tiers for the whole pass, and the paid one stands in only if
    // there are no regular tiers. Without a track the tier is 0.
    const IRewardTrack *track = TrackType() == DeluxeOnly ? DeluxeRewardTrack() : RegularRewardTrack();
    return track ? track->GetTierFromProgress(progress, track->LastTrack(), inclusive, 0) : 0;
}
int32_t BattlePassMainQuestModel::GetGoalFromTier(int32_t tier) const {
    // Takes the first track that knows the tier, the regular one before the paid one. A missing
    // track counts as -1, like an unknown tier.
    for (const IRewardTrack *track : {RegularRewardTrack(), DeluxeRewardTrack()})
        if (const int32_t goal = track ? track->GetGoalFromTier(tier, 0) : -1; goal != -1)
            return goal;
    return -1;
}
BattlePassMainQuestModel::CurrentTier BattlePassMainQuestModel::GetCurrentTier(int32_t progress, bool inclusive) const {
    const int32_t last = MaxPossibleTier();
    // Without tiers there is nothing to measure against, so the progress is returned whole, with a
    // goal of 0.
    if (last == 0)
        return {.tier = 0, .progress = SafeProgress(), .goal = 0};
    const int32_t tier = GetTierFromProgress(progress, inclusive);
    // Measures the progress within the tier. If tier 3 starts at 30 and tier 4 at 50, a progress
    // of 42 gives 12 of 20. In the last tier the start is that of the tier before: if tier 9 of 10
    // starts at 180 and the maximum is 200, a progress of 200 gives 20 of 20, a full bar instead
    // of 0 of 0.
    const int32_t from = GetGoalFromTier(tier >= last ? tier - 1 : tier);
    const int32_t to = tier < last ? GetGoalFromTier(tier + 1) : MaxProgress();
    return {.tier = tier, .progress = progress - from, .goal = to - from};
}
int32_t BattlePassMainQuestModel::GetTrackIndexFromTier(int32_t tier) const {
    return RegularRewardTrack() ? RegularRewardTrack()->GetTrackIndexFromTier(tier) : -1;
}

// --- Rewards ---

class BattlePassTierRewardContext final : public IRewardSource {
public:
    // Each claim gets a source of its own, so that its rewards can be shown or removed apart from
    // those that the model itself gives for won levels.
    BattlePassTierRewardContext(std::string id, std::optional<std::string> displayName)
        : id(std::move(id)), displayName(std::move(displayName)) {}

    std::optional<std::string> Id() const override { return id; }
    std::optional<std::string> DisplayName() const override { return displayName; }
    std::string Context() const override { return std::string(RewardConstants::Context::FREE); }

private:
    const std::string id;
    const std::optional<std::string> displayName;
};

std::shared_ptr<ITrackTier> BattlePassMainQuestModel::GetTierData(int32_t trackIndex, int32_t tier) const {
    const IRewardTrack *track = RewardTrackAt(trackIndex);
    // The tier is used as the position in the track's list. Anything outside the list gives null,
    // which ClaimReward reports as an error.
    const bool has = track && tier >= 0 && tier < int32_t(track->Tracks().size());
    return has ? track->Tracks()[size_t(tier)] : nullptr;
}

// Tier 4 of track 1 becomes "1_4". Claims are stored under these keys, so with another format the
// claims already made would no longer be found.
static std::string ClaimKey(int32_t trackIndex, int32_t tier) { return Format("{0}_{1}", trackIndex, tier); }

// Pays a tier once. The result tells whether the rewards include a chest, not whether the claim
// worked: it is false for a refused claim and also for a paid one without a chest.
bool BattlePassMainQuestModel::ClaimReward(int32_t trackIndex, int32_t tier) {
    const std::shared_ptr<ITrackTier> data = GetTierData(trackIndex, tier);
    if (!data) {
        Services::GetLogger<BattlePassMainQuestModel>().Error(
            Format("There is no tier {0} in track {1}", tier, trackIndex));
        return false;
    }
    // There is nothing to claim, for example if the popup still shows the tiers of the last season.
    if (HasClaimedReward(trackIndex, tier) || !data->IsEarned() || !data->IsAvailable())
        return false;
    data->Collect();
    // The claim is stored first, so that nothing is paid twice if the game ends in the middle.
    MarkClaimReward(trackIndex, tier);
    if (const std::optional<std::string> airship = TryGetAirship(trackIndex, tier))
        AddRewardedAirship(*airship);
    // Both fields hold the track and tier only while the rewards are paid and shown, and are set
    // back below, so that later rewards aren't counted for this tier.
    RewardTrackTrackingData = data->originalParentTrackId;
    TierTrackingData = tier;
    BattlePassTierRewardContext source(Format("{0}_{1}_{2}", data->originalParentTrackId, AnalyticsTrackType(), tier),
                                       DisplayName());
    Pay(ClaimKey(trackIndex, tier), data->rewards, -1, &source);
    const bool hasChest = RewardFlowDataUtil::HasDrawn(source);
    // The reward popup only opens for chests. Other rewards are removed from it: the pass's popup shows those of tiers,
    // and the badge on the map those of won levels.
    if (const ServiceRef<IRewardFlowManager> shown; shown) {
        hasChest ? shown->ShowPopup({&source}) : shown->RemoveRewards(source);
        shown->RemoveRewards(*static_cast<IRewardSource *>(this));
    }
    RewardTrackTrackingData.clear();
    TierTrackingData = -1;
    // Comes last, when HasClaimedReward already answers true for this tier.
    OnClaimReward(trackIndex, tier);
    return hasChest;
}

bool BattlePassMainQuestModel::HasClaimedReward(int32_t trackIndex, int32_t tier) const {
    // A missing entry counts as not claimed.
    return Lenient<bool>(ClaimedRewardData(), ClaimKey(trackIndex, tier)).value_or(false);
}
void BattlePassMainQuestModel::MarkClaimReward(int32_t trackIndex, int32_t tier) {
    // The key is added to the existing claims and the whole dictionary is stored again, so earlier
    // claims are kept.
    const Dictionary claims = ClaimedRewardData();
    claims.Set(ClaimKey(trackIndex, tier), true);
    SetClaimedRewardData(claims);
}
int32_t BattlePassMainQuestModel::NumUnclaimedRewards() const {
    int32_t count = 0;
    // Goes through the tracks until RewardTrackAt returns null. With tiers 1 to 3 available on
    // track 0, tier 1 claimed there, and tier 1 available on track 1, the count is 3.
    for (int32_t index = 0; const IRewardTrack *track = RewardTrackAt(index); ++index)
        count += int32_t(std::ranges::count_if(track->TrackTierAvailableForReward(),
                                               [&](int32_t tier) { return !HasClaimedReward(index, tier); }));
    return count;
}

// --- When the popup opens by itself ---

bool BattlePassMainQuestModel::ShowShowProgress() {
    // The cheap flags come first, and one of the three reasons is enough.
    return IsActive() && canShowProgress && (ShowOnRankUp() || ShouldShowUnclaimed() || ShouldShowMapIdle());
}
bool BattlePassMainQuestModel::FirstSessionToday() {
    if (ForceOpenOnLogin() != OPEN_ON_FIRST_LOGIN_TODAY)
        return false;
    // Counts whole days of 86400 seconds: a clock at 1,700,000,000 gives day 19675.
    const auto today = int32_t(TimeFormat::NowCached() / 86400);
    if (TimeSince(TodayTimestamp(), today) < 1)
        return false;
    // Asking also marks the day as used, so the answer is true only once a day. Call this only
    // when the popup can really open.
    SetStateData("todayTS", today);
    return true;
}

// --- Progress that the badge has still to show ---

std::shared_ptr<BattlePassViewProgressEvent> BattlePassMainQuestModel::ViewProgressEvent() const {
    return ViewFlow() ? ViewFlow()->FindEvent<BattlePassViewProgressEvent>() : nullptr;
}
std::shared_ptr<ViewEvent> BattlePassMainQuestModel::PeekViewEvent() const {
    return ViewFlow() ? ViewFlow()->PeekEvent() : nullptr;
}
void BattlePassMainQuestModel::RemoveViewEvent(const std::shared_ptr<ViewEvent> &event) {
    if (BattlePassViewUIFlow *views = ViewFlow())
        views->RemoveViewEvent(event);
}
int32_t BattlePassMainQuestModel::GrantedSeasonalQuestItems() const {
    const auto event = ViewProgressEvent();
    // Zero if no win is waiting to be shown.
    return event ? event->GrantedProgress : 0;
}
void BattlePassMainQuestModel::SetGrantedSeasonalQuestItems(int32_t items) {
    // Changes the waiting event itself, so GrantedSeasonalQuestItems returns the new value. A
    // negative count, or no waiting event, changes nothing.
    if (const auto event = ViewProgressEvent(); event && items >= 0)
        event->GrantedProgress = items;
}

// --- First-time guide ---

int64_t BattlePassMainQuestModel::TimeCachedNowInMS() { return TimeFormat::NowCached() * 1000; }
void BattlePassMainQuestModel::MarkFTUEShown() {
    // Keeps the time of the first showing if it is called again.
    if (!FTUEShown())
        SetStateData("ftue_timestamp", TimeFormat::NowCached());
}
void BattlePassMainQuestModel::ClaimFTUEReward() {
    if (FTUEShown())
        return;
    // Marked before the listeners are told, so that a second call, even from one of them, finds
    // the guide already shown.
    MarkFTUEShown();
    onClaimFTUEReward.Raise();
}
bool BattlePassMainQuestModel::FirstSession() {
    // True once per season: the first call stores the time, and ResetEvent sets it back to 0.
    if (FirstSeenAt() != 0)
        return false;
    SetStateData("firstSeenAt", TimeFormat::NowCached());
    return true;
}

// --- Airships among the rewards ---

bool BattlePassMainQuestModel::DoesPlayerOwnAirship(const std::string &airshipId) const {
    const ServiceRef<IAirshipService> airships;
    // Without the service the airship counts as not owned.
    return airships && airships->DoesUserOwnAirship(airshipId);
}
void BattlePassMainQuestModel::AddAirShipReward(int32_t trackIndex, int32_t tier, const std::string &airshipId) {
    airshipRewards.push_back({.track = trackIndex, .tier = tier, .id = airshipId});
}
std::optional<std::string> BattlePassMainQuestModel::TryGetAirship(int32_t trackIndex, int32_t tier) const {
    for (const AirshipReward &reward : airshipRewards)
        if (reward.track == trackIndex && reward.tier == tier)
            return reward.id;
    return std::nullopt;
}
BattlePassMainQuestModel::AirshipReward BattlePassMainQuestModel::GetNextAirshipRewardId() const {
    const AirshipReward *next = nullptr;
    for (const AirshipReward &reward : airshipRewards)
        if (!HasClaimedReward(reward.track, reward.tier) &&
            (!next || std::pair(reward.track, reward.tier) < std::pair(next->track, next->tier)))
            next = &reward;
    return next ? *next : AirshipReward();
}
std::vector<std::string> BattlePassMainQuestModel::GetFirstThreeAirshipRewardIds() const {
    std::vector<std::string> ids;
    // Takes them in the order in which they were added, including those already claimed, and
    // returns fewer if there are fewer than three.
    for (size_t index = 0; index < std::min<size_t>(airshipRewards.size(), 3); ++index)
        ids.push_back(airshipRewards[index].id);
    return ids;
}
void BattlePassMainQuestModel::AddRewardedAirship(const std::string &airshipId) {
    const Dictionary rewarded = RewardedAirships();
    if (rewarded.Has(airshipId))
        return;
    // Only the key matters, as IsAirshipRewardedInThisEvent just asks whether it is there.
    rewarded.Set(airshipId, 1);
    SetStateData("newlyRewardedAirships", rewarded);
}
bool BattlePassMainQuestModel::IsAirshipRewardedInThisEvent(const std::string &airshipId) const {
    return RewardedAirships().Has(airshipId);
}

// --- The paid track ---

void BattlePassMainQuestModel::Purchase() {
    // Stays false from the start of a purchase until PurchaseComplete, so that repeated taps don't
    // start a second one.
    if (!canPurchase)
        return;
    // If the pass isn't for sale, or is already paid and waits for its season, only tells the popups whether the paid
    // track is unlocked.
    if (!IsForSale() || PaidSeasons::TellIfWaiting(Id()))
        return onPurchaseComplete.Raise(PassUnlocked());
    canPurchase = false;
    // Held by the model, since the service gets it by reference and answers through onComplete.
    purchase = std::make_shared<PremiumPurchaseContext>();
    purchase->productId = ProductId();
    // The number is one above the current tier: a player in tier 3 of a pass with both tracks gets
    // an id that ends in "_both_tier_4".
    purchase->id = Format("{0}_{1}_tier_{2}", Id(), AnalyticsTrackType(), GetCurrentTier(true).tier + 1);
    purchase->displayName = DisplayName();
    purchase->placementID = "pastry_pass";
    purchase->HideRewardFlow = true;
    purchase->onComplete = {this, &BattlePassMainQuestModel::PurchaseComplete};
    ServiceRef<IPurchaseService>()->Purchase(*purchase);
}
void BattlePassMainQuestModel::PurchaseComplete(bool success) {
    const bool isOpen = success && PaidSeasons::TakeUp(*this);
    // Told before canPurchase is set again, so a listener can't start a new purchase from within
    // this callback.
    onPurchaseComplete.Raise(isOpen);
    // If the payment hasn't unlocked this season, tells the player which season it will unlock.
    if (!std::exchange(canPurchase, true) && success && !isOpen)
        PaidSeasons::TellIfWaiting(Id());
    if (isOpen)
        PurchaseDexluseUnlockAnalytics();
}
void BattlePassMainQuestModel::OnUnawaitedItemGranted(UnawaitedItemGranted &event) {
    // Covers a pass that is granted without a running purchase. canPurchase is then still true, so
    // PurchaseComplete doesn't show the message about a waiting season.
    if (event.Item && event.Item->ProductId == ProductId())
        PurchaseComplete(true);
}
void BattlePassMainQuestModel::PurchaseDexluseUnlockAnalytics() const {
    // Tiers reached before the purchase become claimable all at once, so each is reported now.
    // Unlike in RankedUp, the id also names the track type, as in "id_both_3".
    if (const IRewardTrack *track = DeluxeRewardTrack())
        for (const int32_t tier : track->TrackTierAvailableForReward())
            TellOfReward(Format("{0}_{1}_{2}", track->Id(), AnalyticsTrackType(), tier));
}
bool BattlePassMainQuestModel::ShouldShowPremiumPurchasePopup() {
    // Both times are in milliseconds, so the cooldown has to be as well. The popup waits until
    // more than the cooldown has passed; exactly the cooldown is still too early.
    if (!IsForSale() || TimeSince(PPLastShownTimeStamp, TimeCachedNowInMS()) <= PPPopupCooldown())
        return false;
    return ShouldShowPPMapIdle() || ShowPPOnRankUp() || ShouldShowPPUnclaimed();
}

void BattlePassMainQuestModel::Describe(TypeDescription<BattlePassMainQuestModel> type) {
    // Declares the names and types of the quest's settings. They have to match the keys that the
    // code reads, such as "tasks" with "r1" inside, "progressTrack" and "rewardTracks".
    type.Base<BaseTBQuestModel>().Mark(
        EventSettings()
            .Has<List>("rewardTrackId")
            .Has<List>("progressTrack", EventSettings().Has<int32_t>("tier", "progress", "premiumProgress"))
            .Has<List>("tasks", EventSettings().Has<Dictionary>("r1", RewardSettings()))
            .Has<Dictionary>("rewardTracks",
                             EventSettings().Has<Dictionary>(
                                 "*", EventSettings()
                                          .Has<List>("ProgressRequirements")
                                          .Has<List>("tiers", EventSettings().Has<int32_t>("tier").Has<List>(
                                                                  "rewards", RewardSettings()))))
            .Has<bool>("underAgeSafe", "BP_ForceOpenOnRankUp", "BP_ForceOpenAfterLevelIfUnclaimed",
                       "PP_ForceOpenOnRankUp", "PP_ForceOpenAfterLevelIfUnclaimed")
            .Has<int32_t>("BP_ForceOpenOnLogin", "BP_ForceFTUE", "PP_ForceOpenOnLogin", "premiumPurchasePopupCooldown")
            .Has<std::string>("seasonPassSKU")
            .Has<float>("premiumValue"));
}
DESCRIBED_TYPE(BattlePassMainQuestModel, "Tarrowby.BattlePassMainQuestModel")

}
