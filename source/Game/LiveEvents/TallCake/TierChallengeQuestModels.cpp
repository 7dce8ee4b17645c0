/*
 * Runs a challenge of consecutive levels, from the free or paid entry to the bonus for the
 * collected stars, and reports its progress to analytics. The opt-in quest holds the entry, and
 * the run finds it through Entry(). While a level is played, control passes from OnLevelLoaded
 * through OnLevelPreWin and OnLevelWin, or OnLevelLost, to OnLevelUnloaded. The saved values
 * levelAttempted and bonusOwed carry an unfinished outcome over a restart, and Initialize settles
 * them. Values that belong together are set before one call of ApplyChanges.
 */
#include "Game/LiveEvents/TallCake/TierChallengeQuestModels.h"

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Quests/BaseQuestTracking.h"
#include "Game/Events/LiveEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Levels/LevelStateManager.h"
#include "Game/Levels/Sources/EventLevelMappingComponents.h"
#include "Game/Levels/Sources/LevelHeaderData.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/Store/IPurchaseService.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/LiveEvents/Quests/QuestModelManager.h"
#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "GameServices/quest/QuestManager.h"

namespace Tarrowby {

using namespace Norvex;

// Pays the reward, or nothing if it has no definition.
static void PayDefined(AbstractQuestModel &quest, std::string_view name, const Value &definition) {
    if (!definition.IsDictionary())
        return;
    RewardModel reward;
    reward.FromObject(definition);
    quest.Pay(name, {reward});
}

// --- Beginning and end of a run ---

void TierChallengeQuestModel::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                         QuestModelManager &questModelManager) {
    // The base comes first, and the saved state is read only after it.
    BaseLevelPoolQuestModel::Initialize(id, questManager, questModelManager);
    // IsLevelLost stays, since the screen that shows the loss also ends the run.
    if (viewState != ViewStateType::IsLevelLost) {
        viewState = ViewStateType::Default;
        // levelAttempted is set when a level loads and cleared by a win or by an unload without a
        // loss. If it is still set here, the game was closed during a level or before the player
        // had seen the loss.
        isForfeited = LevelAttempted();
    }
    // If the opt-in quest doesn't exist yet, isForfeited stays set and OnEntryCreated ends the run
    // later.
    if (Entry())
        Forfeit();
    // Pays a bonus that is still owed because the game was closed before the last win was counted.
    if (BonusOwed())
        Services::Async()->OnNextFrame({this, &TierChallengeQuestModel::PayBonus});
}

// Ends a forfeited run. This has to wait until the opt-in quest, MainQuestId(), exists.
void TierChallengeQuestModel::OnEntryCreated(QuestModelCreated &event) {
    if (event.QuestModel && event.QuestModel->Id() == MainQuestId())
        Forfeit();
}

// Both Initialize and OnEntryCreated may call this. The exchange clears the flag, so a forfeited
// run is reset once, however often the opt-in quest is reported.
void TierChallengeQuestModel::Forfeit() {
    if (!std::exchange(isForfeited, false))
        return;
    // Waits for the next frame, so that Reset, which changes both quests and has their states
    // checked, doesn't run inside Initialize or the event that led here.
    Services::Async()->OnNextFrame({this, &TierChallengeQuestModel::Reset});
}

// Begins a new run: the old stars go, the levels start at 1 again, and the attempt count rises.
// That count tells runs apart, both in HasGoneOnElsewhere and in the analytics id.
void TierChallengeQuestModel::Activate() {
    BaseLevelPoolQuestModel::Activate();
    ResetProgression(false);
    SetAttemptCount(AttemptCount() + 1);
    user->ApplyChanges();
    Services::Event()->Dispatch<TierChallengeQuestActivatedEvent>();
}

// Null as long as the opt-in quest isn't registered, or if the quest with that id is of another
// type. Callers have to check.
TierChallengeOptInQuestModel *TierChallengeQuestModel::Entry() const {
    return dynamic_cast<TierChallengeOptInQuestModel *>(questModelManager().GetById(MainQuestId()));
}

// With false, as Activate calls it, the stars are cleared and the entry is left alone, since the
// run is just beginning. With true, as Reset calls it, the stars stay and the player is opted out,
// so that the next run needs a new entry.
void TierChallengeQuestModel::ResetProgression(bool resetAfterCompleted) {
    if (!resetAfterCompleted)
        SetTiers(Dictionary());
    else if (auto *entry = Entry())
        entry->SetOptedIn(false);
    SetUnlockedLevel(1);
    SetCurrentLevel(1);
    user->ApplyChanges();
}

