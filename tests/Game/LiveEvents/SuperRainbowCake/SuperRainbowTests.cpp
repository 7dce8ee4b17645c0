/*
 * Plays wins and losses against a one-day quest and checks when its portal opens and closes. The
 * results go through level progression to the quest model, which counts them and reports each
 * opening or closing as a quest start event. The tracking asset must be attached before the quest
 * is started.
 */
#include "Game/EventKit/Quests/QuestFixture.h"

#include "Game/Events/WorldEvents.h"
#include "Game/LiveEvents/SuperRainbowCake/SuperRainbowCakeQuestModel.h"

#include "Foundation/SetField.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;

// Three wins open the portal, until the end of the day.
struct SuperRainbowTest : QuestsTest {
    SuperRainbowTest() {
        // The cast picks the base class in which the field is looked up by name. The assignment
        // replaces the whole list, so the tracking is its only entry.
        FieldOf<std::vector<Ref<DataAsset>>>(static_cast<AssetComponentHolder *>(&Add<SuperRainbowCakeQuestModel>()),
                                             "componentDefinitions") = {tracking.get()};
        StartQuests(R"({cake: {className: "SuperRainbowCakeQuestModel", unlock: {eval: "1 == 1"},
            vars: {startTime: {value: "0 + ts"}, expiresAt: {value: "ts + 86400000"}},
            expiration: {eval: "ts >= expiresAt"}, data: {requiredWins: 3}, completion: {never: {eval: "0", target: 1}}}})");
    }
    SuperRainbowCakeQuestModel &Cake() { return Quest<SuperRainbowCakeQuestModel>("cake"); }
    // Plays one level for each letter: w is a win, and anything else a loss. The newest level is
    // read again each time, because a win can unlock another.
    void Play(std::string_view results) {
        for (const char result : results) {
            const int32_t newest = Get<ILevelProgressionManager>().UnlockedLevel();
            // The current level is set before the result is reported, so that both name the same
            // level.
            ServiceRef<ILevelDataPayload>()->SetCurrentLevel(newest);
            result == 'w' ? Win(newest, 1, 100) : Lose(newest);
        }
    }

    const Owned<DataAsset> tracking = CreateAsset<SuperRainbowCakeQuestTracking>();
};

TEST_F(SuperRainbowTest, WinsOpenThePortalAndALossClosesIt) {
    std::vector<std::string> told;
    Services::Event()->AddEventHandler<QuestStartEvent>(
        [&](QuestStartEvent &event) { told.push_back(event.SubEventId); });
    Play("wlw");
    EXPECT_EQ(Cake().CurrentWins(), 2) << "a loss before takes nothing";
    // Four wins in all, but the count stays at the three required.
    Play("ww");
    EXPECT_EQ(Cake().CurrentWins(), 3);
    EXPECT_TRUE(Cake().CanShowUnlockOnMapEntry() && Cake().WillLoseProgressOnLoss());
    Play("l");
    EXPECT_EQ(Cake().CurrentWins(), 0);
    EXPECT_TRUE(Cake().CanShowPortalCloseOnMapEntry());
    EXPECT_THAT(told, ElementsAre("open_run1", "closed_run2"));

    Cake().OnInboxMessageGrantPortalOpen();
    EXPECT_TRUE(Cake().IsPortalActive());
    // 1.1 days go past the quest's expiry of one day, which closes the portal though no level was
    // lost.
    Step(1, TimeSpan::FromDays(1.1));
    EXPECT_FALSE(Cake().IsPortalActive());
    EXPECT_EQ(Cake().CurrentState(), PlayerFacingStates::END);
}

}
}
