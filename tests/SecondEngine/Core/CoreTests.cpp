/*
 * Tests the parts a board runs on: a list with reusable slots, locks with owners, the space of
 * cells, the scheduler and the clock. The scheduler tests write each step with its tick number
 * into one string, so a comparison checks order and timing together. The clock test steps whole
 * frames instead and collects the tick numbers it is told.
 */
#include "Hostside/StageFixture.h"

#include "Hostside/Scene/SceneObject.h"
#include "SecondEngine/Core/BoardSpace.h"
#include "SecondEngine/Core/Clock.h"
#include "SecondEngine/Core/Scheduler.h"

namespace PuzzleGame {

TEST(SlotListTest, ANewNumberTakesTheSlotThatWasFreedLast) {
    SlotList list;
    for (const int32_t number : {7, 3, 5, 1})
        EXPECT_TRUE(list.Add(number));
    EXPECT_FALSE(list.Add(3));
    EXPECT_TRUE(list.Remove(7));
    EXPECT_TRUE(list.Remove(5));
    EXPECT_FALSE(list.Remove(5));
    // Removing 7 and then 5 frees slots 0 and 2. The slot freed last is used first, so 8 goes to
    // slot 2, 9 to slot 0, and 2 is appended at the end.
    for (const int32_t number : {8, 9, 2})
        list.Add(number);
    std::vector<int32_t> order;
    for (const int32_t number : list)
        order.push_back(number);
    EXPECT_THAT(order, testing::ElementsAre(9, 3, 8, 1, 2));
    EXPECT_EQ(list.Count(), 5);
    list.Clear();
    EXPECT_FALSE(list.Contains(9));
}

TEST(MutexSetTest, ALockBelongsToOneOwner) {
    const Block block({}, {1, 2, 3});
    const struct Owner {
    } first, second;
    MutexSet<Block> locks;
    EXPECT_TRUE(locks.TryLock(block, &first));
    // Even the owner can't take the same lock twice, so locks don't nest.
    EXPECT_FALSE(locks.TryLock(block, &first));
    EXPECT_FALSE(locks.TryLock(block, &second));
    // The wrong owner gets an error and the lock stays as it was.
    EXPECT_THROW(locks.Unlock(block, &second), InvalidOperationError);
    EXPECT_TRUE(locks.IsLocked(block));
    locks.Unlock(block, &first);
    EXPECT_FALSE(locks.IsLocked(block));
    try {
        locks.Unlock(block, &first);
        FAIL();
    } catch (const Error &error) {
        EXPECT_EQ(error.Message(), "Wasn't locked: none (1, 2, 3)");
    }
}

TEST(BoardSpaceTest, ItTellsWhichCellsAndBlocksAreFree) {
    std::vector<std::string> notes;
    BoardSpace space([&](const Vector3Int &cell) { notes.push_back(ToText(cell)); },
                     [&](const Block &block) { notes.push_back("unlocked " + ToText(block.Cell())); });
    for (const Vector3Int cell : {Vector3Int(3, 4), Vector3Int(-2, 4), Vector3Int(60, 0, 1)})
        space.Add(cell);
    // Both ends count: x runs from -2 to 60, which is 63 cells, y from 0 to 4 and z from 0 to 1.
    // Removing the outer cells shrinks the bounds to the one at (3, 4), whose centre lies half a
    // cell further on each axis.
    EXPECT_EQ(space.BoardBounds().Size(), Vector3Int(63, 5, 2));
    space.Remove({60, 0, 1});
    space.Remove({-2, 4});
    EXPECT_EQ(space.BoardBounds().Size(), Vector3Int::One);
    EXPECT_EQ(space.BoardBounds().LocalCenter(), Vector3(3.5f, 4.5f, 0.5f));
    EXPECT_THROW(space.Add({100'000, 0, 0}), OutOfRangeError);

    const Vector3Int cell(3, 4);
    const Block block({}, cell), other({}, cell);
    const struct Owner {
    } owner;
    EXPECT_TRUE(space.IsFree(cell));
    space.Reserve(cell, block);
    EXPECT_FALSE(space.Unreserve(cell, other));
    EXPECT_TRUE(space.TryLock(cell, &owner) && space.TryLock(block, &owner) && space.TryLock(other, &owner));
    space.Unlock(cell, &owner);
    space.Unlock(other, &owner);
    // Neither unlock is reported: the cell is still reserved by block, and other doesn't hold the
    // cell it stands on. Unlocking block, the holder, gives the first note, and each successful
    // Unreserve then reports the cell as free.
    EXPECT_TRUE(notes.empty());
    space.Unlock(block, &owner);
    EXPECT_TRUE(space.Unreserve(cell, block));
    // Also works if nobody held the cell.
    EXPECT_TRUE(space.Unreserve(cell, block));
    EXPECT_THAT(notes, testing::ElementsAre("unlocked (3, 4, 0)", "(3, 4, 0)", "(3, 4, 0)"));
}

namespace {

struct SchedulerTest : testing::Test {
    SteppedTask Nested() {
        Note("inner");
        co_return;
    }
    SteppedTask Run(Fix64 wait) {
        Note("begins");
        co_await NextTick();
        Note("waits");
        co_await WaitFor(wait);
        Note("waited");
        co_await Nested();
        Note("ends");
    }
    void Note(std::string_view what) { notes += std::string(what) + "@" + ToText(tick.tickNumber) + " "; }
    void Tick(int32_t count) {
        for (; count > 0; --count) {
            ++tick.tickNumber;
            scheduler.Tick(tick);
        }
    }

    Scheduler scheduler;
    // One tick lasts a second, so waits in seconds can be read as numbers of ticks.
    PuzzleGame::Tick tick{0, MsToSec(1000)};
    std::string notes;
};

}

TEST_F(SchedulerTest, ATaskDoesOneStepInATick) {
    // The task runs up to its first co_await right here, before any tick. It waits from tick 1 to
    // 3, goes on at 4, and the inner task it then awaits begins at 5, not in the same tick.
    scheduler.StartImmediate(Run(Fix64(2)));
    EXPECT_TRUE(scheduler.IsBusy());
    Tick(10);
    // The task goes on one tick after its wait is over, and one tick after the inner task has ended.
    EXPECT_EQ(notes, "begins@0 waits@1 waited@4 inner@5 ends@6 ");
    EXPECT_FALSE(scheduler.IsBusy());
}

TEST_F(SchedulerTest, DelaysCountFromTheTickThatIsProcessed) {
    scheduler.WaitAndInvoke(Fix64(2), [this] {
        Note("first");
        // This delay is empty, yet the action runs in tick 3, because work added during a tick
        // isn't processed in that same tick. Actions due together keep the order in which they
        // were added.
        scheduler.WaitAndInvoke({}, [this] { Note("next"); });
    });
    scheduler.WaitAndInvoke(Fix64(2), [this] { Note("second"); });
    Tick(5);
    EXPECT_EQ(notes, "first@2 second@2 next@3 ");
}

TEST_F(SchedulerTest, ALoadDropsAllTasks) {
    scheduler.StartImmediate(Run({}));
    scheduler.WaitAndInvoke(Fix64(1), [this] {
        // This clears the scheduler while one of its actions is running. The action still uses its
        // captures afterwards, so it has to stay alive until it returns. The waiting task is
        // dropped and never notes that it waited.
        scheduler.Initialize();
        Note("load");
    });
    Tick(5);
    EXPECT_EQ(notes, "begins@0 waits@1 load@1 ");
    EXPECT_FALSE(scheduler.IsBusy());
}

using ClockTest = StageTest;

TEST_F(ClockTest, TimeMakesTicksInTheNextFrame) {
    Clock &board = *SceneObject::New("Clock")->AddComponent<Clock>();
    std::vector<int32_t> ticks;
    board.SetTickDuration(10);
    board.SetMaxTicksPerFrame(2);
    board.onTick.Action.Add([&](const Tick &tick) { ticks.push_back(tick.tickNumber); });
    board.Reset();
    EXPECT_THAT(ticks, testing::ElementsAre(0));
    const auto step = [&](double milliseconds) {
        ticks.clear();
        StepSeconds(milliseconds / 1000);
        return ticks.size();
    };
    // The time of the first step after a reset doesn't count.
    EXPECT_EQ(step(55), 0);
    EXPECT_EQ(step(55), 0);
    // The 55 ms of the second step are worth five ticks of 10 ms. They come in later frames, at
    // most two in each, as 2, 2 and 1, and the remaining 5 ms are too short for another.
    EXPECT_EQ(step(0), 2);
    EXPECT_EQ(step(0), 2);
    EXPECT_EQ(step(0), 1);
    EXPECT_EQ(step(0), 0);

    board.SetEnabled(false);
    // The duration is changed while the clock is disabled; enabling it is what reports the bad
    // value and switches the clock off again.
    board.SetTickDuration(0);
    board.SetEnabled(true);
    EXPECT_THAT(TakeErrors(), testing::ElementsAre("Clock: tickDuration must be > 0"));
    EXPECT_FALSE(board.IsEnabled());
}

}
