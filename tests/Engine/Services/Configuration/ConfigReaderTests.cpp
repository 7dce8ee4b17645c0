/*
 * Reads small JSON texts with ConfigReader and compares the outcome with expected values. Recipe
 * holds fields for different reading rules, and many of its starting values differ from what a
 * fresh read gives, so a field left alone can be told from one that was reset. One table runs
 * texts that are read to the end, the next those that throw. The last two tests cover
 * ReadDefaulted with ReadAnew, and ConfigKeyWatch.
 */
#include "Engine/Services/Configuration/ConfigReader.h"

#include "Foundation/Describe.h"
#include "Foundation/Json.h"

#include <gmock/gmock.h>

namespace Norvex {

namespace {

enum class Flavour : int32_t { Plain, Lemon, Plum };
DESCRIBED_ENUM(Flavour, "Test.ReaderFlavour", {"Plain", Flavour::Plain}, {"Lemon", Flavour::Lemon},
               {"Plum", Flavour::Plum})

struct Topping {
    int32_t x = 1;
    int32_t y = 2;
    void FromObject(const Value &value) { ConfigReader(value).Read("x", x).Read("y", y); }
    bool operator==(const Topping &) const = default;
};

// The initial values are as if another configuration had been read before.
struct Recipe {
    int32_t number = 7;
    bool flag = false;
    std::string text = "old", converted = "old", only = "old";
    Flavour flavour = Flavour::Lemon, exact = Flavour::Lemon;
    // Read starts from a new Topping and ReadInPlace from the present one, so {"x":3} turns {5,5}
    // into {3,2} for record and into {3,5} for inPlace.
    Topping record{5, 5}, inPlace{5, 5};
    std::optional<Topping> optional;
    std::vector<Topping> records{{5, 5}};
    std::vector<int32_t> numbers{5};
    ConfigMap<int32_t> map;
    std::map<int32_t, std::string> byNumber;
    std::set<std::string> set{"old"};
    // Read after the other fields, so it stays 0 whenever one of them throws.
    int32_t last = 0;

