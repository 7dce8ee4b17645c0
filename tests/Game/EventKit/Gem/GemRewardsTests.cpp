/*
 * Checks how a score is divided into reward tiers, and the helpers that build, compare and judge
 * rewards, without servers or models. EventWithTiers makes a user event from relaxed JSON, and the
 * tests build the tiers from it or hand it to the helpers.
 */
#include "Game/EventKit/Gem/GemEventSequentialRewards.h"
#include "Game/EventKit/Gem/GemUtil.h"

#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/Json.h"

#include <gmock/gmock.h>

namespace Tarrowby {
namespace {

using Kelvane::GemSdk::GemUserEvent;
using testing::ElementsAre;

struct PieceTier : SequentialScoreRewardTier<Dictionary, PieceTier> {};
using PieceRewards = GemEventSequentialRewards<Dictionary, PieceTier>;

// An event with three tiers, which end at 10, 25 and 50 pieces. The first one is claimed, the second one won.
std::shared_ptr<GemUserEvent> EventWithTiers(int32_t score, std::string_view dataOfSecond = "{}") {
    // The rewards are listed as c, a, b, so the tests also show that tiers are ordered by their
    // target scores.
    const std::string event = R"({eventUUID: "u", scores: {piece: 0},
        rewards: {c: {}, a: {awardedAt: 1, claimed: true}, b: {awardedAt: 1}},
        event: {rewards: {c: {atScores: {piece: 50}}, a: {atScores: {piece: 10}, items: {Coins: 5}},
                          b: {atScores: {piece: 25}, data: )" +
                              std::string(dataOfSecond) + "}}}}";
    auto parsed = std::make_shared<GemUserEvent>(Kelvane::CommonSdk::FromJson<GemUserEvent>(Json::ToStrict(event)));
    (*parsed->Scores)["piece"] = score;
    return parsed;
}

TEST(GemRewards, TiersLieAlongTheScore) {
    const struct {
        int32_t score;
        int32_t tier, inTier, inNext;
        float share;
        size_t toCollect;
    } cases[] = {{0, 0, 0, -10, 0, 0}, {10, 1, 0, -15, 0, 0}, {25, 2, 0, 25, 0, 1}, {60, 2, 35, 60, 1.4f, 1}};
    // At 60 the last tier, from 25 to 50, holds 60 - 25 = 35, a share of 35 / 25 = 1.4, so it is
    // not capped. For the next tier its start is subtracted, as in 10 - 25 = -15, but in the last
    // tier the plain score comes back. The second reward is marked as won throughout, yet is to be
    // collected only from 25 on.
    for (const auto &[score, tier, inTier, inNext, share, toCollect] : cases) {
        const PieceRewards rewards(EventWithTiers(score), "piece");
        EXPECT_EQ(rewards.CurrentRewardTier->TierIndex, tier);
        EXPECT_EQ(rewards.CurrentScoreInTier(), inTier);
        EXPECT_EQ(rewards.NextScoreInTier(), inNext);
        EXPECT_FLOAT_EQ(rewards.CurrentRewardProgressPercentage(), share);
        EXPECT_EQ(rewards.ToCollect.size(), toCollect) << score;
        EXPECT_THAT(rewards.GetAllTargetScores(), ElementsAre(10, 25, 50));
    }
    EXPECT_THROW(PieceRewards(EventWithTiers(0), "cake"), MissingKeyError);

    // An event without rewards is allowed: there is no tier, and no gain counts.
    const PieceRewards none(std::make_shared<GemUserEvent>(), "piece");
    EXPECT_EQ(none.GetRewardTierInProgressIndex(), -1);
    EXPECT_EQ(none.TryAndClampScorePerRewardTier(5), 0);
}

TEST(GemRewards, WhatIsTooMuchForATierCountsOnlyWhereTheNextTakesIt) {
    const struct {
        int32_t score, gain;
        const char *second;
        int32_t counted;
    } cases[] = {{7, 30, "{allowScoreOverflow: true}", 30}, {7, 30, "{}", 3}, {8, 5, "{allowScoreOverflow: true}", 5},
                 {8, 99, "{allowScoreOverflow: true}", 42}, {48, 5, "{}", 2}, {60, 5, "{}", -10}};
    // From 7 a gain of 30 stops at 10 and counts 3, unless the second tier allows overflow, which
    // also lets it run on into the third. Past 50 nothing counts: 50 - 8 = 42, and from 60 the
    // result is even negative, 50 - 60 = -10.
    for (const auto &[score, gain, second, counted] : cases)
        EXPECT_EQ(PieceRewards(EventWithTiers(score, second), "piece").TryAndClampScorePerRewardTier(gain), counted)
            << score << " + " << gain;
}

TEST(GemRewards, TheyAreWonClaimedAndCompared) {
    const std::shared_ptr<GemUserEvent> event = EventWithTiers(0);
    EXPECT_FALSE(GemUtil::AllRewardsAwarded(*event));
    EXPECT_FALSE(GemUtil::AllRewardsClaimed(*event));
    EXPECT_THAT(GemUtil::GetAvailableRewardIds(event.get()), ElementsAre("b"));
    // Marks "c" as claimed although it was never won. AllRewardsClaimed then holds, but
    // AreRewardsClaimed still says no for "c" itself.
    event->Rewards->Find("b")->Claimed = event->Rewards->Find("c")->Claimed = true;
    EXPECT_TRUE(GemUtil::AllRewardsClaimed(*event)) << "the last one is not won yet";
    EXPECT_FALSE(GemUtil::AreRewardsClaimed(*event, "c"));
    EXPECT_TRUE(GemUtil::AreRewardsClaimed(*event, "b"));

    // When an item is listed twice the last amount counts, here 50, and they are not added up.
    const Dictionary entry =
        GemUtil::BuildGemUserEventRewardEntry({{"Coins", 100}, {"Coins", 50}}, "Progress", "Individual", "wins", 3);
    EXPECT_EQ(Json::Stringify(entry), R"({"data":{},"type":"Progress","items":{"Coins":50},"target":"Individual",)"
                                      R"("atScores":{"wins":3}})");

    using RewardMap = GemUtil::RewardMap;
    const RewardMap own = *event->Event->Rewards;
    RewardMap other = own;
    other["a"].Type = Kelvane::GemSdk::GemEventRewardType::Final;
    other["b"].Items = std::make_shared<Kelvane::GemSdk::ItemMap>();
    // Neither the type nor an empty item map in place of a missing one makes a difference, while
    // the changed amount below, 6 for 5, does.
    EXPECT_TRUE(GemUtil::AreGemEventRewardsEqual(&own, &other));
    other["a"].Items = Kelvane::GemSdk::ItemMap{{"Coins", 6}};
    EXPECT_FALSE(GemUtil::AreGemEventRewardsEqual(&own, &other));
    // Two missing maps do not count as equal.
    EXPECT_FALSE(GemUtil::AreGemEventRewardsEqual(nullptr, nullptr));
}

}
}
