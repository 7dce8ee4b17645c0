/*
 * Exercises dynamic_cast over a hierarchy with two branches and one shared virtual base, with each
 * cast done twice to catch a wrong remembered answer. Near and Far both derive virtually from
 * Shared, so Whole contains it once and a cast to it is unambiguous. The tests vary the object,
 * its actual type and the stage of its construction, since the answer may depend on all but the
 * first.
 */
#include <gtest/gtest.h>

namespace {

struct Left {
    virtual ~Left() = default;
    int left = 1;
};
struct Right {
    virtual ~Right() = default;
    int right = 2;
};
struct Shared {
    virtual ~Shared() = default;
    int shared = 3;
};
struct Near : Left, virtual Shared {};
struct Far : Right, virtual Shared {
    // While the object is being made, a cast finds only the bases that are finished.
    Far() : nearWhileMade(dynamic_cast<Near *>(static_cast<Right *>(this))) {}
    // Stays null inside a Whole too: while the constructor of Far runs, the object counts as a
    // Far, even though its Near part is already made.
    Near *nearWhileMade;
};
struct Whole : Near, Far {};
struct Other : Right {};

// Does each cast twice: the first result is worked out, the second one is remembered.
template <typename To, typename From>
To *CastTwice(From *from) {
    To *const first = dynamic_cast<To *>(from);
    EXPECT_EQ(dynamic_cast<To *>(from), first);
    return first;
}

TEST(DynamicCastTest, FindsEveryBaseFromEveryOther) {
    Whole whole, another;
    Left *const left = &whole;
    Right *const right = &whole;
    Shared *const shared = &whole;
    EXPECT_EQ(CastTwice<Right>(left), right);
    EXPECT_EQ(CastTwice<Shared>(left), shared);
    EXPECT_EQ(CastTwice<Left>(right), left);
    EXPECT_EQ(CastTwice<Left>(shared), left);
    EXPECT_EQ(CastTwice<Whole>(shared), &whole);
    EXPECT_EQ(CastTwice<Other>(left), nullptr);
    // Same types but another object, so what is remembered must be an offset and not an address.
    EXPECT_EQ(CastTwice<Left>(static_cast<Right *>(&another)), static_cast<Left *>(&another));
}

TEST(DynamicCastTest, TellsObjectsOfOneBaseApart) {
    Far far;
    Near near;
    Other other;
    // The casts start from the same static type, so only the actual type of the object can decide.
    EXPECT_EQ(CastTwice<Left>(static_cast<Shared *>(&far)), nullptr);
    EXPECT_EQ(CastTwice<Left>(static_cast<Shared *>(&near)), &near);
    EXPECT_EQ(CastTwice<Shared>(static_cast<Right *>(&other)), nullptr);
    EXPECT_EQ(CastTwice<Shared>(static_cast<Right *>(&far)), &far);
}

TEST(DynamicCastTest, AnObjectThatIsBeingMadeIsNotYetTheWhole) {
    // The second round meets answers remembered from the first. The failure during construction
    // and the success afterwards must not be mixed up, though both casts go from Right to Near.
    for (int round = 0; round < 2; ++round) {
        Whole whole;
        EXPECT_EQ(whole.nearWhileMade, nullptr);
        EXPECT_EQ(dynamic_cast<Near *>(static_cast<Right *>(&whole)), &whole);
    }
}

}