void TierChallengeQuestModel::Reset() {
    // Has to be cleared too, or the next start would take the finished run for a forfeited one and
    // reset again.
    SetLevelAttempted(false);
    questManager().ResetQuest(Id());
    ResetProgression(true);
    // Comes last, so that the check sees the quest reset and the player opted out.
    ServiceRef<QuestStateController>()->Check();
}

void TierChallengeQuestModel::OnQuestModelComplete(QuestModelCompleted &event) {
    BaseLevelPoolQuestModel::OnQuestModelComplete(event);
    // The event also reports other quests, which must not count as a completion of this one.
    if (event.QuestModel == this)
        AcknowledgeQuestCompletion();
}
// Does nothing until the rewards have been granted. PreviouslyCompleted keeps CurrentTier and
// CompletedTier at the last tier even when Reset puts the unlocked level back to 1.
void TierChallengeQuestModel::AcknowledgeQuestCompletion() {
    if (State() != QuestModelState::RewardsGranted)
        return;
    SetPreviouslyCompleted(true);
    SetLastResult(RunResult::Completed);
    viewState = ViewStateType::IsCompleted;
    IncreaseCompletionCount();
}

// --- Levels and stars ---

std::string TierChallengeQuestModel::GetLevelMapping(int32_t levelId) const {
    auto *levels = GetComponent<EventLevelMappingComponent>();
    return levels ? levels->GetLevelMapping(levelId) : "";
}
// Tiers count from 1 and the list from 0, while a badge is one higher than the difficulty
// returned. With badges 1 and 3, tier 2 reads the 3 and gives 2, and tier 3 falls back to the
// level's header. A badge that isn't a number gives 0, as does a missing header.
int32_t TierChallengeQuestModel::GetTierDifficulty(int32_t tier) const {
    const List badges = DifficultyBadges();
    if (badges && tier >= 1 && tier <= int32_t(badges.Count()))
        return TryConvert<int32_t>(badges[size_t(tier - 1)]).value_or(1) - 1;
    const std::optional<LevelHeaderData> header = LevelHeaderDataUtil::GetLevelHeaderData(tier);
    return header ? header->DifficultyIndicator : 0;
}
int64_t TierChallengeQuestModel::GetDurationTime() const {
    // The setting is in seconds, so 10800 becomes 10,800,000 ms. It is widened before the
    // multiplication, because 32 bits would overflow above 2,147,483 seconds. The longer of the
    // two times wins, and without an entry the guaranteed time remains.
    return std::max<int64_t>(int64_t(GuaranteedTime()) * 1000, Entry() ? Entry()->TimeLeft() : 0);
}

// A level without readable stars counts as 0.
int32_t TierChallengeQuestModel::StarsOf(int32_t level) const {
    return Lenient<int32_t>(Tiers(), ToText(level)).value_or(0);
}
int32_t TierChallengeQuestModel::TotalStars() const {
    int32_t stars = 0;
    if (const Dictionary tiers = Tiers())
        for (const auto &[level, earned] : tiers)
            stars += TryConvert<int32_t>(earned).value_or(0);
    return stars;
}
// With 5 levels and level 3 unlocked, the current tier is 3 and the completed tier is 2. Once
// level 6 is unlocked, both are 5. Before a run has set the unlocked level it is -1, so neither
// result is a valid tier then.
int32_t TierChallengeQuestModel::CurrentTier() const {
    return PreviouslyCompleted() ? LevelCount() : std::min(UnlockedLevel(), LevelCount());
}
int32_t TierChallengeQuestModel::CompletedTier() const {
    return PreviouslyCompleted() ? LevelCount() : std::min(UnlockedLevel() - 1, LevelCount());
}
// Compares the total with and without the last tier's stars. With a threshold of 12 and 3 stars
// from the last tier, a total of 13 gives true, since 10 was too few. A total of 15 gives false,
// since the 12 before were already enough.
bool TierChallengeQuestModel::HasReachedInCompletedTier(int32_t stars) const {
    return TotalStars() >= stars && TotalStars() - CompletedTierStars() < stars;
}

// --- Playing a level ---

