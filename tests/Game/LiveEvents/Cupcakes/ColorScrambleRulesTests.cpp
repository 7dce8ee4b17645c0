/*
 * Plays the puzzle in which a pattern of colours is guessed by placing cupcakes, each for one pot.
 * Begin writes an event with the given settings, saved state and time left, and starts it.
 * BeginWindow does the same with the calendar entry of the game, so changes to that content reach
 * these tests. From there the tests place and submit guesses, win levels for more pots, claim the
 * rewards of the stages and move the clock past the end. The last ones give settings that can't be
 * met and look for the limit or the error.
 */
#include "Game/EventKit/Gem/GemModelsFixture.h"

#include "Game/Levels/Badges/ProgressBadges.h"
#include "Game/LiveEvents/Cupcakes/ColorScrambleGemModel.h"
#include "Game/LiveEvents/Cupcakes/ColorScrambleTracking.h"

#include "Foundation/Files.h"

#include <set>

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::IsEmpty;
using Color = ColorScrambleGemColorId;
using Colors = std::vector<Color>;
using Indices = std::vector<int32_t>;
using enum ColorScrambleGemColorId;

struct ColorScrambleTest : GemModelsTest {
    ColorScrambleTest() {
        for (const char *key : {"Coins", "UnlimitedLives", "MediumChest"})
            rewards.Add(key);
        FieldOf<bool>(static_cast<BaseProgressCoordinatorComponent *>(coordinator.get()),
                      "latestDefaultProgressionOnly") = false;
    }

    // An event that began an hour ago, and has this many hours left.
    ColorScrambleGemModel &Begin(const std::string &settings, const std::string &state = "", double hours = 71,
                                 const Colors &colors = {red, orange, yellow, blue, purple, pink, white}) {
        // The palette must have its colours before the event starts, as the first pattern is there
        // as soon as Begin returns.
        FieldOf<Colors>(&*palette, "colorIds") = colors;
        Add<ColorScrambleGemModel>(true, {palette.get(), coordinator.get(), bonuses.get()}).ManualRewarded = true;
        const int64_t now = clock.UnixMilliseconds();
        // Times are in milliseconds, 3,600,000 to the hour. With one hour gone and the default of
        // 71 left, the event lasts 72 hours, or three days. The tripled braces leave one pair
        // around the state, so "tokens: 8" becomes data: {tokens: 8}.
        Give("u", "InProgress", "className: \"ColorScrambleGemModel\", " + settings,
             Format("startsAt: {0}, startedAt: {0}, endsAt: {1}, data: {{{2}}},", now - 3'600'000,
                    now + int64_t(hours * 3'600'000), state));
        StartEvents();
        return Model<ColorScrambleGemModel>("u");
    }
    // Begins the event of the game's calendar with this state, and with this many hours left.
    ColorScrambleGemModel &BeginWindow(const std::string &state, double hours = 71) {
        const Dictionary entry = Json::Parse(ReadFile("content/backend/calendar/cupcakeWindow.json")).AsDictionary();
        const Dictionary data = entry["userEvent"].AsDictionary()["data"].AsDictionary();
        stages = data["stages"].AsList();
        // Adds just the keys that aren't known yet, since the constructor has added some already
        // and stages may share a reward.
        for (const RewardModel &reward : RewardsIn(stages))
            rewards.AddMissing(reward.Key);
        // Begin writes the settings behind className in an object of its own, so the braces around
        // the JSON text have to go.
        const std::string settings = Json::Stringify(data);
        return Begin(settings.substr(1, settings.size() - 2), state, hours);
    }
    // Takes indices into the pattern, not colours. Each cupcake goes to the first empty place of
    // the guess, so the order matters.
    static void Place(ColorScrambleGemModel &colors, const Indices &guess) {
        for (const int32_t index : guess)
            EXPECT_TRUE(colors.TryAddPatternIndexToGuess(index)) << index;
    }

    TestRewards rewards;
    // Set by BeginWindow: the stages of its event.
    List stages = nullptr;
    const Owned<ColorScramblePaletteComponent> palette = CreateAsset<ColorScramblePaletteComponent>();
    const Owned<DataAsset> coordinator = CreateAsset<BonusLevelWinProgressCoordinator>();
    const Owned<DataAsset> bonuses = CreateAsset<MultiTimedEventBonusComponent>();
};

// Colour names are read without regard to case, so "red" and "RED" are the same colour. It has two
// of the four places, which gives it two indices, 0 and 2.
constexpr const char *oneStage =
    R"(stages: [{manualPattern: ["red", "Blue", "RED", "yellow"], manualRewards: [{key: "Coins", quantity: 5}]}])";

