/*
 * Computes the outcome of the draw from the seed and the submitted cards, and pays it out. The
 * drawn numbers are cached, while card scores, reward buckets and prizes are worked out from them
 * on each call. A single visitor walks over what was won, and both the reward sources and the
 * prizes to grant are made with it, so the two follow the same rules. Jackpot wins are also
 * reported to a leaderboard, and reporting a win and listing the winners both begin with the same
 * asynchronous lookup of its event.
 */
#include "Game/EventKit/Leaderboards/LeaderboardsServiceUtil.h"
#include "Game/EventKit/Leaderboards/LeaderboardsServiceWrapper.h"
#include "Game/LiveEvents/WaffleDraw/KenoGemModel.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/Randomizer.h"
#include "Foundation/Format.h"
#include "LeaderboardsSdk/LeaderboardsService.h"

#include <numeric>

// The second half of the Waffle Draw's model: the drawing, what the cards have won, and who has won the jackpot.
namespace Tarrowby {

using namespace Norvex;
using Kelvane::LeaderboardsSdk::LeaderboardEvent;
using Kelvane::LeaderboardsSdk::LeaderboardsService;

// --- The drawing ---

void KenoGemModel::GenerateNumbers(int32_t numChoices, int32_t seed, Indices &numbers) {
    numbers.resize(NumNumbers);
    std::iota(numbers.begin(), numbers.end(), 0);
    Randomizer(seed).ShuffleList(numbers);
    numbers.resize(size_t(numChoices));
}

// Draws on first use and keeps the result; an empty cache means that nothing has been drawn yet. A
// change of seed or choices has no effect here while the cache is filled.
const KenoGemModel::Indices &KenoGemModel::Numbers() const {
    if (numbers.empty())
        GenerateNumbers(NumChoices(), Seed(), numbers);
    return numbers;
}

// Works on a copy, because Numbers() hands out the cache that matching relies on. Numbers are
// indices from 0 inside the model and start from 1 on screen, so index 0 is displayed as 1.
KenoGemModel::Indices KenoGemModel::DisplayNumbers() const {
    Indices displayed = Numbers();
    for (int32_t &number : displayed)
        ++number;
    return displayed;
}

int32_t KenoGemModel::GetNumMatches(int32_t card) const {
    return int32_t(std::ranges::count_if(Numbers(), [card](int32_t index) { return IsNumberMarked(card, index); }));
}

// The result runs parallel to Numbers(). If 4 and 7 are drawn, two cards mark 4 and one marks 7,
// it is {2, 1}.
KenoGemModel::Indices KenoGemModel::GetTotalMatches() const {
    const CardList cards = Cards();
    Indices matches;
    for (const int32_t index : Numbers())
        matches.push_back(
            int32_t(std::ranges::count_if(cards, [index](int32_t card) { return IsNumberMarked(card, index); })));
    return matches;
}

// --- What cards are worth ---

KenoGemModel::KenoRewardSource::KenoRewardSource(std::string_view subId)
    : EventPrizeSource(Format("{0}_{1}", EVENT_NAME, subId)) {}

void KenoGemModel::RewardData::FromObject(const Value &value) {
    ConfigReader(value).Read("maxMatches", maxMatches).Read("chestTier", chestTier).Read("rewards", rewards);
}

// Created on first use and then shared, so cards in the same bucket yield the same pointer. The
// range is part of the id: a bucket for 2 to 3 matches ends in "_2-3".
const std::shared_ptr<KenoGemModel::KenoRewardSource> &KenoGemModel::RewardBucket::RewardSource() const {
    if (!rewardSource)
        rewardSource = std::make_shared<KenoRewardSource>(Format("{0}-{1}", minMatches, maxMatches));
    return rewardSource;
}

// Returns a reference, so a static empty list serves cards without a bucket, such as jackpot
// cards.
const RewardModels &IKenoGemModel::ScoredCard::Rewards() const {
    static const RewardModels none;
    return RewardBucket ? RewardBucket->rewards : none;
}

RewardModels KenoGemModel::CreateRewardList(const List &rewards) {
    RewardModels models;
    if (rewards)
        for (const Value &reward : rewards)
            models.emplace_back().FromObject(reward);
    return models;
}

std::optional<RewardModel> KenoGemModel::CreateReward(const Dictionary &reward) {
    if (!reward)
        return std::nullopt;
    RewardModel model;
    model.FromObject(reward);
    return model;
}

// A missing setting reads as a null dictionary, which CreateReward turns into no reward.
std::optional<RewardModel> KenoGemModel::TryGetJackpotReward() const {
    return CreateReward(ConfigData<Dictionary>("jackpotReward", nullptr));
}

// Maps a number of matches to its bucket. With 5 choices and rows whose maxMatches are 1, 3 and 4,
// slots 0 and 1 share the first bucket, 2 and 3 the second, and 4 gets the third. There is no slot
// for 5 matches, since that is the jackpot. Rows must come in ascending order of maxMatches,
// because each one starts where the previous one stopped; slots beyond the last row stay null and
// give no rewards.
KenoGemModel::Lookup KenoGemModel::RewardLookup() const {
    std::vector<RewardData> rows;
    ConfigReader(ConfigTree()).Read("rewardData", rows);
    if (rows.empty())
        return {};
    Lookup lookup;
    lookup.resize(size_t(NumChoices()));
    size_t next = 0;
    for (const RewardData &row : rows) {
        const auto bucket = std::make_shared<RewardBucket>();
        bucket->minMatches = int32_t(next);
        bucket->maxMatches = row.maxMatches;
        bucket->rewards = CreateRewardList(row.rewards);
        bucket->chestTier = row.chestTier;
        for (; next < lookup.size() && int32_t(next) <= row.maxMatches; ++next)
            lookup[next] = bucket;
    }
    return lookup;
}

IKenoGemModel::ScoredCard KenoGemModel::GetScoredCard(int32_t card, int32_t numChoices, int32_t numCard,
                                                      const Lookup &rewardLookup) const {
    const int32_t matches = GetNumMatches(card);
    ScoredCard scored{.CardNumber = numCard, .Card = card, .NumMatches = matches, .IsJackpot = matches == numChoices};
    // A jackpot card leaves without a bucket: its index would lie one past the lookup, and its
    // prize comes from TryGetJackpotReward.
    if (scored.IsJackpot)
        return scored;
    if (size_t(matches) < rewardLookup.size())
        scored.RewardBucket = rewardLookup[size_t(matches)];
    else
        TypedLogger().Error("Bad reward lookup for card with {0} matches", matches);
    return scored;
}

std::vector<IKenoGemModel::ScoredCard> KenoGemModel::GetScoredCards() const {
    std::vector<ScoredCard> scored;
    const CardList cards = Cards();
    if (cards.empty())
        return scored;
    // One lookup serves all cards, so that equal results share a bucket and with it a reward
    // source.
    const Lookup lookup = RewardLookup();
    for (const int32_t card : cards)
        scored.push_back(GetScoredCard(card, NumChoices(), int32_t(scored.size()) + 1, lookup));
    return scored;
}

int32_t KenoGemModel::NumJackpots() const {
    return int32_t(
        std::ranges::count_if(Cards(), [this](int32_t card) { return GetNumMatches(card) == NumChoices(); }));
}

// The bonus rewards count as one pip however many there are, and each card with rewards adds one:
// a bonus and two such cards make 3.
int32_t KenoGemModel::RewardPipCount() const {
    return int32_t(!BonusRewards().empty()) + int32_t(std::ranges::count_if(GetScoredCards(), &ScoredCard::HasRewards));
}

void KenoGemModel::UpdateMatchStats() {
    // Counts the matches only once: a player who leaves before the results sees the drawing again.
    if (!HasSubmittedCard() || GetStateData<bool>("matchesCounted", false))
        return;
    SetStateData("matchesCounted", true);
    const ServiceRef<User> user;
    const auto *stats = user->GetComponent<Stats>();
    // Adds to the stored total: 10 matches so far and cards with 3 and 2 make 15.
    int32_t matches = stats->KenoMatchesMade();
    for (const ScoredCard &card : GetScoredCards())
        matches += card.NumMatches;
    stats->SetKenoMatchesMade(matches);
    user->ApplyChanges();
}

// --- The payout ---

template <typename Visitor>
void KenoGemModel::VisitPrizes(const Visitor &visit) const {
    // Visits once per card, so two cards in one bucket pass the same source twice, each time with
    // the full rewards.
    for (const ScoredCard &card : GetScoredCards())
        if (card.RewardBucket)
            visit(card.RewardBucket->RewardSource(), card.Rewards());
    // All jackpot cards are paid in one visit, with the reward repeated for each of them: two
    // jackpots give a list of two.
    if (const std::optional<RewardModel> jackpot = TryGetJackpotReward(); jackpot && GotJackpot())
        visit(std::make_shared<KenoRewardSource>("Jackpot"), RewardModels(size_t(NumJackpots()), *jackpot));
    if (const RewardModels treats = BonusRewards(); !treats.empty())
        visit(std::make_shared<KenoRewardSource>("Bonus"), treats);
}

// Lists each source once, though several cards may share it. Pointers are enough for the
// comparison, because a single visit uses a single lookup.
KenoGemModel::KenoRewardSources KenoGemModel::RewardSources() const {
    KenoRewardSources sources;
    VisitPrizes([&](const std::shared_ptr<KenoRewardSource> &source, const RewardModels &) {
        if (std::ranges::count(sources, source) == 0)
            sources.push_back(source);
    });
    return sources;
}

// Keeps repeats, unlike RewardSources, since each winning card is owed its own prize. The sources
// built here are other objects than those from RewardSources, so the two results can be matched by
// id but not by pointer.
std::vector<OwedPrize> KenoGemModel::GrantRewards() const {
    std::vector<OwedPrize> prizes;
    VisitPrizes([&](const std::shared_ptr<KenoRewardSource> &source, const RewardModels &rewards) {
        prizes.emplace_back(*source->Id(), rewards);
    });
    return prizes;
}

// A call made while the event is closing returns without calling onComplete, so callers can't
// count on an answer in that case.
void KenoGemModel::CompleteEvent(OnComplete onComplete) {
    if (IsClosing())
        return;
    // Players who have handed in no waffle have nothing to claim, and their event is already closed.
    if (GemUserEvent()->State == GemUserEventState::Rewarded)
        return onComplete(true);
    const auto onClosed = [onComplete](bool isClosed) {
        if (!isClosed)
            Services::GetLogger<KenoGemModel>().Warn("Failed to complete Keno event");
        onComplete(isClosed);
    };
    CloseAndPay(GrantRewards(), onClosed);
}

// Returns whether a completion was started, not whether it succeeded; onComplete reports that. If
// it returns false, onComplete isn't called.
bool KenoGemModel::TryCompleteEvent(OnComplete onComplete) {
    if (IsClosing() || GemUserEvent()->State != GemUserEventState::Completed)
        return false;
    CompleteEvent(std::move(onComplete));
    return true;
}

// --- The jackpot's leaderboard ---

void KenoGemModel::TryFindLeaderboardEvent(OnComplete onCompleted) {
    // With the id already known there is nothing to look up, and onCompleted isn't called.
    if (!LeaderboardEventId().empty())
        return;
    const auto keep = [this, onCompleted](const LeaderboardEvent &event) {
        SetLeaderboardEventId(event.EventId);
        onCompleted(true);
    };
    const auto giveUp = [this, onCompleted](const std::exception_ptr &error) {
        TypedLogger().Info("Failed to find Leaderboard event: {0}", MessageOf(error));
        onCompleted(false);
    };
    ServiceRef<LeaderboardsServiceWrapper>()->GetInProgressLeaderboardEvent(LeaderboardId(), {this, keep},
                                                                            {this, giveUp});
}

// The common first step of SubmitJackpotWin and GetJackpotWinners. The error is logged here, so
// onFail gets no details.
void KenoGemModel::GetLeaderboardEvent(Delegate<void(const LeaderboardEvent &)> onSuccess, Action onFail) {
    const auto giveUp = [this, onFail](const std::exception_ptr &error) {
        TypedLogger().Warn("Failed to get Keno Leaderboard: {0}", MessageOf(error));
        onFail();
    };
    ServiceRef<LeaderboardsServiceWrapper>()->GetLeaderboardEvent(LeaderboardId(), LeaderboardEventId(),
                                                                  std::move(onSuccess), {this, giveUp});
}

// Both outcomes end here. Clearing the flag lets SubmitJackpotWin run again, so the stored result
// is what tells a caller whether the win was reported.
void KenoGemModel::OnJackpotSubmitted(int32_t result) {
    isSubmittingJackpot = false;
    SetJackpotSubmitted(result);
}

// Looks up the leaderboard event, then adds a score of 1 to it. The id is tested first, so without
// a leaderboard the flag stays untouched.
void KenoGemModel::SubmitJackpotWin() {
    // Reports only once, since a second report would count as another winner.
    if (LeaderboardId().empty() || std::exchange(isSubmittingJackpot, true))
        return;
    const auto fail = [this] { OnJackpotSubmitted(jackpotSubmissionFailed); };
    const auto submit = [this, fail](const LeaderboardEvent &event) {
        if (!LeaderboardsServiceUtil::IsValid(event))
            return fail();
        const auto sent =
            LeaderboardsService::Service()->AddScore(event, Kelvane::LeaderboardsSdk::ScoreBuilder::Create(1).Build());
        sent->Catch({this, [this, fail](const std::exception_ptr &error) {
                         TypedLogger().Warn("Failed to submit jackpot to Keno Leaderboard: {0}", MessageOf(error));
                         fail();
                     }});
        // The result is recorded only if the Ref still holds a model when the answer arrives.
        sent->Then([self = Ref(this)] {
            if (self)
                self->OnJackpotSubmitted(jackpotSubmissionSuccess);
        });
    };
    GetLeaderboardEvent({this, submit}, {this, fail});
}

void KenoGemModel::GetJackpotWinners(Delegate<void(const JackpotWinners &)> onSuccess,
                                     Delegate<void(LeaderboardFailureType)> onFail) {
    static constexpr uint32_t most = 6;
    // Without a leaderboard the answer is an empty list of winners and not a failure.
    if (LeaderboardId().empty())
        return onSuccess({});
    // Failures are told apart by step: no event found, an event that isn't valid, or no player
    // list for a valid event.
    const auto ask = [this, onSuccess, onFail](const LeaderboardEvent &event) {
        if (!LeaderboardsServiceUtil::IsValid(event))
            return onFail(LeaderboardFailureType::LeaderboardInvalid);
        const auto page = LeaderboardsService::Service()->GetPlayersLeaderboard(event, std::nullopt, 0, most);
        page->Catch({this, [this, onFail, id = event.Id](const std::exception_ptr &error) {
                         TypedLogger().Warn("Failed to get PlayersLeaderboard: {0} Leaderboard: {1}", MessageOf(error),
                                            id);
                         onFail(LeaderboardFailureType::PlayersLeaderboardNotFound);
                     }});
        page->Then(
            [onSuccess](const Kelvane::LeaderboardsSdk::Leaderboard &leaderboard) { onSuccess(leaderboard.Entries); });
    };
    GetLeaderboardEvent({this, ask}, {this, [onFail] { onFail(LeaderboardFailureType::LeaderboardNotFound); }});
}

}
