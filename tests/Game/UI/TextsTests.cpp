/*
 * Tests the components that write texts: translators, links, counting numbers, fitted boxes and
 * timers, and the helpers for prices, places and level names. Translations are replaced by their
 * keys with the arguments in brackets, so an expected text shows which key was chosen. Components
 * are built from JSON and, where they need a model, are given it with Setup before Bind. Timers
 * follow a ticker that runs by the second, so their tests step 70 frames to be sure of a tick.
 */
#include "Engine/UI/PieceFixture.h"
#include "Game/EventKit/FakeEvents.h"
#include "Game/KeysAsTexts.h"

#include "Game/Player/LevelNameMatchers.h"
#include "Game/Player/PurchaseMathUtil.h"
#include "Game/UI/Text/LabelTextUtility.h"
#include "Game/UI/Text/LabelTranslators.h"
#include "Game/UI/Text/NumberTexts.h"
#include "Game/UI/Text/TextFitterWithOffsets.h"
#include "Game/UI/Text/TextLinkHandlers.h"
#include "Game/UI/Text/TextNumberTween.h"
#include "Game/UI/Timers/TimeLeftDisplays.h"

#include "Engine/LiveEvents/IPvpStandardizedEventLayer.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Game/Achievements/ITimedAchievementModel.h"

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;

namespace Tarrowby {

namespace {

struct EndingEvent : FakeStandardizedEvent, Target {};

// One model that serves both the quest's timer and the contest's timer. State reads give back the
// caller's own default and writes are dropped, so nothing carries over between calls.
struct EndingContest : FakeEventModel, Norvex::IPvpStandardizedEventLayer, IBaseQuestModel, Target {
    Value GetStateData(std::string_view, const Value &otherwise) const override { return otherwise; }
    void SetStateData(std::string_view, const Value &) override {}
    // Each of these gives a field with "the" before its name, such as theIsOnLowTime, which a test
    // sets to change what the property returns.
    FAKE_PROPERTY(bool, IsOnLowTime)
    FAKE_PROPERTY(Norvex::PlayerFacingStates, CurrentState)
    FAKE_PROPERTY(bool, MustPopOnActivate)
    FAKE_PROPERTY(bool, MustPopOnDeactivate)
    FAKE_PROPERTY(bool, HasTerminationBlockers)
    FAKE_PROPERTY(bool, HasFinalRewardPendingClaim)
    void StartEvent() override {}
    void TerminateEvent() override {}
    bool ClaimFinalReward() override { return false; }
};

struct EndingAchievement : FakeEventModel, ITimedAchievementModel, Target {
    Dictionary ConfigTree() const override { return nullptr; }
};

class TextsTest : public Norvex::PieceTest {
protected:
    TextsTest() {
        Norvex::Services &services = Norvex::Services::Container();
        services.BindInstance<Norvex::ITranslationService>(std::make_shared<KeysAsTexts>());
        services.Bind<Norvex::SecondTicker>();
        // Sets the server's time to the present before any timer is bound, since times left are
        // counted against a clock.
        ServersTime::Hear(DateTime::UtcNow());
    }
    // Inactive objects are searched too, so a text can still be read after its object was switched
    // off.
    static std::string TextOf(const Component &component) {
        return component.GetComponentInChildren<Label>(true)->Text();
    }
};

}

TEST_F(TextsTest, ATranslatorEmptiesItsLabelsUntilItIsBoundAgain) {
    // Only the first pair is complete. The second has no label and the third no dynamic key, so
    // both are skipped and "half" never overwrites the text.
    auto &translator =
        Show<DynamicLabelTextTextTranslator>(R"({"components": {"Label": {}, "DynamicLabelTextTextTranslator":
        {"translationPairs": [{"TranslationKey": "win", "dynamicKey": "jam", "LabelText": "."},
                              {"TranslationKey": "lost", "dynamicKey": "label"}, {"TranslationKey": "half", "LabelText": "."}]}}})");
    EXPECT_EQ(TextOf(translator), "win(jam)");
    translator.Unbind();
    EXPECT_EQ(TextOf(translator), "");
    translator.Bind();
    EXPECT_EQ(TextOf(translator), "win(jam)");

    // A name that mixes Latin letters with a Han character isn't foreign. One written only in Han
    // characters is.
    EXPECT_FALSE(LabelTextUtility::IsForeignName(translator.GetComponent<Label>(), "Élise 山"));
    EXPECT_TRUE(LabelTextUtility::IsForeignName(translator.GetComponent<Label>(), "山田"));
}