    void FromObject(const Value &value) {
        ConfigReader(value)
            .ReadEither("number", "count", number)
            .Read("flag", flag)
            .Read("text", text)
            .Read("converted", converted, As::ConvertedText)
            .Read("only", only, As::TextOnly)
            .Read("flavour", flavour)
            .Read("exact", exact, As::ExactName)
            .Read("record", record)
            .ReadInPlace("inPlace", inPlace)
            .Read("optional", optional)
            .Read("records", records)
            .Read("numbers", numbers)
            .Read("map", map)
            .Read("byNumber", byNumber)
            .Read("set", set)
            .Read("last", last);
    }
    bool operator==(const Recipe &) const = default;
};

template <typename T>
ConfigMap<T> MapInOrder(std::initializer_list<std::pair<std::string, T>> entries) {
    ConfigMap<T> map;
    for (const auto &[key, value] : entries)
        map[key] = value;
    return map;
}

}

TEST(ConfigReaderTest, TheFieldsTypeChoosesTheRule) {
    // Fields that an expected Recipe doesn't name must keep their starting values, as they do when
    // the root is a list. Numbers are cut to integers (2.5 gives 2), and "count" wins when
    // "number" is there too. An unknown name such as "mint", or a different case under ExactName,
    // leaves an enum as it was, while the number 2 selects Plum. The list item 8 isn't an object
    // and becomes a default Topping; an object in place of a list changes nothing. A set given as
    // an object takes the keys whose value is true.
    const std::pair<std::string_view, Recipe> cases[] = {
        {R"([1])", {}},
        {R"({"number":2.5,"flag":" TRUE "})", {.number = 2, .flag = true}},
        {R"({"count":"12","number":1,"flag":2})", {.number = 12, .flag = true}},
        {R"({"number":null,"text":true,"converted":null,"only":3})",
         {.number = 0, .text = "True", .converted = "", .only = ""}},
        {R"({"flavour":"PLUM","exact":"PLUM"})", {.flavour = Flavour::Plum}},
        {R"({"flavour":"mint","exact":2})", {.exact = Flavour::Plum}},
        {R"({"record":{"x":3},"inPlace":{"x":3},"optional":null})",
         {.record = {3, 2}, .inPlace = {3, 5}, .optional = Topping()}},
        {R"({"records":[{"y":4},8],"numbers":[]})", {.records = {{1, 4}, {1, 2}}, .numbers = {}}},
        {R"({"records":{},"numbers":null,"set":1})", {}},
        {R"({"map":{"b":1,"a":"2"},"byNumber":{"10":1}})",
         {.map = MapInOrder<int32_t>({{"b", 1}, {"a", 2}}), .byNumber = {{10, "1"}}}},
        {R"({"set":["a",1,"a"]})", {.set = {"a", "1"}}},
        {R"({"set":{"a":true,"b":0}})", {.set = {"a"}}}};
    for (const auto &[json, expected] : cases) {
        Recipe recipe;
        recipe.FromObject(Json::Parse(json));
        EXPECT_TRUE(recipe == expected) << json;
    }
}

TEST(ConfigReaderTest, AFailureEndsTheReadingAndKeepsWhatWasRead) {
    // Each text holds "last", which must remain 0 because the exception ends the chain. 3000000000
    // is above the int32_t limit of 2147483647, and the text "1.0" is refused although the number
    // 2.5 is accepted. Containers are filled as they are read: [1,[],3] drops the old 5, keeps 1
    // and doesn't get to 3.
    const std::pair<std::string_view, Recipe> cases[] = {
        {R"({"last":1,"number":"1.0"})", {}},
        {R"({"last":1,"number":3000000000})", {}},
        {R"({"last":1,"number":1,"flag":"yes"})", {.number = 1}},
        {R"({"last":1,"text":null})", {}},
        {R"({"last":1,"flavour":null})", {}},
        {R"({"last":1,"numbers":[1,[],3]})", {.numbers = {1}}},
        {R"({"last":1,"map":{"a":1,"b":[]},"byNumber":{"1":1}})", {.map = MapInOrder<int32_t>({{"a", 1}})}},
        {R"({"last":1,"byNumber":{"one":1}})", {}}};
    for (const auto &[json, expected] : cases) {
        Recipe recipe;
        EXPECT_THROW(recipe.FromObject(Json::Parse(json)), Error) << json;
        EXPECT_TRUE(recipe == expected) << json;
    }
}

TEST(ConfigReaderTest, DefaultedAndEmptiedFieldsForgetEarlierReadings) {
    // The columns after the JSON are the number, the text and the list's size. ReadDefaulted takes
    // 3 or "tea" for a missing or unusable value, though null makes the text empty, and ReadAnew
    // empties a list that it can't fill. A root that isn't an object leaves the earlier values in
    // place.
    const std::tuple<std::string_view, int32_t, std::string, size_t> cases[] = {
        {R"({"n":"4","t":5,"l":[1,2]})", 4, "5", 2},
        {R"({"n":null,"t":null})", 3, "", 0},
        {R"({"n":[],"t":[],"l":1})", 3, "tea", 0},
        {"{}", 3, "tea", 0},
        {"[]", 9, "old", 1}};
    for (const auto &[json, expectedNumber, expectedText, expectedSize] : cases) {
        int32_t number = 9;
        std::string text = "old";
        std::vector<int32_t> list{9};
        ConfigReader(Json::Parse(json))
            .ReadDefaulted("n", number, 3)
            .ReadDefaulted("t", text, "tea")
            .ReadAnew("l", list);
        EXPECT_EQ(std::tuple(number, text, list.size()), std::tuple(expectedNumber, expectedText, expectedSize))
            << json;
    }
}

TEST(ConfigReaderTest, AWatchNamesTheKeysThatNobodyAskedFor) {
    const Value tree = Json::Parse(R"({"numbr":1,"map":{"any":1},"records":[{"x":1},{"z":1}]})");
    // Must exist before the reading, since it notes the keys that are asked for meanwhile. The key
    // under "map" counts as asked for because a map takes whatever keys it finds.
    const ConfigKeyWatch watch;
    Recipe().FromObject(tree);
    std::vector<std::string> told;
    for (const auto &slip : watch.UnaskedKeys(tree))
        told.push_back(slip.PathText() + ": " + slip.problem);
    EXPECT_THAT(told, testing::ElementsAre("numbr: Nothing reads \"numbr\"; did you mean \"number\"?",
                                           "records[1].z: Nothing reads \"z\""));
}

}
