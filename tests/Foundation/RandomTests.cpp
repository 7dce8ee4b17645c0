/*
 * Pins down the random generator: the words each seed yields, how integers and floats are derived
 * from them, and when nothing is drawn. The state can be read and set, which lets the tests
 * compare whole generators and continue a sequence elsewhere. A last test covers the generator
 * shared by the process, whose state ends with a reset.
 */
#include "Foundation/Random.h"

#include "Foundation/ProcessState.h"

#include <gtest/gtest.h>

#include <climits>
#include <type_traits>

// The generator is nothing but its state of four 32-bit words, and can be copied byte by byte.
static_assert(std::is_trivially_copyable_v<RandomGenerator> && sizeof(RandomGenerator) == 16);

// Stored seeds must give the same game for good: these numbers may never change.
TEST(Random, SequencesAreFixedForGood) {
    struct Case {
        int32_t seed;
        RandomState start;
        RandomState firstWords;
        RandomState afterThousand;
    };
    const Case cases[] = {
        {0,
         {0x0, 0x1, 0x6C078966, 0x714ACB3F},
         {0x714AC516, 0x714AC336, 0x215638C0, 0x06621CE6},
         {0x69F54B41, 0xC8743E8C, 0xDD105A35, 0x56BDEEAE}},
        {42,
         {0x2A, 0xB93C8A93, 0x49105700, 0xF3015301},
         {0xF3001C1B, 0xAE3578FA, 0x6556926B, 0x9C365C9B},
         {0xCF2BAFFB, 0xA70F6935, 0xA0FE1B28, 0x82C3D23E}},
        {-1,
         {0xFFFFFFFF, 0x93F8769C, 0x66C4478D, 0x0695AFA2},
         {0x0695A888, 0x56897250, 0x1235AF23, 0xB976FA78},
         {0x3AD1BC80, 0xC4205E78, 0xD0DD531A, 0xEFDF4FDA}},
    };
    for (const Case &sequence : cases) {
        SCOPED_TRACE(sequence.seed);
        RandomGenerator generator(sequence.seed);
        EXPECT_EQ(generator.State(), sequence.start);
        for (const uint32_t word : sequence.firstWords)
            EXPECT_EQ(generator.NextWord(), word);
        // Four words were drawn above, so this loop draws the other 996 of the thousand.
        for (int i = 4; i < 1000; i++)
            generator.NextWord();
        EXPECT_EQ(generator.State(), sequence.afterThousand);
    }
}

TEST(Random, IntegersAndFloatsComeFromTheWords) {
    RandomGenerator dice(42);
    // The upper bound is excluded. The first words of seed 42 in the table above, 0xF3001C1B,
    // 0xAE3578FA and 0x6556926B, leave 1, 0 and 5 when divided by 6.
    for (const int expected : {1, 0, 5, 1, 2, 0, 5, 2})
        EXPECT_EQ(dice.NextInt(0, 6), expected);

    RandomGenerator wide(42);
    // The width of this range does not fit an int. The first word is 4076870683, and added to
    // INT_MIN it gives 1929387035.
    for (const int expected : {1929387035, 775256314, -447311253})
        EXPECT_EQ(wide.NextInt(INT_MIN, INT_MAX), expected);

    RandomGenerator floats(42);
    // The first value is 7195 / 2^23, where 7195 is the low 23 bits of the first word.
    for (const float expected : {0.0008577108383178711f, 0.4177544116973877f, 0.6763433218002319f})
        EXPECT_EQ(floats.NextFloat(), expected);
}

TEST(Random, EmptyAndReversedRangesDrawNothing) {
    RandomGenerator generator(7);
    const RandomState before = generator.State();
    EXPECT_EQ(generator.NextInt(3, 3), 3);
    EXPECT_EQ(generator.NextInt(INT_MAX, INT_MIN), INT_MAX);
    // Code that meets an empty range must not shift the numbers that come after it. A reversed
    // range answers with its first bound.
    EXPECT_EQ(generator.State(), before);
}

TEST(Random, ACopiedStateContinuesTheSequence) {
    RandomGenerator original(5);
    original.NextWord();
    RandomGenerator other;
    other.SetState(original.State());
    // Both draw once from the same state; neither draw may affect the other generator.
    EXPECT_EQ(other.NextWord(), original.NextWord());
}

TEST(Random, TheSharedGeneratorStartsAnewAfterAReset) {
    SharedRandom().Seed(1);
    EXPECT_EQ(SharedRandom().State(), RandomGenerator(1).State());
    ResetProcessState();
    // The seed set before the reset must not carry over into the new shared generator.
    EXPECT_NE(SharedRandom().State(), RandomGenerator(1).State());
}