TEST_F(TextsTest, ValidatorsDecideWhichLabelsAreTranslated) {
    // All pairs that name a label aim at the same one, so a pair that was wrongly translated could
    // show up in the text. In the first case validators belong to pairs by position: "b" is
    // refused, and "c" is left out because the list has no third entry. In the second, a pair
    // without a validator is translated. In the third, pairs that lack a key or a label are
    // skipped.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {R"("LabelTextTextTranslatorWithValidator": {"validator": ["#yes", "#no"], "translationPairs": [
            {"TranslationKey": "a", "LabelText": "."}, {"TranslationKey": "b", "LabelText": "."},
            {"TranslationKey": "c", "LabelText": "."}]})",
         "a"},
        {R"("DynamicLabelTextTextTranslatorWithValidator": {"translationPairs": [
            {"TranslationKey": "a", "dynamicKey": ["7"], "LabelText": "."},
            {"TranslationKey": "b", "validator": "#no", "LabelText": "."}]})",
         "a(7)"},
        {R"("NonBindableLabelTextTextTranslator": {"translationPairs": [
            {"TranslationKey": "a", "LabelText": "."}, {"LabelText": "."}, {"TranslationKey": "b"}]})",
         "a"}};
    for (const auto &[translator, text] : cases) {
        // Doubled braces stand for single ones in the format, and {0} takes the translator's JSON.
        const auto &label = Make<Label>(Format(R"({{"components": {{"Label": {{}}, {0}}}}})", translator),
                                        R"("#yes": {"type": "ConstantValidator", "value": true},
                                           "#no": {"type": "ConstantValidator", "value": false})");
        EXPECT_EQ(label.Text(), text) << translator;
    }
}

TEST_F(TextsTest, OnlyALinkThatTheHandlerKnowsOpensAnything) {
    auto &handler = Show<TextLinkHandler>(R"({"sizeDelta": [900, 100], "components": {"CcpaTextLinkHandler": {},
        "Label": {"alignment": "MiddleCenter"}}})");
    // Each text is tested at the same point, near the middle of the centred line. In the last case
    // the link covers only the first of nine letters, so the point falls on plain text and no
    // address is found.
    const auto addressOf = [&](std::string_view text) {
        handler.GetComponent<Label>()->SetText(text);
        return handler.AddressAt({500, 500});
    };
    EXPECT_THAT(addressOf(R"(<link="ccpa_privacy_policy">MMMMM</link>)"), EndsWith("/privacyandterms/#data-sharing"));
    EXPECT_EQ(addressOf(R"(<link="privacy_policy">MMMMM</link>)"), "");
    EXPECT_EQ(addressOf(R"(<link="ccpa_privacy_policy">M</link>MMMMMMMM)"), "");
}

TEST_F(TextsTest, ACountEndsOnItsValueAndOnlyTheLatestCallsBack) {
    auto &tween = Show<TextNumberTween>(R"({"components": {"Label": {}, "TextNumberTween": {"tweenDuration": 1}}})");
    std::vector<int> ended;
    tween.TweenFloat(0, 6, 1, [&] { ended.push_back(1); });
    Step(29);
    // Half of the one second has passed, so the count from 0 to 6 shows 3.0.
    EXPECT_EQ(TextOf(tween), "3.0");
    // Starting a new count drops the one that is running, along with its callback. The 1 is
    // therefore never noted.
    tween.TweenInt(0, 123'456'789, [&] { ended.push_back(2); });
    Step(70);
    EXPECT_EQ(TextOf(tween), "123456789");
    // A callback may start the next count on the same component. The 140 frames cover both runs of
    // a second, and the 12 ends as one sprite tag for each digit.
    tween.TweenInt(0, 1, [&] { tween.TweenSprite(9, 12); });
    Step(140);
    EXPECT_EQ(TextOf(tween), "<sprite index=1><sprite index=2>");
    // On an inactive object the count doesn't run. The text stays at the start value 9, written as
    // a plain number, and the callback isn't called.
    tween.Host()->SetActive(false);
    tween.TweenSprite(9, 12, [&] { ended.push_back(3); });
    Step(70);
    EXPECT_EQ(TextOf(tween), "9");
    EXPECT_THAT(ended, ElementsAre(2));
}

