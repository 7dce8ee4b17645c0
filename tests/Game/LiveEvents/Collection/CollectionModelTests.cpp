/*
 * Follows the pieces of a collection event from the board to the score, the prizes and the bar.
 * Begin puts an event on the test server, starts the feature, prepares the model's template and
 * starts the events; Win then enters a level, sets the counts and announces the win. From that win
 * the model works out the score, the tiers for the bar in LastCollectedStuff and the prizes that
 * wait for CollectPendingReward. Other tests cover analytics, the testers' controls, the effects
 * over the board, validation and bonuses.
 */
#include "Game/LiveEvents/Collection/BonusCollection.h"
#include "Game/LiveEvents/Collection/CollectionV2BoardCommandListener.h"
#include "Game/LiveEvents/Collection/CollectionV2EventIslandProgressBarViewController.h"
#include "Game/LiveEvents/Collection/CollectionV2GemModel.h"

#include "Game/Debug/DebugPage.h"
#include "Game/EventKit/Gem/GemModelsFixture.h"
#include "Game/Events/GemTrackingEvents.h"
#include "Game/Events/LaunchEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/KeysAsTexts.h"
#include "Game/Levels/GivenLevel.h"
#include "Game/PresentedLevel.h"
#include "Game/Teams/Gifts/GiftTestControls.h"
#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Presentation/Views/BlockViews.h"

#include "Engine/Assets/FeatureService.h"
#include "Engine/UI/Desktop/DesktopSlider.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct CollectionTest : GemModelsTest {
    // The model reads its counts from this collector, so a test decides how many pieces were
    // broken without playing a board. The member has its initializer below, which runs before this
    // body.
    CollectionTest() { Services::Container().BindInstance<MatchGame::IBoardStatsCollector>(counts); }

    static std::string Tier(const std::string &id, int32_t target, const std::string &data) {
        return id + ": {atScores: {piece: " + ToText(target) + "}, items: {Coins: 5}, data: {" + data + "}}";
    }
    // Three tiers that end at 10, 25 and 50 lemons. With `overflows`, the second one also counts the lemons that were
    // too many for the first.
    static std::string Tiers(bool overflows = true) {
        const std::string lemon = "blockName: \"Piece\", variantName: \"Lemon\"";
        return Tier("a", 10, lemon) + ", " + Tier("b", 25, lemon + (overflows ? ", allowScoreOverflow: true" : "")) +
               ", " + Tier("c", 50, lemon);
    }
    // The event ends an hour from now. The last argument is the state of tier a: empty while its
    // prize is open, or with an awardedAt once the server has granted it. Tiers b and c start
    // open.
    CollectionV2GemModel &Begin(int32_t score, const std::string &tiers = Tiers(), const std::string &won = "a: {}") {
        const std::string end = ToText(clock.UnixMilliseconds() + 3'600'000);
        const std::string settings = R"(className: "CollectionV2GemModel", popup_title_key: "t", popup_body_key: "b",
            popup_sprite_key: "s", popup_color_key: "c", welcome_banner_char_key: "w")";
        servers->Add(R"({eventId: "lemons", eventUUID: "u", state: "InProgress", endsAt: )" + end +
                     ", scores: {piece: " + ToText(score) + "}, rewards: {" + won +
                     ", b: {}, c: {}}, event: {eventCategory: \"Offline\", data: {" + settings + "}, rewards: {" +
                     tiers + "}}}");
        // The feature waits for the end of the title screen, so the service has to be bound before
        // that event is dispatched.
        FeatureService::Config features;
        features.OnStartEvent = &Type::Of<FinishedLoadingTitleScreen>();
        features.BundleOnlyFeatures = {{.FeatureName = "CollectionV2"}};
        Services::Container().BindInstance(std::make_shared<FeatureService>(features));
        Services::Event()->Dispatch<FinishedLoadingTitleScreen>();
        const Ref<DataAsset> tracking =
            ContentLoader::Current().Load<DataAsset>("events/collection/Collection#tracking");
        auto &model =
            static_cast<CollectionV2GemModel &>(*Add<CollectionV2GemModel>(true, {tracking.Get()}).modelTemplate);
        // This is the template and not the running model. It is filled in before StartEvents, so
        // that the model returned below comes with the effect.
        FieldOf<Ref<CollectionV2GameBoardEffect>>(&model, "breakViewTemplate") =
            ContentLoader::Current()
                .Load<SceneObject>("events/collection/Collected")
                ->GetComponent<CollectionV2GameBoardEffect>();
        StartEvents();
        // A win counts just for the newest level, so the current level is set to the unlocked one.
        // Without this, the wins of the tests might be taken for replays.
        ServiceRef<ILevelDataPayload>()->SetCurrentLevel(Player().UnlockedLevel());
        return Model<CollectionV2GemModel>("u");
    }
    void Win(int32_t lemons, bool isLevelingUp = true) {
        // Entering comes first, then the counts, then the win, as in a real level. The win is what
        // makes the model read the counts, so they have to be set before it is dispatched.
        Services::Event()->Dispatch<EnteringLevel>();
        counts->broken["Piece/Lemon"] = lemons;
        MatchGame::LevelPreWinEvent won;
        won.isLevelingUp = isLevelingUp;
        Services::Event()->Dispatch(won);
        Step();
    }

    const std::shared_ptr<GivenCounts> counts = std::make_shared<GivenCounts>();
};

