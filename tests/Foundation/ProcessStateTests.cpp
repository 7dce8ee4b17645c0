/*
 * Checks objects that are made at their first use and live until the process state is reset. Each
 * Journalist leaves a letter in a shared journal when it begins and another when it ends, so one
 * string shows the order of all lives.
 */
#include "Foundation/ProcessState.h"

#include <gtest/gtest.h>

#include <string>
#include <thread>
#include <vector>

namespace {

std::string journal;

struct Journalist {
    char name;
    // A small letter marks the beginning and its capital the end: 'b' turns into 'B'.
    explicit Journalist(char name) : name(name) { journal += name; }
    ~Journalist() { journal += static_cast<char>(name - 'a' + 'A'); }
};

constinit ProcessWide<Journalist> base([] { return std::make_unique<Journalist>('b'); });
// Uses `base` in its constructor, and again in its destructor.
struct User : Journalist {
    // The comma operator makes `base` before 'u' is noted, hence "bu". So `user` is the younger
    // and must end first, while its destructor can still reach `base`.
    User() : Journalist((base.Get(), 'u')) {}
    ~User() { base.Get(); }
};
constinit ProcessWide<User> user;

class ProcessStateTest : public testing::Test {
protected:
    void SetUp() override {
        // The journal is cleared after the reset, because ending leftover objects writes to it.
        ResetProcessState();
        journal.clear();
    }
    void TearDown() override { ResetProcessState(); }
};

}

TEST_F(ProcessStateTest, AResetEndsTheYoungestFirstAndTheNextUseBeginsAnew) {
    user.Get();
    EXPECT_EQ(journal, "bu");
    ResetProcessState();
    EXPECT_EQ(journal, "buUB");
    ResetProcessState();
    EXPECT_EQ(journal, "buUB");
    base.Get();
    EXPECT_EQ(journal, "buUBb");
}

TEST_F(ProcessStateTest, WhatADestructorMakesAgainIsEndedToo) {
    struct Late {
        ~Late() { base.Get(); }
    };
    static constinit ProcessWide<Late> late;
    // `late` is older, so the reset ends `base` first (B). The destructor of `late` then makes
    // `base` anew (b), and the same reset must end that one too (B).
    late.Get();
    base.Get();
    ResetProcessState();
    EXPECT_EQ(journal, "bBbB");
}

TEST_F(ProcessStateTest, AFailedFactoryIsTriedAgain) {
    static bool isBroken;
    isBroken = true;
    static constinit ProcessWide<int> fragile([] {
        if (isBroken)
            throw std::string("broken");
        return std::make_unique<int>(3);
    });
    EXPECT_THROW(fragile.Get(), std::string);
    isBroken = false;
    EXPECT_EQ(fragile.Get(), 3);
}

TEST_F(ProcessStateTest, ThreadsThatMeetAtTheFirstUseShareOneObject) {
    std::vector<Journalist *> seen(8);
    {
        std::vector<std::jthread> threads;
        // The threads join at the end of this block, so the slots are complete before they are
        // compared.
        for (Journalist *&slot : seen)
            threads.emplace_back([&slot] { slot = &base.Get(); });
    }
    EXPECT_EQ(seen, std::vector<Journalist *>(8, &base.Get()));
    EXPECT_EQ(journal, "b");
}
