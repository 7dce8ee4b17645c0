/*
 * Covers how records turn into JSON text and back through the names, options and converters given
 * in their Describe functions. Offer combines many kinds of members, and its defaults double as
 * the expected values where input is missing or null. Further tests call converters directly,
 * check the path that errors name, and cover a serializer that sorts keys and computes a digest.
 */
#include "CommonSdk/Utils/DeterministicJsonSerializer.h"
#include "CommonSdk/Utils/JsonConverters.h"
#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/Json.h"

#include <gmock/gmock.h>

#include <map>

namespace Kelvane::CommonSdk {

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

enum class Medal { None, GoldCup };
// The number is written by default, here 1 for GoldCup. The names serve on request and when
// reading.
DESCRIBED_ENUM(Medal, "CommonSdkTests.Medal", {"None", Medal::None}, {"GoldCup", Medal::GoldCup})

struct Reward {
    static void Describe(TypeDescription<Reward> type) {
        type.Field<&Reward::name>("name").Field<&Reward::amount>("amount");
    }
    std::string name = "coins";
    int amount = 1;
};

struct Offer {
    // The order here is the order in the written text. OmitNull drops a null, JsonIgnore hides the
    // member from ToJson, and State keeps it out of the full text as well.
    static void Describe(TypeDescription<Offer> type) {
        type.Field<&Offer::id>("id")
            .Field<&Offer::medal>("medal")
            .Field<&Offer::rewards>("rewards")
            .Field<&Offer::bonus>("bonus")
            .Field<&Offer::price>("price")
            .Field<&Offer::note>("note", OmitNull())
            .Field<&Offer::start>("start")
            .Field<&Offer::length>("length")
            .Field<&Offer::tags>("tags")
            .Field<&Offer::stage>("stage")
            .Field<&Offer::views>("views", JsonIgnore())
            .State<&Offer::token>("token");
    }
    int64_t id = 7;
    Medal medal = Medal::GoldCup;
    std::vector<Reward> rewards{{}};
    Reward bonus{"gems", 2};
    std::optional<double> price;
    std::optional<std::string> note;
    Converted<DateTimeConverter> start = DateTime(1970, 1, 1, 0, 0, 2);
    Converted<TimeSpanConverter> length = TimeSpan::FromSeconds(1.5);
    Converted<StringOrArrayConverter> tags;
    // Bound to snake case: GoldCup is written as gold_cup, and the text GoldCup is refused when
    // read.
    Converted<StringCaseEnumConverter<Medal, StringCase::LowerSnakeCase, true>> stage = Medal::GoldCup;
    int views = 3;
    std::string token = "secret";
};

struct Renamable {
    // No text name is given, which is enough to make both writing and reading throw.
    static void Describe(TypeDescription<Renamable> type) { type.Fields<&Renamable::count>(); }
    int count = 1;
};

}

TEST(JsonExtensions, WritesRecordsByTheirDescription) {
    // Dates and spans are written as milliseconds: two seconds into 1970 is 2000, and 1.5 seconds
    // is 1500. The unset price appears as null, while the unset note is left out.
    EXPECT_EQ(ToJson(Offer()), R"({"id":7,"medal":1,"rewards":[{"name":"coins","amount":1}],)"
                               R"("bonus":{"name":"gems","amount":2},"price":null,)"
                               R"("start":2000,"length":1500,"tags":[],"stage":"gold_cup"})");
    EXPECT_THAT(ToJson(Offer(), AdvancedFormatting::None, {.namesEnums = true, .omitsNulls = true}),
                testing::AllOf(HasSubstr(R"("medal":"GoldCup")"), testing::Not(HasSubstr("null"))));

    // The full text overrides the options of the members: the null note and the ignored views both
    // appear, and enums are named.
    const std::string full = ToFullJsonString(Offer());
    EXPECT_THAT(full, HasSubstr("\"note\": null"));
    EXPECT_THAT(full, HasSubstr("\"medal\": \"GoldCup\""));
    EXPECT_THAT(full, HasSubstr("\"views\": 3"));
    EXPECT_THAT(full, testing::Not(HasSubstr("secret")));
}

TEST(JsonExtensions, WhatIsStoredHasItsNamesWrittenOut) {
    EXPECT_THROW(ToJson(std::vector<Renamable>(1)), InvalidOperationError);
    EXPECT_THROW(FromJson<Renamable>(R"({"count":1})"), InvalidOperationError);
}

TEST(JsonExtensions, ReadsWhatPeersSend) {
    // A null for a member that cannot hold one, such as bonus or length, leaves its default.
    // Missing members do the same, so the reward without a name stays coins. Unknown names are
    // skipped, and so is the state in token.
    const auto offer = FromJson<Offer>(R"({"id":8,"medal":"GoldCup","unknown":[1],"rewards":[{"amount":5}],"bonus":null,
        "price":2,"note":"new","start":3000,"length":null,"tags":"one","stage":"none","token":"stolen"})");
    EXPECT_EQ(offer.id, 8);
    EXPECT_EQ(offer.rewards.at(0).name, "coins");
    EXPECT_EQ(offer.rewards.at(0).amount, 5);
    EXPECT_EQ(offer.bonus.name, "gems");
    EXPECT_EQ(offer.price, 2.0);
    EXPECT_EQ(offer.start->Second(), 3);
    EXPECT_EQ(offer.length->TotalMilliseconds(), 1500);
    EXPECT_THAT(*offer.tags, ElementsAre("one"));
    EXPECT_EQ(offer.stage, Medal::None);
    EXPECT_EQ(offer.token, "secret");

    Offer present;
    // Populate changes an existing object and touches just the members in the text.
    Populate(R"({"price":3})", present);
    EXPECT_EQ(present.price, 3.0);
    EXPECT_EQ(present.id, 7);
    EXPECT_THAT((FromJson<std::map<std::string, std::vector<int>>>(R"({"a":[1,2]})")),
                ElementsAre(testing::Pair("a", ElementsAre(1, 2))));
}