TEST_F(CollectionTest, ALevelFillsTierAfterTier) {
    CollectionV2GemModel &collection = Begin(7);
    EXPECT_TRUE(collection.IsActive());
    EXPECT_FALSE(collection.CanDisplayProgressBarAnimation());
    Win(30);
    // The 30 lemons run through the tiers: 3 fill the first from 7 to 10, 15 fill the second,
    // which spans 25 - 10, and the last 12 go to the third, which spans 50 - 25. The score becomes
    // 7 + 30 = 37.
    EXPECT_EQ(collection.LastCollectedStuff().ToString(),
              "TOTAL:30 TIER_COUNT:3 COLLECTED_STUFF_TIER_INFOS:[(7->10/10 - Object:Piece+Lemon)], "
              "[(0->15/15 - Object:Piece+Lemon)], [(0->12/25 - Object:Piece+Lemon)]");
    EXPECT_TRUE(collection.LastCollectedStuff().HasRewardsToBeCollected);
    EXPECT_FALSE(collection.LastCollectedStuff().HasFinishedEvent);
    EXPECT_TRUE(collection.CanDisplayProgressBarAnimation());
    EXPECT_EQ(collection.RawScore("piece"), 37);
    EXPECT_THAT(collection.RewardsIdsToClaim(), ElementsAre("a", "b"));

    collection.CollectPendingReward();
    Step();
    EXPECT_THAT(collection.RewardsIdsToClaim(), IsEmpty());
    // 37 + 99 would be far beyond the last tier, so the score stops at its target of 50. Further
    // wins add nothing.
    Win(99);
    EXPECT_TRUE(collection.LastCollectedStuff().HasFinishedEvent);
    EXPECT_EQ(collection.RawScore("piece"), 50);
    Win(5);
    EXPECT_EQ(collection.RawScore("piece"), 50);
    EXPECT_EQ(collection.LastCollectedStuff().TierCount(), 1) << "its prize still waits for the bar";
    EXPECT_TRUE(collection.CanDisplayProgressBarAnimation());
}

TEST_F(CollectionTest, TestersSetTheScoreOnlyWithTheMenuInWhichTheyHaveSeenIt) {
    CollectionV2GemModel &collection = Begin(12);
    const DebugPage page("CollectionV2Widget");
    // The page counts within the tier: a score of 12 is 2 past the first target, out of 25 - 10 =
    // 15.
    EXPECT_TRUE(page.Has("Score: 2/15"));
    page.widget->EndVisits();
    // The page still shows 12 while the score moves on to 21. Closing the menu again must not
    // write the old number back.
    Win(9);
    EXPECT_EQ(collection.RawScore("piece"), 21);
    // Whenever the debug menu closes, it calls EndVisits, even if this page wasn't opened.
    page.widget->EndVisits();
    Step();
    EXPECT_EQ(collection.RawScore("piece"), 21);

    page.widget->Rebuild();
    // Moving the slider changes nothing until the visit ends. Its 0 counts within the second tier,
    // which starts at 10, so the score becomes 10 and not 0.
    page.root.GetComponentsInChildren<DesktopSlider>().at(1)->SetValue(0);
    EXPECT_EQ(collection.RawScore("piece"), 21);
    page.widget->EndVisits();
    Step();
    EXPECT_EQ(collection.RawScore("piece"), 10);
}

