/*
 * Runs a season: it joins the free and paid reward tracks, records claimed tiers and sells the
 * pass. Tier questions are answered by the tracks, while items, claims and the pass token are read
 * from the quest's saved state. The tracks are joined on initialization and again after a
 * configuration change. A store answer and an item granted without a waiting purchase both go
 * through PurchaseComplete, which tells the listeners of onPurchaseComplete whether the pass is
 * open.
 */
#include "Game/LiveEvents/DailySpecials/Season/SeasonalRewardsMainQuestModel.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Quests/PaidSeasons.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/LiveEvents/DailySpecials/Season/SeasonalRewardsTrackProgression.h"
#include "Game/Player/Records/Collections.h"
#include "Game/Player/User.h"
#include "Game/Rewards/Tracks/RewardTrack.h"
#include "Game/Rewards/Tracks/RewardTracksManager.h"
#include "Game/Store/IPurchaseService.h"

#include "Engine/LiveEvents/Quests/QuestModelManager.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/Services.h"
#include "Engine/Store/StoreItem.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

void SeasonalRewardsMainQuestModel::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                               QuestModelManager &questModelManager) {
    // The base class comes first because it receives the id and the managers, and JoinTracks needs
    // Id() for the track.
    BaseTBQuestModel::Initialize(id, questManager, questModelManager);
    JoinTracks();
    OpenIfPaid();
}
void SeasonalRewardsMainQuestModel::OpenIfPaid() {
    // The callback raises the same signal as a purchase, so views listening to onPurchaseComplete
    // need no second path for a pass that opens here.
    PaidSeasons::GoOn(*this, {this, [this] { onPurchaseComplete.Raise(true); }});
}
// Unlocks the paid side if the new state contains a paid pass.
void SeasonalRewardsMainQuestModel::OnFinishUserStateChangeEvent() {
    BaseTBQuestModel::OnFinishUserStateChangeEvent();
    OpenIfPaid();
}
// The order matters. Old state is removed before the base class activates the quest, and
// PaidSeasons::Open comes last, since a pass token stored before the removal would be erased with
// it and PassUnlocked() also needs an active quest.
void SeasonalRewardsMainQuestModel::Activate() {
    StateObject().Remove(DATA_PATH);
    // The collected tier is kept in the user's track data, not in the quest's state, so it needs
    // its own reset. Tiers count from 0, so -1 means none; 0 would mark the first tier as
    // collected.
    ServiceRef<BaseUser>()->GetComponent<RewardTracksData>()->GetTrackData(Id()).SetHighestTierCollected(-1);
    grantedSeasonalQuestItems = 0;
    BaseTBQuestModel::Activate();
    PaidSeasons::Open(*this);
}
void SeasonalRewardsMainQuestModel::AddEventListeners() {
    BaseTBQuestModel::AddEventListeners();
    handlers.Add<UnawaitedItemGranted>(this, &SeasonalRewardsMainQuestModel::OnUnawaitedItemGranted);
    handlers.Add<ConfigChangeEvent>(this, &SeasonalRewardsMainQuestModel::OnConfigChange);
}
void SeasonalRewardsMainQuestModel::RefreshLastProgress() {
    BaseTBQuestModel::RefreshLastProgress();
    // Drops items that the views haven't shown yet, so they won't be presented as new progress
    // later.
    grantedSeasonalQuestItems = 0;
}

IDailySpecialsV2MainQuestModel *SeasonalRewardsMainQuestModel::DailyQuestModel() const {
    // The cast also turns a quest of another type into null, so callers have to check the result.
    return dynamic_cast<IDailySpecialsV2MainQuestModel *>(questModelManager().GetById(DailyQuestId()));
}
void SeasonalRewardsMainQuestModel::SetGrantedSeasonalQuestItems(int32_t items) {
    if (items >= 0)
        grantedSeasonalQuestItems = items;
}

// --- Reward track ---

