/*
 * Checks how templates turn C++ values into MessagePack and back, from primitives and arrays to
 * described classes. The classes at the top name their members in Describe, and the facade looks
 * up or builds a template for each type and keeps it in its registry. Most expectations go through
 * Written, which packs a value and shows the bytes as JSON. The rest feed hand-made documents or
 * Value trees to read and fromObject, some of them with an existing object to fill.
 */
#include "Foundation/Text.h"
#include "GameServices/msgpack/Documents.h"
#include "GameServices/msgpack/templates/CompositeTemplates.h"
#include "GameServices/msgpack/templates/PrimitiveTemplate.h"
#include "GameServices/msgpack/templates/TemplateRegistry.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace gs::msgpack {
namespace {

// The gap between the values shows that the number is written, not the position.
enum class Rarity { Plain, Rare = 7 };

struct Prize {
    virtual ~Prize() = default;
    static void Describe(TypeDescription<Prize> type) { type.Field<&Prize::amount>("amount"); }
    int amount = 0;
};

// Has one member for each way to describe one: a changed name, options for nil, a nested pointer,
// a container, a raw JSON tree, an ignored field and a property with accessors. The property is
// not written by default, only when a MemberList names it.
struct Chest : Prize {
    static void Describe(TypeDescription<Chest> type) {
        type.Base<Prize>()
            .Field<&Chest::rarity>("rarity", MessagePackNameAttribute{"r"})
            .Field<&Chest::title>("title")
            .Field<&Chest::note>("note", MessagePackAttribute{MemberOption::DEFAULT})
            .Field<&Chest::inner>("inner")
            .Field<&Chest::prizes>("prizes")
            .Field<&Chest::extra>("extra", MessagePackJSONAttribute{true})
            .Field<&Chest::hidden>("hidden", MessagePackAttribute{MemberOption::IGNORE})
            .Property<&Chest::Doubled, &Chest::SetDoubled>("Doubled");
    }
    int Doubled() const { return 2 * amount; }
    void SetDoubled(int value) { amount = value / 2; }

    Rarity rarity = Rarity::Plain;
    std::optional<std::string> title = "chest";
    std::optional<std::string> note = "note";
    std::shared_ptr<Chest> inner;
    std::map<std::string, std::vector<Prize>> prizes;
    Value extra;
    int hidden = 1;
};

// Its own field takes the name of the inherited one, so no template can be built for it.
struct Doubtful : Prize {
    static void Describe(TypeDescription<Doubtful> type) { type.Base<Prize>().Field<&Doubtful::own>("amount"); }
    int own = 0;
};

// Holds a Chest through a pointer to its base, which separates the declared type from the run-time
// type.
struct Bag {
    static void Describe(TypeDescription<Bag> type) {
        type.Field<&Bag::prize>("prize", MessagePackAttribute{MemberOption::NOTNULLABLE});
    }
    std::shared_ptr<Prize> prize;
};

// Writes and reads itself as a single number: x = 3 and y = 4 become 304. Reading goes through
// FromObject, so both ways share one split, which needs y from 0 to 99.
struct Spot : IMessagePackable {
    void WriteTo(Packer &packer) const override { packer.write(x * 100 + y); }
    void ReadFrom(Unpacker &unpacker) override { FromObject(unpacker.readInt()); }
    void FromObject(const Value &source) override { x = Convert<int>(source) / 100, y = Convert<int>(source) % 100; }
    int x = 0;
    int y = 0;
};

// Each test gets its own facade, so templates registered or built in one do not reach another
// through it.
struct Templates : testing::Test {
    template <typename T>
    std::string Written(const T &value) {
        return Json::Stringify(Unpacked(facade.write(value)));
    }

