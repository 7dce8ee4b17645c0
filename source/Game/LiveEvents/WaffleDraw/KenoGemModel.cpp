#include "Game/LiveEvents/WaffleDraw/KenoGemModel.h"

#include "Game/Accounts/ServerTimeService.h"
#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/LiveEvents/WaffleDraw/KenoTracking.h"
#include "Game/Player/Boosters.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/Services.h"
#include "Engine/Utilities/Randomizer.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "Foundation/Random.h"

#include <bit>
#include <numeric>

namespace Tarrowby {

using namespace Norvex;

// --- Lifecycle ---

void KenoGemModel::Activate() {
    SmallGameGemModel::Activate();
    SetTokens(IsFTUECompleted(FTUE::Card) ? StartingTokens() : FTUEStartingTokens());
    InitializeProgressCoordinator();
    TryFindLeaderboardEvent();
    if (tracking)
        tracking->Activate(*this);
}

void KenoGemModel::Refresh() {
    SmallGameGemModel::Refresh();
    numbers.clear();
    previouslyMarkedNumbers = -1;
    InitializeProgressCoordinator();
    TryFindLeaderboardEvent();
    if (JackpotSubmitted() == jackpotSubmissionFailed)
        SubmitJackpotWin();
    if (InStartState()) {
        handlers.Add<MatchGame::LevelPreWinEvent>(this, &KenoGemModel::OnLevelEnd);
        handlers.Add<MatchGame::LevelLoseEvent>(this, &KenoGemModel::OnLevelEnd);
        handlers.Add<MatchGame::LevelQuitEvent>(this, &KenoGemModel::OnLevelEnd);
    }
    StopWaitingForTime();
    if (const ServiceRef<ServerTimeService> time; time && !time->Initialized())
        time->ServerTimeServiceUpdated.Add(Action(this, &KenoGemModel::OnServerTimeServiceUpdated));
}

void KenoGemModel::Dispose() {
    StopProgress();
    StopWaitingForTime();
    handlers.Remove();
    SmallGameGemModel::Dispose();
}

void KenoGemModel::OnLevelEnd() {
    if (!InStartState())
        return;
    handlers.Remove();
    SetInStartState(false);
    TellBadge();
}

void KenoGemModel::StopWaitingForTime() {
    if (const ServiceRef<ServerTimeService> time; time)
        time->ServerTimeServiceUpdated.Remove(Action(this, &KenoGemModel::OnServerTimeServiceUpdated));
}

void KenoGemModel::OnServerTimeServiceUpdated() {
    StopWaitingForTime();
    TellBadge();
}

PlayerFacingStates KenoGemModel::CurrentState() const {
    const GemUserEventState state = GemUserEvent()->State;
    if (state == GemUserEventState::Completed || state == GemUserEventState::Rewarded ||
        (state == GemUserEventState::InProgress && !HasTimeLeft()))
        return SkipToRewards() ? PlayerFacingStates::CLAIM : PlayerFacingStates::END;
    return InStartState() ? PlayerFacingStates::START : PlayerFacingStates::PROGRESS;
}

void KenoGemModel::SetSkipToRewards(bool value) {
    SetStateData("skipToRewards", value);
    TellBadge();
}

bool KenoGemModel::TimeValid() const {
    const ServiceRef<ServerTimeService> time;
    return time && time->Initialized();
}

bool KenoGemModel::ReadyForDrawing() const {
    const auto &end = GemUserEvent()->EndsAt;
    const ServiceRef<ServerTimeService> time;
    return time && time->GetServerTimestamp() >= (end ? end->UnixSeconds() : 0);
}

bool KenoGemModel::CanShowFTUE(std::string_view ftueId) const {
    const PlayerFacingStates state = CurrentState();
    return (state == PlayerFacingStates::START || state == PlayerFacingStates::PROGRESS) && !IsFTUECompleted(ftueId);
}

// --- Settings ---

Dictionary KenoGemModel::ProgressCoordinatorConfig() const {
    const Value settings = ConfigData<Value>("progressCoordinatorConfig", nullptr);
    return settings.IsDictionary() ? settings.AsDictionary() : Dictionary();
}

const SimpleWeightedPayoutTable &KenoGemModel::BonusRewardPayoutTable() {
    if (const Value table = ConfigData<Value>("bonusRewardPayoutTable", nullptr); !table.IsNull())
        baseBonusRewardPayoutTable.FromObject(table);
    return baseBonusRewardPayoutTable;
}

// --- Tickets ---

MultiplierWinStreakProgressCoordinator *KenoGemModel::ProgressCoordinator() const {
    return GetComponent<MultiplierWinStreakProgressCoordinator>();
}

void KenoGemModel::StopProgress() const {
    if (auto *coordinator = ProgressCoordinator())
        coordinator->UnsubscribeFromScoreUpdates();
}

void KenoGemModel::InitializeProgressCoordinator() {
    auto *coordinator = ProgressCoordinator();
    if (!coordinator)
        return;
    coordinator->SetData(*CreateProgressCoordinatorDataContext(ProgressCoordinatorIds::MULTIPLIER_WIN_STREAK,
                                                               ProgressCoordinatorConfig()));
    if (GemUserEvent()->State == GemUserEventState::InProgress)
        CountGains(*coordinator, Delegate(this, &KenoGemModel::UpdateProgress));
}

void KenoGemModel::UpdateProgress(int32_t gain) {
    if (GemUserEvent()->State != GemUserEventState::InProgress)
        return StopProgress();
    // Tickets from a level that was begun in time still count after the event's end, but they are the last.
    if (!HasTimeLeft())
        StopProgress();
    if (gain == 0)
        return;
    SetLastProgress(gain);
    SetTokens(Tokens() + gain);
    SetWinsSincePickNowSliderShown(WinsSincePickNowSliderShown() + 1);
    if (tracking)
        tracking->TrackTokensEarned(*this, GetLastProgress(false),
                                    ProgressCoordinator()->GetCurrentMultiplierWinSteakScore());
}

static int32_t ScoreOnNextWin(const MultiplierWinStreakProgressCoordinator &coordinator) {
    if (const auto *points = coordinator.GetMultiplierWinStreakDict(); points) {
        const auto tier = points->find(ToText(coordinator.GetNextWinStreakKeyOnLevelWin()));
        if (tier != points->end() && tier->second > 0)
            return tier->second;
    }
    return coordinator.DefaultScoreDelta();
}

ISmallGame::Standing KenoGemModel::CurrentStanding() const {
    const auto *coordinator = ProgressCoordinator();
    const bool canWin = coordinator && GemUserEvent()->State == GemUserEventState::InProgress && HasTimeLeft();
    const std::optional<RewardModel> jackpot = TryGetJackpotReward();
    return {ToText(Tokens()), canWin ? ScoreOnNextWin(*coordinator) : 0,
            jackpot ? RewardModels{*jackpot} : RewardModels()};
}

int32_t KenoGemModel::DebugWinStreak() const {
    const auto *coordinator = ProgressCoordinator();
    return coordinator ? coordinator->CurrentWinStreak() : 0;
}

// --- The card that is being filled ---

int32_t KenoGemModel::CountMarkedNumbers(int32_t card, int32_t numChoices) {
    return std::min(std::popcount(uint32_t(card) & ((1u << NumNumbers) - 1)), numChoices);
}

KenoGemModel::Indices KenoGemModel::GetSelectedNumbers(int32_t card) {
    Indices selected;
    for (int32_t index = 0; index < NumNumbers; ++index)
        if (IsNumberMarked(card, index))
            selected.push_back(index + 1);
    return selected;
}

bool KenoGemModel::TryMarkNumber(int32_t index) {
    if (index < 0 || index >= NumNumbers || IsNumberMarked(index) || Tokens() < 1)
        return false;
    SetCurrentCard(CurrentCard() | 1 << index);
    SetTokens(Tokens() - 1);
    TellBadge();
    return true;
}

bool KenoGemModel::TryUnmarkNumber(int32_t index) {
    if (!IsNumberMarked(index))
        return false;
    SetCurrentCard(CurrentCard() & ~(1 << index));
    SetTokens(Tokens() + 1);
    TellBadge();
    return true;
}

KenoGemModel::Indices KenoGemModel::AutoMarkNumbers() {
    Indices marked;
    if (Tokens() < 1 || CardComplete())
        return marked;
    for (int32_t index = 0; index < NumNumbers; ++index)
        if (!IsNumberMarked(index))
            marked.push_back(index);
    Randomizer(Randomizer::RandomSeed()).ShuffleList(marked);
    size_t count = 0;
    while (count < marked.size() && !CardComplete() && TryMarkNumber(marked[count]))
        ++count;
    marked.resize(count);
    TellBadge();
    return marked;
}

// --- Cards that are handed in ---

KenoGemModel::CardList KenoGemModel::Cards() const {
    CardList cards;
    if (const List stored = GetStateData<List>("cards", nullptr); stored)
        for (const Value &card : stored)
            cards.push_back(TryConvert<int32_t>(card).value_or(0));
    return cards;
}

void KenoGemModel::SetCards(const CardList &cards) {
    const List stored;
    for (const int32_t card : cards)
        stored.Add(card);
    SetStateData("cards", cards.empty() ? Value() : Value(stored));
}

void KenoGemModel::SetupPreviouslyMarkedNumbers(const CardList &previousCards) const {
    if (previouslyMarkedNumbers == -1)
        previouslyMarkedNumbers =
            std::accumulate(previousCards.begin(), previousCards.end(), 0, std::bit_or<int32_t>());
}

bool KenoGemModel::IsNumberPreviouslyMarked(int32_t index) const {
    SetupPreviouslyMarkedNumbers(previouslyMarkedNumbers == -1 ? Cards() : CardList());
    return IsNumberMarked(previouslyMarkedNumbers, index);
}

bool KenoGemModel::TrySubmitCard(RewardModels &bonusRewards, Indices &rolledNumbers) {
    bonusRewards.clear();
    rolledNumbers.clear();
    const int32_t card = CurrentCard(), numChoices = NumChoices();
    if (!IsCardCompleted(card, numChoices))
        return false;
    CardList cards = Cards();
    SetupPreviouslyMarkedNumbers(cards);
    previouslyMarkedNumbers |= card;
    cards.push_back(card);
    SetCards(cards);
    SetCurrentCard(0);

    const int32_t report = JackpotSubmitted();
    const bool isJackpot = GetNumMatches(card) == numChoices;
    if (report == jackpotSubmissionFailed || (isJackpot && report != jackpotSubmissionSuccess))
        SubmitJackpotWin();
    bonusRewards = GenerateBonusRewards(card, numChoices, rolledNumbers);

    const ServiceRef<User> user;
    const auto *stats = user->GetComponent<Stats>();
    stats->SetKenoCardsSubmitted(stats->KenoCardsSubmitted() + 1);
    user->ApplyChanges();
    if (tracking)
        tracking->TrackSubmitCard(*this, card, Seed(), int32_t(cards.size()), bonusRewards);
    TellBadge();
    return true;
}

void KenoGemModel::DebugClearAllCards() {
    DebugClearCard();
    previouslyMarkedNumbers = -1;
    SetCards({});
}

// --- Bonus rewards ---

RewardModels KenoGemModel::GenerateBonusRewards(int32_t card, int32_t numRolls, Indices &rolledNumbers) {
    RewardModels rewards;
    const size_t most = size_t(std::max(0, std::min(numRolls, BonusRewardMax())));
    for (int32_t index = 0, rolls = 0; index < NumNumbers && rolls < numRolls && rewards.size() < most; ++index) {
        if (!IsNumberMarked(card, index))
            continue;
        ++rolls;
        if (SharedRandom().NextInt(0, 100) >= BonusRewardChance())
            continue;
        if (const RewardModel *payout = BonusRewardPayoutTable().GetNextPayout()) {
            rewards.push_back(*payout);
            rolledNumbers.push_back(index);
        }
    }
    if (!rewards.empty())
        AddBonusRewards(rewards);
    return rewards;
}

void KenoGemModel::AddBonusRewards(const RewardModels &rewards) {
    const Dictionary stored = GetStateData<Dictionary>("bonusRewards", nullptr);
    const Dictionary sums = stored ? Value(stored).Clone().AsDictionary() : Dictionary();
    for (const RewardModel &reward : rewards)
        sums.Set(reward.Key, Lenient<int32_t>(sums, reward.Key).value_or(0) + reward.Quantity);
    SetStateData("bonusRewards", sums);
    SetBonusRewardsEarned(BonusRewardsEarned() + int32_t(rewards.size()));
}

RewardModels KenoGemModel::BonusRewards() const {
    RewardModels rewards;
    if (const Dictionary stored = GetStateData<Dictionary>("bonusRewards", nullptr); stored)
        for (const auto &[key, quantity] : stored)
            rewards.emplace_back(std::string(key), TryConvert<int32_t>(quantity).value_or(0));
    std::ranges::stable_sort(
        rewards, [](const RewardModel &a, const RewardModel &b) { return Boosters::RewardComparer(a, b) < 0; });
    return rewards;
}

KenoGemModel::RewardChestSize KenoGemModel::BonusRewardChestSize() const {
    const int32_t earned = BonusRewardsEarned();
    return earned >= LargeChestThreshold()    ? RewardChestSize::Large
           : earned >= MediumChestThreshold() ? RewardChestSize::Medium
                                              : RewardChestSize::Normal;
}

void KenoGemModel::Describe(TypeDescription<KenoGemModel> type) {
    type.Base<SmallGameGemModel>()
        .Interface<IKenoGemModel>()
        .Fields<&KenoGemModel::baseBonusRewardPayoutTable, &KenoGemModel::tracking>()
        .Mark(
            EventSettings()
                .Has<Dictionary>("progressCoordinatorConfig", ProgressCoordinatorSettings())
                .Has<Dictionary>("bonusRewardPayoutTable", PayoutTableSettings())
                .Has<int32_t>("seed", "numChoices", "startingTokens", "ftueStartingTokens", "chestThresholdMedium",
                              "chestThresholdLarge", "pickNowSliderWinCooldown", "bonusRewardPercentChance",
                              "bonusRewardMax")
                .Has<std::string>("leaderboardId")
                .Has<Dictionary>("jackpotReward", RewardSettings())
                .Has<List>("rewardData", EventSettings().Has<int32_t>("maxMatches", "chestTier").Has<List>("rewards")));
}
DESCRIBED_TYPE(KenoGemModel, "Tarrowby.KenoGemModel")

}
