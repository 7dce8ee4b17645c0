/*
 * Tests what the game does around the board to guide and help the player: which level a number
 * leads to, which booster is suggested, and when praise, hints and faster play come in. The tests
 * write JSON into the live configuration, then send events or show commands on the board and look
 * at the answer. Configuration is read at different times, so the order of configuring, playing
 * and leaving matters. Level mappings in particular wait until the running level is left.
 */
#include "Game/BoardPieces.h"
#include "Game/Boosters/ISuggestedBoosterManager.h"
#include "Game/Configuration/DifficultyMappingConfig.h"
#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/Configuration/SmartPlayerReinforcementConfig.h"
#include "Game/Configuration/SuggestedBoosterConfig.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Flow/Speed/Accelerator.h"
#include "Game/GameFixture.h"
#include "Game/Levels/Help/SmartPlayerReinforcement.h"
#include "Game/LiveEvents/NewMechanicsReveal/INewPiecesOpenPortalBehaviorController.h"
#include "Game/Player/ILevelProgression.h"
#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Mechanics/Matching/MatchCombos.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/UI/Screens/CanvasEffect.h"
#include "Foundation/Json.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

namespace {

using Norvex::Services;

struct HelpTest : GameTest {
    // Parses into the object that the services already use, so the change reaches them without a
    // new binding. A second call for the same type works on the same object, and earlier
    // references see the new values.
    template <typename Root>
    Root &Configure(std::string_view json) {
        Root &root = *Services::Config()->Get<Root>();
        root.FromObject(Json::Parse(json));
        return root;
    }
    // The arguments are those of the command without the last, which is 0 for all commands shown
    // here.
    template <typename Command, typename... Arguments>
    void Show(Arguments &&...arguments) {
        Board().ExecuteCommand<Command>({}, std::forward<Arguments>(arguments)..., 0u);
    }
    void ShowCombo(const std::string &first, const std::string &second) {
        combo.block0 = BlockNamed(first);
        combo.block1 = BlockNamed(second);
        Show<MatchGame::MadeCombo>(MatchGame::DualVector2{{2, 2}, {2, 3}}, combo);
    }
    // Returns all praise that comes up now, and removes it.
    std::string TakePraise() {
        // The first wait lets praise appear. The second, longer one lets it go away, so that the
        // next call doesn't read the same words again.
        Step(10);
        std::string words;
        for (const Norvex::CanvasEffect *effect : Stage::Current().FindComponents<Norvex::CanvasEffect>())
            words += effect->GetComponentInChildren<Label>()->Text();
        Step(90);
        return words;
    }
    // Pretends that the board is ready for another swap, which lets praise be earned afresh. No
    // move is really made.
    void BeginNextMove() {
        MatchGame::InputStateChangeEvent event;
        event.InputStateTo = MatchGame::InputState::SWAP;
        Services::Event()->Dispatch(event);
    }

    MatchGame::Combo combo;
};

// Its presence in the container, with this answer, switches the mapping over to the names under
// "nm" and "rrnm".
struct OpenPortal final : INewPiecesOpenPortalBehaviorController {
    bool IsNewMechanicsActiveThroughPortal() const override { return true; }
    static void Describe(TypeDescription<OpenPortal> type) { type.Interface<INewPiecesOpenPortalBehaviorController>(); }
};

TEST_F(HelpTest, TheMappingNamesTheLevels) {
    auto &mapping = Configure<LevelMappingConfig>(R"({
        "dp": {"1": "levels/00", "2": "levels/020", "10": "levels/020"}, "dpSuffix": "7", "nm": {"2": "new"},
        "rr": {"5": "levels/00"}, "rrnm": {"5": "run"}, "rrSuffix": 7})");
    // Puts the parsed mapping in force at once. Where a test doesn't call it, the mapping takes
    // effect on leaving the level.
    mapping.Apply();
    // "levels/00" gets the suffix 7, while the full name of level 2 stays as it is. Level 57 is
    // not in the mapping and gets a name with its number padded to three digits.
    EXPECT_EQ(mapping.GetLevelBundleMapping(WorldType::DEFAULT, "1"), "levels/007");
    EXPECT_EQ(mapping.GetLevelBundleMapping(WorldType::DEFAULT, "2"), "levels/020");
    EXPECT_EQ(mapping.GetLevelBundleMapping(WorldType::DEFAULT, "57"), "levels/057");
    // The suffix of this world is a number, not a string, and is not added. Nor is there a name to
    // fall back on: a level that is not listed throws, as does a world without a mapping.
    EXPECT_EQ(mapping.GetLevelBundleMapping(WorldType::RAINBOW_RUN, "5"), "levels/00");
    EXPECT_THROW(mapping.GetLevelBundleMapping(WorldType::RAINBOW_RUN, "6"), ArgumentError);
    EXPECT_THROW(mapping.GetLevelBundleMapping(WorldType::BISCANE_WALK, "1"), ArgumentError);
    // Levels 2 and 10 share a name, which is listed once. Names appear here without their suffix.
    EXPECT_EQ(mapping.LevelNames(), (std::vector<std::string>{"levels/00", "levels/020"}));

