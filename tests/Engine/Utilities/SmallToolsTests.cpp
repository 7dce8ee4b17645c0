/*
 * Exercises the engine's small helpers: random numbers, counters, tolerant maths, text parsing,
 * list splitting, queues, pools, dictionaries, grids, bit sets and the choice of the device's
 * language. The tests build their own objects and mostly pin down edge cases such as empty input,
 * clamped limits, ties and values just outside a range. Some state outlives a test all the same:
 * SharedRandom is reseeded, RandomizerRegistry keeps what it has handed out, and the language test
 * changes environment variables of the process.
 */
#include "Engine/Utilities/Array2.h"
#include "Engine/Utilities/BitArray64.h"
#include "Engine/Utilities/Collections.h"
#include "Engine/Utilities/Counter.h"
#include "Engine/Utilities/DefaultDictionary.h"
#include "Engine/Utilities/EnumExtensions.h"
#include "Engine/Utilities/Extensions.h"
#include "Engine/Utilities/ListUtility.h"
#include "Engine/Utilities/MathExtension.h"
#include "Engine/Utilities/NativeUtils.h"
#include "Engine/Utilities/ObjectPool.h"
#include "Engine/Utilities/Priority.h"
#include "Engine/Utilities/Randomizer.h"
#include "Engine/Utilities/SerializableDictionary.h"
#include "Engine/Utilities/SimplePool.h"
#include "Engine/Utilities/SortingHelper.h"
#include "Engine/Utilities/UriUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <array>