void SeasonalRewardsMainQuestModel::JoinTracks() {
    QuestCombinedRewardTrack *track = ProgressTrack();
    if (!track)
        return;
    // Initialize has to come before the loop because it rebuilds the combined track. The
    // progressions that count season items must then be given this model again; other kinds are
    // skipped.
    track->Initialize(Id(), RewardTrackId());
    if (const std::shared_ptr<RewardTrack> &combined = track->CombinedRewardTrack())
        for (const auto &progression : combined->RewardTrackProgressions())
            if (auto *items = dynamic_cast<SeasonalRewardsTrackProgression *>(progression.get()))
                items->SetSeason(*this);
}
// Waits for the end of the frame, when the quests have the new configuration, too.
void SeasonalRewardsMainQuestModel::OnConfigChange() {
    Services::Async()->AtEndOfFrame({this, [this] { JoinTracks(); }});
}

std::string SeasonalRewardsMainQuestModel::TrackId(int32_t index) const {
    const List ids = RewardTrackId();
    // The cast to size_t makes a negative index huge, so one comparison checks both ends. With a
    // single id in the list, index 1 fails 1 < 1 and gives an empty id, as does an entry that
    // isn't text.
    const bool has = size_t(index) < ids.Count() && ids[size_t(index)].IsText();
    return has ? std::string(ids[size_t(index)].AsText()) : "";
}
std::shared_ptr<RewardTrack> SeasonalRewardsMainQuestModel::Track(int32_t index) const {
    return ServiceRef<IRewardTracksManager>()->GetRewardTrack(TrackId(index));
}

// If tier 0 needs 10 items and tier 1 follows, a progress of 10 gives tier 1, or tier 0 with
// inclusive. Without a combined track the result is 0, just as for a player at the start.
int32_t SeasonalRewardsMainQuestModel::GetTierFromProgress(int32_t progress, bool inclusive) const {
    QuestCombinedRewardTrack *track = ProgressTrack();
    const auto combined = track ? track->CombinedRewardTrack() : nullptr;
    return combined ? combined->GetTierFromProgress(progress, combined->LastTrack(), inclusive, 0) : 0;
}
// Asks the free track first and the paid one only while the goal is still -1, which stands for not
// found. If the free track gives -1 and the paid one 40, the result is 40; if neither knows the
// tier, callers get -1.
int32_t SeasonalRewardsMainQuestModel::GetGoalFromTier(int32_t tier) const {
    int32_t goal = -1;
    for (int32_t track = REGULAR_TRACK_INDEX; goal == -1 && track < MAX_TRACK; ++track)
        if (const auto found = Track(track))
            goal = found->GetGoalFromTier(tier, 0);
    return goal;
}
int32_t SeasonalRewardsMainQuestModel::GetTrackIndexFromTier(int32_t tier) const {
    return ProgressTrack() ? ProgressTrack()->GetTrackIndexFromTier(tier) : 0;
}
// Gives 0 without the track component, so check it before dividing by it.
int32_t SeasonalRewardsMainQuestModel::MaxProgress() const {
    return ProgressTrack() ? ProgressTrack()->MaxProgress(0) : 0;
}
int32_t SeasonalRewardsMainQuestModel::MaxPossibleTier() const {
    return ProgressTrack() ? ProgressTrack()->MaxTier() : 0;
}
int32_t SeasonalRewardsMainQuestModel::HighestTierCollected() const {
    return ProgressTrack() ? ProgressTrack()->HighestTierCollected() : 0;
}

// Track 1, tier 4 becomes "1_4". The separator keeps track 1, tier 11 apart from track 11, tier 1.
// These keys are saved, so changing the format would make claimed rewards look unclaimed.
static std::string ClaimKey(int32_t trackIndex, int32_t tier) { return Format("{0}_{1}", trackIndex, tier); }
bool SeasonalRewardsMainQuestModel::HasClaimedReward(int32_t trackIndex, int32_t tier) const {
    return Lenient<bool>(ClaimedRewardData(), ClaimKey(trackIndex, tier)).value_or(false);
}
void SeasonalRewardsMainQuestModel::MarkClaimReward(int32_t trackIndex, int32_t tier) {
    const Dictionary claims = ClaimedRewardData();
    claims.Set(ClaimKey(trackIndex, tier), true);
    // Writing the dictionary back is required: before the first claim, ClaimedRewardData() returns
    // a new empty one that isn't part of the saved state.
    SetClaimedRewardData(claims);
}
// The tracks tell which tiers are reached, and the saved claims tell which of them are done. Each
// side is checked by its own key, so a claimed "0_2" still leaves "1_2" to claim. A missing track
// is skipped.
bool SeasonalRewardsMainQuestModel::HasRewardToClaim() const {
    for (int32_t track = REGULAR_TRACK_INDEX; track < MAX_TRACK; ++track)
        if (const auto rewards = Track(track))
            for (const int32_t tier : rewards->TrackTierAvailableForReward())
                if (!HasClaimedReward(track, tier))
                    return true;
    return false;
}