TEST_F(ColorScrambleTest, WhatWasRightStaysAndWhatWasWrongIsRemembered) {
    ColorScrambleGemModel &colors = Begin(oneStage, "tokens: 8", 71, {red, orange, yellow, blue});
    EXPECT_EQ(colors.CurrentPattern(), (Colors{red, blue, red, yellow}));
    // Each place takes four bits, the first place the lowest: 1, 4, 1, 3 are red, blue, red,
    // yellow.
    EXPECT_EQ(colors.GetStateData<uint32_t>("currentPattern", 0), 0x3141u);

    Place(colors, {2, 3});
    const auto taken = colors.TryRemoveLastAddedPatternIndexFromGuess();
    EXPECT_EQ(taken->PatternIndex, 3);
    EXPECT_EQ(colors.RemainingScramble()[size_t(taken->ScrambleIndex)], 3);
    EXPECT_FALSE(colors.TryAddPatternIndexToGuess(2)) << "it stands there already";
    Place(colors, {3, 0, 1});
    // The guess is now 2, 3, 0, 1. Each index is saved plus one, so that 0 can mean an empty
    // place. That gives 3, 4, 1, 2 with the first place lowest, which is 0x2143 or 8515.
    EXPECT_EQ(colors.GetStateData<uint32_t>("currentGuess", 0), 8515u);
    EXPECT_EQ(colors.TrySubmitCurrentGuess(), false);
    // Colours are compared, not indices: 2 and 0 are both red, so each is right in the other's
    // place. Yellow and blue stand where the other belongs.
    EXPECT_THAT(colors.GuessSolvedStatus(), ElementsAre(true, false, true, false));
    // This is 0x0103: the right cupcakes keep their places, and the wrong ones leave theirs empty.
    EXPECT_EQ(colors.GetStateData<uint32_t>("currentGuess", 0), 259u);
    // Five cupcakes were placed and one was taken back, which returned its pot: 8 - 5 + 1 = 4.
    // Submitting costs nothing.
    EXPECT_EQ(colors.Tokens(), 4);

    // A fetch reads the saved state, which lacks the empty place at the end.
    Fetch();
    EXPECT_THAT(colors.CurrentGuess(), ElementsAre(2, -1, 0));
    EXPECT_FALSE(colors.TryAddPatternIndexToGuess(3)) << "yellow was wrong there";
    EXPECT_EQ(colors.MissingTokens(), 0);
    Place(colors, {1, 3});
    EXPECT_EQ(colors.Tokens(), 2);
    EXPECT_EQ(colors.TrySubmitCurrentGuess(), true);
    EXPECT_FALSE(colors.HasCurrentPattern());
    EXPECT_EQ(colors.CurrentStageIndex(), 1);
}

// Plays like somebody who never tries what he knows to be wrong. Returns the pots spent: one for each cupcake placed.
int32_t SolveAll(ColorScrambleGemModel &colors, Randomizer &random) {
    int32_t pots = 0;
    // The limit of 200 guesses ends the loop for a pattern that is never solved. The inner loop
    // has no such limit and ends only when a guess can be submitted, so the event needs more pots
    // than its player can use.
    for (int guesses = 0; colors.HasCurrentPattern() && guesses < 200; ++guesses) {
        while (!colors.CanSubmitCurrentGuess()) {
            Indices open;
            for (const int32_t index : colors.RemainingScramble())
                if (colors.CanAddPatternIndexToGuess(index))
                    open.push_back(index);
            if (open.empty()) {
                // None of the colours that are left may go to the next place. So all are taken back and placed in
                // another order.
                while (colors.TryRemoveLastAddedPatternIndexFromGuess())
                    --pots;
                // The list of open indices has to be made anew, as it depends on which place comes
                // next.
                continue;
            }
            colors.TryAddPatternIndexToGuess(open[size_t(random.CreateInt(0, int32_t(open.size())))]);
            ++pots;
        }
        colors.TrySubmitCurrentGuess();
    }
    return pots;
}

