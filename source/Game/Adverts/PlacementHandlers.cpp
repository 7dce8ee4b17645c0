/*
 * Decides for each kind of placement whether an advert may be offered now, and hands out what it
 * brings. ParseData takes the conditions and rewards from the configuration, CanPlay adds the
 * placement's own conditions to those of BasePlacementHandler, and GrantRewards pays. IsForcedOn
 * overrides the conditions. Some handlers carry state from one step to the next, such as a reward
 * picked in CanPlay or marks that belong to a level attempt, so the order of the calls and of the
 * level events matters.
 */
#include "Game/Adverts/PlacementHandlers.h"

#include "Game/DailySpinner/IDailySpinnerV2Manager.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Levels/LevelStateManager.h"
#include "Game/OutOfMoves/IDesperateBuyManager.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/Records/DailyRecords.h"
#include "Game/Player/User.h"
#include "Game/Player/Wallet/WendalInventory.h"
#include "Game/Rewards/RewardKeys.h"
#include "Game/Rewards/Tables/PayoutTables.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- Boosters, drawn by weight ---

void WeightedPlacementHandler::ParseData(const Dictionary &data) {
    ConfigReader(data).Read("minFails", minFails).Read("rewards", weightedRewards);
}

void WeightedPlacementHandler::Reset() {
    SingleAdPlacementHandler::Reset();
    Services::Event()->AddEventHandler<MatchGame::LevelLoadComplete>(this,
                                                                     &WeightedPlacementHandler::OnLevelLoadComplete);
}

// Draws from a copy of the video payout table that has this placement's own weights. The list is
// empty if the service has no such table or it is of another type, so callers must check before
// they take an element.
RewardModels WeightedPlacementHandler::Draw() const {
    const auto *table = dynamic_cast<const DefaultPayoutTable *>(
        RewardService().GetReward(std::string(PayoutTables::VIDEO_ADS_PAYOUT)));
    if (!table)
        return {};
    // SetPayouts replaces the contents, and the table from the reward service must not change with
    // it. Hence the copy.
    const Owned<DefaultPayoutTable> copy = CopyOf(*table);
    copy->SetPayouts(weightedRewards);
    // The qualified name calls PayoutTable's own Generate, bypassing any override in a derived
    // class.
    return static_cast<const DefaultPayoutTable &>(*copy).PayoutTable::Generate(1)->Payouts;
}

bool EABPlacementHandler::CanPlay() {
    if (IsForcedOn()) {
        // The result is ignored, because a forced placement is offered in any case. The call is
        // still needed, since GrantRewards pays only what was picked here.
        PickReward();
        return true;
    }
    // PickReward must stay last: it draws anew and overwrites pickedReward, which should happen
    // only if the other conditions hold.
    return BasePlacementHandler::CanPlay() && FailedAttemptsToWin() >= minFails && PickReward();
}

// Draws boosters by weight, and picks the first that the level allows.
bool EABPlacementHandler::PickReward() try {
    const LevelDefinition &level = Require(ServiceRef<ILevelDataPayload>()->GetLevelDefinition(), "level");
    const Norvex::RewardModels drawn = Draw();
    const auto allowed = std::ranges::find_if(
        drawn, [&](const RewardModel &reward) { return level.IsBoosterAllowedInLevel(reward.Key); });
    // An empty draw ends here too, as the search then returns the end at once.
    if (allowed == drawn.end())
        return false;
    pickedReward = *allowed;
    return true;
} catch (...) {
    // An error is logged and counts as no reward, so it withholds the offer instead of reaching
    // the caller of CanPlay.
    CaughtExceptionLogger::Error<EABPlacementHandler>();
    return false;
}

void EABPlacementHandler::GrantRewards() {
    // Pays the pick of the last successful PickReward and draws nothing new, so what was found
    // allowed in the level is what the player gets.
    if (pickedReward)
        Keep({*pickedReward});
}

void PGBPlacementHandler::ParseData(const Dictionary &data) {
    // The base class reads minFails and the weighted rewards, which CanPlay and Draw depend on.
    WeightedPlacementHandler::ParseData(data);
    ConfigReader(data).Read("inventoryThreshold", inventoryThreshold);
}

bool PGBPlacementHandler::CanPlay() {
    if (IsForcedOn())
        return true;
    // One booster in short supply is enough. With a threshold of 3, stocks of 5 and 2 allow the
    // advert, while stocks of 3 and 4 do not. A name without a booster in the inventory is passed
    // over.
    return BasePlacementHandler::CanPlay() && FailedAttemptsToWin() >= minFails &&
           std::ranges::any_of(PreGameBoosters, [&](const std::string &name) {
               const IBooster *booster = Inventory().Boosters()[name];
               return booster && booster->Quantity() < inventoryThreshold;
           });
}