// While no milestone is reached, the first active task ends the search. Otherwise the loop runs to
// the end and each complete task replaces the one before: with progress 1, 1 and 0.4, the second
// is returned. Ids without a matching quest are skipped.
IQuestModel *SeasonalRewardsMainQuestModel::CurrentTask() const {
    IQuestModel *completed = nullptr;
    for (const std::string &id : SubQuestIds()) {
        auto *task = dynamic_cast<SeasonProgressQuestModel *>(questModelManager().GetById(id));
        if (!task)
            continue;
        if (task->Progress() >= 1)
            completed = task;
        if (!MilestoneReached() && task->IsActive())
            return task;
    }
    return MilestoneReached() ? completed : nullptr;
}

// --- The purchase ---

void SeasonalRewardsMainQuestModel::Purchase() {
    if (!canPurchase)
        return;
    // Buys nothing if the pass isn't for sale, or if a paid one is still waiting for its season. The listeners may
    // still show a price, so they are told whether the pass is unlocked.
    if (!IsForSale() || PaidSeasons::TellIfWaiting(Id()))
        return onPurchaseComplete.Raise(PassUnlocked());
    // Locked before the service is called, because PurchaseComplete unlocks it. Locking afterwards
    // would block later purchases if the service answered before returning.
    canPurchase = false;
    purchase.productId = ProductId();
    purchase.id = Id();
    purchase.displayName = DisplayName();
    purchase.context = Context();
    purchase.placementID = "seasonal_rewards";
    purchase.HideRewardFlow = true;
    purchase.onComplete = {this, &SeasonalRewardsMainQuestModel::PurchaseComplete};
    ServiceRef<IPurchaseService>()->Purchase(purchase);
}
// TakeUp runs only on success. The signal is raised while canPurchase is still false, so a
// listener can't start another purchase from within it. The exchange must stay first in its
// condition: it unlocks even after a failure, and its old value is false only if Purchase() was
// running, so an item that arrives unawaited shows no message.
void SeasonalRewardsMainQuestModel::PurchaseComplete(bool success) {
    const bool isOpen = success && PaidSeasons::TakeUp(*this);
    onPurchaseComplete.Raise(isOpen);
    // If the payment hasn't unlocked this season, tells the player which season it will unlock.
    if (!std::exchange(canPurchase, true) && success && !isOpen)
        PaidSeasons::TellIfWaiting(Id());
}
void SeasonalRewardsMainQuestModel::OnUnawaitedItemGranted(UnawaitedItemGranted &event) {
    // Grants without an item or for another product are ignored. A match takes the same path as a
    // successful purchase.
    if (event.Item && event.Item->ProductId == ProductId())
        PurchaseComplete(true);
}

// These setting names must match the constants DAILY_QUEST_ID, SKU and REWARD_TRACK_ID, by which
// the getters read them.
void SeasonalRewardsMainQuestModel::Describe(TypeDescription<SeasonalRewardsMainQuestModel> type) {
    type.Base<BaseTBQuestModel>().Mark(
        EventSettings().Has<std::string>("dailyQuestId", "seasonPassSKU").Has<List>("rewardTrackId"));
}
void SeasonProgressQuestModel::Describe(TypeDescription<SeasonProgressQuestModel> type) {
    type.Base<BaseTBQuestModel>();
}
DESCRIBED_TYPE(SeasonalRewardsMainQuestModel, "Tarrowby.SeasonalRewardsMainQuestModel")
DESCRIBED_TYPE(SeasonProgressQuestModel, "Tarrowby.SeasonProgressQuestModel")

}