TEST_F(ColorScrambleTest, TheWindowIsSolvedWithWhatThreeDaysBring) {
    Randomizer random(7);
    // Enough for all rounds: even at 61 pots each, the most that the last check allows, 60 rounds
    // take 3660.
    ColorScrambleGemModel &colors = BeginWindow("tokens: 9000");
    int32_t pots = 0;
    constexpr int rounds = 60;
    for (int round = 0; round < rounds; ++round) {
        std::vector<size_t> lengths;
        pots += SolveAll(colors, random);
        EXPECT_EQ(colors.CurrentStageIndex(), 6);
        // A set holds equal patterns only once, so a repeated one would make it smaller than
        // expected.
        std::set<Colors> patterns(colors.PreviousPatterns().begin(), colors.PreviousPatterns().end());
        EXPECT_EQ(patterns.size(), 5u) << "none came twice";
        // The same trick within a pattern: the sizes differ if a colour comes twice in it.
        for (const Colors &pattern : patterns)
            EXPECT_EQ(std::set(pattern.begin(), pattern.end()).size(), pattern.size());
        // Goes back to the first stage for the next round, while the pots that are left stay.
        colors.DebugSetCurrentStageIndex(0);
    }
    const double mean = double(pots) / rounds;
    RecordProperty("pots", std::to_string(mean));
    // The patterns and the choices vary, so the mean may lie anywhere from 45 to 61. Other pattern
    // lengths or colours in the calendar entry move it, and then the entry or this range has to
    // follow.
    EXPECT_NEAR(mean, 53, 8);
}

TEST_F(ColorScrambleTest, EachStageIsPaidOnceAndTheEventWaitsForTheLastClaim) {
    Randomizer random(1);
    ColorScrambleGemModel &colors = BeginWindow("tokens: 999");
    EXPECT_EQ(colors.CurrentState(), PlayerFacingStates::START);
    EXPECT_EQ(TextOf(colors.CurrentStanding().NextPrize), TextOf(RewardsIn(stages[0])));
    SolveAll(colors, random);
    EXPECT_EQ(colors.CurrentState(), PlayerFacingStates::CLAIM);
    EXPECT_EQ(colors.RewardPipCount(), std::ssize(RewardsIn(stages)));
    Fetch();
    EXPECT_TRUE(colors.IsActive()) << "the best prize is still to be claimed";
    const auto sources = colors.TryClaimRewards();
    // One source for each of the six stages. The second says "2/6", so the puzzles are counted
    // from 1 there, although the stage index begins at 0.
    EXPECT_EQ(sources.size(), 6u);
    EXPECT_EQ(sources[1]->Data().at("puzzle"), "2/6");
    EXPECT_EQ(rewards.TakeGranted(), TextOf(RewardsIn(stages)));
    // An older copy of the event arrives, in which the rewards aren't claimed yet.
    colors.SetLastClaimedStageRewardsIndex(-1);
    // The index now says that nothing has been claimed, and still nothing is paid. So it can't be
    // the only record of what the player got.
    colors.TryClaimRewards();
    EXPECT_EQ(rewards.TakeGranted(), "");
    colors.TryCompleteEvent();
    EXPECT_EQ(colors.GemUserEvent()->State, GemUserEventState::Rewarded);
    EXPECT_FALSE(colors.IsActive());
}

TEST_F(ColorScrambleTest, WinsBringPotsWhileThereIsTimeAndMoreWithABonus) {
    ColorScrambleGemModel &colors = BeginWindow("tokens: 1", 25);
    const auto win = [&] {
        const int32_t level = Get<ILevelProgressionManager>().UnlockedLevel();
        // The win must be of the newest level, so the payload is set to the unlocked one each
        // time.
        ServiceRef<ILevelDataPayload>()->SetCurrentLevel(level);
        Win(level, 1, 100);
    };
    win();
    // A win brings 3 pots, so 1 becomes 4. Later one pot is spent and the next win makes 4 - 1 + 3
    // = 6. With the bonus a win brings twice as much, 6 + 6 = 12.
    EXPECT_EQ(colors.Tokens(), 4);
    Services::Event()->Dispatch<MatchGame::LevelLoseEvent>();
    EXPECT_EQ(colors.GetLastProgress(true), 3) << "the badge hasn't shown it yet";
    Place(colors, {colors.RemainingScramble()[0]});
    win();
    EXPECT_EQ(colors.Tokens(), 6);
    // Leaves 2 of the 25 hours. The bonus is refused until the main popup has been seen.
    clock.Advance(TimeSpan::FromHours(23));
    Step();
    EXPECT_FALSE(colors.TimedBonuses()->CanActivateBonuses()) << "he hasn't seen the event";
    colors.MarkMainPopupSeen();
    EXPECT_TRUE(colors.TimedBonuses()->TryActivateBonuses());
    win();
    EXPECT_EQ(colors.Tokens(), 12);

    const Ref<SceneObject> object = SceneObject::New("Badge");
    auto &badge = dynamic_cast<AbstractProgressBadge &>(
        *object->AddComponent(*Type::Find("Tarrowby.ColorScrambleProgressBadge")));
    Load(Get<ILevelProgressionManager>().UnlockedLevel());
    EXPECT_TRUE(badge.CanShow(colors, ProgressBadgeContext::DESPERATE_BUY));
    clock.Advance(TimeSpan::FromHours(3));
    // The clock is now an hour past the end, as 23 + 3 hours have gone by of 25. The badge has to
    // notice this by itself, before the next Step.
    EXPECT_FALSE(badge.CanShow(colors, ProgressBadgeContext::DESPERATE_BUY)) << "the time is over";
    Step();
    win();
    EXPECT_EQ(colors.Tokens(), 12);
}

