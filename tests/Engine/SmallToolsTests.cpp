/*
 * Pins down the edge behaviour of small helpers: random draws, counters, tolerant comparison, a
 * dictionary that makes its values, an object pool, priority sorting and query strings. The tests
 * are independent and need no app around them, except that the ones for random numbers also touch
 * a shared generator and a registry that outlive a single test. Where randomness matters, a fixed
 * or searched seed keeps the results repeatable.
 */
#include "Engine/Utilities/Counter.h"
#include "Engine/Utilities/DefaultDictionary.h"
#include "Engine/Utilities/MathExtension.h"
#include "Engine/Utilities/Priority.h"
#include "Engine/Utilities/Randomizer.h"
#include "Engine/Utilities/SimplePool.h"
#include "Engine/Utilities/UriUtil.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <array>

namespace Norvex {

using testing::Each;
using testing::ElementsAre;

// With those draws "abcde" becomes "aecdb" (positions 4 and 1 swapped), stays so (3 with itself),
// becomes "ceadb" (2 and 0), and stays so (1 with itself).
TEST(Randomizer, ShufflesFromTheLastPositionDown) {
    // A seed that gives the draws 1, 3, 0 and 1 for these upper bounds.
    const auto fits = [](Randomizer random) {
        return random.CreateInt(0, 5) == 1 && random.CreateInt(0, 4) == 3 && random.CreateInt(0, 3) == 0 &&
               random.CreateInt(0, 2) == 1;
    };
    int32_t seed = 0;
    // Each try starts from a fresh generator, so the seed that is found gives the four draws right
    // from its start.
    while (!fits(Randomizer(seed)))
        ++seed;

    Randomizer random(seed), four(seed);
    std::string letters = "abcde";
    random.ShuffleList(letters);
    EXPECT_EQ(letters, "ceadb");
    // Five letters cost four draws, and a float advances the state just as far as an integer does.
    // Equal states thus prove that no draw is spent on the last remaining position, nor on a list
    // of one.
    for (int i = 0; i < 4; ++i)
        four.CreateFloat();
    EXPECT_EQ(random.State(), four.State());

    std::vector<int> single{7};
    random.ShuffleList(single);
    EXPECT_EQ(random.State(), four.State());
}

TEST(Randomizer, DrawsFromAStateOfItsOwn) {
    SharedRandom().Seed(5);
    const RandomState shared = SharedRandom().State();
    Randomizer first(7), second(7), other(8);
    for (int i = 0; i < 20; ++i) {
        // Drawing from a third generator in between must not disturb the two that share a seed.
        other.CreateFloat();
        EXPECT_EQ(first.CreateInt(0, 1000), second.CreateInt(0, 1000));
    }
    // The state alone decides what comes next: after copying it, a generator with another seed
    // continues like the first.
    other.SetState(first.State());
    EXPECT_EQ(other.CreateInt(0, 1000), first.CreateInt(0, 1000));
    EXPECT_EQ(SharedRandom().State(), shared);
}

TEST(Randomizer, PicksByWeight) {
    Randomizer random(1);
    std::array<int, 3> picks{};
    for (int i = 0; i < 1000; ++i)
        ++picks[random.RouletteSelect(std::array{1.0f, 0.0f, 3.0f})];
    EXPECT_EQ(picks[1], 0);
    // The weights add up to 4, so the first should get a quarter of 1000 draws. The seed is fixed,
    // so the count is the same in each run.
    EXPECT_NEAR(picks[0], 250, 60);

    const RandomState before = random.State();
    // With no weight at all the first index is chosen, yet a draw is still used up.
    EXPECT_EQ(random.RouletteSelect(std::array{0.0f, 0.0f}), 0u);
    EXPECT_NE(random.State(), before);
}

TEST(RandomizerRegistry, KeepsTheFirstOneOfAType) {
    Randomizer &kept = RandomizerRegistry::Get<Counter>(3);
    // The type is merely the key. The seed counts when the entry is made, so this 4 is ignored and
    // the seed stays 3.
    EXPECT_EQ(&RandomizerRegistry::Get<Counter>(4), &kept);
    EXPECT_EQ(kept.Seed(), 3);
    EXPECT_NE(&RandomizerRegistry::Get<Randomizer>(), &kept);
}

TEST(Counter, StaysWithinItsLimitsUnlessItIsSet) {
    Counter counter(3);
    EXPECT_TRUE(counter.IsFull());
    // Consuming 5 of 3 stops at zero, and Progress measures what is used up, so it is 1 when
    // nothing is left. Filling by 10 stops at 3 again.
    counter.Consume(5);
    EXPECT_TRUE(counter.IsEmpty());
    EXPECT_EQ(counter.Progress(), 1);
    counter.Fill(10);
    EXPECT_TRUE(counter.IsFull());
    // Set may go beyond the limit of 3. Reset returns to that limit.
    counter.Set(7);
    EXPECT_EQ(counter.Count(), 7);
    counter.Reset();
    EXPECT_EQ(counter.Count(), 3);
}

TEST(MathExtension, ForgivesASmallDifference) {
    // 0.75, 0.25 and 1.25 are exact in binary, so this tests the very edge of the tolerance
    // without rounding. Below, 0.5 plus 0.1 falls short of 1.
    EXPECT_TRUE(MathExtension::GreaterOrEqual(0.75f, 1, 0.25f));
    EXPECT_TRUE(MathExtension::LowerOrEqual(1.25f, 1, 0.25f));
    EXPECT_FALSE(MathExtension::GreaterOrEqual(0.5f, 1, 0.1f));
    EXPECT_FALSE(MathExtension::Equal(1, 1.5f));
}

TEST(DefaultDictionary, MakesAMissingValueOnce) {
    int made = 0;
    DefaultDictionary<std::string, int> lengths([&](const std::string &key) { return ++made, int(key.size()); });
    EXPECT_EQ(lengths["four"], 4);
    EXPECT_EQ(lengths["four"], 4);
    EXPECT_EQ(made, 1);
}

TEST(SimplePool, HandsOutTheOldestIdleOneReset) {
    struct Record {
        int value = 0;
        void Reset() { value = 0; }
    };
    SimplePool<Record> pool;
    auto first = pool.Rent(), second = pool.Rent();
    // Kept as a plain address, because the owning pointer is moved into the pool.
    const Record *address = first.get();
    first->value = 5;
    pool.Return(std::move(first));
    pool.Return(std::move(second));
    // The first one returned is the first handed out again, and its 5 has been reset to 0.
    first = pool.Rent();
    EXPECT_EQ(first.get(), address);
    EXPECT_EQ(first->value, 0);
    // One record is idle at this point. Warming tops the idle ones up to 3 instead of adding 3 to
    // them.
    pool.WarmCache(3);
    EXPECT_EQ(pool.PooledObjectsCount(), 3u);
}

TEST(PriorityComparer, PutsSmallNumbersFirstAndNoneLast) {
    struct Event : IPriority {
        explicit Event(int32_t priority) : priority(priority) {}
        int32_t Priority() const override { return priority; }
        int32_t MapBadgePriority() const override { return 0; }
        int32_t PopupPriority() const override { return -priority; }
        int32_t WelcomeScreenPriority() const override { return 0; }
        int32_t priority;
    };
    // One above the smallest value, because PopupPriority negates it and the smallest itself has
    // no positive counterpart. The distance to 3 doesn't fit in 32 bits, so a comparer that
    // subtracts would sort wrongly. Negated, the two become the largest value and -3, which turns
    // the order round, while null stays last.
    const Event low(std::numeric_limits<int32_t>::min() + 1), high(3);
    std::vector<const IPriority *> events{&high, nullptr, &low};
    std::ranges::sort(events, PriorityComparer());
    EXPECT_THAT(events, ElementsAre(&low, &high, nullptr));
    std::ranges::sort(events, PopupPriorityComparer());
    EXPECT_THAT(events, ElementsAre(&high, &low, nullptr));
}

TEST(UriUtil, WritesQueriesThatKeepTheirValues) {
    // Reserved characters are escaped, "ü" as its two UTF-8 bytes, so that "&" and "=" inside a
    // value can't split it. A null value keeps its key with nothing after the "=".
    EXPECT_EQ(UriUtil::QueryString({{"a", 1}, {"name", "Ann & Lee=ü"}, {"none", nullptr}}),
              "a=1&name=Ann%20%26%20Lee%3D%C3%BC&none=");
    EXPECT_EQ(UriUtil::QueryString(nullptr), "");
}

}
