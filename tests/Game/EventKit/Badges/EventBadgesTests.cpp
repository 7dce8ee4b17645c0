/*
 * Checks which text each event's progress badge shows on each screen where such a badge can stand.
 * Fake event models supply the numbers, and ObjectWith builds a badge from a small JSON template.
 * ShownIn then asks CanShow for each screen in turn, initializes the badge if the answer is yes,
 * and joins the results into one line. An expectation therefore reads from left to right in the
 * order of the contexts.
 */
#include "Engine/ScreensFixture.h"
#include "Game/EventKit/FakeEvents.h"
#include "Game/KeysAsTexts.h"

#include "Game/EventKit/Coordinators/IProgressCoordinatorComponent.h"
#include "Game/EventKit/IEventTraits.h"
#include "Game/Levels/Badges/ProgressBadges.h"
#include "Game/LiveEvents/GoldMedals/IGoldMedalQuestModel.h"
#include "Game/LiveEvents/Leaderboards/ILeaderboardModels.h"
#include "Game/LiveEvents/SuperRainbow/ISuperRainbowCakeQuestModel.h"
#include "Game/LiveEvents/TreasureHunt/ITreasureHuntModels.h"
#include "Game/LiveEvents/VillageFair/IPrizeShopQuestModel.h"

#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {
namespace {

// An event with progress, which a lost level would take away.
struct ProgressingEvent : FakeEventModel, virtual IProgressEvent, Target {
    bool CanMakeProgressOnLevelWin() const override { return true; }
    bool WillLoseProgressOnLoss() const override { return true; }
    bool HasProgressed() const override { return true; }
};
struct TicketShop : ProgressingEvent, IPrizeShopQuestModel {
    // Answers from a field named theCanShowProgressPopup, which a test can set; the other uses of
    // the macro work alike.
    FAKE_PROPERTY(bool, CanShowProgressPopup)
    FAKE_PROPERTY(bool, CanLoseProgress)
    FAKE_PROPERTY(bool, WillBringTickets)
    int32_t CurrentAttempt() const override { return 2; }
    // With CurrentAttempt at 2 this gives 20, the number expected on the badge.
    int32_t GetNumTicketsForAttempt(int32_t attempt) const override { return 10 * attempt; }
};
// Does nothing on subscription, so a badge gets its number only by asking for PotentialScoreDelta.
struct LevelValue : IProgressCoordinatorComponent {
    std::string Id() const override { return "wins"; }
    void SetData(const BaseProgressCoordinatorDataContext &) override {}
    void SubscribeToScoreUpdates(int32_t, ScoreUpdateCallback) override {}
    void UnsubscribeFromScoreUpdates() override {}
    FAKE_PROPERTY(int32_t, PotentialScoreDelta)
};
struct Ranking : FakeStandardizedEvent, ILeaderboardEventGemPvpModel, Target {
    Ranking() { theCurrentState = Norvex::PlayerFacingStates::PROGRESS; }
    FAKE_PROPERTY(bool, IsForceClaimActive)
    FAKE_PROPERTY(bool, StartPopupSeen)
    FAKE_PROPERTY(int64_t, CurrentScore)
    FAKE_PROPERTY(bool, BlockStartPopupAfterScore)
    FAKE_PROPERTY(bool, PrerequisiteScoreComplete)
    IProgressCoordinatorComponent *TryGetLeaderboardProgressCoordinatorComponent() const override { return &level; }
    // Mutable because the const getter above hands out a pointer through which it may be changed.
    mutable LevelValue level;
};
struct MedalHunt : ProgressingEvent, IGoldMedalQuestModel {};
struct ChestHunt : ProgressingEvent, ITreasureHuntV2GemModel {
    // Score 2 of Goal 5 are fixed, so a 3/5 on a badge can only come from counting the coming win.
    FAKE_PROPERTY(Norvex::PlayerFacingStates, CurrentState)
    int32_t Score() const override { return 2; }
    int32_t Goal() const override { return 5; }
    FAKE_PROPERTY(bool, ShowClaimPopup)
    FAKE_PROPERTY(bool, EventWasStarted)
    FAKE_PROPERTY(int32_t, CurrentTaskIndex)
    int32_t ChestIndexFromTaskIndex(int32_t) const override { return 0; }
    FAKE_PROPERTY(int32_t, LevelsLeft)
    FAKE_PROPERTY(int64_t, GoalWindowTimeLeft)
    FAKE_PROPERTY(std::string, TaskTimerText)
    FAKE_PROPERTY(bool, IsGoalCompletable)
    FAKE_PROPERTY(bool, CanCompleteGoalInLevelAfterExpiration)
    FAKE_PROPERTY(bool, InLevelTimerEnabled)
    FAKE_PROPERTY(int32_t, InLevelTimerMaxLevelsLeft)
    FAKE_PROPERTY(int32_t, InLevelTimerMinTier)
    FAKE_PROPERTY(int64_t, InLevelTimerMaxTimeLeftMs)
    FAKE_PROPERTY(bool, DbBannerEnabled)
};
struct CakePortal : FakeEventModel, ISuperRainbowCakeQuestModel, IProgressEvent, Target {
    bool CanMakeProgressOnLevelWin() const override { return true; }
    bool HasProgressed() const override { return true; }
    bool WillLoseProgressOnLoss() const override { return true; }
    FAKE_PROPERTY(bool, IsPortalActive)
    FAKE_PROPERTY(bool, IsPortalActiveWorldAgnostic)
    FAKE_PROPERTY(int32_t, CurrentWins)
    int32_t RequiredWins() const override { return 5; }
    bool CanShowFtueOnPreLevelPopup() override { return false; }
    bool CanShowPortalCloseOnMapEntry() override { return false; }
    bool CanShowUnlockOnMapEntry() override { return false; }
    void TryTrackExpiration() override {}
};

class EventBadgesTest : public Norvex::ScreensTest {
protected:
    EventBadgesTest() { services.BindInstance<Norvex::ITranslationService>(std::make_shared<KeysAsTexts>()); }