void PGBPlacementHandler::GrantRewards() {
    // Unlike EABPlacementHandler, this one draws only when it pays. Just the first payout is
    // applied, and an empty draw gives nothing.
    if (const Norvex::RewardModels drawn = Draw(); !drawn.empty())
        Apply(drawn.front());
}

// --- Spins, and the placements of events ---

void EXSPlacementHandler::ParseData(const Dictionary &data) { ConfigReader(data).ReadInPlace("reward", reward); }

bool EXSPlacementHandler::CanPlay() {
    // Allows the advert only while no extra spin has been purchased: a count of 0 passes, 1 does
    // not.
    return IsForcedOn() ||
           (BasePlacementHandler::CanPlay() && Player().GetComponent<DailySpinnerData>()->ExtraSpinsPurchased() < 1);
}

void EXSPlacementHandler::GrantRewards() { Apply(reward); }

bool EXS2PlacementHandler::CanPlay() {
    const ServiceRef<IDailySpinnerV2Manager> wheel;
    // The manager may be absent, so it is tested before it is asked about the limit. Without it,
    // only a forced placement can play.
    return IsForcedOn() || (wheel && !wheel->RespinLimitHit() && BasePlacementHandler::CanPlay());
}

void RUDOPlacementHandler::ParseData(const Dictionary &data) {
    // Drops the reward of an earlier configuration, which would otherwise remain if the new data
    // brought none.
    reward.reset();
    ConfigReader(data).Read("reward", reward);
}

void RUDOPlacementHandler::GrantRewards() {
    // The reward is optional, but the base class is told of the grant either way.
    if (reward)
        Apply(*reward);
    SingleAdPlacementHandler::GrantRewards();
}

bool INTPlacementHandler::CanPlay() {
    const ILevelProgressionManager *progression = LevelProgression();
    // Without a progression manager, or in a world of another type than DEFAULT, only a forced
    // placement can play.
    return IsForcedOn() ||
           (BasePlacementHandler::CanPlay() && progression && progression->Type() == WorldType::DEFAULT);
}

// --- OOL: out of lives ---

bool OOLPlacementHandler::CanPlay() {
    if (IsForcedOn())
        return true;
    const Hearts &hearts = Player().GetComponent<WendalInventory>()->hearts;
    // An empty stock alone is not enough: while a time modifier is active on the hearts, the
    // advert is withheld.
    return BasePlacementHandler::CanPlay() && !hearts.IsTimeModifierActive() && hearts.Quantity() == 0;
}

void OOLPlacementHandler::GrantRewards() {
    // Grants a single heart, or nothing if the service generates none.
    if (const auto heart = RewardService().Generate(std::string(Store::Currencies::HEARTS), 1, true))
        Apply(*heart);
}

void OOLPlacementHandler::Reset() {
    SingleAdPlacementHandler::Reset();
    Services::Event()->AddEventHandler<HeartsChangedEvent>(this, &OOLPlacementHandler::OnHeartsChanged);
}

// --- OOM: out of moves ---

void OOMPlacementHandler::Initialize(const VideoAdsConfigV2::Properties &propertiesConfig,
                                     const VideoAdsConfigV2::GlobalLimit *globalLimitConfig) {
    BasePlacementHandler::Initialize(propertiesConfig, globalLimitConfig);
    // Subscribed here and not in Reset, where the other handlers of this file do it.
    const auto events = Services::Event();
    events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &OOMPlacementHandler::OnLevelLoadComplete);
    events->AddEventHandler<MatchGame::LevelPreLoseEvent>(this, &OOMPlacementHandler::OnLevelPreLose);
}

void OOMPlacementHandler::ParseData(const Dictionary &data) {
    ConfigReader(data)
        .Read("minGoals", minGoals)
        .Read("minGoalsRemainingPct", minGoalsRemainingPct)
        .ReadInPlace("reward", SingleReward);
}

void OOMPlacementHandler::Reset() {
    BasePlacementHandler::Reset();
    Services::GetLogger<OOMPlacementHandler>().Info("OOMPLacementHandler Reset");
    // The marks of the current attempt are left alone here; OnLevelLoadComplete clears those.
    rewardsGrantedOnAdWatchFail = false;
}

