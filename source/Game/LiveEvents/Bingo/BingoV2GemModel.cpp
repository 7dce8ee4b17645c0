/*
 * Runs the bingo event: level wins earn spins, spins draw numbers, misses fill the wild meter, and
 * the meter pays for a space that the player chooses. The card isn't stored; InitializeCard
 * rebuilds it and the draw order from a seed, then repeats the marks from the stored draw position
 * and chosen spaces. Activate starts an event and Refresh resumes one, both with the card first,
 * since the progress coordinator looks for a blackout. Coins are paid by CompleteEvent, after a
 * blackout or when time is up, and the outcome moves a tier that outlives the event.
 */
#include "Game/LiveEvents/Bingo/BingoV2GemModel.h"

#include "Game/Configuration/ClientUtils.h"
#include "Game/EventKit/Coordinators/LevelResultProgressCoordinators.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Gem/GrantedPrizes.h"
#include "Game/Levels/Rounds/LevelLifeCycleManager.h"
#include "Game/LiveEvents/Bingo/BingoV2Tracking.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/Player/PersistentTiersManager.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/PayoutTable.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/Randomizer.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Random.h"

#include <cmath>
#include <numeric>

namespace Tarrowby {

using namespace Norvex;
using SpinResult = BingoV2GemModel::SpinResult;

// Puts the event's name before the sub id, so that the sources of this event can be told apart by
// their ids.
BingoV2GemModel::BingoV2RewardSource::BingoV2RewardSource(std::string_view subId)
    : EventPrizeSource(Format("{0}_{1}", EVENT_NAME, subId)) {}

// Gives, for example, 17 (Miss).
std::string SpinResult::ToString() const { return Format("{0} ({1})", Number, NameOf(Result)); }

// --- Life cycle ---

void BingoV2GemModel::Activate() {
    SmallGameGemModel::Activate();
    // Must come before GenerateCard, which copies the tier into the event's state.
    const TierChange tier = UpdateTier();
    GenerateCard();
    InitializeProgressCoordinator();
    InitializeEventListeners();
    if (tracking)
        tracking->TrackStart(*this, tier.Current, tier.Previous, MaxTier(), tier.Info);
    SetInStartState(true);
}

void BingoV2GemModel::Refresh() {
    SmallGameGemModel::Refresh();
    // Draws no new seed: the stored one brings back the same card, with its marks.
    InitializeCard();
    InitializeProgressCoordinator();
    InitializeEventListeners();
}

void BingoV2GemModel::Dispose() {
    // Both subscriptions call back into this model, so they end before the base class disposes of
    // it.
    StopProgress();
    RemoveEventListeners();
    SmallGameGemModel::Dispose();
}

PlayerFacingStates BingoV2GemModel::CurrentState() const {
    const GemUserEventState state = GemUserEvent()->State;
    // A blackout never leads to CLAIM, because CheckForBlackout has already begun the payout.
    if (card.BlackoutCompleted() || state == GemUserEventState::Rewarded)
        return PlayerFacingStates::END;
    // Once time is up, the event counts as over even while its state still says InProgress. There
    // is something to claim only if the score reaches the points for one coin.
    if (state == GemUserEventState::Completed || (state == GemUserEventState::InProgress && !HasTimeLeft()))
        return Score() >= REWARD_POINTS_PER_COIN ? PlayerFacingStates::CLAIM : PlayerFacingStates::END;
    return InStartState() ? PlayerFacingStates::START : PlayerFacingStates::PROGRESS;
}

// --- The tier, which outlives the event ---

BingoV2GemModel::TierChange BingoV2GemModel::UpdateTier() const {
    const auto *tiers = ServiceRef<User>()->GetComponent<PersistentTiersManager>();
    // Moves the tier by the result of the last card: up after a blackout, down without one. A
    // player with no tier data yet keeps the tier, which is reported as first_card.
    const int32_t previous = tiers->GetTier(TIER_ID);
    TierChange change{previous, previous, "first_card"};
    if (tiers->HasDataFor(TIER_ID)) {
        const bool rises = tiers->GetCustomData<bool>(TIER_ID, LAST_CARD_COMPLETED, false);
        rises ? tiers->Promote(TIER_ID, MaxTier(), 0) : tiers->Demote(TIER_ID, MaxTier(), 0);
        change.Current = tiers->GetTier(TIER_ID);
        // Going from 2 to 3 is a plain promote, and staying at 2 a capped one. A demotion from 4
        // to 2 is more than one step, and a promotion can't end lower by itself, so these two are
        // put down to a lowered maximum.
        const int32_t step = change.Current - previous;
        if (rises)
            change.Info = step == 0 ? "promote_capped" : step < 0 ? "promote_lowered_by_max" : "promote";
        else
            change.Info = step == 0 ? "demote_capped" : step < -1 ? "demote_lowered_by_max" : "demote";
    }
    // Starts the new card as not completed. Unless CheckForBlackout sets this to true, the next
    // event begins with a demotion.
    tiers->SetCustomData(TIER_ID, LAST_CARD_COMPLETED, false);
    return change;
}

int32_t BingoV2GemModel::MaxBoardNumber() const {
    // Limits the memory for the numbers, whatever the settings say.
    static constexpr double limit = 100'000;
    // With the defaults, tier 1 gives 75 * 1.5 = 112.5 numbers. A fifth of that, 22.5, rounds to
    // 23, which makes 115. The clamp works on the double, so that a huge value can't overflow in
    // the conversion, and its lower bound gives the card enough different numbers.
    const double count = ConfigData<int32_t>("numBingoBallsBase", 75) *
                         std::pow(ConfigData<double>("numBingoBallsMultiplier", 1.5), Tier());
    return int32_t(std::clamp(5 * std::round(count / 5), double(BingoCard::NUM_SPACES), limit));
}

int32_t BingoV2GemModel::WildMeterMax() const {
    const int32_t quotient = ConfigData<int32_t>("wildMeterReqQuotient", 5);
    // With 115 numbers and the defaults, the share is (115 - 25) / 5 = 18 and beats the minimum of
    // 10. A quotient of 0 means no share instead of a division by zero, and the 1 keeps the price
    // above zero whatever the settings say.
    const int32_t share = quotient == 0 ? 0 : (MaxBoardNumber() - BingoCard::NUM_SPACES) / quotient;
    return std::max({1, ConfigData<int32_t>("wildMeterReqMin", 10), share});
}

int32_t BingoV2GemModel::RewardPointsPerBingo() const {
    // With the defaults, a bingo is worth 100 points at tier 0 and 240 at tier 2.
    return int32_t(std::round(ConfigData<int32_t>("pointsPerBingoBase", 100) +
                              ConfigData<double>("pointsPerBingoMultiplier", 70) * Tier()));
}

// --- The card ---

void BingoV2GemModel::GenerateCard() {
    // All of this state must be written before InitializeCard runs, which seeds its generators
    // from it, takes the amount of numbers from the tier, and repeats the draws and choices as
    // marks.
    SetStateData("cardSeed", int32_t(ClientUtils::UserHash() * uint32_t(TimeFormat::NowCached())));
    SetStateData("spins", FTUEShown() ? 0 : FTUEBonusSpins());
    SetStateData("spinSeqPos", 0);
    SetStateData("tier", ServiceRef<User>()->GetComponent<PersistentTiersManager>()->GetTier(TIER_ID));
    SetWildMeter(0);
    ClearWildChoices();
    InitializeCard();
}

void BingoV2GemModel::InitializeCard() {
    static constexpr int32_t lowest = std::numeric_limits<int32_t>::min(),
                             highest = std::numeric_limits<int32_t>::max();
    // The draw order and the card each get their own generator, seeded from this one. The order of
    // the two CreateInt calls and the result of MaxBoardNumber must stay the same during an event,
    // or the stored seed would bring back a different card.
    Randomizer seeds(CardSeed());
    Randomizer sequenceRandom(seeds.CreateInt(lowest, highest));
    spinSequence.resize(size_t(MaxBoardNumber()));
    std::iota(spinSequence.begin(), spinSequence.end(), 1);
    sequenceRandom.ShuffleList(spinSequence);
    Randomizer cardRandom(seeds.CreateInt(lowest, highest));
    card.Initialize(cardRandom, int32_t(spinSequence.size()));

    // Brings the stored position into the range of the sequence, so that a negative or too large
    // value can't read outside it.
    const size_t drawn = std::min(size_t(std::max(0, SpinSequencePosition())), spinSequence.size());
    for (size_t i = 0; i < drawn; ++i)
        card.MarkNumber(spinSequence[i]);
    // A chosen space may also be among the numbers drawn above. The second mark is then Invalid
    // and changes nothing.
    const uint64_t chosen = WildSpacesChosen();
    for (int32_t row = 0; row < BingoCard::DIMENSION; ++row)
        for (int32_t col = 0; col < BingoCard::DIMENSION; ++col)
            if (chosen & GetSpaceIndexBitflag(row, col))
                card.MarkNumber(row, col);
}

int32_t BingoV2GemModel::MaxSpinsRemaining() const {
    // Counts the numbers still to be drawn. Those that the player has already marked himself cost no spin, so they are
    // left out.
    const auto first =
        spinSequence.begin() + std::clamp<ptrdiff_t>(SpinSequencePosition(), 0, std::ssize(spinSequence));
    // With 75 numbers, 10 of them drawn and 2 of the rest marked by choice, 63 remain. Numbers
    // that aren't on the card count as well, since a miss costs a spin.
    return int32_t(std::count_if(first, spinSequence.end(), [this](int32_t number) {
        const auto data = card.TryGetNumberData(number);
        return !data || !data->IsMarked();
    }));
}

// --- Drawing balls ---

std::vector<SpinResult> BingoV2GemModel::Spin() {
    std::vector<SpinResult> results;
    if (card.BlackoutCompleted())
        return results;
    // The count limits the balls that cost a spin, while the position also passes over skipped
    // numbers. With a count of 3, a position of 10 and the number at 11 already marked, the balls
    // come from 10, 12 and 13, and the position ends at 14.
    const int32_t first = SpinSequencePosition(), count = std::min(Spins(), MaxSpins());
    int32_t position = first;
    while (int32_t(results.size()) < count && position < std::ssize(spinSequence)) {
        const int32_t number = spinSequence[size_t(position++)];
        // The whole batch is marked on the card here, before the caller has any result to show.
        const BingoCard::Marking marking = card.MarkNumber(number);
        // A number is Invalid if the player has already marked its space himself. It costs no spin, so it is left out.
        if (marking.Result != BingoCard::MarkResult::Invalid)
            results.emplace_back(number, marking);
    }
    SetStateData("spinSeqPos", position);
    // Each miss adds one to the wild meter, and the tracking below gets the hits as what is left
    // of the results.
    const auto misses = int32_t(std::ranges::count(results, BingoCard::MarkResult::Miss, &SpinResult::Result));
    SetWildMeter(WildMeter() + misses);
    SetSpins(Spins() - int32_t(results.size()));
    // Treats are paid before the blackout check, which may complete the event. They also have to
    // be in the results before the loop below counts them.
    DrawTreats(results, first);

    const bool gotBlackout = CheckForBlackout();
    int32_t bingos = 0, treats = 0;
    for (const SpinResult &result : results) {
        bingos += result.NumBingosCompleted;
        treats += result.BonusReward.has_value();
    }
    AddBingosToStats(bingos);
    TellBadge();
    if (tracking)
        tracking->TrackSpin(*this, int32_t(results.size()) - misses, int32_t(results.size()), bingos,
                            BingoCard::GetBingoDisplayType(gotBlackout, bingos), treats, false);
    return results;
}

WeightedPayoutTable *BingoV2GemModel::BonusRewardPayoutTable() const {
    auto *table = GetComponent<WeightedPayoutTable>();
    const Value settings = ConfigData<Value>("bonusRewardPayoutTable", nullptr);
    // Settings are applied to the component's table on each call. Without them the table keeps the
    // content it has.
    if (table && !settings.IsNull())
        table->FromObject(settings);
    return table;
}

void BingoV2GemModel::DrawTreats(std::vector<SpinResult> &results, int32_t firstPosition) {
    const WeightedPayoutTable *table = BonusRewardPayoutTable();
    if (!table || results.empty())
        return;
    WeightedPayoutTable::Candidates candidates = table->AllCandidates();
    int32_t earned = 0;
    // Here i counts balls and not positions. Three balls drawn from position 10 get the ids
    // ball-10 to ball-12 even if a number between them was skipped, so the ids stay below the
    // position where the next draw begins, and two draws share none.
    for (size_t i = 0; i < results.size(); ++i) {
        // The roll comes from the shared generator and not from the card's seed, so a repeated
        // draw may roll differently. With a chance of 25, a roll of 25 or more gives nothing.
        if (SharedRandom().NextInt(0, 100) >= BonusRewardChance())
            continue;
        // The id makes sure that each ball is paid only once, even if the draw wasn't saved and is repeated.
        const std::string id = Format("ball-{0}", firstPosition + int32_t(i));
        const RewardModel *treat = table->GetNextPayout(candidates);
        // A ball shows its treat only if Pay returned true, so a treat that was already paid or
        // was refused doesn't appear in the results.
        if (!treat || HasPaid(id) || !Pay(id, {*treat}, -1, &randomRewardSource))
            continue;
        results[i].BonusReward = *treat;
        ++earned;
    }
    if (earned > 0)
        SetStateData("numRandomRewardsEarned", NumRandomRewardsEarned() + earned);
    // Keeps the treats out of the reward popup, since the balls show them.
    if (const ServiceRef<IRewardFlowManager> shown; shown)
        shown->RemoveRewards(randomRewardSource);
}

SpinResult BingoV2GemModel::ApplyWildMeter(int32_t row, int32_t col) {
    // A full card or a place without a number gives an empty result, and the meter keeps its
    // value.
    const std::optional<int32_t> number = card.TryGetNumber(row, col);
    if (card.BlackoutCompleted() || !number)
        return {};
    const SpinResult result(*number, card.MarkNumber(*number));
    // Stored for InitializeCard, since the draw position says nothing of this mark. The number
    // stays in the draw order, where Spin later passes over it without charge.
    ChooseSpaceAsWild(row, col);
    // Stored so that the price can be given back if another device has chosen the same space.
    SetStateData("wildPrice", WildMeterMax());
    // Only the price is taken: a meter of 13 with a price of 10 keeps 3.
    SetWildMeter(std::max(0, WildMeter() - WildMeterMax()));
    const bool gotBlackout = CheckForBlackout();
    AddBingosToStats(result.NumBingosCompleted);
    if (tracking)
        tracking->TrackSpin(*this, result.IsHit(), 0, result.NumBingosCompleted,
                            BingoCard::GetBingoDisplayType(gotBlackout, result.NumBingosCompleted), 0, true);
    return result;
}

bool BingoV2GemModel::CheckForBlackout() {
    if (!card.BlackoutCompleted())
        return false;
    StopProgress();
    // UpdateTier reads this at the start of the next event and then raises the tier.
    ServiceRef<User>()->GetComponent<PersistentTiersManager>()->SetCustomData(TIER_ID, LAST_CARD_COMPLETED, true);
    CompleteEvent();
    return true;
}

void BingoV2GemModel::AddBingosToStats(int32_t numBingos) {
    if (numBingos < 1)
        return;
    // The draw is already in the event's state by now, so an error in the statistics is logged and
    // goes no further. The caller can still finish and return its results.
    try {
        const ServiceRef<User> user;
        auto *stats = user->GetComponent<Stats>();
        stats->SetBingoV2BingosCompleted(stats->BingoV2BingosCompleted() + numBingos);
        user->ApplyChanges();
    } catch (...) {
        CaughtExceptionLogger::Error<BingoV2GemModel>();
    }
}

// --- Completing the event ---

bool BingoV2GemModel::TryCompleteEvent(const Delegate<void(bool isClosed)> &onComplete) {
    const GemUserEventState state = GemUserEvent()->State;
    // Refuses while the event is closing, so that a second call can't begin another payout.
    if (IsClosing() || state == GemUserEventState::Rewarded)
        return false;
    if (!(state == GemUserEventState::InProgress && !HasTimeLeft()) && state != GemUserEventState::Completed &&
        !card.BlackoutCompleted())
        return false;
    // The return value says only that closing has begun. Whether it succeeded comes later, through
    // onComplete.
    CompleteEvent(onComplete);
    return true;
}

void BingoV2GemModel::CompleteEvent(const Delegate<void(bool isClosed)> &onComplete) {
    std::vector<OwedPrize> prizes;
    // Without coins the list stays empty, but the event is closed all the same.
    if (CoinPayout() > 0)
        prizes.push_back({*boardCompleteRewardSource.Id(), {{"Coins", CoinPayout()}}});
    // The model may be gone when the answer comes, hence the test of bingo; onComplete is called
    // in either case. A failure sets endAutoPopDisabled, and a success clears it.
    CloseAndPay(prizes, [bingo = Ref(this), onComplete](bool isClosed) {
        if (bingo)
            bingo->endAutoPopDisabled = !isClosed;
        if (!isClosed)
            Services::GetLogger<BingoV2GemModel>().Warn("Failed to complete BingoV2 event");
        onComplete(isClosed);
    });
}

// --- Spins from levels ---

void BingoV2GemModel::AddSpinReward(int32_t spinsToAdd) {
    SetLastProgress(spinsToAdd);
    SetSpins(Spins() + spinsToAdd);
}

void BingoV2GemModel::StopProgress() const {
    if (auto *coordinator = GetComponent<BaseProgressCoordinatorComponent>())
        coordinator->UnsubscribeFromScoreUpdates();
}

void BingoV2GemModel::InitializeProgressCoordinator() {
    auto *coordinator = GetComponent<BaseProgressCoordinatorComponent>();
    if (!coordinator)
        return;
    // The entry 1 is for a win at the first attempt, and default for the others.
    coordinator->SetData(
        BaseProgressCoordinatorDataContext(Dictionary{{"1", SpinsPerWinFirstAttempt()}, {"default", SpinsPerWin()}}));
    // Ends the earlier subscription first, so that a repeated call doesn't count a win twice. It
    // also leaves progress off if the event is over or the card is full.
    StopProgress();
    if (GemUserEvent()->State == GemUserEventState::InProgress && !card.BlackoutCompleted())
        CountGains(*coordinator, Delegate(this, &BingoV2GemModel::UpdateProgress));
}

void BingoV2GemModel::UpdateProgress(int32_t gain) {
    // A win that arrives after the event has left InProgress gives nothing and ends the
    // subscription.
    if (GemUserEvent()->State != GemUserEventState::InProgress)
        return StopProgress();
    // This last win still counts, but later ones don't.
    if (!HasTimeLeft()) {
        StopProgress();
        OnTimerComplete();
    }
    // Comes after the test of the time, so that a gain of 0 can still end an event whose time is
    // up.
    if (gain == 0)
        return;
    AddSpinReward(gain);
    if (tracking)
        tracking->TrackWin(*this, gain, gain == SpinsPerWinFirstAttempt());
}

ISmallGame::Standing BingoV2GemModel::CurrentStanding() const {
    Standing standing{.Held = ToText(Spins())};
    if (card.BlackoutCompleted())
        return standing;
    if (GemUserEvent()->State == GemUserEventState::InProgress && HasTimeLeft()) {
        const ServiceRef<User> user;
        const auto *levels = user ? user->GetComponent<ILevelProgressionManager>() : nullptr;
        // The higher rate for a first attempt holds while the level has no attempts. If the level
        // data isn't there, the normal rate is shown.
        const bool isFirst = levels && levels->CurrentModel().Levels()[levels->UnlockedLevel()].Attempts() < 1;
        standing.PerWin = isFirst ? SpinsPerWinFirstAttempt() : SpinsPerWin();
    }
    // What one more bingo adds to the coins.
    const int32_t coins = (Score() + RewardPointsPerBingo()) / REWARD_POINTS_PER_COIN - CoinPayout();
    // Points become coins in whole steps, so one bingo may add none, and then no prize is named.
    // If a coin took 100 points, a score of 150, a payout of 1 and 170 points per bingo would give
    // 320 / 100 - 1 = 2 coins.
    if (coins > 0)
        standing.NextPrize = {{"Coins", coins}};
    return standing;
}

// --- Levels ---

void BingoV2GemModel::InitializeEventListeners() {
    // Removes the handler first, so that Activate and Refresh together leave it registered only
    // once.
    RemoveEventListeners();
    if (const ServiceRef<LevelLifeCycleManager> levels; levels && IsRunning())
        levels->OnLevelLoaded.Add(Action(this, &BingoV2GemModel::OnLevelLoaded));
}

void BingoV2GemModel::RemoveEventListeners() {
    if (const ServiceRef<LevelLifeCycleManager> levels; levels)
        levels->OnLevelLoaded.Remove(Action(this, &BingoV2GemModel::OnLevelLoaded));
}

void BingoV2GemModel::OnLevelLoaded() {
    if (InStartState())
        SetInStartState(false);
    // The counter in the condition below rises only if the tests before it hold, and it is
    // compared before it rises. If 2 levels are required, the third such level closes the event.
    ++drawNowSliderLevelCount;
    // Closes an event in which nothing is left to play or to win.
    if (CurrentState() == PlayerFacingStates::END && !HasInteractions() && CoinPayout() < 1 &&
        loadedLevelsAfterNoRewardsNoSpinsEnd++ >= NoRewardsNoSpinsLevelsRequired())
        CompleteEvent();
}

// --- Notices ---

bool BingoV2GemModel::CanShowLastChanceSlider() const {
    // The counterpart of the test in OnLevelLoaded: an ended event that still has interactions is
    // announced here, while one without them is counted towards closing.
    return !lastChanceSliderShown && CurrentState() == PlayerFacingStates::END && HasInteractions();
}
bool BingoV2GemModel::CanShowDrawNowSlider() const {
    return Spins() >= 1 && drawNowSliderLevelCount >= DrawNowSliderLevelsRequired();
}

void BingoV2GemModel::DebugRegenerateCard() {
    // The new card draws from position 0 again, so the ids ball-0, ball-1 and so on come back. The
    // record of granted prizes is dropped so that they can be paid again.
    GrantedPrizes::Forget(Id());
    GenerateCard();
}

void BingoV2GemModel::Describe(TypeDescription<BingoV2GemModel> type) {
    // The setting names must match the keys that the code passes to ConfigData, such as
    // numBingoBallsBase in MaxBoardNumber, and their types must match too.
    type.Base<SmallGameGemModel>()
        .Interface<IBingoV2GemModel>()
        .Interface<IBingoSpinHolder>()
        .Fields<&BingoV2GemModel::tracking>()
        .Mark(EventSettings()
                  .Has<int32_t>("numBingoBallsBase", "wildMeterReqQuotient", "wildMeterReqMin", "pointsPerBingoBase",
                                "maxSpins", "spinsPerWin", "spinsPerWinFirstAttempt", "maxTier",
                                "bonusRewardPercentChance", "ftueBonusSpins", "drawNowSliderRequiredLevels",
                                "noRewardsNoSpinsEndLevelsRequired")
                  .Has<double>("numBingoBallsMultiplier", "pointsPerBingoMultiplier")
                  .Has<Dictionary>("bonusRewardPayoutTable", PayoutTableSettings()));
}
DESCRIBED_TYPE(BingoV2GemModel, "Tarrowby.BingoV2GemModel")

}