TEST(JsonConverters, CheckAndCompleteWhatTheyRead) {
    EXPECT_EQ(IpAddressConverter::Read("2001:DB8:0:0:0:0:0:1"), "2001:db8::1");
    EXPECT_THROW(IpAddressConverter::Read("10.0.0.256"), FormatError);
    EXPECT_EQ(CultureInfoConverter::Read("de-AT"), "de-AT");
    EXPECT_THROW(CultureInfoConverter::Read("xx-YY"), FormatError);
    // An unknown name becomes the number given as template argument, here 1, which is GoldCup.
    EXPECT_EQ((DefaultingStringEnumConverterInt<Medal, 1>::Read("Silver")), Medal::GoldCup);

    using Weak = WeakReferenceConverter<Reward>;
    // The object just read is kept alive by unclaimed. Once that is reset, nothing owns the object
    // any more and null is written.
    Weak::Reference reference = Weak::Read(Json::Parse(R"({"amount":5})"));
    EXPECT_EQ(Json::Stringify(Weak::Write(reference)), R"({"name":"coins","amount":5})");
    reference.unclaimed.reset();
    EXPECT_TRUE(Weak::Write(reference).IsNull());
    // The type is passed as a value here, so the result has no static type and the cast must name
    // the same type as Type::Of.
    EXPECT_EQ(std::static_pointer_cast<Reward>(FromJson(R"({"amount":2})", Type::Of<Reward>()))->amount, 2);
}

TEST(JsonExtensions, RefusesWhatDoesNotFit) {
    // Each message starts with the path to the bad value, with indexes from 0: rewards[1] is the
    // second reward. An empty text fits any message, so the last two cases check just the kind of
    // error.
    for (const auto &[text, problem] : std::initializer_list<std::pair<const char *, const char *>>{
             {R"({"id":"seven"})", "id: "},
             {R"({"rewards":[{"amount":1},{"amount":[]}]})", "rewards[1].amount: "},
             {R"({"bonus":3})", "bonus: "},
             {R"({"medal":"Silver"})", "medal: "},
             {R"({"start":"1970"})", "start: "},
             {R"({"stage":"GoldCup"})", "stage: GoldCup is not LowerSnakeCase format"},
             {R"([])", ""},
             {R"({"id":7)", ""},
         }) {
        try {
            FromJson<Offer>(text);
            ADD_FAILURE() << text;
        } catch (const FormatError &error) {
            EXPECT_THAT(error.Message(), testing::StartsWith(problem));
        }
    }
}

TEST(DeterministicJsonSerializer, GivesOneTextForEqualTrees) {
    using enum DeterministicJsonSerializer::ThingToDo;
    const DeterministicJsonSerializer both(Json::Parse(R"({"b":[true,1.5],"a":"x","B":{"d":null,"c":-3}})"));
    // Case is a mere tie-break in the sorting, so b comes before B and both after a. Arrays keep
    // their order.
    EXPECT_EQ(both.ToString(), R"({"a":"x","b":[true,1.5],"B":{"c":-3,"d":null}})");
    EXPECT_EQ(ToJson(Reward(), AdvancedFormatting::Deterministic), R"({"amount":1,"name":"coins"})");

    // An integer enters the digest as its shortest form in bytes. Zeros and floats add nothing to it.
    const auto digestOf = [](const char *json) {
        return DeterministicJsonSerializer(Json::Parse(json), HashOnly).ToString();
    };
    // The bytes are two's complement with the lowest first. 255 needs a zero after 0xff because
    // 0xff alone already means -1. -129 is 0xff7f, so 0x7f comes first and 0xff marks it as
    // negative.
    const auto digestOfBytes = [](Bytes bytes) { return ToHex(Md5(bytes), LetterCase::Upper); };
    for (const auto &[json, number] : std::initializer_list<std::pair<const char *, Bytes>>{{"1", {1}},
                                                                                            {"255", {0xff, 0}},
                                                                                            {"-1", {0xff}},
                                                                                            {"256", {0, 1}},
                                                                                            {"-129", {0x7f, 0xff}},
                                                                                            {"0", {}},
                                                                                            {"2.5", {}}})
        EXPECT_EQ(digestOf(json), digestOfBytes(number)) << json;
    // The digest does not tell these two trees apart, so equal digests do not prove equal trees.
    EXPECT_EQ(digestOf(R"({"a":0})"), digestOf(R"({"a":7.5})"));
    EXPECT_NE(digestOf(R"({"a":1})"), digestOf(R"({"a":2})"));
}

}