namespace Norvex {

using testing::Each;
using testing::ElementsAre;

TEST(Randomizer, ShufflesFromTheLastPositionDown) {
    // Finds a seed that gives the random numbers 1, 3, 0 and 1 for these upper bounds.
    const auto fits = [](Randomizer random) {
        return random.CreateInt(0, 5) == 1 && random.CreateInt(0, 4) == 3 && random.CreateInt(0, 3) == 0 &&
               random.CreateInt(0, 2) == 1;
    };
    // The four draws have 5 * 4 * 3 * 2 = 120 possible outcomes, so counting up from 0 soon meets
    // a seed that fits.
    int32_t seed = 0;
    while (!fits(Randomizer(seed)))
        ++seed;

    Randomizer random(seed), four(seed);
    // Position 4 swaps with 1 and gives "aecdb", 3 stays, 2 swaps with 0 and gives "ceadb", and 1
    // stays.
    std::string letters = "abcde";
    random.ShuffleList(letters);
    EXPECT_EQ(letters, "ceadb");
    // Five letters take four draws, as position 0 has nothing left to swap with. CreateFloat moves
    // the state on as far as CreateInt does, so the two generators must end up alike.
    for (int i = 0; i < 4; ++i)
        four.CreateFloat();
    EXPECT_EQ(random.State(), four.State());

    // A list of one takes no draw, so the state still equals the one after four draws.
    std::vector<int> single{7};
    random.ShuffleList(single);
    EXPECT_EQ(random.State(), four.State());
}

TEST(Randomizer, DrawsFromAStateOfItsOwn) {
    SharedRandom().Seed(5);
    // Recorded after the seeding, so that a draw the three generators below took from the shared
    // one would show at the end.
    const RandomState shared = SharedRandom().State();
    Randomizer first(7), second(7), other(8);
    for (int i = 0; i < 20; ++i) {
        other.CreateFloat();
        EXPECT_EQ(first.CreateInt(0, 1000), second.CreateInt(0, 1000));
    }
    // This generator had another seed and drew floats, so its agreement with the first one now
    // comes from the copied state.
    other.SetState(first.State());
    EXPECT_EQ(other.CreateInt(0, 1000), first.CreateInt(0, 1000));
    EXPECT_EQ(SharedRandom().State(), shared);
}

TEST(Randomizer, PicksByWeight) {
    Randomizer random(1);
    std::array<int, 3> picks{};
    // The weights add up to 4, so index 0 should win about 1000 * 1 / 4 = 250 times. The tolerance
    // of 60 is over four standard deviations of about 14, and the fixed seed makes the result
    // repeatable.
    for (int i = 0; i < 1000; ++i)
        ++picks[random.RouletteSelect(std::array{1.0f, 0.0f, 3.0f})];
    EXPECT_EQ(picks[1], 0);
    EXPECT_NEAR(picks[0], 250, 60);

    // With no weight to choose by, the answer is index 0, yet the random state still moves on.
    const RandomState before = random.State();
    EXPECT_EQ(random.RouletteSelect(std::array{0.0f, 0.0f}), 0u);
    EXPECT_NE(random.State(), before);
}

TEST(RandomizerRegistry, KeepsTheFirstOneOfATypeOrName) {
    // The type serves as the key. The seed counts just for the first request: asking again with 4
    // returns the same generator, still seeded with 3.
    Randomizer &kept = RandomizerRegistry::Get<Counter>(3);
    EXPECT_EQ(&RandomizerRegistry::Get<Counter>(4), &kept);
    EXPECT_EQ(kept.Seed(), 3);
    EXPECT_NE(&RandomizerRegistry::Get<Randomizer>(), &kept);

    Randomizer &quiz = RandomizerRegistry::Get("quiz", 5);
    EXPECT_EQ(&RandomizerRegistry::Get("quiz"), &quiz);
    EXPECT_NE(&RandomizerRegistry::Get("words"), &quiz);
}

TEST(Counter, StaysWithinItsLimitsUnlessItIsSet) {
    // A counter starts full at its limit. Consuming 5 of 3 stops at 0, where Progress, the share
    // used up, is 1, and filling by 10 stops at 3. Set goes past the limit, and Reset returns to
    // it.
    Counter counter(3);
    EXPECT_TRUE(counter.IsFull());
    counter.Consume(5);
    EXPECT_TRUE(counter.IsEmpty());
    EXPECT_EQ(counter.Progress(), 1);
    counter.Fill(10);
    EXPECT_TRUE(counter.IsFull());
    counter.Set(7);
    EXPECT_EQ(counter.Count(), 7);
    counter.Reset();
    EXPECT_EQ(counter.Count(), 3);
}

TEST(MathExtension, ForgivesASmallDifference) {
    // These values are exact in binary, so 0.75 lies precisely one tolerance below 1: the edge
    // itself still passes.
    EXPECT_TRUE(MathExtension::GreaterOrEqual(0.75f, 1, 0.25f));
    EXPECT_TRUE(MathExtension::LowerOrEqual(1.25f, 1, 0.25f));
    EXPECT_FALSE(MathExtension::GreaterOrEqual(0.5f, 1, 0.1f));
    EXPECT_FALSE(MathExtension::Equal(1, 1.5f));
}

TEST(MathExtension, ReadsNumbersOffLines) {
    EXPECT_EQ(MathExtension::Interpolate(15, 10, 20, 0, 100), 50);
    const std::vector<Vector2> points{{0, 0}, {10, 100}, {20, 0}};
    // 15 is halfway down from 100 to 0 and gives 50. Outside the points the value of the nearest
    // end holds; extending the lines would give -50 for both -5 and 25.
    const std::pair<float, float> cases[] = {{5, 50}, {10, 100}, {15, 50}, {-5, 0}, {25, 0}};
    for (const auto &[number, expected] : cases)
        EXPECT_EQ(MathExtension::InterpolatePiecewise(number, points), expected) << number;
    EXPECT_EQ(MathExtension::InterpolatePiecewise(5, {}), 0);
    EXPECT_EQ(MathExtension::Cross({2, 0}, {1, 3}), 6);
}

TEST(Extensions, ReadsAndSumsUpTexts) {
    // Signs and letters give -1, and so does 2147483648, one more than an int32_t can hold. The
    // empty text gives 0 instead, so a caller can't tell it from a zero.
    const std::pair<const char *, int32_t> numbers[] = {
        {"0042", 42}, {"4a2", -1}, {"-5", -1}, {"", 0}, {"2147483647", 2147483647}, {"2147483648", -1}};
    for (const auto &[text, number] : numbers)
        EXPECT_EQ(DataExtension::ParsePositiveInt(text), number) << text;
    // The checksum starts at ffff, and without input nothing changes it.
    EXPECT_EQ(CRC16Util::Generate(""), "ffff");
    EXPECT_EQ(CRC16Util::Generate("123456789"), "29b1");
    // The ü counts as one question mark, although it takes two bytes in UTF-8, so these different
    // texts share a checksum.
    EXPECT_EQ(CRC16Util::Generate("1ü"), CRC16Util::Generate("1?"));
}

TEST(ListUtility, CutsListsIntoPieces) {
    struct Case {
        int count;
        int chunks;
        std::vector<size_t> sizes;
    };
    // The size of a piece is rounded up: 10 / 4 gives 3, with 1 left for the last piece, while 9
    // items fill just three of the four pieces. Zero pieces leaves the list whole, and an empty
    // list gives none.
    const Case cases[] = {{10, 4, {3, 3, 3, 1}}, {9, 4, {3, 3, 3}}, {3, 5, {1, 1, 1}}, {3, 0, {3}}, {0, 2, {}}};
    for (const Case &test : cases) {
        std::vector<size_t> sizes;
        for (const auto &chunk : ListUtility::SplitChunkedList(std::vector<int>(size_t(test.count)), test.chunks))
            sizes.push_back(chunk.size());
        EXPECT_EQ(sizes, test.sizes) << test.count << " in " << test.chunks;
    }
    EXPECT_THAT(ListUtility::BalancedChunkedList(std::vector{1, 2, 3}, 2),
                ElementsAre(ElementsAre(1, 2), ElementsAre(3)));

    std::vector letters{'a', 'b', 'a', 'c'};
    // The first 'a', at 0, changes places with index 3. A value that isn't in the list ends the
    // call before the index matters, so 9 is harmless with 'x' but throws with 'b'.
    ListUtility::Swap(letters, 'a', 3);
    ListUtility::Swap(letters, 'x', 9);
    EXPECT_THAT(letters, ElementsAre('c', 'b', 'a', 'a'));
    EXPECT_THROW(ListUtility::Swap(letters, 'b', 9), std::out_of_range);
}

TEST(SortingHelper, GoesFromTheBottomUpAndThenToTheRight) {
    // Ordered comparisons with NAN are false, which could break the strict order that sorting
    // relies on, so the comparer has to give it a place: the front. NAN doesn't equal itself
    // either, hence the separate check with isnan.
    std::vector<Vector2> points{{1, 2}, {0, 2}, {5, 0}, {0, NAN}};
    std::ranges::sort(points, &SortingHelper::Vector2Comparer);
    EXPECT_TRUE(std::isnan(points[0].y));
    EXPECT_THAT(std::vector(points.begin() + 1, points.end()),
                ElementsAre(Vector2(5, 0), Vector2(0, 2), Vector2(1, 2)));
}

TEST(Collections, QueuesGiveBackInTheirOrder) {
    PriorityQueue<std::string, int> urgent;
    // The smallest number leaves first, and equal ones leave in the order they came, so "x" goes
    // before "z".
    urgent.Enqueue("x", 5);
    urgent.Enqueue("y", 1);
    urgent.Enqueue("z", 5);
    EXPECT_EQ(urgent.Peek(), "y");
    for (const char *next : {"y", "x", "z"})
        EXPECT_EQ(urgent.Dequeue(), next);
    EXPECT_THROW(urgent.Dequeue(), InvalidOperationError);

    // A full queue drops its oldest entry, here 1 and 2. With a limit of 0 nothing is kept, and
    // taking from the empty queue gives 0 instead of throwing as PriorityQueue does.
    LimitedQueue<int> latest(5), nothing(0);
    for (int i = 1; i <= 7; ++i) {
        latest.Enqueue(i);
        nothing.Enqueue(i);
    }
    EXPECT_THAT(latest.GetQueue(), ElementsAre(3, 4, 5, 6, 7));
    EXPECT_EQ(latest.Dequeue(), 3);
    EXPECT_EQ(nothing.Dequeue(), 0);
}

TEST(Collections, SlotsKeepTheirContentForTheNextUse) {
    StructVector<std::string> slots;
    EXPECT_EQ(slots.Remove(), 0);
    for (int i = 0; i < 3; ++i)
        slots.Items()[size_t(slots.Add())] = std::to_string(i);
    EXPECT_EQ(slots.Capacity(), 4);
    slots.Trim();
    EXPECT_EQ(slots.Capacity(), 3);
    // Remove returns the count before the removal, 3 here and 0 when empty. It leaves the string
    // in place, so the next Add hands out slot 2 with "2" still in it. Callers must overwrite what
    // they find.
    EXPECT_EQ(slots.Remove(), 3);
    EXPECT_EQ(slots.Items()[size_t(slots.Add())], "2");
}

TEST(DefaultDictionary, MakesAMissingValueOnce) {
    int made = 0;
    DefaultDictionary<std::string, int> lengths([&](const std::string &key) { return ++made, int(key.size()); });
    EXPECT_EQ(lengths["four"], 4);
    EXPECT_EQ(lengths["four"], 4);
    EXPECT_EQ(made, 1);
    EXPECT_FALSE(lengths.Remove("a", 1));
    EXPECT_TRUE(lengths.Contains("a", 1)) << "Asking makes it, removing does not";
    // The dictionary holds "a" and "four" by now, but the copy ends when the room of one is full.
    std::pair<std::string, int> room[1];
    lengths.CopyTo(room);
    EXPECT_EQ(room[0].first, "a");
}

TEST(SimplePool, HandsOutTheOldestIdleOneReset) {
    struct Record {
        int value = 0;
        void Reset() { value = 0; }
    };
    SimplePool<Record> pool;
    // Both are out at the same time, so they have different addresses, and the address tells which
    // one comes back.
    auto first = pool.Rent(), second = pool.Rent();
    const Record *address = first.get();
    first->value = 5;
    pool.Return(std::move(first));
    pool.Return(std::move(second));
    first = pool.Rent();
    EXPECT_EQ(first.get(), address);
    EXPECT_EQ(first->value, 0);
    // One object is idle here, and warming fills up to 3 in total; adding 3 would make 4.
    pool.WarmCache(3);
    EXPECT_EQ(pool.PooledObjectsCount(), 3u);
    pool.TrimCache(1);
    EXPECT_EQ(pool.PooledObjectsCount(), 1u);
}

TEST(ObjectPool, GivesExactlyTheClassThatIsAskedFor) {
    struct Record {
        virtual ~Record() = default;
    };
    struct Detailed : Record {};
    ObjectPool<Record> pool;
    // Idle objects are kept by exact class, so a request for a Record makes a new one and leaves
    // both Detailed ones idle.
    pool.Allocate<Detailed>(2);
    const std::unique_ptr<Record> plain = pool.Get();
    EXPECT_EQ(typeid(*plain), typeid(Record));
    std::unique_ptr<Detailed> detailed = pool.Get<Detailed>();
    const Detailed *address = detailed.get();
    EXPECT_EQ(pool.Count<Detailed>(), 1u);
    pool.Release(std::move(detailed));
    // Takes the one that has been idle longer and drops it. The released object is next in line,
    // which shows that the oldest goes first.
    pool.Get<Detailed>();
    EXPECT_EQ(pool.Get<Detailed>().get(), address);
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
    // One above the minimum, because PopupPriority negates it and the minimum itself would
    // overflow. The result is the largest int32_t, and even that sorts before a null pointer.
    const Event low(std::numeric_limits<int32_t>::min() + 1), high(3);
    std::vector<const IPriority *> events{&high, nullptr, &low};
    std::ranges::sort(events, PriorityComparer());
    EXPECT_THAT(events, ElementsAre(&low, &high, nullptr));
    std::ranges::sort(events, PopupPriorityComparer());
    EXPECT_THAT(events, ElementsAre(&high, &low, nullptr));
}

TEST(UriUtil, WritesQueriesThatKeepTheirValues) {
    EXPECT_EQ(UriUtil::QueryString({{"a", 1}, {"name", "Ann & Lee=ü"}, {"none", nullptr}}),
              "a=1&name=Ann%20%26%20Lee%3D%C3%BC&none=");
    EXPECT_EQ(UriUtil::QueryString(nullptr), "");
}

TEST(ObjectPool, AnAllocatorOfTheCallComesBeforeThatOfThePool) {
    struct Made {
        std::string by;
    };
    const auto maker = [](std::string name) { return [name](const Type *) { return std::make_unique<Made>(name); }; };
    ObjectPool<Made> pool(maker("pool"));
    EXPECT_EQ(pool.Get()->by, "pool");
    pool.Allocate(1, maker("early"));
    // An idle object goes before any allocator, so "early" comes out. The next call finds the pool
    // empty and uses its own allocator.
    EXPECT_EQ(pool.Get(maker("call"))->by, "early");
    EXPECT_EQ(pool.Get(&Type::Of<Made>(), maker("call"))->by, "call");
}

TEST(Array2, ForgivesReadsOutsideAndIsWalkedByColumns) {
    Array2<int> grid({2, 3});
    int number = 0;
    // Walks y before x: (0, 0) to (0, 2) get 1 to 3, so (1, 0) gets 4.
    for (Array2Extensions::Enumerator cells(grid.GetSize()); cells.Next();)
        grid.Set(cells.Current(), ++number);
    EXPECT_EQ(number, 6);
    EXPECT_EQ(grid.Get(Vector2Int(1, 0)), 4);
    EXPECT_EQ(grid.Get(Vector2Int(0, 3)), 0);
    EXPECT_THROW(grid.Set({-1, 0}, 1), OutOfRangeError);
    // One wide and two high, the shape covers y 1 and 2 from (1, 1), but would need y 3 from (1,
    // 2).
    EXPECT_TRUE(grid.Contains(Array2<bool>({1, 2}), {1, 1}));
    EXPECT_FALSE(grid.Contains(Array2<bool>({1, 2}), {1, 2}));
    EXPECT_THROW(Array2Extensions::Enumerator({2, 0}), ArgumentError);
    // The size reaches from the origin to the largest coordinate: x 2 needs 3 columns, and the
    // negative y values still leave one row.
    EXPECT_EQ(Array2Extensions::GetGridSize(std::vector<Vector2Int>{{2, -3}, {0, -1}}), Vector2Int(3, 1));
}

TEST(BitArray64, CountsItsBitsRoundAndRound) {
    BitArray64 flags{1};
    // Positions wrap at 64, so 65 sets bit 1 and 64 clears bit 0. ToString writes the highest bit
    // first.
    flags.SetBit(65);
    flags.SetBit(63);
    flags.UnsetBit(64);
    EXPECT_EQ(flags.ToString(), "1" + std::string(61, '0') + "10");
    std::vector<int> set;
    for (auto bits = flags.GetEnumerator(); bits.Next();)
        if (bits.Current().second)
            set.push_back(bits.Current().first);
    EXPECT_THAT(set, ElementsAre(1, 63));
}

namespace {
// Declared against the order of their numbers, as GetValues has to sort by number.
enum class Flavour { Sour = 2, Sweet = 1 };
DESCRIBED_ENUM(Flavour, "Tests.Flavour", {"Sour", Flavour::Sour}, {"Sweet", Flavour::Sweet})
std::string_view DescriptionOf(Flavour flavour) { return flavour == Flavour::Sour ? "Like a lemon" : ""; }
}

TEST(EnumExtensions, DescribeOnlySingleMembers) {
    EXPECT_THAT(EnumExtensions::GetValues<Flavour>(), ElementsAre(Flavour::Sweet, Flavour::Sour));
    EXPECT_EQ(EnumExtensions::GetDescription(Flavour::Sour), "Like a lemon");
    // The description of Sweet is empty, so its name from the table takes over.
    EXPECT_EQ(EnumExtensions::GetDescription(Flavour::Sweet), "Sweet");
    EXPECT_THROW(EnumExtensions::GetDescription(Flavour(3)), ArgumentError);
}

TEST(SerializableDictionary, KeepsRepeatedKeysAndFillsMissingValues) {
    const auto read = SerializableStringKeyDictionary<int32_t>::FromValue(
        Json::Parse(R"({"keys":["a","b","a","a"],"values":[1,2,3]})"));
    // The third "a" becomes "a(1)"; the fourth finds that taken too and becomes "a(1)(1)", with 0
    // for its missing value. The raw string needs its own delimiter because the keys contain a
    // bracket followed by a quote.
    EXPECT_EQ(Json::Stringify(read.ToValue()), R"json({"keys":["a","a(1)","a(1)(1)","b"],"values":[1,3,0,2]})json");
}

TEST(NativeUtils, FallBackFromTheLocaleToTheSystemsLanguage) {
    // The locale "C" names no language, which leaves the decision to LANGUAGE.
    for (const char *name : {"LC_ALL", "LC_MESSAGES", "LANG"})
        setenv(name, "C", true);
    // The first entry of a list counts, some codes are mapped to others, and an unknown language
    // ends as "en_us".
    for (const auto &[language, code] :
         {std::pair("pt_BR:en", "pt"), {"zh_TW", "zh-hant"}, {"nb", "no"}, {"tlh", "en_us"}}) {
        setenv("LANGUAGE", language, true);
        EXPECT_EQ(NativeUtilsCommon::GetDeviceLanguage(), code);
    }
    EXPECT_EQ(NativeUtils::GetDeviceLanguage("fr"), "fr");
    // A real locale wins over LANGUAGE, which still holds "tlh", and keeps its region but not its
    // encoding.
    setenv("LC_ALL", "de_AT.UTF-8", true);
    EXPECT_EQ(NativeUtilsCommon::GetDeviceLanguage(), "de-AT");
    unsetenv("LC_ALL");
}

}