    Services::Container().BindInstance<INewPiecesOpenPortalBehaviorController>(std::make_shared<OpenPortal>());
    // Level 1 has no new name, so it keeps the usual one even with the portal open.
    EXPECT_EQ(mapping.GetLevelBundleMapping(WorldType::DEFAULT, "1"), "levels/007");
    EXPECT_EQ(mapping.GetLevelBundleMapping(WorldType::DEFAULT, "2"), "new");
    EXPECT_EQ(mapping.GetLevelBundleMapping(WorldType::RAINBOW_RUN, "5"), "run");
}

TEST_F(HelpTest, ANewMappingWaitsUntilTheLevelIsLeft) {
    Play();
    // Neither of the two mappings may touch the level being played, which stays with its default
    // name. After leaving, the later one counts.
    Configure<LevelMappingConfig>(R"({"dp": {"1": "levels/004"}})");
    const auto &mapping = Configure<LevelMappingConfig>(R"({"dp": {"1": "levels/005"}})");
    EXPECT_EQ(mapping.GetLevelBundleMapping(WorldType::DEFAULT, "1"), "levels/001");
    Leave();
    Configure<DifficultyMappingConfig>(R"({"indicators": {"1": 2}})");
    int32_t difficulty = 0;
    // The handler is there before the second Play, so it sees the event that carries the
    // difficulty of the newly loaded level.
    Services::Event()->AddEventHandler<MatchGame::LevelLoadComplete>(
        [&](MatchGame::LevelLoadComplete &event) { difficulty = event.difficultyIndicator; });
    Step(60);
    Play();
    EXPECT_EQ(Levels().LoadedLevel()->Identifier(), "levels/005");
    EXPECT_EQ(difficulty, 2);
}