void OOMPlacementHandler::OnLevelLoadComplete() {
    // Each loaded level is a new attempt, so the old random value, the loss and the seen advert no
    // longer count. The number of goals at the start is kept as the base for the share in
    // AreEnoughGoalsLeft.
    ForgetRandomValue();
    lostDispatched = videoAdForAttemptSeen = false;
    startGoals = ServiceRef<MatchGame::ILevelManager>()->GameStartGoalCount();
}

RewardModels OOMPlacementHandler::AvailableRewards() const {
    // A sequence lists the rewards of all its steps here, whereas GrantRewards pays only those of
    // step 0.
    return IsSequenceEnabled() ? GetAllSequenceRewards() : Norvex::RewardModels{SingleReward};
}

bool OOMPlacementHandler::CanPlay() {
    if (IsForcedOn())
        return true;
    try {
        // TakeLoss comes first and uses up the noted loss even if a later condition fails. A
        // second call then passes only if the level's state is LOST. A tier index of 1 or more, or
        // an advert already seen in this attempt, rules the offer out.
        return TakeLoss() && BasePlacementHandler::CanPlay() && startGoals >= minGoals && AreEnoughGoalsLeft() &&
               ServiceRef<IDesperateBuyManager>()->CurrentTierIndex() <= 0 && !videoAdForAttemptSeen;
    } catch (...) {
        // An exception from any of these checks means no offer.
        return false;
    }
}

bool OOMPlacementHandler::TakeLoss() {
    // Reads the mark and clears it in one step, so that a noted loss counts once. The level's
    // state is the second source, and its module may be null.
    const bool wasLost = std::exchange(lostDispatched, false);
    const auto *state = ServiceRef<MatchGame::ILevelManager>()->GetModule<LevelStateManager>();
    return wasLost || (state && state->State == MatchGame::LevelState::LOST);
}

bool OOMPlacementHandler::AreEnoughGoalsLeft() const {
    auto *board = ServiceRef<MatchGame::ILevelManager>()->GetBoardController();
    const int32_t left = Require(board, "board").CurrentBoard()->GetSimulator().GetBlockGoalSet()->TotalGoalCount();
    // The limit is a fraction, not a number up to 100: with 3 of 10 goals left the share is 0.3,
    // which meets a limit of 0.25 but not one of 0.5. Without the casts, the integer division
    // would give 0.
    return float(left) / float(startGoals) >= minGoalsRemainingPct;
}

void OOMPlacementHandler::GrantRewards() {
    Keep(IsSequenceEnabled() ? GetSequenceStepRewards(0) : Norvex::RewardModels{SingleReward});
    Services::GetLogger<OOMPlacementHandler>().Info("OOMPLacementHandler GrantRewards");
}

// --- WIN: after a win ---

// An entry is a reward, or a table that a reward is drawn from.
void WINPlacementHandler::ParseData(const Dictionary &data) {
    ConfigReader(data).Read("minFails", minFails).ReadWith("rewards", [this](const Value &entries) {
        // Anything but a list leaves the earlier rewards in place.
        if (!entries.IsList())
            return;
        // Parsing again replaces the rewards instead of adding to them.
        rewardModels.clear();
        for (auto &entry : ConfigReader::To<Norvex::RewardModels>(entries)) {
            // Tables are drawn from now, not at the win, so the result stays the same until the
            // data is parsed again. An entry whose key is no table is taken as it is. Each entry
            // adds at most one reward, and an empty draw adds none.
            auto *table = dynamic_cast<DefaultPayoutTable *>(RewardService().GetReward(entry.Key));
            const Norvex::RewardModels drawn =
                table ? table->PayoutTable::Generate(entry.Quantity)->Payouts : Norvex::RewardModels{entry};
            if (!drawn.empty())
                rewardModels.push_back(drawn.front());
        }
    });
}

void WINPlacementHandler::Reset() {
    SingleAdPlacementHandler::Reset();
    const auto events = Services::Event();
    // Two events lead to OnWin and two to OnLevelChange, so both methods must bear being called
    // twice for the same level.
    events->AddEventHandler<MatchGame::LevelWinEvent>(this, &WINPlacementHandler::OnWin);
    events->AddEventHandler<MatchGame::LevelPreWinEvent>(this, &WINPlacementHandler::OnWin);
    events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &WINPlacementHandler::OnLevelChange);
    events->AddEventHandler<MatchGame::LevelUnloadComplete>(this, &WINPlacementHandler::OnLevelChange);
}

bool WINPlacementHandler::CanPlay() {
    return IsForcedOn() || (BasePlacementHandler::CanPlay() && FailedAttemptsToWin() >= minFails && isWon);
}