    MessagePack facade;
};

TEST_F(Templates, CarryThePrimitiveKinds) {
    // Bytes are written as an array of numbers, not as raw data: 93 announces three items, and 255
    // needs the prefix cc.
    EXPECT_EQ(ToHex(facade.write(Bytes{1, 2, 255})), "930102ccff");
    EXPECT_EQ(ToHex(facade.write(u'A')), "41");
    EXPECT_EQ(ToHex(facade.write(std::optional<int>())), "c0");
    EXPECT_EQ(facade.read<int>(FromHex("c0")), 0);
    EXPECT_EQ(facade.read<std::optional<int>>(FromHex("05")), 5);
    EXPECT_THAT(facade.read<std::vector<bool>>(FromHex("92c3c2")), testing::ElementsAre(true, false));
    // Conversion from a tree is lenient with items, rounding 2.6 to 3, parsing "3" and taking null
    // as 0, but a text is not accepted as a list.
    EXPECT_THAT(facade.fromObject<std::vector<int>>(List{1, 2.6, "3", nullptr}), testing::ElementsAre(1, 3, 3, 0));
    EXPECT_EQ(FailureOf<MessagePackException>([&] { facade.fromObject<std::vector<int>>("1"); }),
              "Expected List<object>, got String");

    const DateTime time(2024, 1, 2, 3, 4, 5, 0, DateTimeKind::Utc);
    EXPECT_EQ(Written(time), R"("2024-01-02T03:04:05.0000000Z")");
    EXPECT_EQ(facade.read<DateTime>(facade.write(time)).Kind(), DateTimeKind::Utc);

    // The template for int also takes an enum, but not an int64_t, even though 1 would fit.
    const auto &ofInt = PrimitiveTemplate<int>::instance();
    EXPECT_EQ(ToHex(facade.write(Rarity::Rare, ofInt)), "07");
    EXPECT_THROW(facade.write(int64_t(1), ofInt), CastError);
    EXPECT_THAT(FailureOf<MessagePackException>([&] { facade.write(TimeSpan(), PrimitiveTemplate<TimeSpan>()); }),
                testing::StartsWith("PrimitiveAdapter.write: Unsupported type: TimeSpan"));
}

TEST_F(Templates, FillArraysOfAnyRank) {
    using Grid = std::array<std::array<int, 2>, 2>;
    const Grid full{{{1, 2}, {3, 4}}};
    EXPECT_EQ(Written(full), "[[1,2],[3,4]]");
    // The short second row ends in 0, not in the 4 of the array passed in. Too many items are an
    // error instead.
    EXPECT_EQ(facade.read(Document("[[5,6],[7]]"), full), (Grid{{{5, 6}, {7, 0}}}));
    EXPECT_THROW(facade.read<Grid>(Document("[[1,2],[3,4,5]]")), OutOfRangeError);
    EXPECT_THROW((facade.read<std::map<std::string, int>>(FromHex("82a16101a16102"))), DuplicateKeyError);
}

TEST_F(Templates, SortKeysUnlessTheyAreRaw) {
    // Keys are in neither order here, so sorted output and raw output, which keeps the order of
    // insertion, can be told apart at both levels.
    const Dictionary tree{{"b", Dictionary{{"B", 1}, {"a", nullptr}}}, {"a", nullptr}};
    EXPECT_EQ(Written(tree), R"({"a":null,"b":{"a":null,"B":1}})");
    EXPECT_EQ(Json::Stringify(Unpacked(facade.write(tree, JSONValueTemplate::instanceRaw()))), Json::Stringify(tree));
    EXPECT_EQ(Written(std::map<std::string, int>{{"B", 1}, {"a", 2}}), R"({"a":2,"B":1})");
    // Case is ignored, an underscore comes before digits and digits before letters. Digits are
    // compared one by one, so a10 precedes a9.
    EXPECT_EQ(Written(Dictionary{{"ab", 5}, {"aB1", 6}, {"a9", 4}, {"a10", 3}, {"a_z", 2}, {"a", 1}}),
              R"({"a":1,"a_z":2,"a10":3,"a9":4,"ab":5,"aB1":6})");

    MessagePackBufferPacker packer;
    EXPECT_EQ(FailureOf<MessagePackException>([&] { facade.lookup<Dictionary>()->write(packer, tree, true); }),
              "Attempted to write null in JSONValueTemplate.write");
    const Dictionary copy = facade.fromObject<Dictionary>(tree);
    // The copy is deep: its content is equal, but the nested dictionary is another object.
    EXPECT_TRUE(Value(copy) == Value(tree) && copy["b"].AsDictionary() != tree["b"].AsDictionary());
}

// Members are sorted by their written names, so rarity stands under r. The raw extra keeps z
// before a, and the ignored field and the property do not appear.
TEST_F(Templates, WriteAClassAsAMapAndReadItBack) {
    Chest chest;
    chest.rarity = Rarity::Rare;
    chest.extra = Dictionary{{"z", 1}, {"a", 2}};
    chest.prizes["gold"].emplace_back().amount = 5;
    chest.inner = std::make_shared<Chest>();
    chest.inner->title.reset();
    const std::string text = R"({"amount":0,"extra":{"z":1,"a":2},"inner":{"amount":0,"extra":null,"inner":null,)"
                             R"("note":"note","prizes":{},"r":0,"title":null},"note":"note",)"
                             R"("prizes":{"gold":[{"amount":5}]},"r":7,"title":"chest"})";
    EXPECT_EQ(Written(chest), text);

    // Reading a nil leaves the title of the inner chest at its default.
    const std::string again = Replace(text, R"("title":null)", R"("title":"chest")");
    EXPECT_EQ(Written(facade.read<Chest>(facade.write(chest))), again);
    EXPECT_EQ(Written(facade.fromObject<std::shared_ptr<Chest>>(Json::Parse(text))), again);

    // A nil empties note because of its option. The key rarity is unknown, as the member is called
    // r, and 42 is accepted without being a named value. Ignored and unknown keys are skipped with
    // their content, and members that the document lacks keep the values of the chest passed in.
    const Chest read = facade.read(Document("{note:null,rarity:1,r:42,hidden:0,unknown:[{a:1}]}"), chest);
    EXPECT_TRUE(!read.note && read.rarity == Rarity(42) && read.hidden == 1 && read.inner == chest.inner);
    // Each level puts its class and member in front of the message. The inherited amount counts as
    // a member of Chest.
    EXPECT_EQ(FailureOf<MessagePackException>([&] { facade.read<Chest>(Document("{inner:{amount:'x'}}")); }),
              "Chest.inner: Chest.amount: Expected int but got byte[] or string value");
    EXPECT_EQ(FailureOf<MessagePackException>([&] { facade.write(Bag()); }), "prize cannot be null by [NotNullable]");
}

TEST_F(Templates, TakeTheMembersOfAList) {
    // The list replaces the choice made in Describe: it brings in the property and even the
    // ignored field, and leaves out the rest. The unused places before index 2 and the unknown
    // name add nothing to the output.
    MemberList members;
    members.put(2, "Doubled");
    members.add("hidden");
    members.add("nothing");
    facade.Registry().registerType(DataType::Of<Chest>(), members);
    // SetDoubled stores 8 / 2 = 4, and Doubled gives 8 again when written.
    const Chest chest = facade.read<Chest>(Document("{Doubled:8,hidden:3}"));
    EXPECT_EQ(chest.amount, 4);
    EXPECT_EQ(Written(chest), R"({"Doubled":8,"hidden":3})");
}

TEST_F(Templates, FollowTheRunTimeType) {
    DataType::Of<Chest>();
    const Bag bag{std::make_shared<Chest>()};
    // Written on its own, the pointer is treated as the Chest it points to. As a member of Bag it
    // follows the declared type and loses all but the amount.
    EXPECT_THAT(Written(bag.prize), testing::HasSubstr("title"));
    EXPECT_EQ(Written(bag), R"({"prize":{"amount":0}})");

    MessagePack other;
    other.registerTemplate(DataType::Of<Prize>(), std::make_shared<AnyTemplate>(other.Registry()));
    EXPECT_THAT(Json::Stringify(Unpacked(other.write(bag))), testing::HasSubstr("title"));
    // Fills the Chest that the bag already holds. Without an object there is nothing to tell which
    // type to create, so the read below fails.
    other.read(Document("{prize:{r:7}}"), bag);
    EXPECT_EQ(dynamic_cast<Chest &>(*bag.prize).rarity, Rarity::Rare);
    EXPECT_EQ(FailureOf<MessagePackException>([&] { other.read<Bag>(Document("{prize:{}}")); }),
              "Bag.prize: convert into unknown type is invalid");

    EXPECT_EQ(facade.read<Spot>(Document("304")).y, 4);
    EXPECT_EQ(Written(facade.fromObject<Spot>(102)), "102");
}

TEST_F(Templates, AreKeptByTheirRegistry) {
    const DataType chest = DataType::Of<Chest>();
    const Template<> *built = &facade.lookup(chest);
    // A copy of the facade shares the registry, so it finds the very same template.
    EXPECT_EQ(&MessagePack(facade).lookup(chest), built);
    // Looking the type up has already stored a template, which may not be replaced silently.
    EXPECT_THROW(facade.registerTemplate(chest, std::make_shared<JSONValueTemplate>()), DuplicateKeyError);
    facade.unregister();
    EXPECT_NE(&facade.lookup(chest), built);
    EXPECT_EQ(Written(Dictionary{{"a", 1}}), R"({"a":1})");

    // The second round shows that a failed build leaves nothing half-finished in the registry that
    // would change the error.
    for (int round = 0; round < 2; ++round) {
        EXPECT_EQ(FailureOf<TemplateBuildException>([&] { facade.write(Doubtful()); }),
                  "Duplicate member name in class: Doubtful.amount");
        EXPECT_THAT(FailureOf<MessagePackException>([&] { facade.write(std::vector<Value>()); }),
                    testing::StartsWith("Cannot find template for type: Foundation.Value."));
    }
}

}
}