TEST_F(HelpTest, ABoosterIsSuggestedAsConfigured) {
    Player().SetUnlockedLevel(11);
    Play();
    ISuggestedBoosterManager &manager = *Norvex::ServiceRef<ISuggestedBoosterManager>();
    // The number tells how useful a booster would be now. The spoon has 0 and is passed over, and
    // of the other two the rolling pin is chosen.
    const ISuggestedBoosterManager::Parameters useful{{"SpoonBooster", 0}, {"RollingPinBooster", 1}, {"BeeBooster", 1}};
    Moves().SetValue(3);
    // Level 11 is too early for a suggestion in the default world. The other world gives one at
    // the same level, and the default world does from level 12.
    EXPECT_EQ(manager.GetSuggestedBooster("igb", useful), "");
    ILevelProgressionManager &worlds = *Player().GetComponent<ILevelProgressionManager>();
    worlds.SwitchModel(WorldType::RAINBOW_RUN, false, false);
    EXPECT_EQ(manager.GetSuggestedBooster("igb", useful), "RollingPinBooster");
    worlds.SwitchModel(WorldType::DEFAULT, false, false);
    Player().SetUnlockedLevel(12);
    // A suggestion comes with 3 moves left, but neither with 4 nor with none.
    for (const auto &[moves, booster] : {std::pair(4, ""), {0, ""}, {3, "RollingPinBooster"}}) {
        Moves().SetValue(moves);
        EXPECT_EQ(manager.GetSuggestedBooster("igb", useful), booster) << moves;
    }
    EXPECT_EQ(manager.GetSuggestedBooster("pgb", useful), "");
    // A configuration that can't be read throws and leaves the last good one in force, as the same
    // answer afterwards shows.
    for (const char *wrong : {"[]", R"({"data": [1]})", R"({"data": [{"triggers": [{"key": "movesLeft"}]}]})"})
        EXPECT_ANY_THROW(Configure<SuggestedBoosterConfig>(wrong)) << wrong;
    EXPECT_EQ(manager.GetSuggestedBooster("igb", useful), "RollingPinBooster");

    // The level offers two boosters. The player owns the bomb breaker, but no bee.
    Norvex::ServiceRef<ILevelDataPayload>()->GetLevelDefinition()->modelPrototype.pregameBoosters = {
        "BeeBooster", "BombBreakerBooster"};
    // The row breaker is skipped because the level doesn't offer it. The first mode then takes the
    // bee although the player has none; the second prefers what is owned and falls back to the
    // bee; the third gives no answer without one in stock.
    const struct {
        std::string mode, boosters, answer;
    } cases[] = {{"all_boosters", R"("RowBreakerBooster", "BeeBooster", "BombBreakerBooster")", "BeeBooster"},
                 {"inventory_first", R"("BeeBooster", "BombBreakerBooster")", "BombBreakerBooster"},
                 {"inventory_first", R"("BeeBooster")", "BeeBooster"},
                 {"inventory_only", R"("BeeBooster")", ""}};
    for (const auto &[mode, boosters, answer] : cases) {
        // The list for the default game mode wins over the general one before it. Otherwise the
        // last two cases would answer with the bomb breaker, which the player owns.
        Configure<SuggestedBoosterConfig>(R"({"enabled": true, "data": [{"enabled": true, "type": "pgb", "mode": ")" +
                                          mode +
                                          R"(", "priorities": [{"enabled": true, "boosters": ["BombBreakerBooster"]},
            {"enabled": true, "gameMode": "default", "boosters": [)" +
                                          boosters + "]}]}]}");
        EXPECT_EQ(manager.GetSuggestedBooster("pgb", {}), answer) << mode << boosters;
    }
}

TEST_F(HelpTest, OnlyTheFirstBoosterAfterASuggestionCountsAsTaken) {
    // Takes the event by value, so setting the booster leaves the caller's own event, such as
    // three, unchanged.
    const auto send = [](auto event, const char *booster) {
        event.BoosterId = booster;
        Services::Event()->Dispatch(event);
    };
    PreGameBoosterUseStartEvent three;
    three.Quantity = 3;
    // In the first round the suggested spoon is used at once and counts. In the second the pin
    // comes first and uses up the suggestion, so the spoon after it doesn't count, and the pin
    // isn't listed at all.
    for (const char *first : {"Spoon", "Pin"}) {
        send(BoosterSuggested(), "Spoon");
        send(BoosterUseStartEvent(), first);
        send(BoosterUseStartEvent(), "Spoon");
        send(three, "Bomb");
    }
    const Norvex::ServiceRef<ISuggestedBoosterManager> manager;
    EXPECT_EQ(manager->BoostersSuggested(), (ISuggestedBoosterManager::Counts{{"Spoon", 2}}));
    EXPECT_EQ(manager->BoostersUsed(), (ISuggestedBoosterManager::Counts{{"Bomb", 4}, {"Spoon", 1}}));
}

TEST_F(HelpTest, PraiseFitsTheMoveAndIsLimited) {
    Play();
    const std::array<std::string, 3> cases[] = {{"Rainbow", "Piece", "Crunch!"},
                                                {"Bomb", "LineVertical", "Double bake!"},
                                                {"Bee", "Rainbow", "Sugar storm!"},
                                                {"Rainbow", "Rainbow", "Showstopper!"}};
    for (const auto &[first, second, words] : cases) {
        BeginNextMove();
        ShowCombo(first, second);
        // A second combo in the same move must not add words to those of the first.
        ShowCombo("Bomb", "Bomb");
        EXPECT_EQ(TakePraise(), words);
    }

    // Without tiers only cascades earn praise, and maxSimultaneous allows one praise at a time.
    Configure<SmartPlayerReinforcementConfig>(R"({"maxSimultaneous": 1, "tiers": [], "cascades": {
        "a": {"enabled": true, "count": 2, "effectIndex": 7}, "b": {"count": 2, "effectIndex": 6},
        "unknown": {"enabled": true, "count": 1, "effectIndex": 999}}})");
    BeginNextMove();
    ShowCombo("Bomb", "Bomb");
    // The count of 1 matches only the entry whose effect doesn't exist, so nothing appears. The
    // first 2 earns the praise, and the second meets the limit of one at a time. Entry "b" isn't
    // enabled and stays out of it.
    for (const int32_t count : {1, 2, 2})
        Show<MatchGame::Cascade>(count);
    EXPECT_EQ(TakePraise(), "On a roll!");
    // Once the level is lost, the same cascade earns nothing.
    Services::Event()->Dispatch<MatchGame::LevelLoseEvent>();
    Show<MatchGame::Cascade>(2);
    EXPECT_EQ(TakePraise(), "");
}