// The maximum height of 0 means that there is no limit: the long text may make the box higher than
// 90, while its width has to stay within 400.
TEST_F(TextsTest, ABoxFitsItsTextWithinItsLimits) {
    auto &fitter = Show<TextFitterWithOffsets>(R"({"components": {"RectTransform": {}, "TextFitterWithOffsets": {
        "dynamicTransform": ".", "textToFitTo": "Text", "minimumDimensions": [200, 90], "maximumDimensions": [400, 0],
        "paddingLeft": 30, "horizontalMargin": 5}}, "children": [{"name": "Text", "anchorMin": [0, 0], "anchorMax": [1, 1],
        "components": {"Label": {"text": "a"}}}]})");
    // A single letter needs less room than the minimum, so the box takes the minimum size in both
    // directions.
    EXPECT_EQ(AreaOf(&fitter).Size(), Vector2(200, 90));
    Label &label = *fitter.GetComponentInChildren<Label>();
    label.SetText("A text that is so long that it has to go on in a second line, and in a third one");
    Step(2);
    EXPECT_LE(AreaOf(&fitter).width, 400);
    EXPECT_GT(AreaOf(&fitter).height, 90);
    // The left padding and the horizontal margin add up: 30 + 5 = 35.
    EXPECT_NEAR(AreaOf(&label).x, AreaOf(&fitter).x + 35, 0.01);
}

TEST_F(TextsTest, ABannerWarnsOnlyWhileTimeIsLeftAndHidesFromThoseLockedOut) {
    auto &banner = Show<LeaderboardEventGemPvpTimeLeftBanner>(R"({"components": {"Image": {},
        "LeaderboardEventGemPvpTimeLeftBanner": {"textUi": "Time", "baseBarImage": ".", "colorOnLowTime": "#000000",
        "timeLeftBannerObj": "."}}, "children": [{"name": "Time", "components": {"Label": {}}}]})");
    const Image &bar = *banner.GetComponent<Image>();
    EndingEvent event;
    event.theIsOnLowTime = true;
    banner.Setup(&event);
    banner.Bind();
    EXPECT_EQ(bar.Color(), Color::Black);
    // The event still says that time is low, but with nothing left the warning colour must give
    // way to the white that the image had at first.
    event.theTimeLeft = 0;
    Step(70);
    EXPECT_EQ(bar.Color(), Color::White);
    EXPECT_EQ(TextOf(banner), "all_ended_allcaps");
    event.theCurrentState = Norvex::PlayerFacingStates::LOCKED;
    Step(70);
    EXPECT_FALSE(banner.Host()->IsActiveSelf());

    // Unbind lets go of the event, so a second Bind without Setup logs an error and has nothing to
    // show.
    banner.Unbind();
    banner.Bind();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Bind had null cachedEventModel")));
}

TEST_F(TextsTest, AQuestsTimerGoesBackToTheLookThatItHadAtFirst) {
    auto &timer = Show<StandardizedQuestTimeLeft>(R"({"components": {"Image": {"color": "#FF0000"},
        "StandardizedQuestTimeLeft": {"baseBarImage": ".", "colorOnLowTime": "#000000"}}})");
    EndingContest quest;
    // One Setup is enough for both rounds, since this timer keeps its quest through Unbind, unlike
    // the banner above.
    timer.Setup(&quest);
    // The low time comes first. The second round then shows whether the image's own red was kept
    // and put back, rather than the black of the first.
    for (const bool isLow : {true, false}) {
        quest.theIsOnLowTime = isLow;
        timer.Bind();
        EXPECT_EQ(timer.GetComponent<Image>()->Color(), isLow ? Color::Black : Color(1, 0, 0, 1));
        timer.Unbind();
    }
}

TEST_F(TextsTest, AContestsTimerWarnsAndTellsOfTheEnd) {
    auto &timer = Show<StandardizedPvpTimeLeftComponent>(R"({"components": {"Image": {},
        "StandardizedPvpTimeLeftComponent": {"timerText": "Time", "timerBackgroundImage": ".",
        "timerLowTimeBackgroundColor": "#000000"}}, "children": [{"name": "Time", "components": {"Label": {}}}]})");
    EndingContest contest;
    timer.Setup(&contest);
    timer.Bind();
    EXPECT_EQ(timer.GetComponent<Image>()->Color(), Color::White);
    contest.theIsOnLowTime = true;
    contest.theTimeLeft = 0;
    Step(70);
    // Unlike the banner, this timer keeps the warning colour after the time has run out.
    EXPECT_EQ(timer.GetComponent<Image>()->Color(), Color::Black);
    EXPECT_EQ(TextOf(timer), "Badge_end");
}