void TierChallengeQuestModel::AddEventListeners() {
    BaseLevelPoolQuestModel::AddEventListeners();
    handlers.Add<QuestModelCreated>(this, &TierChallengeQuestModel::OnEntryCreated);
    handlers.Add<MatchGame::LevelLoadComplete>(this, &TierChallengeQuestModel::OnLevelLoaded);
    handlers.Add<MatchGame::LevelUnloadComplete>(this, &TierChallengeQuestModel::OnLevelUnloaded);
}
void TierChallengeQuestModel::RemoveEventListeners() {
    BaseLevelPoolQuestModel::RemoveEventListeners();
    // These handlers are kept apart from the others because they last only for one level. Here
    // they go even if the level was never unloaded.
    levelHandlers.Remove();
}

bool TierChallengeQuestModel::IsPlayed() const {
    // A run can complete or expire while its level is still open. The last two conditions let
    // OnLevelUnloaded settle levelAttempted even then.
    return levelProgressionManager->Type() == WorldType::TIER_CHALLENGE &&
           (IsActive() || PreviouslyCompleted() || PreviouslyExpired());
}
// Only the newest unlocked level counts, so playing an earlier one again changes neither stars nor
// bonus.
bool TierChallengeQuestModel::CanMakeProgressOnLevelWin() const {
    return IsPlayed() && levelDataPayload->CurrentLevel() == levelDataPayload->UnlockedLevel();
}

void TierChallengeQuestModel::OnLevelLoaded() {
    if (levelProgressionManager->Type() != WorldType::TIER_CHALLENGE || !IsActive())
        return;
    trackingTierId = CurrentTier();
    // Together with trackingTierId this records where the run stood at loading. HasGoneOnElsewhere
    // compares both with the saved state later.
    playedRun = AttemptCount();
    // Saved before the first move, so that closing the game during the level can be noticed at the
    // next start.
    AtStake::Put(*this, "levelAttempted", true);
    user->ApplyChanges();
    // Removed first, since a second load without an unload in between would register each handler
    // twice.
    levelHandlers.Remove();
    levelHandlers.Add<MatchGame::LevelWinEvent>(this, &TierChallengeQuestModel::OnLevelWin);
    levelHandlers.Add<MatchGame::LevelPreWinEvent>(this, &TierChallengeQuestModel::OnLevelPreWin);
    levelHandlers.Add<MatchGame::LevelLoseEvent>(this, &TierChallengeQuestModel::OnLevelLost);
}
void TierChallengeQuestModel::OnLevelUnloaded() {
    if (!IsPlayed())
        return;
    // After a loss, levelAttempted stays true until the player has seen the loss. If he closes the game before that,
    // the next start ends the run.
    AtStake::Settle(*this, "levelAttempted", viewState == ViewStateType::IsLevelLost);
    // After a win the unlocked level may have risen, so the tier is read again.
    trackingTierId = CurrentTier();
    user->ApplyChanges();
    levelHandlers.Remove();
}

// Keeps the level that is being played here, whatever was chosen on another device.
void TierChallengeQuestModel::OnFinishUserStateChangeEvent() {
    if (IsPlayed() && LevelStateManager::IsInLevel())
        SetCurrentLevel(trackingTierId);
    BaseLevelPoolQuestModel::OnFinishUserStateChangeEvent();
}
// A different attempt count means another run, and a different unlocked level means that a tier
// was won in the meantime. If tier 2 was loaded here and level 3 is now unlocked, a loss here no
// longer counts.
bool TierChallengeQuestModel::HasGoneOnElsewhere() const {
    return AttemptCount() != playedRun || UnlockedLevel() != trackingTierId;
}

// Runs twice for a normal win, first from OnLevelPreWin and then from OnLevelWin. The second call
// overwrites the stars under the same level number, so they aren't added up.
void TierChallengeQuestModel::SaveTier(int32_t stars) {
    // Completion can be acknowledged before the last save, and its view must not be replaced by
    // the one for an ordinary tier.
    if (viewState != ViewStateType::IsCompleted)
        viewState = ViewStateType::IsLevelingUp;
    SetMilestoneReached(true);
    // The first win of a run may find no dictionary, so one is created before the stars are
    // written.
    if (!Tiers())
        SetTiers(Dictionary());
    Tiers().Set(ToText(CurrentLevel()), stars);
    user->ApplyChanges();
    Services::Event()->Dispatch<TierChallengeCakeUpdateEvent>();
}

