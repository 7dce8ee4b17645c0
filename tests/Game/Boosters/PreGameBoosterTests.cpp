/*
 * Checks that boosters chosen on the card before a level reach the board, the move counter and the
 * stock. Some tests take the whole way: they open the card, choose through SelectedBoosters or by
 * tapping the buttons, accept, and step until the level is ready. Others dispatch
 * AddBoosterToBoard into a running level, to look at the order and the completion of requests
 * alone. Either way the outcome is read from block names on the board, from callbacks, or from the
 * quantities left in the inventory.
 */
#include "Game/Boosters/PreGameBoosterButton.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/GameFixture.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/SelectedBoosters.h"
#include "MatchGame/Commands/BlockCommands.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Foundation/Json.h"

using namespace Tarrowby;
using namespace MatchGame;
using Norvex::Services;
using testing::ElementsAre;

namespace {

struct PreGameBoosterTest : GameTest {
    // The entry is dereferenced unchecked, so the name has to be one that the inventory holds.
    IBooster &Booster(std::string_view name) { return *Player().GetComponent<Inventory>()->Boosters()[name]; }
    // The stock is set to 3 whatever it was before, so a test can work out what is left: 3 less
    // the count chosen.
    void Choose(std::string_view name, int32_t count) {
        Booster(name).SetQuantity(3);
        Player().GetComponent<SelectedBoosters>()->SetCount(name, count);
    }
    int32_t Count(std::string_view kind) {
        int32_t count = 0;
        Board().Board().ForEachBlock([&](const BlockModel &block) { count += block.name.Text() == kind; });
        return count;
    }
    // Leaves Count and BoosterConst as they are by default; a test that needs them sets them on
    // the returned event.
    AddBoosterToBoard Request(std::string name, Action onComplete) {
        AddBoosterToBoard event;
        event.BoosterName = std::move(name);
        event.OnComplete = std::move(onComplete);
        // Stands in for the booster's flight to the board.
        event.OnReplaceBlock = [](MorphBlock &, BoardController &, const Action &land) {
            // The block lands 0.1 seconds later and not within the call, so a request is still
            // under way when Dispatch returns.
            Services::Async()->AfterDelay(0.1f, land);
        };
        return event;
    }
};

TEST_F(PreGameBoosterTest, WhatWasChosenIsOnTheBoardWhenPlayBegins) {
    Player().SetUnlockedLevel(3);
    ChooseToPlay();
    // The card has to be open before anything is chosen, because a newly opened card starts with
    // counts of 0, as the next test shows.
    Await(CanvasViewType::PRE_LEVEL);
    Choose("RowBreakerBooster", 1);
    Choose("BombBreakerBooster", 2);
    Choose("RainbowCakeBooster", 1);
    Choose("PlusFiveMovesBooster", 1);
    Answer(CanvasViewType::PRE_LEVEL);
    StepUntilReady();
    EXPECT_EQ(Count("LineHorizontal"), 1);
    EXPECT_EQ(Count("Bomb"), 2);
    EXPECT_EQ(Count("Rainbow"), 1);
    Step(60);
    EXPECT_EQ(Moves().GetValue(),
              dynamic_cast<const Tarrowby::LevelDefinition &>(*Levels().LoadedLevel()).MoveCount() + 5);
    // What was chosen has left the stock of 3: two bombs leave 1, and one booster of extra moves
    // leaves 2.
    EXPECT_EQ(Booster("BombBreakerBooster").Quantity(), 1);
    EXPECT_EQ(Booster("PlusFiveMovesBooster").Quantity(), 2);
}

TEST_F(PreGameBoosterTest, TheyAreChosenBeforeTheLevel) {
    const auto buttonsOf = [](Norvex::AbstractPopup *popup) {
        return popup->GetComponentsInChildren<PreGameBoosterButton>();
    };
    ChooseToPlay();
    EXPECT_FALSE(buttonsOf(Await(CanvasViewType::PRE_LEVEL))[0]->GetComponent<Button>()->IsInteractable())
        << "The first level has none";
    Answer(CanvasViewType::PRE_LEVEL, false);
    Step();

    // Level and stock are changed while no card is open, so that the next one is built from them.
    Player().SetUnlockedLevel(12);
    Booster("BombBreakerBooster").SetQuantity(2);
    Booster("RainbowCakeBooster").SetQuantity(0);
    ChooseToPlay();
    const auto buttons = buttonsOf(Await(CanvasViewType::PRE_LEVEL));
    // Stops the test here if a button is missing, since the taps below index up to button 2.
    ASSERT_EQ(buttons.size(), 3);
    const auto tap = [&](int button) {
        buttons[button]->GetComponent<Button>()->Click();
        return buttons[button]->SelectedTotal();
    };
    // The stock is 2, so the taps count 1, 2, back to 0 and 1 again. The last tap leaves one bomb
    // selected, which the checks after the start of the level rely on.
    EXPECT_EQ(tap(0), 1);
    EXPECT_EQ(tap(0), 2);
    EXPECT_EQ(tap(0), 0) << "after all that there are";
    EXPECT_EQ(tap(0), 1);
    std::string wanted;
    Services::Event()->AddEventHandler<RequestStoreOpen>([&](RequestStoreOpen &event) { wanted = event.EntryPoint; });
    // With a stock of 0 a tap selects nothing and asks for the store instead, giving the booster's
    // name as the entry point.
    EXPECT_EQ(tap(2), 0);
    EXPECT_EQ(wanted, "RainbowCakeBooster");
    Answer(CanvasViewType::PURCHASE_BOOSTER, false);
    Answer(CanvasViewType::STORE, false);

    Answer(CanvasViewType::PRE_LEVEL);
    StepUntilReady();
    EXPECT_EQ(Count("Bomb"), 1);
    EXPECT_EQ(Booster("BombBreakerBooster").Quantity(), 1);
    // Using the booster lowers the stock from 2 to 1 but leaves the selected count alone. Only the
    // next opening of the card brings that to 0.
    EXPECT_EQ(Player().GetComponent<SelectedBoosters>()->GetCount("BombBreakerBooster"), 1) << "for the reports";
    Leave();
    ChooseToPlay();
    Await(CanvasViewType::PRE_LEVEL);
    EXPECT_EQ(Player().GetComponent<SelectedBoosters>()->GetCount("BombBreakerBooster"), 0);
}

TEST_F(PreGameBoosterTest, TheyLandOneAfterAnother) {
    Play();
    std::vector<std::string> log;
    // Logs each replacement by the name of the new block, in the same list as the completions, so
    // their order can be compared.
    Board().Commands().Subscribe<MorphBlock>(
        [&](MorphBlock &command) { log.push_back(command.newBlock->name.Text()); });
    AddBoosterToBoard bombs = Request("BombBreakerBooster", [&] {
        log.push_back("bombs");
        // This request is made while the bombs complete. The column breaker is already waiting by
        // then, so the row breaker comes after it.
        Services::Event()->Dispatch(Request("RowBreakerBooster", [&] { log.push_back("row"); }));
    });
    // Two blocks belong to one request, so "bombs" is logged once, after both of them.
    bombs.Count = 2;
    Services::Event()->Dispatch(bombs);
    Services::Event()->Dispatch(Request("ColumnBreakerBooster", [&] { log.push_back("column"); }));
    // An unknown name puts nothing on the board and completes without queueing: it is dispatched
    // last but logged first.
    Services::Event()->Dispatch(Request("Unknown", [&] { log.push_back("unknown"); }));
    Step(300);
    EXPECT_THAT(log,
                ElementsAre("unknown", "Bomb", "Bomb", "bombs", "LineVertical", "column", "LineHorizontal", "row"));
}

TEST_F(PreGameBoosterTest, AGenericOneIsAnySpecial) {
    Play();
    // Only the rainbow cake is marked as generic. It may then become a line, either way, or a
    // bomb, but no rainbow; the bomb booster still gives a bomb, which makes two blocks in all.
    Services::Config()->Get<WendalSmallFeatureConfig>()->FromObject(
        Json::Parse(R"({"pgbGeneric": {"RainbowCakeBooster": true, "BombBreakerBooster": false}})"));
    for (const char *name : {"RainbowCakeBooster", "BombBreakerBooster"}) {
        // The completion callback is empty, so the request has to manage without one.
        AddBoosterToBoard event = Request(name, {});
        event.BoosterConst = name;
        Services::Event()->Dispatch(event);
    }
    Step(60);
    EXPECT_EQ(Count("Rainbow"), 0);
    EXPECT_EQ(Count("LineHorizontal") + Count("LineVertical") + Count("Bomb"), 2);
}

TEST_F(PreGameBoosterTest, AGameThatEndedBeforeTheyAreDueIsOver) {
    ChooseToPlay();
    Await(CanvasViewType::PRE_LEVEL);
    // Held by reference, because the value is changed again below while the level is running.
    auto &level = Norvex::ServiceRef<ILevelDataPayload>()->GetLevelDefinition()->modelPrototype;
    // Set before the card is accepted, so that the boosters are still outstanding when the level
    // becomes ready.
    level.pregameBoostersAtMove = 1;
    Answer(CanvasViewType::PRE_LEVEL);
    StepUntilReady();
    Flow().QuitLevel();
    Await(CanvasViewType::QUIT_LEVEL_V2);
    // Makes the boosters due, although the game has ended for lack of legal moves.
    level.pregameBoostersAtMove = 0;
    Board().GetSimulator().SetBoolData(Simulator::DataKey::GameOver, true);
    Board().GetSimulator().SetBoolData(Simulator::DataKey::NoLegalMoves, true);
    // Declining to quit returns to a game that is already over. The flow has to go on to the lost
    // level and not stay with the boosters that have just become due.
    Answer(CanvasViewType::QUIT_LEVEL_V2, false);
    Await(CanvasViewType::LOSE_LEVEL);
}

TEST_F(PreGameBoosterTest, ALevelThatIsLeftMeanwhileHoldsNobodyUp) {
    Play();
    // No step follows before the level is left, so this request is still in flight. If it kept its
    // place in the queue, the request in the next level would never complete.
    Services::Event()->Dispatch(Request("BombBreakerBooster", {}));
    Leave();
    Play();
    bool isThere = false;
    Services::Event()->Dispatch(Request("BombBreakerBooster", [&] { isThere = true; }));
    Step(120);
    EXPECT_TRUE(isThere);
}

}
