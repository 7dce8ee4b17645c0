/*
 * Runs small action trees in a power and compares the trace they leave with an expected string. An
 * action notes its name when it starts, one that waits adds its name with a minus when it ends,
 * and a dot shows that the power is over. Trees that are still waiting keep their power, and its
 * modules can then be asked directly. The later tests check the counting in the charging module,
 * the manager and the supplies without looking at the trace.
 */
#include "BoardPowers/PowerFixture.h"

#include "BoardPowers/Actions/GridKeyActions.h"
#include "BoardPowers/Actions/LoopActions.h"
#include "BoardPowers/Modules/ChargedReminderModule.h"
#include "BoardPowers/Modules/ChargingModule.h"
#include "BoardPowers/Modules/EventsModule.h"
#include "BoardPowers/Modules/OverrideModule.h"
#include "BoardPowers/Modules/SupplyModule.h"
#include "BoardPowers/Modules/TargetingModule.h"
#include "BoardPowers/PowerEvents.h"
#include "BoardPowers/PowerManager.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"

#include <gmock/gmock.h>

namespace BoardPowers {
namespace {

TEST_F(PowerTest, ListsRunTheirActionsTogetherInARowOrAsARace) {
    NoteActionDefinition &a = Note("a"), &b = Note("b"), &slow = Note("slow", true);
    EXPECT_EQ(Run(ListOf<PowerActionSequenceDefinition>({&a, &b, &a})), "a b a.");
    EXPECT_EQ(Run(ListOf<PowerActionListDefinition>({&a, &slow, &b})), "a slow b");
    slow.action->Finish();
    EXPECT_EQ(TakeNotes(), "-slow.");
    // The race is over as soon as "a" finishes, which it does while starting. So "slow" is stopped
    // and "b" never starts.
    EXPECT_EQ(Run(ListOf<RaceActionListDefinition>({&slow, &a, &b})), "slow a -slow.");
    EXPECT_EQ(Run(ListOf<PowerActionSequenceDefinition>({&slow, &a})), "slow");
    // Ending the power from outside must also end the action it is waiting for, hence the note
    // with the minus.
    manager->DeactivateActivePowers();
    EXPECT_EQ(TakeNotes(), "-slow.");
}

TEST_F(PowerTest, TheFirstConditionDecidesWhatFollows) {
    NoteActionDefinition &quick = Note("quick"), &slow = Note("slow", true), &then = Note("then", true);
    auto &race = Make<ConditionalRaceActionListDefinition>("Race");
    // "slow" is still waiting when "quick" finishes, so the second pair wins: "slow" is stopped
    // and the action paired with "quick" runs. The third pair comes too late to start.
    race.conditions = {{&slow, nullptr}, {&quick, &then}, {&quick, nullptr}};
    EXPECT_EQ(Run(race), "slow quick -slow then") << "Later conditions don't start any more";
    then.action->Finish();
    EXPECT_EQ(TakeNotes(), "-then.");
}

TEST_F(PowerTest, LoopsRunAtLeastOnce) {
    // The loops below ask these modules whether to go on, so the power must have them before it
    // runs.
    power->modules = {&Make<GridKeysModuleDefinition>("Keys"), &Make<ChargingModuleDefinition>("Charge")};
    NoteActionDefinition &a = Note("a");
    // The count is looked at after a round, not before it, so even 0 gives one round. The nested
    // loops give 2 * 2 = 4.
    EXPECT_EQ(Run(LoopOver<ForLoopActionDefinition>(a, 0)), "a.");
    EXPECT_EQ(Run(LoopOver<ForLoopActionDefinition>(LoopOver<ForLoopActionDefinition>(a, 2), 2)), "a a a a.");
    EXPECT_EQ(Run(LoopOver<WhileIteratorValidActionDefinition>(a)), "a.");
    EXPECT_EQ(Run(LoopOver<ForGridKeysLoopPowerActionDefinition>(a)), "a.");
    int32_t missing = 3;
    // Each round lowers the missing charge, 3 to 2, 1 and 0, and the loop stops after the third
    // round because the charge is then full.
    a.onStart = [&] { ModuleOfPower<ChargingModule>().Set(--missing, false); };
    EXPECT_EQ(Run(LoopOver<ChargeNotFullActionDefinition>(a)), "a a a.");
}

TEST_F(PowerTest, CellsAreWalkedInBothDirections) {
    auto &keysDefinition = Make<GridKeysModuleDefinition>("Keys");
    power->modules = {&keysDefinition};
    NoteActionDefinition &gather = Note("gather"), &visit = Note("visit");
    gather.onStart = [&] {
        for (const Vector2Int key : {Vector2Int(0, 0), Vector2Int(2, 1), Vector2Int(2, 3), Vector2Int(1, 5)})
            EXPECT_TRUE(ModuleOfPower<GridKeysModule>().Add(key, false));
        // A cell that is already there is refused, so the walk visits it just once.
        EXPECT_FALSE(ModuleOfPower<GridKeysModule>().Add({2, 1}, false));
    };
    visit.onStart = [&] {
        const Vector2Int key = ModuleOfPower<GridKeysModule>().GetCurrent();
        // The note is added before onStart is called, so the last entry is this visit's own and
        // can be replaced by the cell it stands on.
        notes.back() = ToText(key.x) + "," + ToText(key.y);
    };
    auto &begin = Make<BeginGridKeyIterationActionDefinition>("Begin");
    auto &next = Make<PlainPowerActionDefinition<NextGridKeyAction>>("Next");
    // The step to the next cell belongs inside the loop. Without it the iterator would stay valid
    // on the same cell and the loop would not end.
    auto &walk = LoopOver<WhileIteratorValidActionDefinition>(ListOf<PowerActionSequenceDefinition>({&visit, &next}));
    auto &all = ListOf<PowerActionSequenceDefinition>(
        {&gather, &Make<SortGridKeysActionDefinition>("Sort"), &begin, &walk, &Note("end", true)});
    // The walk goes from the highest x to the lowest, and within one x from the highest y: 2,3
    // comes before 2,1. The last note waits, which keeps the power and its cells for the checks
    // below.
    EXPECT_EQ(Run(all), "gather 2,3 2,1 1,5 0,0 end");
    EXPECT_EQ(ModuleOfPower<GridKeysModule>().GetCurrent(1), Vector2Int());
    EXPECT_EQ(ModuleOfPower<GridKeysModule>().Consume(3), 3);
    EXPECT_EQ(ModuleOfPower<GridKeysModule>().Consume(3), 1) << "All there are";
    begin.reverse = true;
    EXPECT_EQ(Run(all), "gather 0,0 1,5 2,1 2,3 end");
}

TEST_F(PowerTest, ATreeThatNeverWaitsEndsItsPowerAndGivesTheInputBack) {
    auto &state = Make<PlainPowerManagerModuleDefinition<GameStateModule>>("State");
    definition->modules = {&state};
    NoteActionDefinition &a = Note("a");
    a.onStart = [&] {
        // The input is taken only in the first round, when there is one note. Nothing in the tree
        // releases it, so the end of the power has to.
        if (notes.size() == 1)
            manager->Modules().GetModule<GameStateModule>()->ModalInput(*manager->ActivePowers().at(0), true, false);
    };
    // The manager has to be created again, because the state module was added to its definition
    // only now.
    manager = definition->Create();
    testing::internal::CaptureStderr();
    // The action finishes at once in every round, so the loop never waits for a frame. Run must
    // return all the same, with the power gone.
    Run(LoopOver<ForLoopActionDefinition>(a, -1));
    testing::internal::GetCapturedStderr();
    EXPECT_TRUE(manager->ActivePowers().empty());
    EXPECT_TRUE(manager->Modules().GetModule<GameStateModule>()->IsInputValid(nullptr));
}

TEST_F(PowerTest, APowerMayEndWithinItsOwnCode) {
    NoteActionDefinition &a = Note("a", true), &b = Note("b");
    // The power ends while its list is still starting actions. The list has to notice this, or "b"
    // would start in a power that is over.
    a.onStart = [&] { manager->DeactivateActivePowers(); };
    EXPECT_EQ(Run(ListOf<PowerActionListDefinition>({&a, &b})), "a -a.");
    power->modules = {&Make<PlainPowerModuleDefinition<EventsModule>>("Events")};
    // Without this reset the next run would end its own power again before the event is sent.
    a.onStart = {};
    const auto &tap = Make<Norvex::EventDefinition>("Tap");
    Run(a);
    auto &events = ModuleOfPower<EventsModule>();
    int others = 0;
    // Finishing the only action ends the power while HandleEvent of its own module is still
    // running.
    events.AddHandler(tap, [&](const Value &) { a.action->Finish(); });
    events.OnAnyEvent.Add([&](const Norvex::EventDefinition &, const Value &value) { others += value.IsNull(); });
    events.HandleEvent(tap, 5);
    EXPECT_EQ(TakeNotes(), "-a.");
    EXPECT_EQ(others, 1);
}

TEST_F(PowerTest, APartOfATreeCanBeReplaced) {
    auto &replaced = Make<OverridePowerActionDefinition>("Override");
    replaced.overrideId = &Make<PowerActionOverrideId>("Act");
    replaced.defaultAction = &Note("default");
    EXPECT_EQ(Run(replaced), "default.");
    auto &overrides = Make<OverrideModuleDefinition>("Overrides");
    overrides.actionOverrides = {{replaced.overrideId, &Note("own")}};
    power->modules = {&overrides};
    EXPECT_EQ(Run(replaced), "own.");
}

TEST_F(PowerTest, ChargeIsCountedDown) {
    auto &charging = Make<ChargingModuleDefinition>("Charge");
    charging.count = 4;
    auto &more = Make<ValidatedModuleIntFieldIncrementer>("More");
    more.addend = 1;
    charging.countModifiers = {&more};
    power->modules = {&charging};
    Run(Note("a", true));
    auto &module = ModuleOfPower<ChargingModule>();
    module.Collect(1, true);
    // The modifier raises the count from 4 to 5, so one piece is 1 / 5.
    EXPECT_FLOAT_EQ(module.Progress(), 0.2f);
    // A float sets the progress: 0.2 of 5 leaves 4 missing, and 0.5 leaves 2.5, which is cut to 2.
    // An integer sets the missing count itself, so 9 is limited to 5.
    module.Set(0.2f, false);
    EXPECT_EQ(module.Count(), 4);
    module.Set(0.5f, false);
    EXPECT_EQ(module.Count(), 2);
    module.Set(9, false);
    EXPECT_EQ(module.Count(), 5);
    EXPECT_TRUE(module.Recharge(1));
    EXPECT_FALSE(module.Recharge(1));
    // With nothing to collect the progress is 1, not the result of a division by zero.
    module.CounterOverride(0);
    EXPECT_EQ(module.Progress(), 1);
}

TEST_F(PowerTest, TheManagerCountsWhatItsPowersTell) {
    Run(Note("a", true));
    Services::Event()->Dispatch<PowerReadyEvent>();
    Services::Event()->Dispatch<PowerFinishedEvent>();
    EXPECT_EQ(std::pair(manager->PowersReady(), manager->PowersUsed()), std::pair(1, 1));
    manager->Remove(*power);
    EXPECT_EQ(ModuleOfPower<SupplyModule>().Balance(), 1) << "The power of this level still has it";
    int passes = 0;
    // The counts start from zero when powers are activated again, and the callback runs once for
    // the whole activation.
    manager->OnPowersActivated.Add([&] { ++passes; });
    Run(Note("b"));
    EXPECT_EQ(std::pair(manager->PowersReady(), manager->PowersUsed()), std::pair(0, 0));
    EXPECT_EQ(passes, 1);
}

TEST(SupplyTest, ALimitedOneMayBeginAboveItsMaximum) {
    // The start of 3 is kept although the maximum is 2. The limit applies with the next change, so
    // adding 1 gives 2 and not 4.
    LimitedSupply supply({}, {}, 3, 2);
    EXPECT_EQ(supply.Balance(), 3);
    supply.Add(1);
    EXPECT_EQ(supply.Balance(), 2);
    supply.Remove(5);
    EXPECT_FALSE(supply.IsUsable());
    supply.RequestResupply();
    EXPECT_EQ(supply.Balance(), 2);
}

}
}