TEST_F(CollectionTest, TestersRaiseItsScoreAmongTheControlsOfTeams) {
    Services::Container().BindInstance<ITranslationService>(std::make_shared<KeysAsTexts>());
    CollectionV2GemModel &collection = Begin(7);
    SceneObject &item = *Instantiate(ContentLoader::Current().Load<SceneObject>("demos/teams/EventItem"));
    item.GetComponent<IGemUserEventDebugItem>()->Bind(&collection);
    item.GetComponent<IGemUserEventDebugItem>()->UpdateUI(&collection);
    // Gives null if no label has exactly this text, which is why the button is asserted before it
    // is used.
    const auto find = [&](std::string_view text) -> const Label * {
        for (const Label *label : item.GetComponentsInChildren<Label>())
            if (label->Text() == text)
                return label;
        return nullptr;
    };
    EXPECT_TRUE(find("state: InProgress"));
    EXPECT_TRUE(find("Try complete the event"));
    ASSERT_TRUE(find("+10"));
    // The label sits inside the button, so the button is looked for upwards from it.
    find("+10")->GetComponentInParent<Button>()->Click();
    Step();
    EXPECT_EQ(collection.RawScore("piece"), 17);
    EXPECT_TRUE(find("17"));
    DestroyImmediate(&item);
}

TEST_F(CollectionTest, AnalyticsHearOnceOfEachTierThatIsFilled) {
    CollectionV2GemModel &collection = Begin(7);
    std::vector<std::string> told;
    Services::Event()->AddEventHandler<GemUpdateEvent>(
        [&](GemUpdateEvent &event) { told.push_back(event.SubEventId + " " + ToText(event.CompletionRate)); });
    Win(30);
    // The tier still being filled comes first, with 12 of 25 lemons, or 48 percent; the full ones
    // follow with 100. One more lemon makes 13 of 25, or 52.
    EXPECT_THAT(told, ElementsAre("CollectionV2__r0_m2 48", "CollectionV2__r0_m0 100", "CollectionV2__r0_m1 100"));
    told.clear();
    Win(1);
    EXPECT_THAT(told, ElementsAre("CollectionV2__r0_m2 52")) << "the others still wait for the bar";
    told.clear();
    collection.CollectPendingReward();
    Step();
    // Each also holds for an empty list. So collecting may tell nothing or repeat the last rate,
    // but it may not report a full tier again.
    EXPECT_THAT(told, testing::Each("CollectionV2__r0_m2 52"));
}

TEST_F(CollectionTest, WithoutOverflowATierTakesNoMoreThanItNeeds) {
    CollectionV2GemModel &collection = Begin(7, Tiers(false));
    // Set without a win, so that GetCount can be asked before the score changes. The first tier
    // has room for 10 - 7 = 3 of the 30 lemons, and the other 27 are lost.
    counts->broken["Piece/Lemon"] = 30;
    EXPECT_EQ(collection.GetCount(false), 3);
    EXPECT_EQ(collection.GetCount(true), 7);
    Win(30);
    EXPECT_EQ(collection.RawScore("piece"), 10);
    EXPECT_EQ(collection.LastCollectedStuff().TierCount(), 1);
}

TEST_F(CollectionTest, OnlyAFirstWinWithTheWantedPieceCounts) {
    // The second tier names no piece to collect, so no piece counts for it.
    CollectionV2GemModel &collection = Begin(7, Tier("a", 10, R"(blockName: "Piece", variantName: "Lemon")") +
                                                    R"(, b: {atScores: {piece: 25}, items: {Coins: 5}})");
    // The lemons are there, but the win doesn't level the player up, so it brings nothing.
    Win(2, false);
    EXPECT_EQ(collection.RawScore("piece"), 7) << "a replay";
    // Level 8 lies below the unlocked 9. The win claims to level up, so it is the level's number
    // that rules it out.
    Player().SetUnlockedLevel(9);
    ServiceRef<ILevelDataPayload>()->SetCurrentLevel(8);
    Win(2);
    EXPECT_EQ(collection.RawScore("piece"), 7) << "an older level";
    ServiceRef<ILevelDataPayload>()->SetCurrentLevel(Player().UnlockedLevel());
    Win(3);
    EXPECT_EQ(collection.RawScore("piece"), 10);
    // The key joins the names of block and variant, so a tier without names could be mistaken for
    // one that wants "/". Five of those must not count.
    counts->broken["/"] = 5;
    Win(3);
    EXPECT_EQ(collection.RawScore("piece"), 10) << "no piece is wanted";
}