// Already saves the stars, so that nothing is lost if the game ends before OnLevelWin. Until then the stars may still
// rise.
void TierChallengeQuestModel::OnLevelPreWin(MatchGame::LevelPreWinEvent &event) {
    if (!CanMakeProgressOnLevelWin())
        return;
    // The player has already won this tier on another device.
    if (!event.isLevelingUp)
        return levelHandlers.Remove();
    // Both flags are set before SaveTier, whose ApplyChanges saves them along with the stars. From
    // here on, closing the game no longer forfeits the run, and with level 5 of 5 the bonus is
    // noted as owed.
    SetLevelAttempted(false);
    SetBonusOwed(levelDataPayload->CurrentLevel() >= LevelCount());
    SaveTier(event.stars);
}
void TierChallengeQuestModel::OnLevelWin(MatchGame::LevelWinEvent &event) {
    if (!CanMakeProgressOnLevelWin())
        return;
    // Never lowers what OnLevelPreWin has saved: 2 stars there and 3 here give 3, and so do 3
    // there and 2 here.
    SaveTier(std::max(event.stars, StarsOf(CurrentLevel())));
    if (BonusOwed())
        PayBonus();
    else
        EndEntryIfExpired();
}
// May be called from OnLevelWin and from the frame after Initialize. The flag is cleared before
// paying, so a second call pays nothing.
void TierChallengeQuestModel::PayBonus() {
    if (!BonusOwed())
        return;
    SetBonusOwed(false);
    // HasBonus excludes a perfect result, so only one reward is paid. With thresholds of 12 and
    // 15, 13 stars bring the first and 15 the second. With 11, PayDefined gets an empty value and
    // pays nothing, but the bonus still counts as settled.
    PayDefined(*this, "bonus", HasBonus() ? BonusReward1() : HasPerfect() ? BonusReward2() : Value());
    user->ApplyChanges();
}
void TierChallengeQuestModel::OnLevelLost() {
    if (HasGoneOnElsewhere())
        return;
    SetLastResult(RunResult::Lost);
    // OnLevelUnloaded reads this view state to keep levelAttempted set, so it has to be set before
    // the level is unloaded.
    viewState = ViewStateType::IsLevelLost;
    EndEntryIfExpired();
}
void TierChallengeQuestModel::EndEntryIfExpired() {
    if (PreviouslyExpired() && Entry())
        Entry()->SetOptedIn(false);
}

// --- Joining the challenge ---

void TierChallengeOptInQuestModel::Activate() {
    BaseTBQuestModel::Activate();
    // Ends whatever is left of an earlier run before the entry starts with a free opt-in on offer.
    if (auto *run = TierChallengeQuestModel())
        run->Reset();
    SetOptedIn(false);
    SetFreeEntryOpened(true);
    SetStartNotificationSent(false);
}

// The base's method is named in full because this class has its own GetSubQuests, which hides it
// and itself calls this method. The return type needs its namespace, since this method has the
// same name as the class.
Tarrowby::TierChallengeQuestModel *TierChallengeOptInQuestModel::TierChallengeQuestModel() const {
    for (const auto &[id, quest] : BaseTBQuestModel::GetSubQuests<IQuestModel>())
        if (auto *run = dynamic_cast<Tarrowby::TierChallengeQuestModel *>(quest))
            return run;
    return nullptr;
}
std::vector<IEventModel *> TierChallengeOptInQuestModel::GetSubQuests() const {
    IEventModel *run = TierChallengeQuestModel();
    return run ? std::vector{run} : std::vector<IEventModel *>();
}

void TierChallengeOptInQuestModel::OptInComplete(bool isFree) {
    // A repeated call must not restart the timer for the next free entry.
    if (OptedIn())
        return;
    SetOptedIn(true);
    if (isFree) {
        SetLastFreeEntryGivenTimestamp(DateTimeUtil::GetUnixTime());
        SetFreeEntryOpened(false);
        // The free entry stays closed until this timebox ends, by default after 480 seconds.
        // OnTimeboxFinished then opens it again.
        ServiceRef<ITimeboxService>()->AddEvent({.Id = std::string(TIMEBOX), .Duration = FreeEntryTimer()});
    }
    user->ApplyChanges();
    ServiceRef<QuestStateController>()->Check();
}

void TierChallengeOptInQuestModel::AddEventListeners() {
    BaseTBQuestModel::AddEventListeners();
    handlers.Add<TimeboxEventFinishedEvent>(this, &TierChallengeOptInQuestModel::OnTimeboxFinished);
}
void TierChallengeOptInQuestModel::OnTimeboxFinished(TimeboxEventFinishedEvent &event) {
    if (!event.Model || event.Model->Id() != TIMEBOX)
        return;
    // Pays only if the free entry was closed, so another finish event for the same timebox brings
    // no second reward.
    if (!FreeEntryOpened()) {
        SetFreeEntryOpened(true);
        // Buy may have left the context at PURCHASE, so it is set again before paying.
        context = RewardConstants::Context::FREE;
        // The timestamp gives each free entry a reward name of its own, such as "entry 1000" for
        // one taken at 1000.
        PayDefined(*this, Format("entry {0}", LastFreeEntryGivenTimestamp()), FreeEntryReward());
    }
    user->ApplyChanges();
}