    SceneObject &ObjectWith(const std::string &type, const std::string &fields) {
        // The component is named by its type, and its fields name the children they refer to. For
        // "PrizeShopProgressBadge" with "progressText": "Text", the badge writes into the child
        // "Text", which is where TextOf reads.
        const auto *model = Load<SceneObject>(type, R"({"type": "Template", "object": {"components": {")" + type +
                                                        R"(": {)" + fields + R"(}}, "children": [
            {"name": "Text", "components": {"Label": {}}},
            {"name": "Icon", "components": {"Image": {}}}]}})");
        return *Instantiate(model);
    }
    static std::string TextOf(const SceneObject &object) {
        return object.GetTransform()->Find("Text")->GetComponent<Label>()->Text();
    }

    // The text of the badge on each of the five screens in ProgressBadgeContext, with "-" where the badge isn't shown.
    std::string ShownIn(const std::string &type, const std::string &fields, Norvex::IEventModel &event) {
        std::string texts;
        for (int32_t context = ProgressBadgeContext::ACHIEVEMENTS; context <= ProgressBadgeContext::PREGAME_SLIDER;
             ++context) {
            // A new badge for each screen, so no text is left over from the screen before.
            AbstractProgressBadge &badge = *ObjectWith(type, fields).GetComponent<AbstractProgressBadge>();
            const bool shows = badge.CanShow(event, context);
            // Initialize is called only after CanShow has agreed, so a badge may rely on that
            // order.
            if (shows)
                badge.Initialize(event, context);
            // The first context is 0 and gets no space before it. A badge that is shown with an
            // empty text adds nothing after its space, which tells it from "-".
            texts += (context ? " " : "") + (shows ? TextOf(*badge.Host()) : "-");
        }
        return texts;
    }
};

// The badge's texts on five screens: after a win, on two screens when the player may lose progress, on the collection
// shelf, and before a level.
TEST_F(EventBadgesTest, ProgressIsShownWhereItIsWonOrAtStake) {
    TicketShop shop;
    EXPECT_EQ(ShownIn("PrizeShopProgressBadge", R"("progressText": "Text")", shop), "20 - - - -");
    shop.theCanLoseProgress = true;
    // Being able to lose progress changes nothing while the level brings no tickets. With both
    // set, the badge also stands on the two screens of possible loss and before a level, but not
    // on the shelf.
    EXPECT_EQ(ShownIn("PrizeShopProgressBadge", R"("progressText": "Text")", shop), "20 - - - -");
    shop.theWillBringTickets = true;
    EXPECT_EQ(ShownIn("PrizeShopProgressBadge", R"("progressText": "Text")", shop), "20 20 20 - 20");

    Ranking ranking;
    const auto atStake = [&] {
        return ShownIn("LeaderboardEventGemPvpEventProgressBadge", R"("scoreLabel": "Text", "progressImage": "Icon")",
                       ranking);
    };
    EXPECT_EQ(atStake(), "- - - - -");
    // The badge shows what the level may bring. At 0 there is nothing to show, and at 3 it stands
    // everywhere but on the screen after a win.
    ranking.level.thePotentialScoreDelta = 3;
    EXPECT_EQ(atStake(), "- 3 3 3 3");
    ranking.theTimeLeft = 0;
    EXPECT_EQ(atStake(), "- - - - -") << "a win comes too late";

    ChestHunt hunt;
    // After a win the score stands as it is, 2/5. On the first screen of possible loss and before
    // a level the coming win is added: 2 + 1 = 3. The second screen of possible loss keeps 2/5.
    EXPECT_EQ(ShownIn("TreasureHuntV2ProgressBadge", R"("iconImage": "Icon", "badgeText": "Text")", hunt),
              "2/5 3/5 2/5 - 3/5");
    MedalHunt medals;
    // The badge is shown on the second and third screens but has no text, so only their two spaces
    // stand between the first "-" and the space before the next.
    EXPECT_EQ(ShownIn("GoldMedalProgressBadge", "", medals), "-   - -");

    CakePortal portal;
    portal.theCurrentWins = 4;
    // With 4 wins, the screens that look ahead count one more and show 5/5.
    EXPECT_EQ(ShownIn("SuperRainbowCakeProgressBadge", R"("progressText": "Text")", portal), "4/5 5/5 5/5 - 5/5");
    portal.theCurrentWins = 5;
    // One more win would make 6, but the count stops at RequiredWins.
    EXPECT_EQ(ShownIn("SuperRainbowCakeProgressBadge", R"("progressText": "Text")", portal), "5/5 5/5 5/5 - 5/5");
}

}
}