TEST_F(CollectionTest, WhatWasWonBeforeARestartIsPlayedAndClaimedLater) {
    CollectionV2GemModel &collection = Begin(25, Tiers(), "a: {awardedAt: 1}");
    // Done after Begin, so the model has started with just the first tier awarded.
    servers->Event("u").Rewards->Find("b")->AwardedAt = DateTime::UtcNow();
    EXPECT_TRUE(collection.CanDisplayProgressBarAnimation());
    EXPECT_EQ(collection.LastCollectedStuff().ToString(),
              "TOTAL:1 TIER_COUNT:1 COLLECTED_STUFF_TIER_INFOS:[(0->10/10 - Object:Piece+Lemon)]");
    Win(3);
    EXPECT_TRUE(collection.LastCollectedStuff().HasRewardsToBeCollected) << "new pieces don't take its place";
    // The full bar from before stays in front, and the three new lemons follow in the third tier,
    // which runs from 25 to 50. The total names the new ones alone.
    EXPECT_EQ(collection.LastCollectedStuff().ToString(),
              "TOTAL:3 TIER_COUNT:2 COLLECTED_STUFF_TIER_INFOS:[(0->10/10 - Object:Piece+Lemon)], "
              "[(0->3/25 - Object:Piece+Lemon)]");

    // The bar of an event that is over is never shown.
    clock.Advance(TimeSpan::FromHours(2));
    // Two hours are past the end of the event, which lasts one. Refresh lets the model notice, and
    // the waiting prize is then claimed without its bar.
    collection.Refresh();
    Step();
    EXPECT_THAT(collection.RewardsIdsToClaim(), IsEmpty());
}

TEST_F(CollectionTest, TheMapDoesNotWaitForTheBarOfAnEventThatHasEnded) {
    CollectionV2GemModel &collection = Begin(25, Tiers(), "a: {awardedAt: 1}");
    SceneObject &view = *SceneObject::New("Bar");
    view.AddComponent<CollectionV2EventIslandProgressBarView>();
    CollectionV2EventIslandProgressBarViewController bar;
    static_cast<IEventProgressBarViewController &>(bar).Initialize(collection, view);
    EXPECT_TRUE(bar.TryPlayAnimation());
    clock.Advance(TimeSpan::FromHours(2));
    // Without a Refresh, the model still offers its bar. The controller has to look at the end of
    // the event itself, or the map would wait for an animation that isn't played.
    EXPECT_TRUE(collection.CanDisplayProgressBarAnimation());
    EXPECT_FALSE(bar.TryPlayAnimation());
}

// A match of four shows "+4", and a piece that breaks otherwise "+1".
TEST_F(CollectionTest, GatheredPiecesFlyUpFromTheBoard) {
    using namespace MatchGame;
    Begin(0);
    const auto levels = std::make_shared<OneBoardManager>();
    Services::Container().BindInstance<ILevelManager>(levels);
    PresentedLevel level(*LevelNumbered(13), 1);
    BoardController &board = level.Board();
    // The manager holds a plain pointer to the board, which belongs to the level above. It is set
    // before LevelLoadComplete is dispatched, so whoever hears of the level can find its board.
    levels->board = &board;
    Services::Event()->Dispatch<LevelLoadComplete>();

    // Reads the labels first and then steps 90 frames until the effects are gone, so that no call
    // sees those of the one before.
    const auto gathered = [&] {
        std::vector<std::string> counts;
        for (const auto *effect : board.View().GetComponentsInChildren<CollectionV2GameBoardEffect>())
            counts.push_back(effect->GetComponentInChildren<Label>()->Text());
        Step(90);
        EXPECT_THAT(board.View().GetComponentsInChildren<CollectionV2GameBoardEffect>(), IsEmpty());
        return counts;
    };
    std::vector<const BlockModel *> lemons, others;
    board.Board().ForEachBlock([&](const BlockModel &block) {
        if (block.name.Text() == "Piece")
            (block.variants[0].name.Text() == "Lemon" ? lemons : others).push_back(&block);
    });
    // The match below takes the first four lemons.
    ASSERT_GE(lemons.size(), 4u);
    // Taken by value, since cutting the list to four must not shorten the caller's.
    const auto match = [&](std::vector<const BlockModel *> blocks) {
        blocks.resize(4);
        board.ExecuteCommand<MatchedBlocks>(
            {}, MatchBlockData{.brokenBlocks = blocks, .variantIndex = blocks[0]->VariantIndex()}, nullptr, 0u);
        return gathered();
    };
    const auto hit = [&](const BlockModel &block, BreakContext::Type type) {
        BreakContext context;
        context.type = type;
        board.ExecuteCommand<BreakBlock>({}, block, context, 0u, false);
        return gathered();
    };
    EXPECT_THAT(match(lemons), ElementsAre("+4"));
    EXPECT_THAT(match(others), IsEmpty());

    // The picture shows the kind that was matched, whatever the first block looks like.
    const int32_t lemon = lemons[0]->VariantIndex();
    board.ExecuteCommand<MatchedBlocks>({}, MatchBlockData{.brokenBlocks = {others[0]}, .variantIndex = lemon}, nullptr,
                                        0u);
    // Looked up before gathered is called, as the effect is gone after that.
    auto *effect = board.View().GetComponentInChildren<CollectionV2GameBoardEffect>();
    ASSERT_TRUE(effect);
    EXPECT_EQ(FieldOf<Ref<SpriteRenderer>>(effect, "blockImage")->Sprite(),
              GetBlockSprite(board.Definition(), lemons[0]->name, lemon));
    EXPECT_THAT(gathered(), ElementsAre("+1"));

    // The pieces of a match are counted by MatchedBlocks. Counting them again as they break would
    // show each lemon twice.
    EXPECT_THAT(hit(*lemons[0], BreakContext::Type::Match), IsEmpty());
    EXPECT_THAT(hit(*lemons[0], BreakContext::Type::Special), ElementsAre("+1"));
    // Once the flow after a win begins, pieces no longer count, not even a match of four lemons.
    Services::Event()->Dispatch<PostWinLevelFlow>();
    EXPECT_THAT(match(lemons), IsEmpty());
}