TEST_F(ColorScrambleTest, WhenTheTimeIsOverAGuessMayStillBeFilledOnce) {
    // The player has two of three pots. The last one is offered for sale only when the time is over.
    ColorScrambleGemModel &colors = BeginWindow("tokens: 2", 1);
    EXPECT_FALSE(colors.CanShowLastChancePopup());
    clock.Advance(TimeSpan::FromHours(1.1));
    colors.OnTimerComplete();
    EXPECT_TRUE(colors.IsInLastChance);
    // Resets the flag, as a restart of the game would.
    colors.IsInLastChance = false;
    // While the popup is unseen, this doesn't finish the event but opens the last chance again, so
    // that a restart doesn't take it from the player.
    colors.TryCompleteEvent();
    EXPECT_TRUE(colors.IsInLastChance) << "he hasn't seen it";
    colors.MarkMainPopupSeen();
    const auto offer = colors.CanShowLastChancePopup();
    // Stops the test here if there is no offer, since the next lines read from it.
    ASSERT_TRUE(offer);
    EXPECT_EQ(offer->MissingTokens, 1);
    EXPECT_EQ(offer->CoinCost, 15);
    colors.MarkLastChancePopupSeen();
    EXPECT_FALSE(colors.CanShowLastChancePopup());
    // Seeing the offer uses it up, but the event stays Completed until the main popup is closed.
    // Until then the player can still fill his guess.
    EXPECT_EQ(colors.GemUserEvent()->State, GemUserEventState::Completed);
    colors.OnMainPopupClosed();
    EXPECT_EQ(colors.GemUserEvent()->State, GemUserEventState::Rewarded);
}

TEST_F(ColorScrambleTest, NoPatternHasMoreColoursThanThePalette) {
    // The entry none isn't a colour, so this palette has two. The five different colours asked for
    // come down to two, but the length of 6 still holds, so colours must repeat.
    ColorScrambleGemModel &colors = Begin(R"(difficulties: {any: {minPatternLength: 6, minUniqueColors: 5}},
        stages: [{difficulty: "any", manualRewards: [{key: "Coins", quantity: 1}]}])",
                                          "", 71, {red, none, blue});
    // Draws the pattern again and again, as a single one could keep to the limits by chance.
    for (int i = 0; i < 20; ++i) {
        EXPECT_LE(colors.CurrentPatternUniqueColorCount(), 2);
        EXPECT_GE(colors.CurrentPattern().size(), 6u);
        colors.DebugRegenerateCurrentPattern();
    }
}

TEST_F(ColorScrambleTest, AStageThatIsSetWronglySaysSo) {
    // Each stage has one fault, and the stage numbers in the messages count from 0 like the index.
    const std::pair<const char *, const char *> cases[] = {
        {R"(manualPattern: ["red", "teal"])", "Failed to parse color ID: teal"},
        {R"(difficulty: "hard")", "No difficulty data exists for hard for stage 1"},
        {R"(difficulty: "long")", "Pattern length exceeds max of 8 for stage 2"},
        {"starred: true", "No valid manual data or difficulty exists for stage 3"},
    };
    std::string stages;
    for (const auto &[stage, fault] : cases)
        stages += Format("{{{0}, manualRewards: [{{key: \"Coins\", quantity: 1}}]}}, ", stage);
    // Eight places of four bits fill the uint32_t in which a pattern is saved, so a length of 9 is
    // refused. The fifth stage has no rewards at all.
    ColorScrambleGemModel &colors =
        Begin("difficulties: {long: {maxPatternLength: 9}}, stages: [" + stages + "{difficulty: \"long\"}]");
    for (int32_t stage = 0; stage < 4; ++stage) {
        colors.DebugSetCurrentStageIndex(stage);
        // Takes the errors after each stage, so that a message can't be counted for a later one.
        EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr(cases[stage].second)));
        EXPECT_FALSE(colors.HasCurrentPattern());
    }
    colors.DebugSetCurrentStageIndex(4);
    // This stage also asks for the length that is too great, but the missing rewards are the only
    // error reported.
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("No reward data exists for index 4")));
}

}
}