void WINPlacementHandler::GrantRewards() {
    // Without rewards, no timebox event is added either.
    if (rewardModels.empty())
        return;
    List records;
    for (const RewardModel &reward : rewardModels) {
        Apply(reward);
        records.Add(Dictionary{{"rewardKey", reward.Key}, {"amount", reward.Quantity}});
    }
    // Besides being applied, the rewards are listed in an event that lasts TIMEBOX_SECONDS. Two
    // rewards give two records, each with its key and amount.
    TimeboxEventConfig shown;
    shown.Id = TIMEBOX;
    shown.Duration = TIMEBOX_SECONDS;
    shown.Data = Dictionary{{"rewards", records}};
    ServiceRef<ITimeboxService>()->AddEvent(shown);
}

// The base named in each description has to match the class's real one. The two marked abstract
// only serve as bases for the others.
void SingleAdPlacementHandler::Describe(TypeDescription<SingleAdPlacementHandler> type) {
    type.Base<BasePlacementHandler>().Abstract();
}
void WeightedPlacementHandler::Describe(TypeDescription<WeightedPlacementHandler> type) {
    type.Base<SingleAdPlacementHandler>().Abstract();
}
void EABPlacementHandler::Describe(TypeDescription<EABPlacementHandler> type) { type.Base<WeightedPlacementHandler>(); }
void PIEPlacementHandler::Describe(TypeDescription<PIEPlacementHandler> type) { type.Base<EABPlacementHandler>(); }
void PGBPlacementHandler::Describe(TypeDescription<PGBPlacementHandler> type) {
    // PreGameBoosters is the one field described here; CanPlay goes through its names to look for
    // a booster that runs low.
    type.Base<WeightedPlacementHandler>().Fields<&PGBPlacementHandler::PreGameBoosters>();
}
void EXSPlacementHandler::Describe(TypeDescription<EXSPlacementHandler> type) { type.Base<SingleAdPlacementHandler>(); }
void EXS2PlacementHandler::Describe(TypeDescription<EXS2PlacementHandler> type) {
    type.Base<SingleAdPlacementHandler>();
}
void RUDOPlacementHandler::Describe(TypeDescription<RUDOPlacementHandler> type) {
    type.Base<SingleAdPlacementHandler>();
}
void OOPSPlacementHandler::Describe(TypeDescription<OOPSPlacementHandler> type) {
    type.Base<SingleAdPlacementHandler>();
}
void INTPlacementHandler::Describe(TypeDescription<INTPlacementHandler> type) { type.Base<SingleAdPlacementHandler>(); }
void OOLPlacementHandler::Describe(TypeDescription<OOLPlacementHandler> type) { type.Base<SingleAdPlacementHandler>(); }
void OOMPlacementHandler::Describe(TypeDescription<OOMPlacementHandler> type) { type.Base<BasePlacementHandler>(); }
void WINPlacementHandler::Describe(TypeDescription<WINPlacementHandler> type) { type.Base<SingleAdPlacementHandler>(); }
// These names are plain strings, so renaming a class does not change the name it is registered
// under.
DESCRIBED_TYPE(SingleAdPlacementHandler, "Tarrowby.SingleAdPlacementHandler")
DESCRIBED_TYPE(WeightedPlacementHandler, "Tarrowby.WeightedPlacementHandler")
DESCRIBED_TYPE(EABPlacementHandler, "Tarrowby.EABPlacementHandler")
DESCRIBED_TYPE(PIEPlacementHandler, "Tarrowby.PIEPlacementHandler")
DESCRIBED_TYPE(PGBPlacementHandler, "Tarrowby.PGBPlacementHandler")
DESCRIBED_TYPE(EXSPlacementHandler, "Tarrowby.EXSPlacementHandler")
DESCRIBED_TYPE(EXS2PlacementHandler, "Tarrowby.EXS2PlacementHandler")
DESCRIBED_TYPE(RUDOPlacementHandler, "Tarrowby.RUDOPlacementHandler")
DESCRIBED_TYPE(OOPSPlacementHandler, "Tarrowby.OOPSPlacementHandler")
DESCRIBED_TYPE(INTPlacementHandler, "Tarrowby.INTPlacementHandler")
DESCRIBED_TYPE(OOLPlacementHandler, "Tarrowby.OOLPlacementHandler")
DESCRIBED_TYPE(OOMPlacementHandler, "Tarrowby.OOMPlacementHandler")
DESCRIBED_TYPE(WINPlacementHandler, "Tarrowby.WINPlacementHandler")

}