TEST_F(CollectionTest, EventsThatAreNotWholeGetNoModel) {
    const auto validator =
        ContentLoader::Current().Load<GemUserEventScriptableDataValidator>("events/collection/Collection#valid");
    const std::string data = R"(data: {popup_title_key: "t", popup_body_key: "b", popup_sprite_key: "s",
        popup_color_key: "c", welcome_banner_char_key: "w"})";
    const std::string reward = R"(rewards: {a: {atScores: {piece: 1}, data: {blockName: "Piece", variantName: "x"}}})";
    // A tier may come without any data, as the second case shows. But data that names a variant
    // needs a block as well, the popup needs its keys, and the scores need an entry for the piece.
    const std::pair<std::string, bool> cases[] = {
        {"scores: {piece: 0}, event: {" + data + ", " + reward + "}", true},
        {"scores: {piece: 0}, event: {" + data + ", rewards: {a: {atScores: {piece: 1}}}}", true},
        {"scores: {pie: 0}, event: {" + data + ", " + reward + "}", false},
        {R"(scores: {piece: 0}, event: {data: {popup_title_key: "t"}, )" + reward + "}", false},
        {"scores: {piece: 0}, event: {" + data + R"(, rewards: {a: {data: {variantName: "x"}}}})", false},
    };
    for (const auto &[event, isValid] : cases)
        EXPECT_EQ(validator->IsDataValid(servers->Add("{" + event + "}")), isValid) << event;
    // Three events are refused, but two errors are logged: the one with the wrong score name is
    // turned down silently.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("popup_body_key"), HasSubstr("blockName")));
}

TEST_F(CollectionTest, BonusesCountUntilTheirLastSecond) {
    BonusCollection bonuses;
    EXPECT_FALSE(bonuses.HasActiveBonus());
    const int64_t now = clock.UnixMilliseconds() / 1000;
    // Times are in seconds here. A bonus that ends right now still counts, while one that ended a
    // second ago doesn't.
    bonuses.bonusControlsByBonusId = {{"now", {0.5f, now}}, {"late", {1, now + 60}}, {"over", {4, now - 1}}};
    const ActiveBonusEffect effect = bonuses.GetActiveBonusEffect();
    // The running bonuses are added up, 0.5 + 1 = 1.5, and the time left is that of the longest,
    // 60 seconds. Asking also removes the bonus that is over, so two of the three remain.
    EXPECT_FLOAT_EQ(effect.ScoreMultiplier, 1.5f);
    EXPECT_EQ(effect.TimeLeftInSeconds, 60);
    EXPECT_EQ(bonuses.bonusControlsByBonusId.size(), 2u);
}

}
}