void TierChallengeOptInQuestModel::Buy(const std::string &productId) {
    context = RewardConstants::Context::PURCHASE;
    // Kept in a member, because the service gets only a reference and the context must outlive
    // this call. The next Buy replaces it.
    purchase = std::make_shared<TierChallengePurchaseContext>();
    purchase->productId = productId;
    purchase->id = Id();
    purchase->displayName = DisplayName();
    purchase->placementID = "rudo_challenge";
    purchase->HideRewardFlow = true;
    // Has to be set before the purchase begins, since SetItem copies it into the store item.
    purchase->cost = Cost();
    ServiceRef<Tarrowby::IPurchaseService>()->Purchase(*purchase);
}
void TierChallengePurchaseContext::SetItem(std::shared_ptr<IPurchasableItem> newItem) {
    // Only a SoftStoreItem takes the event's price; other items keep their own. This comes before
    // the move, after which newItem no longer holds the item.
    if (auto *soft = dynamic_cast<SoftStoreItem *>(newItem.get()))
        soft->Cost = cost;
    StoredPurchaseContext::SetItem(std::move(newItem));
}

void TierChallengeQuestModel::Describe(TypeDescription<TierChallengeQuestModel> type) {
    // The keys must match those that the getters in the header read, including the spelling
    // "Treshold".
    type.Base<BaseLevelPoolQuestModel>().Mark(
        EventSettings()
            .Has<int32_t>("worldId", "levelCount", "bonusStarsTreshold1", "bonusStarsTreshold2", "guaranteedTime")
            .Has<List>("difficultyBadges")
            .Has<Dictionary>("bonusReward1", RewardSettings())
            .Has<Dictionary>("bonusReward2", RewardSettings()));
}
void TierChallengeOptInQuestModel::Describe(TypeDescription<TierChallengeOptInQuestModel> type) {
    type.Base<BaseTBQuestModel>().Mark(EventSettings()
                                           .Has<int32_t>("CostPerEntry", "FreeEntry_timer")
                                           .Has<Dictionary>("FreeEntryReward", RewardSettings()));
}
DESCRIBED_TYPE(TierChallengeQuestModel, "Tarrowby.TierChallengeQuestModel")
DESCRIBED_TYPE(TierChallengeOptInQuestModel, "Tarrowby.TierChallengeOptInQuestModel")

// --- Analytics ---

class TierChallengeQuestTracking final : public BaseQuestTracking {
public:
    std::string GetEventId(IEventModel &) const override { return "BakingChallenge"; }
    // The attempt count separates the runs of one event: with the id "cake", the third run is
    // reported as "cake_3".
    std::string GetSubEventId(IEventModel &model) const override {
        const auto *run = Run(model);
        return run ? model.Id() + "_" + ToText(run->AttemptCount()) : model.Id();
    }
    int32_t GetRequiredQuantity(IEventModel &model) const override {
        const auto *run = Run(model);
        return run ? run->LevelCount() : 0;
    }
    // Reports the tiers won, so a run at tier 3 gives 2. Any other model gives no quantity at all,
    // rather than 0.
    std::optional<int32_t> GetCurrentQuantity(IEventModel &model) const override {
        const auto *run = Run(model);
        return run ? std::optional(run->CompletedTier()) : std::nullopt;
    }
    Details GetData(IEventModel &model) const override {
        const auto *run = Run(model);
        if (!run || !run->Tiers())
            return {};
        Details data{{"total_stars", ToText(run->TotalStars())}};
        // Left out until the current level has saved stars, so that an unplayed level isn't
        // reported as one won with 0 stars.
        if (run->Tiers().Has(ToText(run->CurrentLevel())))
            data["current_stars"] = ToText(run->StarsOf(run->CurrentLevel()));
        return data;
    }
    static void Describe(TypeDescription<TierChallengeQuestTracking> type) { type.Base<BaseQuestTracking>(); }

private:
    static const TierChallengeQuestModel *Run(IEventModel &model) {
        return dynamic_cast<const TierChallengeQuestModel *>(&model);
    }
};
DESCRIBED_TYPE(TierChallengeQuestTracking, "Tarrowby.TierChallengeQuestTracking")

}
