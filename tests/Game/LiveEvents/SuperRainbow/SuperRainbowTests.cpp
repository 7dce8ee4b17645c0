/*
 * Follows the super rainbow portal from the wins that open it to the loss or the expiry that
 * closes it. Played levels change the win count in the quest model, and the tests read the portal,
 * its popups and the badge from that model. Most of them run a small quest of one day, written
 * here as text, while the last one takes the event from the calendar. Restarts in between show
 * what is kept when the program ends.
 */
#include "Game/EventKit/Quests/CalendarFixture.h"
#include "Game/KeysAsTexts.h"

#include "Game/Events/WorldEvents.h"
#include "Game/LiveEvents/SuperRainbow/SuperRainbowCakeQuestModel.h"
#include "Game/Player/Tutorials.h"

#include "Engine/UI/Binding/ModelBindableObject.h"
#include "Foundation/Format.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;

// Three wins open the portal, until the end of the day.
struct SuperRainbowTest : CalendarEventTest {
    SuperRainbowTest() {
        Add<SuperRainbowCakeQuestModel>({}, {tracking.get()});
        Begin();
    }
    // Starts the one-day quest, and has to be called again after a Restart. It hides the base
    // class's Begin, which takes the name of a calendar event, so that one must be called with its
    // class name.
    SuperRainbowCakeQuestModel &Begin() {
        StartQuests(R"({cake: {className: "SuperRainbowCakeQuestModel", unlock: {eval: "1 == 1"},
            vars: {startTime: {value: "0 + ts"}, expiresAt: {value: "ts + 86400000"}},
            expiration: {eval: "ts >= expiresAt"}, data: {requiredWins: 3}, completion: {never: {eval: "0", target: 1}}}})");
        return Cake();
    }
    SuperRainbowCakeQuestModel &Cake() { return Quest<SuperRainbowCakeQuestModel>("cake"); }

    const Owned<DataAsset> tracking = CreateAsset<SuperRainbowCakeQuestTracking>();
};

TEST_F(SuperRainbowTest, WinsOpenThePortalAndALossClosesIt) {
    std::vector<std::string> told;
    Services::Event()->AddEventHandler<QuestStartEvent>(
        [&](QuestStartEvent &event) { told.push_back(event.SubEventId); });
    PlayNewLevels("wlw");
    EXPECT_EQ(Cake().CurrentWins(), 2) << "a loss before takes nothing";
    // These would make four wins, but the count stops at the three required.
    PlayNewLevels("ww");
    EXPECT_EQ(Cake().CurrentWins(), 3);
    EXPECT_TRUE(Cake().CanShowUnlockOnMapEntry() && Cake().WillLoseProgressOnLoss());
    PlayNewLevels("l");
    EXPECT_EQ(Cake().CurrentWins(), 0);
    EXPECT_TRUE(Cake().CanShowPortalCloseOnMapEntry());
    EXPECT_THAT(told, ElementsAre("open_run1", "closed_run2"));

    // The portal can also be opened by an inbox message, without any wins. It still closes when
    // the quest expires, as the step of 1.1 days shows.
    Cake().OnInboxMessageGrantPortalOpen();
    EXPECT_TRUE(Cake().IsPortalActive());
    Step(1, TimeSpan::FromDays(1.1));
    EXPECT_FALSE(Cake().IsPortalActive());
    EXPECT_EQ(Cake().CurrentState(), PlayerFacingStates::END);
}

TEST_F(SuperRainbowTest, TheBadgeBeforeALevelCountsOnFromWhatItHasShown) {
    // With a translation service that returns keys, the badge's text can be compared without
    // depending on a language. It is bound before the badge is created and shown.
    Services::Container().BindInstance<ITranslationService>(std::make_shared<KeysAsTexts>());
    auto &badge = *Instantiate(ContentLoader::Current().Load<SceneObject>("events/super-rainbow/Badge"))
                       ->GetComponent<AbstractModelBindableObject<>>();
    badge.BindModel(&Cake());
    const auto shown = [&] {
        const auto &fill = *badge.GetTransform()->Find("Icon/Fill")->GetComponent<Image>();
        return Format("{0} {1:0.00}", badge.GetTransform()->Find("Words/Amount")->GetComponent<Label>()->Text(),
                      fill.FillAmount());
    };
    // Reads the badge right after it is activated and once more after two seconds. The first half
    // is thus what it starts from, the second what it has counted up to.
    const auto showAgain = [&] {
        badge.Activate();
        const std::string first = shown();
        StepSeconds(2);
        badge.Deactivate();
        return first + ", " + shown();
    };
    EXPECT_EQ(showAgain(), "0/3 0.00, 0/3 0.00");
    PlayNewLevels("ww");
    // It starts at the 0 that was shown last, not at the 2 already won, and fills to 2 / 3 = 0.67.
    EXPECT_EQ(showAgain(), "0/3 0.00, 2/3 0.67");
    WinNewLevel();
    EXPECT_FALSE(Cake().HasSeenPortalOpen());
    // Showing the full badge is also what marks the open portal as seen.
    EXPECT_EQ(showAgain(), "2/3 0.67, 3/3 1.00");
    EXPECT_TRUE(Cake().HasSeenPortalOpen());
    Step(1, TimeSpan::FromDays(1.1));
    // The text changes at once, while the fill drains from the full 1.00 shown last to 0.
    EXPECT_EQ(showAgain(), "multiple_events_expired 1.00, multiple_events_expired 0.00");
    EXPECT_FALSE(Cake().NeedsToSeeEndBadge());
}

TEST_F(SuperRainbowTest, AnOpenPortalOutlivesTheProgramButNoLevelThatItEndedIn) {
    PlayNewLevels("www");
    Restart();
    EXPECT_TRUE(Begin().IsPortalActive());
    // The program ends inside a loaded level, with neither a win nor a loss reported. The portal
    // is closed for that after the next start.
    Load(3);
    Restart();
    EXPECT_FALSE(Begin().IsPortalOpen());
    EXPECT_FALSE(Cake().CanShowPortalCloseOnMapEntry()) << "that was long ago";
}

TEST_F(SuperRainbowTest, TheCalendarBringsItAgainWithoutItsWins) {
    Add<SuperRainbowCakeQuestModel>("SuperRainbow");
    Restart();
    State().Set("unlockedLevel", 39);
    CalendarEventTest::Begin("superRainbow");
    Step(2);
    auto &cake = Quest<SuperRainbowCakeQuestModel>("superRainbow");
    // The number of wins comes from the event's own configuration, so a change there needs none
    // here.
    PlayNewLevels(std::string(cake.RequiredWins(), 'w'));
    ConfigureAgain();
    Step(2);
    EXPECT_TRUE(cake.CanShowCakeDrop());

    // Once the event is over, the badge before a level says so a single time, if the player has completed the guide.
    Player().GetComponent<Tutorials>()->MarkCompleted(SuperRainbowCakeQuestModel::FTUE);
    // Until then, a level begins with what the last card has promised.
    Pass(5 * 24 + 0.1);
    EXPECT_FALSE(cake.IsPortalActive());
    EXPECT_TRUE(cake.CanShowPreLevelBadge() && cake.CanShowCakeDrop());
    cake.OnEndBadgeShown();
    EXPECT_FALSE(cake.CanShowPreLevelBadge() || cake.CanShowCakeDrop());

    // 120.1 and 552 hours make 672.1, just past the 28 days after which the event returns.
    Pass(23 * 24);
    EXPECT_TRUE(cake.IsActive());
    EXPECT_EQ(cake.CurrentWins(), 0);
}

}
}
