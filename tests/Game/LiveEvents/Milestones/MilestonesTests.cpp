/*
 * Checks a progression quest whose tiers, one subquest for each, lie a number of won levels beyond
 * the level at which the run started. PlainMilestones fills in the two map functions with empty
 * results, so that the logic of its base can run without a map. One test follows a run up to its
 * reset and into the next, the other uses a quest that has no expiry.
 */
#include "Game/EventKit/Quests/QuestFixture.h"

#include "Game/LiveEvents/Milestones/AbstractProgressionQuest.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {
namespace {

struct PlainMilestones final : AbstractProgressionQuest {
    Norvex::View *MapView() const override { return nullptr; }
    WeakReference MapSprite(int32_t) const override { return {}; }
    static void Describe(TypeDescription<PlainMilestones> type) { type.Base<AbstractProgressionQuest>(); }
};
DESCRIBED_TYPE(PlainMilestones, "Tarrowby.PlainMilestones")

TEST_F(QuestsTest, MilestonesStandSoManyWonLevelsAfterTheStart) {
    auto &levels = Get<ILevelProgressionManager>();
    // Set before the quest starts, since the tiers count from here: 41 + 5, + 10 and + 20 put
    // tiers 0, 1 and 2 at levels 46, 51 and 61.
    levels.SetUnlockedLevel(41);
    Add<PlainMilestones>();
    Add<AbstractProgressionSubquest>();
    std::string quests = R"({road: {className: "PlainMilestones", unlock: {eval: "1 == 1"}, resettable: true,
        vars: {expiresAt: {value: "ts + 86400000"}}, expiration: {eval: "ts >= expiresAt"}, subquests: ["a", "b", "c"], completion: {never: {eval: "0", target: 1}}, data: {
        unlockLevel: 60, preUnlockMinLevel: 41, preUnlockPeriod: 5, FTUECooldownHours: 24, showAllIcons: false}})";
    // The text so far leaves its outer brace open. Each pass appends one subquest, and the call to
    // StartQuests adds the closing brace. Doubled braces are literal ones to Format.
    for (const auto &[id, wins] : {std::pair("a", 5), {"b", 10}, {"c", 20}})
        quests +=
            Format(R"(, {0}: {{className: "AbstractProgressionSubquest", mainQuest: "road", unlock: {{eval: "1 == 1"}},
            resettable: true, vars: {{requiredLevelWins: {{value: "{1}"}}}}, completion: {{never: {{eval: "0", target: 1}}}}}})",
                   id, wins);
    StartQuests(quests + "}");
    auto &road = Quest<PlainMilestones>("road");
    EXPECT_EQ(road.TierForLevel(46), 0);
    EXPECT_EQ(road.TierForLevel(51), 1);
    EXPECT_EQ(road.TierForLevel(61), 2);
    EXPECT_EQ(road.OffMapTier(), 0);
    EXPECT_EQ(road.NextRewardLevel(), 46);

    // This call and HasShownFTUE change what they report: the first call counts as the showing, so
    // the second gives the other answer. Calling either one just to look would use it up.
    EXPECT_TRUE(road.CanShowComingSoon());
    EXPECT_FALSE(road.CanShowComingSoon()) << "once for each level";
    EXPECT_FALSE(road.HasShownFTUE());
    EXPECT_TRUE(road.HasShownFTUE());
    Win(3, 1, 1);
    EXPECT_EQ(road.BeatenLevels(), 40) << "an old level";
    // The test raises the unlocked level itself after each win. Five wins, on levels 41 to 45,
    // take the beaten levels from 40 to 45 and reach the first tier, so the next reward moves on
    // to 51.
    for (int32_t level = 41; level < 46; ++level) {
        Win(level, 1, 1);
        levels.SetUnlockedLevel(level + 1);
    }
    EXPECT_EQ(road.BeatenLevels(), 45);
    EXPECT_EQ(road.NextRewardLevel(), 51);
    // The milestone at 46 has been reached and shows only if the second argument is true. The one
    // at 51 is still ahead and shows without it.
    EXPECT_FALSE(road.CanShowForLevel(46, false));
    EXPECT_TRUE(road.CanShowForLevel(46, true) && road.CanShowForLevel(51, false));
    // The subquests are reset together with their main quest. The beaten levels stay at 45, but
    // the new run starts at level 46, so tier 0 now lies at 46 + 5 = 51.
    for (const char *id : {"road", "a", "b", "c"})
        Client().ResetQuest(id);
    Check();
    EXPECT_EQ(road.BeatenLevels(), 45);
    EXPECT_EQ(road.TierForLevel(51), 0) << "the next run counts from where the player stands";
}

TEST_F(QuestsTest, MilestonesWithoutAnEndStayOnTheMap) {
    Add<PlainMilestones>();
    Add<AbstractProgressionSubquest>();
    // This quest has neither an expiresAt variable nor an expiration, and must still show its
    // milestone once a level has loaded.
    StartQuests(R"({road: {className: "PlainMilestones", unlock: {eval: "1 == 1"}, subquests: ["a"],
                           completion: {never: {eval: "0", target: 1}}},
                    a: {className: "AbstractProgressionSubquest", mainQuest: "road", unlock: {eval: "1 == 1"},
                        vars: {requiredLevelWins: {value: "2"}}, completion: {never: {eval: "0", target: 1}}}})");
    Norvex::Services::Event()->Dispatch<MatchGame::LevelLoadComplete>();
    EXPECT_TRUE(Quest<PlainMilestones>("road").CanShowForLevel(3, false));
}

}
}