TEST_F(HelpTest, ManyPiecesOfAGoalAndABoosterEarnPraise) {
    // Two pieces are enough for praise in the default mode, so the test can count them one by one.
    Configure<SmartPlayerReinforcementConfig>(R"({"gameModeCollectionTriggers": {"default": 2}})");
    Play();
    const auto piece = ContentLoader::Current().Load<MatchGame::BlockDefinition>("board/blocks/piece/Piece");
    const auto collect = [&](int32_t color, MatchGame::BreakContext::Type cause = {}) {
        MatchGame::BreakContext context;
        context.type = cause;
        // Each call puts a new piece on the board. It gets its cell before its view is made, and
        // its view before the break is shown.
        MatchGame::BlockModel &block = piece->CreateModel(color, Board().Board());
        block.cubeKey = {2, 2, 1};
        Board().CreateBlockView(block);
        Board().ExecuteCommand<MatchGame::BreakBlock>({}, block, context, 0u, true);
        return TakePraise();
    };
    // The second strawberry earns praise. Strawberries, the pieces with colour 0, are a goal of the level; those that a
    // combo breaks don't count.
    EXPECT_EQ(collect(0), "");
    EXPECT_EQ(collect(1), "");
    EXPECT_EQ(collect(0, MatchGame::BreakContext::Type::Combo), "");
    EXPECT_EQ(collect(0), "Big batch!");
    // Finishing a booster is praised by itself, without any pieces being collected.
    Services::Event()->Dispatch<BoosterUseCompletedEvent>();
    EXPECT_EQ(TakePraise(), "Handy!");
}

TEST_F(HelpTest, TheServiceForSeveralBoardsAlsoPraisesTheAirship) {
    Configure<SmartPlayerReinforcementConfig>(
        R"({"actions": {"useairship": {"enabled": true, "message": "bonvoyage", "tier": 2}}})");
    // The test makes this one itself, next to the services that the game fixture sets up, and
    // calls it directly.
    SmartPlayerReinforcementService service;
    Play();
    service.OnAirship();
    // Two calls in the same move still give one praise.
    service.OnAirship();
    EXPECT_EQ(TakePraise(), "Sugar storm!");
}

TEST_F(HelpTest, HintsPauseBetweenTwoBoards) {
    Play();
    const auto blink = ContentLoader::Current().Load<Norvex::AnimatorViewParameter>("board/views/triggers/Blink");
    // Looks at the blocks every 10 frames, for 600 at most, and returns as soon as one of them
    // blinks. A false answer thus takes the whole wait.
    const auto blinksSoon = [&] {
        const auto blinks = [&](MatchGame::BlockView *view) { return view->IsAnimationActive(*blink); };
        for (int frame = 0; frame < 10 * 60; frame += 10) {
            Step(10);
            if (std::ranges::any_of(Stage::Current().FindComponents<MatchGame::BlockView>(), blinks))
                return true;
        }
        return false;
    };
    // A finished board stops the hints until the game moves on to the next one.
    Services::Event()->Dispatch<BoardComplete>();
    EXPECT_FALSE(blinksSoon());
    Services::Event()->Dispatch<AdvanceNextBoard>();
    EXPECT_TRUE(blinksSoon());
}

TEST_F(HelpTest, TimeSpeedsUpInStepsAndTiersAndAlwaysComesBack) {
    Play();
    Configure<WendalSmallFeatureConfig>(R"({"accelerator": {"enable": true, "magnitudeScale": 1,
        "decelerateStartDelay": 1500, "stepEnabled": true, "step": {"numMatch": 2}, "tierEnabled": true,
        "reduceTierScales": [{"numMatch": 3}, {"numMatch": 4, "magnitudeScale": 2}]}})");
    const auto match = [&] { Show<MatchGame::MatchedBlocks>(MatchGame::MatchBlockData(), nullptr); };
    Show<MatchGame::ResolveStart>();
    // The steps are two matches wide: the second match brings the scale to 2, the third leaves it
    // there and the fourth brings it to 3. The scale is read right after each match, with no frame
    // in between.
    for (const float scale : {1, 2, 2, 3}) {
        Step(2);
        match();
        EXPECT_EQ(FrameTime::Scale(), scale);
    }
    Show<MatchGame::ResolveEnd>(false);
    // The delay before slowing down has not run out after 20 frames, so the speed still holds.
    Step(20);
    EXPECT_EQ(FrameTime::Scale(), 3);
    // An active power keeps the speed up after the turn has ended. Only when it has finished does
    // the scale fall back to 1, within two frames.
    Services::Event()->Dispatch<PowerActivatedEvent>();
    Step(30);
    EXPECT_EQ(FrameTime::Scale(), 3);
    Services::Event()->Dispatch<PowerFinishedEvent>();
    Step(2);
    EXPECT_EQ(FrameTime::Scale(), 1);

    // Leaving the level in the middle of a turn also sets the time scale back to 1.
    Show<MatchGame::ResolveStart>();
    Step(2);
    match();
    match();
    // Two matches are one step up, so there is a raised scale for Leave to set back.
    EXPECT_EQ(FrameTime::Scale(), 2);
    Leave();
    EXPECT_EQ(FrameTime::Scale(), 1);
}

}

}
