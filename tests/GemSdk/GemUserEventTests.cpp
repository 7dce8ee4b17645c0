/*
 * Checks how a GemUserEvent is read from JSON, written back, copied, compared and given free-form
 * data. Read turns a text into an event, and the tests then look at the members it fills or at the
 * text it writes. Rewards take the most care, because their states, their definitions and the
 * custom ones in the event's data have to agree after reading.
 */
#include "GemSdk/GemUserEvent.h"

#include "CommonSdk/LoggedLines.h"
#include "Foundation/Json.h"

namespace Kelvane::GemSdk {
namespace {

using testing::ElementsAre;
using testing::Key;
using testing::Pair;

GemUserEvent Read(std::string_view text) { return CommonSdk::FromJson<GemUserEvent>(text); }

// The members stand in the order in which the event writes them, since whole texts are compared.
// Scores run from z to a so that sorting would show, and 9007199254740993 is 2^53 + 1, which a
// double cannot hold, so it survives only as an integer.
constexpr std::string_view WHOLE_EVENT =
    R"({"eventId":"cakes","eventUUID":"u1","state":"InProgress","scores":{"z":3,"a":1},)"
    R"("pvp":{"finalPosition":2,"bucketId":"b","groupId":"g",)"
    R"("groups":{"g":{"users":{"ann":{"data":{"name":"Ann"},"scores":{"z":9}}}}}},)"
    R"("rewards":{"t2":{"awardedAt":1700000000001,"claimed":true,"claimedAt":null}},)"
    R"("event":{"eventId":"cakes","eventCategory":"Pvp","eventType":"race","pvp":{"groupSize":50,"rankDownTies":true},)"
    R"("scoring":{"types":["z","a"]},"timing":{"fetchDuration":1000,"duration":86400000,"expireDuration":null},)"
    R"("triggers":{"date":{"start":1700000000000,"end":null}},)"
    R"("rewards":{"t2":{"type":"Final","target":"Group","atScores":{"z":5},"items":{"Coin":50},)"
    R"("data":{"minPosition":1}}},"data":{"className":"Race","big":9007199254740993}},"data":{"steps":[1,2.5,null]},)"
    R"("createdAt":1,"startedAt":null,"startsAt":2,"updatedAt":3,"endsAt":4,"completedAt":null})";

TEST(GemUserEvent, ReadsAndWritesItsJsonUnchanged) {
    const GemUserEvent evt = Read(WHOLE_EVENT);
    EXPECT_EQ(evt.ToString(), WHOLE_EVENT);
    // Durations are in milliseconds: 86400000 / 3600000 gives 24 hours.
    EXPECT_EQ(evt.Event->Timing->Duration, TimeSpan::FromHours(24));
    EXPECT_EQ(evt.Pvp->GetUserGroup()->Users.Find("ann")->GetData<Dictionary>()["name"], Value("Ann"));
    // A groupId that is not among the groups gives null instead of an exception.
    EXPECT_EQ(Read(R"({"pvp":{"groupId":"other","groups":{}}})").Pvp->GetUserGroup(), nullptr);
    // Unknown members and values are ignored, except for names of states.
    EXPECT_EQ(Read(R"({"type":"Race","class":"x","eventId":"a"})").Id, "a");
    EXPECT_THROW(Read(R"({"state":"Paused"})"), FormatError);
    // Written by itself, the definition leaves out the nulls that it keeps inside the whole event.
    EXPECT_EQ(evt.Event->ToString().find("null"), std::string::npos);
}

TEST(GemUserEvent, RewardsInItsDataTakeThePlaceOfTheDefinitions) {
    const GemUserEvent evt =
        Read(R"({"rewards":{"b":{"claimed":true},"c":{"awardedAt":5}},"event":{"rewards":{"c":{}}},)"
             R"("data":{"rewards":{"a":{"items":{"Coin":1}},"b":{}}}})");
    // The data names a and b: c is dropped, b stays with its claim, and a is added after it.
    EXPECT_THAT(*evt.Rewards, ElementsAre(Key("b"), Key("a")));
    EXPECT_TRUE(evt.Rewards->Find("b")->Claimed);
    EXPECT_THAT(*evt.Event->Rewards, ElementsAre(Key("a"), Key("b")));

    // A null in the data clears both sides, but the states become an empty map and the definitions
    // become null.
    const GemUserEvent cleared = Read(R"({"rewards":{"b":{}},"event":{"rewards":{"b":{}}},"data":{"rewards":null}})");
    EXPECT_TRUE(cleared.Rewards->empty());
    EXPECT_FALSE(cleared.Event->Rewards);

    // Invalid rewards are logged, and the event is read all the same.
    CommonSdk::LoggedLines logged;
    EXPECT_EQ(Read(R"({"eventId":"a","event":{},"data":{"rewards":5}})").Id, "a");
    // These rewards are an object, but the event has no definition to put them in.
    EXPECT_EQ(Read(R"({"eventId":"a","data":{"rewards":{}}})").Id, "a");
    EXPECT_THAT(logged.Take(), testing::ElementsAre("Error: Failed to assign custom rewards",
                                                    "Error: Failed to assign custom rewards"));
}

TEST(GemUserEvent, HasNoRewardsWhereTheServiceSaysSo) {
    // A missing member leaves a map in place; only an explicit null takes it away.
    EXPECT_TRUE(Read("{}").Rewards);
    EXPECT_FALSE(Read(R"({"rewards":null})").Rewards);
    EXPECT_TRUE(Read(R"({"rewards":null,"event":{},"data":{"rewards":{"a":{}}}})").Rewards->contains("a"));
}

TEST(GemUserEvent, ACopySharesItsPartsButNotItsMembers) {
    const auto evt = std::make_shared<GemUserEvent>(Read(WHOLE_EVENT));
    const GemUserEventPtr copy = evt->Clone();
    copy->State = GemUserEventState::Completed;
    copy->Event = nullptr;
    (*copy->Scores)["z"] = 8;
    EXPECT_EQ(evt->State, GemUserEventState::InProgress);
    EXPECT_TRUE(evt->Event);
    // Both events point to one map of scores, so the 8 written through the copy replaces the 3
    // here.
    EXPECT_THAT(*evt->Scores, ElementsAre(Pair("z", 8), Pair("a", 1)));
}

TEST(GemUserEvent, EqualsOneWithTheSameContentInAnyOrder) {
    const GemUserEvent evt = Read(R"({"scores":{"a":1,"b":2},"data":{"x":1,"y":2.0}})");
    const GemUserEvent same = Read(R"({"data":{"y":2,"x":1},"scores":{"b":2,"a":1}})");
    EXPECT_EQ(evt, same);
    EXPECT_EQ(evt.GetHashCode(), same.GetHashCode());
    EXPECT_NE(evt, Read(R"({"scores":{"a":1,"b":2},"data":{"x":1,"y":3}})"));
}

TEST(GemUserEvent, DataHasNothingInCommonWithWhatItIsMadeOf) {
    const Dictionary inner{{"n", 1}};
    GemUserEvent evt;
    EXPECT_EQ(evt.GetData<int32_t>(), 0);
    EXPECT_FALSE(evt.GetData<Dictionary>());
    evt.SetData(Dictionary{{"inner", inner}, {"state", GemUserEventState::Completed}});
    // A const Dictionary can still be changed through Set, so this would show in the event if
    // SetData had kept a reference to it.
    inner.Set("n", 2);
    EXPECT_EQ(Json::Stringify(evt.Data), R"({"inner":{"n":1},"state":4})");
    evt.SetData(GemEventPvp{.GroupSize = 5});
    EXPECT_EQ(evt.GetData<GemEventPvp>().GroupSize, 5);
    EXPECT_THROW(evt.SetData(5), ArgumentError);
    evt.SetData(nullptr);
    EXPECT_FALSE(evt.Data);
}

}
}