TEST_F(TextsTest, AnAchievementsTimerStopsWhenItIsUnbound) {
    auto &timer = Show<AchievementTimeLeft>(
        R"({"components": {"Label": {}, "AchievementTimeLeft": {"textUi": ".", "textKey": "ends"}}})");
    EndingAchievement achievement;
    // In milliseconds: 3,601,000 is 3601 seconds, which is one hour and one second, shown as
    // 1:00:01.
    achievement.theTimeLeft = 3'601'000;
    timer.Setup(&achievement);
    timer.Bind();
    // Binding twice must not leave a second subscription behind. One Unbind has to stop every
    // update, or the text would change in the frames below.
    timer.Bind();
    const std::string running = TextOf(timer);
    EXPECT_THAT(running, testing::MatchesRegex(R"(ends\(0?1:00:01\))"));
    timer.Unbind();
    achievement.theTimeLeft = 0;
    Step(70);
    EXPECT_EQ(TextOf(timer), running);
    timer.Bind();
    EXPECT_EQ(TextOf(timer), "timerDoneES");
}

TEST_F(TextsTest, ReadsPricesAndWritesPlaces) {
    // With two different separators the last one is the decimal point, so both "$1,299.99" and
    // "1.299,99 €" give 1299.99. A single separator is read as the decimal point too, which makes
    // "1,299" 1.299. The same separator twice can't be read.
    const std::pair<std::string, float> prices[] = {{"$1,299.99", 1299.99f},
                                                    {"1.299,99 €", 1299.99f},
                                                    {"4,99 €", 4.99f},
                                                    {"1,299", 1.299f},
                                                    {"free", 0},
                                                    {"1.2.3", 0}};
    for (const auto &[text, expected] : prices) {
        // Starts at -1 so that the check can tell a price that was set to 0 on failure from one
        // that was left alone.
        float price = -1;
        EXPECT_EQ(StorekitUtil::TryParseStringPrice(text, price), expected != 0) << text;
        EXPECT_EQ(price, expected) << text;
    }
    EXPECT_EQ(StorekitUtil::ReplaceNumericPriceValueKeepingSymbol("US$4.99 only", "3.49"), "US$3.49 only");
    // The new price takes its symbol, separator and decimals from the old one. "¥1,500" has no
    // decimals, since three digits follow its comma, so 5.97 is rounded to 6.
    for (const auto &[price, expected] : {std::pair("$1.99", "$5.97"), {"1,99 €", "5,97 €"}, {"¥1,500", "¥6"}})
        EXPECT_EQ(StorekitUtil::WriteLike(price, 5.97000027), expected);
    EXPECT_EQ(PurchaseMathUtil::StandardCoinsForPrice(1.99f, 101, 1), 200);
    EXPECT_EQ(PurchaseMathUtil::StandardCoinsForPrice(0.4f, 100, 0), 0);
    // No purchase was made in this test, and -1 tells that apart from a purchase made today, which
    // could give 0.
    EXPECT_EQ(PurchaseMathUtil::GetDaysSinceLastPurchaseRoundedUp(), -1);
    // Eleven ends in 1 but takes the general ending, not the one for first.
    EXPECT_EQ(TranslationHelpers::GetPositionOrdinalText(11), "leaderboard_ordinal_n(11)");
    // The ending is chosen by the number without its sign, the minus is written in front, and the
    // argument in brackets keeps the sign.
    EXPECT_EQ(TranslationHelpers::GetPositionOrdinalText(-1), "-leaderboard_ordinal_1(-1)");
}

TEST(LevelNames, SayWhichLevelTheyAre) {
    LevelUtil::LevelNameMatcherMainProgression main(false);
    EXPECT_TRUE(main.Match("levels/Level125Definition-Hard.asset", false));
    EXPECT_FALSE(main.Match("Level7Definition_x", false));
    EXPECT_FALSE(main.Match("level7definition", false));
    // The two failed matches above leave the values of the last successful one in place, so these
    // still describe level 125.
    EXPECT_EQ(main.LevelNumOrdinal(), 125);
    // The suffix is given in lower case although the file name has "-Hard", while the match itself
    // does depend on case.
    EXPECT_EQ(main.Suffix(), "-hard");
    EXPECT_EQ(main.Episode(), ToText(LevelUtil::GetEpisodeFromLevel(125)));

    LevelUtil::LevelNameMatcherBiscaneWalk walk(true);
    EXPECT_TRUE(walk.Match("BW3_12", true));
    // A name without a suffix gives an empty one, so nothing follows the 12.
    EXPECT_EQ(walk.Episode() + "/" + walk.LevelNum() + walk.Suffix(), "3/12");
}

}
