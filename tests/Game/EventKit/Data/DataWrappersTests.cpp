/*
 * Checks how event data is read and changed through two wrappers, one over an object dictionary
 * and one over a JSON tree. The typed tests put the same input through both, covering conversions,
 * fallbacks and the independence of copies. The plain tests cover where the two differ, a derived
 * wrapper with described fields, and the conversion of nested nodes.
 */
#include "Game/EventKit/Data/DataWrappers.h"

#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Game/EventKit/Data/JObjectConverter.h"
#include "GemSdk/GemUserEvent.h"

namespace Tarrowby {
namespace {

using Kelvane::GemSdk::GemUserEvent;
using Kelvane::GemSdk::GemUserEventState;

// Runs the same tests for ObjectDataWrapper and for JObjectDataWrapper.
template <typename Wrapper>
class DataWrapperTest : public testing::Test {};
using DataWrappers = testing::Types<ObjectDataWrapper, JObjectDataWrapper>;
// Each TYPED_TEST below runs once per listed type, with TypeParam naming the wrapper. Calls with
// explicit template arguments need the template keyword because that type is dependent.
TYPED_TEST_SUITE(DataWrapperTest, DataWrappers);

TYPED_TEST(DataWrapperTest, ConvertsWhatItHolds) {
    const Dictionary data =
        Json::Parse(R"({"n":12,"big":4294967296,"text":"7","null":null,"node":{"a":1}})").AsDictionary();
    const TypeParam wrapper(data);
    EXPECT_EQ(wrapper.template GetData<int32_t>("n"), 12);
    EXPECT_EQ(wrapper.template GetData<double>("n"), 12.0);
    EXPECT_EQ(wrapper.template GetData<std::string>("n"), "12");
    EXPECT_EQ(wrapper.template GetData<int32_t>("text"), 7);
    EXPECT_EQ(wrapper.template GetData<int32_t>("missing", 3), 3);
    // 4294967296 is 2 to the power of 32 and does not fit an int32_t, so the fallback is returned
    // instead of a truncated 0.
    EXPECT_EQ(wrapper.template GetData<int32_t>("big", 3), 3);
    EXPECT_EQ(wrapper.template GetData<int32_t>("node", 3), 3);
    // A null counts as present when asked for by key alone, but not as a value of a type, so
    // reading it gives the fallback.
    EXPECT_EQ(wrapper.template GetData<int32_t>("null", 7), 7);
    EXPECT_TRUE(wrapper.HasData("null"));
    EXPECT_FALSE(wrapper.template HasData<int32_t>("null"));
    EXPECT_FALSE(wrapper.HasData(""));
    EXPECT_EQ(wrapper.template GetData<Dictionary>("node"), data["node"].AsDictionary());
    EXPECT_FALSE(wrapper.template GetData<Dictionary>("missing"));
}

TYPED_TEST(DataWrapperTest, ChangesOnlyItsOwnCopy) {
    GemUserEvent evt;
    evt.SetData(Dictionary{{"n", 1}, {"kept", true}});
    auto wrapper = evt.GetData<TypeParam>();
    wrapper.SetData("n", 2);
    // An empty key is ignored, which the exact JSON at the end of the test confirms.
    wrapper.SetData("", 2);
    wrapper.SetData("state", GemUserEventState::Completed);
    // The event still holds 1, since the wrapper changes data of its own.
    EXPECT_EQ(evt.GetData<TypeParam>().template GetData<int32_t>("n"), 1);
    const TypeParam copy = wrapper;
    wrapper.SetData("n", 3);
    EXPECT_EQ(copy.template GetData<int32_t>("n"), 2);
    EXPECT_EQ(copy.template GetData<GemUserEventState>("state"), GemUserEventState::Completed);
    // The enum is written as its number, and the copy keeps n at 2 although the wrapper it came
    // from now has 3.
    EXPECT_EQ(Json::Stringify(GemUserEvent::MakeData(copy)), R"({"n":2,"kept":true,"state":4})");
}

TEST(DataWrapper, OnlyTheObjectsBeginsATree) {
    ObjectDataWrapper object;
    JObjectDataWrapper jObject;
    object.SetData("n", 5);
    jObject.SetData("n", 5);
    EXPECT_EQ(object.GetData<int64_t>("n"), 5);
    // Without a tree to begin with, the JSON wrapper drops the value, while the object wrapper
    // starts a dictionary for it.
    EXPECT_FALSE(jObject.HasData("n"));
}

// The described field takes the key "tiers" out of the data, so HasData no longer finds it, while
// keys without a field stay readable through the base class.
struct ConfigWithTiers : ObjectDataWrapper {
    std::vector<int32_t> Tiers;
    static void Describe(TypeDescription<ConfigWithTiers> type) { type.Field<&ConfigWithTiers::Tiers>("tiers"); }
};

TEST(DataWrapper, ADerivedClassReadsItsFieldsAndTheRestByKey) {
    GemUserEvent evt;
    evt.SetData(Json::Parse(R"({"tiers":[1,2],"spins":3})").AsDictionary());
    const auto config = evt.GetData<ConfigWithTiers>();
    EXPECT_THAT(config.Tiers, testing::ElementsAre(1, 2));
    EXPECT_EQ(config.GetData<int32_t>("spins"), 3);
    EXPECT_FALSE(config.HasData("tiers"));
}

TEST(DataWrapper, NodesWithinAreThemselves) {
    const Value tree = Json::Parse(R"({"b":[true,"x"],"c":{"d":2.5}})");
    EXPECT_EQ(JObjectConverter::ToList(tree.AsDictionary()["b"])[1], Value("x"));
    EXPECT_EQ(JObjectConverter::ToUntypedDictionary(tree.AsDictionary()["c"])["d"], Value(2.5));
    // A node of the wrong kind, here a dictionary asked for as a list, gives an empty result
    // rather than an error.
    EXPECT_FALSE(JObjectConverter::ToList(tree));
    EXPECT_FALSE(JObjectConverter::ToUntypedDictionary(nullptr));
}

}
}
