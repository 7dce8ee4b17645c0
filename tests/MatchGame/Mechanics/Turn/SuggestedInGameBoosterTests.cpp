/*
 * Builds small boards with goals, resolves one turn and reads which single booster, a hit, a row
 * or a column, would finish what the goals still ask. A test changes settings and goals first,
 * then calls Start, then Answer, which searches the recorded commands and turns the suggestion
 * into a short string. The Change rule supplies the board change that the mechanic waits for, so
 * Answer sets its flag before it resolves.
 */
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Mechanics/Turn/SuggestedInGameBooster.h"
#include "MatchGame/TestBoard.h"

#include <gtest/gtest.h>

using namespace MatchGame;

namespace {

// Boosters break pieces, the crate C with its two layers, and the box X of 2x2 cells, but not the wall W. The sugar s
// breaks together with the block above it.
struct SuggestionBoard : TestBoard {
    SuggestionBoard() {
        SetProperty(piece, Key::BreakableBooster, 1);
        SetProperty(piece, Key::BreakOtherDepth, 1);
        // The size sits on the variant. The X of "X.G" over "..R" fills the left 2x2 cells, so the
        // bottom row meets both the box and R.
        box.variants[0]->gridSize = {2, 2};
        DefineBlock('W', "Wall");
        DefineBlock('s', "Sugar", {{Key::BreakableFromOtherDepth, 1}});
        settings.targetDepths = {&DefineDepth(0), &DefineDepth(1)};
        // std::exchange hands the flag back and clears it, so one Answer reports a single change
        // however often the rule runs.
        AddRule("Change", [this](Simulator &, Queue &) { return std::exchange(changes, false); });
    }

    // The suggestions after a turn: 1 for a single hit, - for a row, | for a column.
    std::string Answer(bool changesBoard = true) {
        changes = changesBoard;
        Queue &queue = simulator->RecordingQueue();
        simulator->Resolve("Test", &queue);
        for (const Command *command : queue.Commands()) {
            if (const auto *info = dynamic_cast<const SuggestedInGameBoosterInfo *>(command))
                return std::string(info->oneGoalLeft, '1') + std::string(info->rowGoalsLeft, '-') +
                       std::string(info->columnGoalsLeft, '|');
        }
        // "silent" means that no suggestion was queued, an empty string that one was queued and
        // names no booster.
        return "silent";
    }

    BlockDefinition &crate = DefineBlock('C', "Crate", {{Key::BreakableBooster, 1}}, 2);
    BlockDefinition &box = DefineBlock('X', "Box", {{Key::BreakableBooster, 1}});
    SuggestedInGameBoosterSettings &settings = AddMechanic<SuggestedInGameBooster>("Suggest");
    bool changes = false;
};

// A suggestion has to finish all goals at once: in "RGG" over "BGG" the R and the B share a
// column, so only "|" is left, while in "RGG" over "GBG" nothing takes both. A goal of 0 asks for
// nothing, so there the R alone decides.
TEST(SuggestedInGameBooster, TellsWhichBoosterWouldMeetAllGoals) {
    using Change = void (*)(SuggestionBoard &);
    // With 2 for the crate, a row or a column may count both of its layers, a single hit still
    // not.
    const Change twoLayersAtOnce = [](SuggestionBoard &test) { test.settings.thresholdOverrides = {{&test.crate, 2}}; };
    const Change byItsPieces = [](SuggestionBoard &test) {
        test.settings.blockSubstitutes = {{&test.box, &test.piece}};
    };
    const struct {
        std::vector<std::string> rows;
        std::vector<std::pair<char, int32_t>> goals;
        std::string answer;
        std::vector<std::string> secondDepth = {};
        Change change = nullptr;
    } cases[] = {
        {{"RGB", "GBG"}, {{'R', 1}}, "1-|"},
        {{"RGB", "GBG"}, {{'R', 2}}, ""},
        {{"RRR", "GBG"}, {{'R', 3}}, "-"},
        {{"RRG", "GBR"}, {{'R', 3}}, ""},
        {{"RGG", "BGG"}, {{'R', 1}, {'B', 1}}, "|"},
        {{"RGG", "GBG"}, {{'R', 1}, {'B', 1}}, ""},
        {{"RGG", "GBG"}, {{'R', 1}, {'B', 0}}, "1-|"},
        {{"WG"}, {{'W', 1}}, ""},
        {{"CG"}, {{'C', 1}}, ""},
        {{"CG"}, {{'C', 2}}, "-|", {}, twoLayersAtOnce},
        {{"X.G", "..R"}, {{'X', 1}, {'R', 1}}, "-"},
        {{"X.X.", "...."}, {{'X', 2}}, "-"},
        {{"GW"}, {{'s', 1}}, "1-|", {"s."}},
        {{"GW"}, {{'s', 1}}, "", {".s"}},
        {{"RG", ".."}, {{'X', 1}}, "1-", {"X.", ".."}, byItsPieces},
    };
    for (const auto &each : cases) {
        SuggestionBoard test;
        for (const auto &[letter, count] : each.goals)
            test.AddGoal(letter, count);
        if (each.change)
            each.change(test);
        test.Start(each.rows, 1, {each.secondDepth});
        // The distance from the start of the array is the index of the case.
        EXPECT_EQ(test.Answer(), each.answer) << "case " << &each - cases;
    }
}

// The two-layer crate lies over R. A threshold of 1 is too low for it and nothing is suggested;
// with 2 it no longer stands in the way.
TEST(SuggestedInGameBooster, AWeakInterceptorStandsInForWhatItCovers) {
    for (const auto &[hpThreshold, answer] : {std::pair(1, ""), {2, "1-|"}}) {
        SuggestionBoard test;
        test.PropertyOf(Properties::Key::InterceptDepth).defaultValue = 1;
        test.settings.checkInterception = {&test.piece};
        test.settings.hpThreshold = hpThreshold;
        test.AddGoal('R', 1);
        test.Start({"RG"}, 1, {{"C."}});
        EXPECT_EQ(test.Answer(), answer);
    }
}

// Leaves 5 - 4 = 1 step to do, and reports no change of its own.
struct OneStepLeft : MechanicOf<> {
    using MechanicOf::MechanicOf;
    bool Apply(Queue &) override { return false; }
    int32_t TotalProgressIndex() const override { return 5; }
    int32_t CurrentProgressIndex() const override { return 4; }
};

// Nine R can't be met on a board with one, so the answer shows that the 1 from the mechanic
// replaces the 9.
TEST(SuggestedInGameBooster, AMechanicMayTellWhatIsLeftOfAGoal) {
    SuggestionBoard test;
    auto &progress = test.DefineMechanic<OneStepLeft>("Progress");
    test.rules.mechanics.push_back(&progress);
    test.settings.goalCountSubstitutes = {{test.AddGoal('R', 9).blockDetector, &progress}};
    test.Start({"RG"});
    EXPECT_EQ(test.Answer(), "1-|");
}

TEST(SuggestedInGameBooster, LooksAnewAfterEveryChangeUntilTheGameIsOver) {
    SuggestionBoard test;
    test.AddGoal('R', 1);
    test.Start({"RG"});
    EXPECT_EQ(test.Answer(), "1-|");
    EXPECT_EQ(test.Answer(false), "silent");
    // The only R takes another colour, so the goal is out of reach and the answer is empty, yet
    // not silent.
    test.At(0, 0)->SetVariantIndex(1);
    EXPECT_EQ(test.Answer(), "");
    test.simulator->SetBoolData(Simulator::DataKey::GameOver, true);
    EXPECT_EQ(test.Answer(), "silent");
}

}
