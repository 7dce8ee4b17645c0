/*
 * Moves a stored step forward as events arrive: the offer is shown, the free moves are taken, the
 * level is won, the gift is counted. If resets are allowed, a cooldown by time or by rounds then
 * leads back to NONE, and CurrentStep makes that change itself when it is asked. The step, the
 * cooldown and the number of gifts are kept in the state data, while hasSeenDB and areUsedUp live
 * only in memory and concern the level being played.
 */
#include "Game/OutOfMoves/DesperateBuyFtueModel.h"

#include "Game/Events/MoveEvents.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Records/OutOfMovesRecords.h"
#include "Game/Player/User.h"
#include "Game/UI/Validators/ValidatorRules.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/Configuration/ConfigReader.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/TimeLeft.h"
#include "GameServices/Client.h"

namespace Tarrowby {

using namespace Norvex;
using namespace MatchGame;

static const DesperateBuyStats &OfferRecord() { return *ServiceRef<User>()->GetComponent<DesperateBuyStats>(); }

DesperateBuyFtueModel *DesperateBuyFtueModel::Find() { return FindFirstAchievement<DesperateBuyFtueModel>(); }

void DesperateBuyFtueModel::Initialize(std::string id, Entry config, StateData state) {
    BaseTBAchievementModel::Initialize(std::move(id), std::move(config), std::move(state));
    // This reads the configuration and the stored state, which the base class receives in the call
    // above.
    RefreshAchievement();
}

void DesperateBuyFtueModel::AddEventListeners() {
    using Self = DesperateBuyFtueModel;
    BaseTBAchievementModel::AddEventListeners();
    handlers.Add<DesperateBuyPopupDisplayed>(this, &Self::OnOfferShown);
    handlers.Add<DesperateBuyMovesPurchased>(this, &Self::OnMovesPurchased);
    handlers.Add<LevelLoadComplete>(this, &Self::OnLevelLoadComplete);
    handlers.Add<LevelPreWinEvent>(this, &Self::OnLevelPreWin);
    handlers.Add<LevelPreLoseEvent>(this, &Self::OnLevelPreLose);
    handlers.Add<LevelLoseEvent>(this, &Self::OnLevelLose);
    handlers.Add<RewardGrantedEvent>(this, &Self::OnRewardGranted);
}

// --- Steps ---

DesperateBuyFtueModel::Step DesperateBuyFtueModel::CurrentStep() const {
    // This isn't a plain read. When the cooldown of a completed step is over, it writes the start
    // of a new cycle, so even a question such as FreeMovesAvailable can change the stored state.
    // It uses State() directly because the setters in the header aren't const.
    const Step step = StoredStep();
    if (step != Step::COMPLETE || !AllowReset() || !IsCooldownOver())
        return step;
    // The ignored offers so far become the new base. With 14 ignored now and a minimum of 10, free
    // moves return at 24.
    State()->SetStateData("dbIgnoresAtCooldown", OfferRecord().LifetimeDBIgnores());
    // Time and rounds of this cooldown must not count for the next one.
    State()->SetStateData("cooldownStartTimestamp", int64_t(0));
    State()->SetStateData("roundsSinceCooldown", 0);
    // The step comes last because setting it also updates the backend, and the other values are
    // reset by then.
    SetCurrentStep(Step::NONE);
    return Step::NONE;
}

void DesperateBuyFtueModel::SetCurrentStep(Step step) const {
    // Without a state nothing is stored, but the client is still updated.
    if (State())
        State()->SetStateData("desperateBuyFtueStep", int32_t(step));
    Services::Client()->Update();
}

// --- Cooldown ---

bool DesperateBuyFtueModel::IsCooldownOver() const {
    // Either limit is enough: by default 86400 seconds or 25 rounds. A start of 0 means that no
    // time is running; without that check, the time since 1970 would end the cooldown at once.
    const int64_t start = CooldownStartTimestamp();
    return (start > 0 && TimeSince(start, TimeFormat::NowCached()) >= CooldownInSec()) ||
           RoundsSinceCooldown() >= CooldownRound();
}

// Both are set together, as either can end the cooldown. Old rounds left at 25 would end the new
// one immediately.
void DesperateBuyFtueModel::StartCooldown() {
    SetCooldownStartTimestamp(TimeFormat::NowCached());
    SetRoundsSinceCooldown(0);
}

void DesperateBuyFtueModel::RefreshAchievement() {
    // While resets are off, nothing may build up. If a new configuration then allows them, the
    // player starts a full cooldown.
    if (!AllowReset()) {
        SetCooldownStartTimestamp(0);
        SetRoundsSinceCooldown(0);
    } else if (CurrentStep() == Step::COMPLETE && CooldownStartTimestamp() < 1) {
        // Reached when the step was completed without starting the time, for example by a win with
        // the gift disabled. A cooldown that is already running has a start above 0 and isn't
        // restarted.
        StartCooldown();
    }
}

void DesperateBuyFtueModel::CountRound() {
    // If the time has just run out, CurrentStep returns NONE here and the round isn't counted.
    if (AllowReset() && CurrentStep() == Step::COMPLETE)
        SetRoundsSinceCooldown(RoundsSinceCooldown() + 1);
}

void DesperateBuyFtueModel::OnAchievementUpdated(AchievementUpdatedEvent &event) {
    BaseTBAchievementModel::OnAchievementUpdated(event);
    if (IsEventConfigUpdate(event))
        RefreshAchievement();
}

// --- What is available ---

bool DesperateBuyFtueModel::FreeMovesAvailable() const {
    const ServiceRef<User> user;
    if (!IsActive() || user->GetComponent<ILevelProgressionManager>()->IsSideContentActive())
        return false;
    // Once shown, free moves no longer depend on the level range, the ignored offers or purchases.
    // They stop only while areUsedUp is set.
    const Step step = CurrentStep();
    if (step == Step::FREE_MOVES_SHOWN || step == Step::FREE_MOVES_ACCEPTED)
        return !areUsedUp;
    const DesperateBuyStats &record = OfferRecord();
    if (step != Step::NONE || (DisqualifyOnDBPurchase() && record.HasPurchasedDB()))
        return false;
    // Both ends of the range count. By default, and before any cooldown, level 120 with 10 ignored
    // offers qualifies and level 501 doesn't.
    const int32_t level = user->UnlockedLevel();
    return level >= MinLevel() && level <= MaxLevel() &&
           record.LifetimeDBIgnores() >= DBIgnoresAtCooldown() + MinLifetimeDBIgnores();
}

std::optional<RewardModel> DesperateBuyFtueModel::Reward() const {
    // The count covers gifts already given. With a maximum of 1, the first gift sees 0 and uses
    // "reward"; the second sees 1 and uses "subsequentReward".
    const std::string_view key = FtueRewardedCount() < MaxMainReward() ? "reward" : "subsequentReward";
    std::optional<RewardModel> reward;
    ConfigReader(ConfigTree()).Read(key, reward);
    return reward;
}

bool DesperateBuyFtueModel::RewardAvailable() const {
    if (!IsActive() || CurrentStep() != Step::REWARD_AVAILABLE)
        return false;
    const auto reward = Reward();
    if (RewardEnabled() && reward && reward->Quantity > 0)
        return true;
    // A gift that is disabled, absent or empty can't be collected, so the step is completed here
    // rather than left waiting.
    SetCurrentStep(Step::COMPLETE);
    return false;
}

// --- Events ---

void DesperateBuyFtueModel::OnOfferShown() {
    if (!FreeMovesAvailable())
        return;
    // Later offers find FREE_MOVES_SHOWN, so the start is tracked once per cycle.
    if (CurrentStep() == Step::NONE)
        TrackStart();
    SetCurrentStep(Step::FREE_MOVES_SHOWN);
}

void DesperateBuyFtueModel::OnMovesPurchased(DesperateBuyMovesPurchased &event) {
    // Moves from a bundle aren't the free ones and must not use up the trial.
    if (!event.fromBundle && FreeMovesAvailable())
        SetCurrentStep(Step::FREE_MOVES_ACCEPTED);
}

// Offers the free moves again if the last level wasn't won with them.
void DesperateBuyFtueModel::OnLevelLoadComplete() {
    hasSeenDB = areUsedUp = false;
    if (CurrentStep() == Step::FREE_MOVES_ACCEPTED)
        SetCurrentStep(Step::FREE_MOVES_SHOWN);
}

void DesperateBuyFtueModel::OnLevelPreWin() {
    // Counts before the step changes, so that the win that completes the step isn't a round of its
    // own cooldown.
    CountRound();
    hasSeenDB = false;
    if (CurrentStep() == Step::FREE_MOVES_ACCEPTED)
        SetCurrentStep(RewardEnabled() ? Step::REWARD_AVAILABLE : Step::COMPLETE);
}

void DesperateBuyFtueModel::OnLevelPreLose() {
    hasSeenDB = true;
    // When the moves first run out, the step isn't FREE_MOVES_ACCEPTED yet, so the offer can still
    // be free. After accepting, running out again in the same level sets the flag.
    areUsedUp = CurrentStep() == Step::FREE_MOVES_ACCEPTED;
}

void DesperateBuyFtueModel::OnLevelLose() {
    // Clearing the flag while reading it keeps a repeated event from counting the loss twice. A
    // loss without OnLevelPreLose before it isn't counted.
    if (std::exchange(hasSeenDB, false))
        CountRound();
}

// Counted before the payment, so that an error in the payment can't lead to a second gift.
void DesperateBuyFtueModel::GrantReward(const RewardModel &reward) {
    CountGift();
    // CountGift has just raised the count, so the keys end in "/1" for the first gift and "/2" for
    // the second. If the step was already COMPLETE, the key is that of the last gift.
    PaidOnce::Pay(PaidOnce::PRIZE, Format("{0}/{1}", Id(), FtueRewardedCount()),
                  [&] { ServiceRef<IRewardService>()->Apply(reward, RewardSource()); });
    ServiceRef<User>()->ApplyChanges();
}

void DesperateBuyFtueModel::OnRewardGranted(RewardGrantedEvent &event) {
    // If the payment in GrantReward raises this event, the step is already COMPLETE and CountGift
    // does nothing.
    if (event.Source == RewardSource())
        CountGift();
}

// Counts the gift. Each reward in a chest calls this, but only the first call counts.
void DesperateBuyFtueModel::CountGift() {
    // Uses StoredStep because CurrentStep could end a cooldown here and turn COMPLETE into NONE,
    // and the gift would count again.
    if (StoredStep() == Step::COMPLETE)
        return;
    SetFtueRewardedCount(FtueRewardedCount() + 1);
    // Starts before the step is set; otherwise old rounds could end the cooldown as soon as the
    // step reads COMPLETE.
    if (AllowReset())
        StartCooldown();
    SetCurrentStep(Step::COMPLETE);
}

// RewardAvailable may complete the step, so checking this rule can change the stored state.
RULE_VALIDATOR(DesperateBuyFtueRewardSequencedPopupValidator, PlainRule, ) {
    const auto *model = DesperateBuyFtueModel::Find();
    return model && model->RewardAvailable();
}

void DesperateBuyFtueTracking::Describe(TypeDescription<DesperateBuyFtueTracking> type) {
    type.Base<BaseAchievementTracking>();
}
void DesperateBuyFtueModel::Describe(TypeDescription<DesperateBuyFtueModel> type) {
    type.Base<BaseTBAchievementModel>();
}
DESCRIBED_TYPE(DesperateBuyFtueTracking, "Tarrowby.DesperateBuyFtueTracking")
DESCRIBED_ENUM(DesperateBuyFtueModel::Step, "Tarrowby.DesperateBuyFtueModel.Step",
               {"NONE", DesperateBuyFtueModel::Step::NONE},
               {"FREE_MOVES_SHOWN", DesperateBuyFtueModel::Step::FREE_MOVES_SHOWN},
               {"FREE_MOVES_ACCEPTED", DesperateBuyFtueModel::Step::FREE_MOVES_ACCEPTED},
               {"REWARD_AVAILABLE", DesperateBuyFtueModel::Step::REWARD_AVAILABLE},
               {"COMPLETE", DesperateBuyFtueModel::Step::COMPLETE})
DESCRIBED_TYPE(DesperateBuyFtueModel, "Tarrowby.DesperateBuyFtueModel")

}
