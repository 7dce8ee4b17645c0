/*
 * Checks the descriptions that classes give of themselves, and what is built upon them. A static
 * Describe names a class's bases, fields, state, properties and methods, and DESCRIBED_TYPE gives
 * it the name it is looked up by. Through its Type an object can then be created, cast and reached
 * by member names. ReadFields, WriteFields and CopyFields go over the described fields, while a
 * context resolves references to other objects and collects problems. The last tests ask for
 * descriptions on several threads and follow an Object past its end.
 */
#include "Foundation/Asset.h"
#include "Foundation/Curve.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/Signal.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <thread>

// AssetTests.cpp refers to this class, but sees no more than its declaration.
class DistantView : public std::string, public DataAsset {
public:
    static void Describe(TypeDescription<DistantView> type) {
        type.Base<DataAsset>().Fields<&DistantView::brightness>();
    }
    int brightness = 0;
};
// The class and BrightnessOf stand outside the unnamed namespace that follows, since nothing
// within it could be referred to from another source file.
DESCRIBED_TYPE(DistantView, "Tests.DistantView")

int BrightnessOf(const Ref<DistantView> &view) { return view->brightness; }

namespace {

using testing::ElementsAre;

// The values start at 1 and leave a gap before 200, so a name's position in the list doesn't give
// its value.
enum class Color3 : uint8_t { Red = 1, Green, Blue = 200 };
DESCRIBED_ENUM(Color3, "Tests.Color3", {"Red", Color3::Red}, {"Green", Color3::Green}, {"Blue", Color3::Blue})

struct IBreakable {
    // A test below deletes a Vase through a unique_ptr to this interface, which would be undefined
    // without a virtual destructor.
    virtual ~IBreakable() = default;
    virtual int Strength() const = 0;
};
struct IBurnable {
    virtual ~IBurnable() = default;
    virtual void Burn() = 0;
};
// An interface that isn't described, like most. It extends two others.
struct IFragile : IBreakable, IBurnable {};

// Used as a mark, which is found by its C++ type. Piece carries one on the class and Vase one on
// its field color.
struct Priority {
    int value;
};

class Piece : public Object {
public:
    int Weight() const { return weight; }
    // The factor tells the two ways in apart: "weight" writes the field, so 12 stays 12, while
    // "Weight" goes through this setter, so 5 becomes 50.
    void SetWeight(int value) { weight = value * 10; }
    void Add(int amount, const std::string &reason) {
        weight += amount;
        reasons.push_back(reason);
    }

    // Abstract is a matter of the description here: C++ could create a Piece, but Type refuses to.
    // Fields are read, written and copied. State can be reached by name but takes no part in
    // records or copies. InstanceId has no setter, so setting it by name gives false.
    static void Describe(TypeDescription<Piece> type) {
        type.Base<Object>()
            .Abstract()
            .Mark(Priority{3})
            .Fields<&Piece::weight>()
            .State<&Piece::reasons>("reasons")
            .Property<&Piece::Weight, &Piece::SetWeight>("Weight")
            .Property<&Piece::InstanceId>("InstanceId")
            .Methods<&Piece::Add>()
            .Constant("Limit", 99)
            .Constant("Kind", "piece")
            .Constant("Other", std::string("x"));
    }

    int weight = 1;
    std::vector<std::string> reasons;
};
DESCRIBED_TYPE(Piece, "Tests.Piece")

class Vase : public Piece, public IFragile {
public:
    int Strength() const override { return 1; }
    void Burn() override {}
    Vase *Self() { return this; }
    // The pointer may be null and the reference may not. With null for the first, the result is
    // the weight of the second.
    int StrengthOf(const Vase *other, Vase &another) { return other ? 2 : another.weight; }

    // As a member, this may name the private color. IFragile has no description of its own, yet
    // the interfaces it extends are found through it.
    static void Describe(TypeDescription<Vase> type) {
        type.Base<Piece>().Interface<IFragile>().Methods<&Vase::Self, &Vase::StrengthOf>().Field<&Vase::color>(
            "color", Priority{8});
    }

private:
    Color3 color = Color3::Green;
};
// The name differs from that of the C++ class, and it is this one that Find and Name go by.
DESCRIBED_TYPE(Vase, "Tests.AVase")

TEST(Types, AreFoundByNameAndByBase) {
    const Type *vase = Type::Find("Tests.AVase");
    ASSERT_TRUE(vase);
    // A class has one Type object, so types are compared by address.
    EXPECT_EQ(vase, &Type::Of<Vase>());
    EXPECT_EQ(vase->Name(), "AVase");
    EXPECT_EQ(vase->Module(), "Foundation");
    EXPECT_EQ(Type::Find("Tests.AVase, Foundation"), vase);
    EXPECT_EQ(Type::Find("Tests.AVase, Elsewhere"), nullptr);
    EXPECT_EQ(Type::Find("Tests.avase"), nullptr);

    // The type itself is among the results if it is described. IBurnable and IFragile aren't, so
    // the next list holds the vase alone.
    EXPECT_THAT(Type::AllDerivedFrom(Type::Of<Piece>()), ElementsAre(vase, &Type::Of<Piece>()));
    EXPECT_THAT(Type::AllDerivedFrom(Type::Of<IBurnable>()), ElementsAre(vase));

    EXPECT_EQ(vase->BaseType(), &Type::Of<Piece>());
    EXPECT_THAT(vase->Interfaces(),
                ElementsAre(&Type::Of<IFragile>(), &Type::Of<IBreakable>(), &Type::Of<IBurnable>()));
    EXPECT_TRUE(Type::Of<IFragile>().IsInterface());
    EXPECT_FALSE(Type::Of<IFragile>().IsDescribed());
    EXPECT_TRUE(Type::Of<Piece>().IsAbstract());
    EXPECT_FALSE(Type::Of<Piece>().IsInterface());
    EXPECT_FALSE(vase->IsAbstract());

    EXPECT_EQ(vase->FindMark<Priority>()->value, 3) << "inherited from the nearest base that has one";
    EXPECT_EQ(vase->FindField("color")->marks.Find<Priority>()->value, 8);
}

TEST(Types, ObjectsAreMadeAndCastByType) {
    const Type &type = *Type::Find("Tests.AVase");
    // The pointer leads to the IBurnable part of a Vase. OfObject gets back to the whole class by
    // the object's dynamic type.
    const std::shared_ptr<IBurnable> vase = type.Create<IBurnable>();
    EXPECT_EQ(&Type::OfObject(*vase), &type);
    EXPECT_EQ(dynamic_cast<Vase *>(vase.get())->Strength(), 1);

    // New hands over a bare pointer that the caller must delete, unlike Create, which returns a
    // shared one.
    const std::unique_ptr<IBreakable> owned(type.New<IBreakable>());
    EXPECT_EQ(owned->Strength(), 1);

    // The second Create runs if the first object says that it is alive, and it fails because a
    // Vase has no std::string among its bases.
    EXPECT_THROW(type.Create<Target>()->IsAlive() ? type.Create<std::string>() : nullptr, CastError);
    EXPECT_THROW(Type::Of<Piece>().Create(), InvalidOperationError) << "abstract";
    EXPECT_THROW(Type::Of<IBurnable>().Create(), InvalidOperationError);

    // Nobody described this class, but its bases are known all the same.
    struct IAPVase : Vase {};
    IAPVase other;
    const Type &otherType = Type::OfObject(other);
    EXPECT_TRUE(otherType.DerivesFrom(Type::Of<IBurnable>()));
    EXPECT_FALSE(otherType.IsInterface());
    EXPECT_EQ(otherType.Cast(&other, Type::Of<IBurnable>()), static_cast<IBurnable *>(&other));
    // The Describe inherited from Vase speaks for Vase. So this class can be recognized and cast,
    // but not created by its type.
    EXPECT_FALSE(otherType.CanCreate());
}

// Takes its parts in three forms, by pointer, by reference and by shared pointer, of which the
// last alone keeps its object alive.
class Oven {
public:
    Oven(Piece *piece, IBurnable &fuel, std::shared_ptr<Vase> vase)
        : piece(piece), fuel(&fuel), vase(std::move(vase)) {}
    static void Describe(TypeDescription<Oven> type) {
        // The types must be those of the constructor in the same order, as they are what the
        // source is asked for, one after the other.
        type.Constructor<Piece *, IBurnable &, std::shared_ptr<Vase>>();
    }

    Piece *piece;
    IBurnable *fuel;
    std::shared_ptr<Vase> vase;
};
DESCRIBED_TYPE(Oven, "Tests.Oven")

TEST(Types, ConstructorParametersAreResolvedInTheirOrder) {
    struct Source : ArgumentSource {
        // Notes the name of the type asked for, then offers the part of the one vase that has this
        // type, or null.
        std::shared_ptr<void> Resolve(const Type &type) override {
            asked.emplace_back(type.Name());
            void *part = answers ? Type::Of<Vase>().Cast(vase.get(), type) : nullptr;
            // This shared pointer leads to the part but shares the ownership of the whole vase, so
            // that no second owner deletes it.
            return part ? std::shared_ptr<void>(vase, part) : nullptr;
        }
        std::shared_ptr<Vase> vase = std::make_shared<Vase>();
        std::vector<std::string> asked;
        bool answers = true;
    } source;
    const Type &type = Type::Of<Oven>();
    // The one constructor needs arguments, so Create without a source can't work.
    EXPECT_FALSE(type.CanCreate());

    const auto oven = type.CastShared<Oven>(type.Constructors().front().create(source));
    EXPECT_THAT(source.asked, ElementsAre("Piece", "IBurnable", "AVase"));
    EXPECT_EQ(oven->piece, source.vase.get());
    EXPECT_EQ(oven->fuel, source.vase.get());
    EXPECT_EQ(oven->vase, source.vase);

    // The pointer to a Piece comes first and may be null. The reference to the fuel comes next,
    // and there the constructor has to give up.
    source.answers = false;
    EXPECT_THROW(type.Constructors().front().create(source), MissingReferenceError) << "a reference cannot be none";
}

TEST(Types, MembersAreReachedByName) {
    Vase vase;
    const Instance instance = Instance::Of(vase);
    EXPECT_TRUE(instance.Set("weight", "12"));
    EXPECT_EQ(instance.Get("weight"), Value(12));
    EXPECT_TRUE(instance.Set("Weight", 5.0));
    EXPECT_EQ(vase.weight, 50);
    EXPECT_EQ(instance.Get("InstanceId"), Value(vase.InstanceId()));
    // A member that is read-only or unknown makes Set return false, whereas a value that doesn't
    // fit throws, as the next lines show.
    EXPECT_FALSE(instance.Set("InstanceId", 1));
    EXPECT_FALSE(instance.Set("Nothing", 1));
    EXPECT_TRUE(instance.Get("Nothing").IsNull());
    EXPECT_THROW(instance.Set("weight", "heavy"), FormatError);
    // An int ends at 2,147,483,647, so 3e10 is refused rather than cut.
    EXPECT_THROW(instance.Set("weight", 3e10), OverflowError);
    EXPECT_THROW(instance.Set("weight", List()), CastError);

    EXPECT_TRUE(instance.Set("color", "Blue"));
    EXPECT_EQ(instance.Get("color"), Value(Color3::Blue));
    EXPECT_THROW(instance.Set("color", "Pink"), FormatError);

    // Arguments are converted like values that are set: "5" becomes 5, and 50 + 5 = 55. Their
    // number must match, and an unknown method throws where an unknown field did not.
    instance.Call("Add", std::array<Value, 2>{"5", "gift"});
    EXPECT_EQ(vase.weight, 55);
    EXPECT_THAT(vase.reasons, ElementsAre("gift"));
    EXPECT_THROW(instance.Call("Add", std::array<Value, 1>{5}), ArgumentError);
    EXPECT_THROW(instance.Call("Remove"), MissingKeyError);

    const Value self = instance.Call("Self");
    EXPECT_EQ(Convert<Ref<Piece>>(self), &vase);
    // Null goes to the pointer and the vase itself to the reference, so its weight of 55 comes
    // back.
    EXPECT_EQ(instance.Call("StrengthOf", std::array<Value, 2>{nullptr, self}), Value(55));

    std::vector<std::string> texts;
    // The constants have different types, so each is asked for its type before its text is read.
    // This passes over 99 and finds "piece", which was given as a literal, held as a std::string.
    for (const Constant &constant : Type::Of<Piece>().Constants())
        if (constant.type->Info() == typeid(std::string))
            texts.emplace_back(constant.value.AsText());
    EXPECT_THAT(texts, ElementsAre("piece", "x"));
}

// Needs no DESCRIBED_TYPE, since it only occurs as a field of other records.
struct Price {
    std::string currency = "coins";
    int amount = 1;

    static void Describe(TypeDescription<Price> type) { type.Fields<&Price::currency, &Price::amount>(); }
};

// A record with derived classes that is no Object. As it is abstract, a record read into a pointer
// to it must name a class, or the place "rule" is reported.
struct Rule {
    virtual ~Rule() = default;
    int limit = 0;
    static void Describe(TypeDescription<Rule> type) { type.Abstract().Fields<&Rule::limit>(); }
};
DESCRIBED_TYPE(Rule, "Tests.Rule")
struct TimeRule : Rule {
    double seconds = 0;
    // In records, "type" names the class. As this class has a field of that name, its records have "class" instead.
    std::string type;
    static void Describe(TypeDescription<TimeRule> description) {
        description.Base<Rule>().Fields<&TimeRule::seconds, &TimeRule::type>();
    }
};
DESCRIBED_TYPE(TimeRule, "Tests.TimeRule")

class Shop : public Object {
public:
    static void Describe(TypeDescription<Shop> type) {
        type.Base<Object>()
            .Fields<&Shop::isOpen, &Shop::discount, &Shop::colors, &Shop::data, &Shop::price, &Shop::prices,
                    &Shop::corners, &Shop::stock, &Shop::byOwner, &Shop::rule, &Shop::shared, &Shop::sharedAgain,
                    &Shop::fixed, &Shop::bonus, &Shop::neighbour, &Shop::flags, &Shop::tint, &Shop::size, &Shop::fade>()
            .State<&Shop::visitors>("visitors")
            .State<&Shop::onVisit>("onVisit");
    }

    bool isOpen = false;
    float discount = 0;
    std::vector<Color3> colors;
    Value data;
    Price price;
    std::vector<Price> prices;
    std::array<int, 2> corners{};
    std::map<int, std::string> stock;
    // Identity serves as both the hash and the comparison of the keys.
    std::unordered_map<Ref<Object>, int, Ref<Object>::Identity, Ref<Object>::Identity> byOwner;
    std::unique_ptr<Rule> rule;
    std::shared_ptr<Rule> shared, sharedAgain;
    // The const matters: a copy shares this record, while those of shared and sharedAgain are made
    // anew.
    std::shared_ptr<const Price> fixed;
    std::optional<Price> bonus;
    Ref<Object> neighbour;
    std::vector<bool> flags;
    Color tint;
    Vector2 size;
    AnimationCurve fade;
    int visitors = 0;
    Action onVisit;
};
DESCRIBED_TYPE(Shop, "Tests.Shop")

// A class that only becomes known as the type of a field.
struct Bell {
    int tone = 0;
    static void Describe(TypeDescription<Bell> type) { type.Fields<&Bell::tone>(); }
};
struct Door {
    // Bell has no registered name, so its description is reached through the element type of this
    // vector.
    std::vector<std::shared_ptr<Bell>> bells;
    static void Describe(TypeDescription<Door> type) { type.Fields<&Door::bells>(); }
};
DESCRIBED_TYPE(Door, "Tests.Door")

// Knows objects by their names.
class Street : public ReadContext, public WriteContext {
public:
    explicit Street(std::vector<Object *> objects) : objects(std::move(objects)) {}

    // Gives the first object with the name. If there is none, the problem is noted here and the
    // null tells the reader to leave the reference out.
    Object *FindReference(const Value &reference, const Type &) override {
        for (Object *object : objects)
            if (reference == Value(object->Name()))
                return object;
        Report("unknown");
        return nullptr;
    }
    // PathText gives the place being read, such as prices[1].amount, which the tests compare with
    // the beginning of each problem.
    void Report(const std::string &problem) override { problems.push_back(PathText() + ": " + problem); }
    // The reverse of FindReference, so names must be unique among the objects for a reference to
    // lead back to the same one.
    Value ReferenceTo(const Object &object) override { return object.Name(); }

    std::vector<Object *> objects;
    std::vector<std::string> problems;
};

// Gives a value to each member described with Fields, and none to the state. Map keys are texts
// even where the map has int keys, and infinite tangents are written as text because JSON has no
// number for them.
const char *const shopText = R"({
    "name": "Bakery", "isOpen": true, "discount": 0.5, "colors": ["Red", "Blue"],
    "data": {"list": [1, {"deep": null}]},
    "price": {"currency": "gems", "amount": 3},
    "prices": [{"currency": "coins", "amount": 1}, {"currency": "coins", "amount": 2}],
    "corners": [4, 5], "stock": {"9": "nine", "10": "ten"}, "byOwner": {"Ann": 1},
    "rule": {"class": "Tests.TimeRule", "limit": 7, "seconds": 1.5, "type": "x"},
    "shared": {"class": "Tests.TimeRule", "limit": 0, "seconds": 0.0, "type": ""}, "sharedAgain": null,
    "fixed": {"currency": "coins", "amount": 1},
    "bonus": {"currency": "coins", "amount": 8}, "neighbour": "Ann",
    "flags": [true, false], "tint": "#FF0000", "size": [1.0, 2.0],
    "fade": {"keys": [[0.0, 1.0, 0.0, "Infinity"], [1.0, 0.0, "Infinity", 0.0]], "preWrap": "Clamp", "postWrap": "Loop"}
})";

// The tree as text, as if it had been written to a file and read again: numbers lose their exact kind.
std::string Comparable(const Value &tree) { return Json::Stringify(Json::Parse(Json::Stringify(tree))); }

class FieldsTest : public testing::Test {
protected:
    // References are looked up by name, so ann needs hers before any record is read.
    FieldsTest() { ann.SetName("Ann"); }

    Vase ann;
    Shop shop;
    // Holds bare pointers to the two members above, which outlive it because members are destroyed
    // in reverse order.
    Street street{{&ann, &shop}};
};

TEST_F(FieldsTest, EveryKindReadsBackWhatItWrites) {
    const Dictionary tree = Json::Parse(shopText).AsDictionary();
    ReadFields(Instance::Of(shop), tree, street);
    EXPECT_THAT(street.problems, ElementsAre());
    EXPECT_EQ(dynamic_cast<TimeRule &>(*shop.rule).seconds, 1.5);
    EXPECT_EQ(shop.neighbour, &ann);
    EXPECT_EQ(shop.byOwner.at(&ann), 1);
    EXPECT_EQ(shop.prices[1].amount, 2);
    // Both sides go through text once more, since the numbers in the written tree may be of
    // another kind than those parsed.
    EXPECT_EQ(Comparable(WriteFields(Instance::Of(shop), street)), Comparable(tree));
}

TEST_F(FieldsTest, AFaultIsReportedWithItsPlaceAndReadingGoesOn) {
    struct Case {
        const char *text;
        const char *problem;
    };
    // Each text holds one fault, and the reader must report exactly one problem, beginning with
    // the place given here. Tests.Piece does exist, but it is no Rule, so it can't fill that
    // pointer.
    const Case cases[] = {
        {R"({"prices": [{}, {"amount": "many"}]})", "prices[1].amount: "},
        {R"({"price": 5})", "price: "},
        {R"({"colors": ["Pink"]})", "colors[0]: "},
        {R"({"corners": [1, 2, 3]})", "corners: "},
        {R"({"stock": {"first": "x"}})", "stock.first: "},
        {R"({"neighbour": "Bob"})", "neighbour: "},
        {R"({"byOwner": {"Bob": 1}})", "byOwner.Bob: "},
        {R"({"rule": {"class": "Tests.Nothing"}})", "rule.class: "},
        {R"({"rule": {"type": "Tests.Piece"}})", "rule.type: "},
        {R"({"rule": {"limit": 1}})", "rule: "},
        {R"({"tint": "bluish"})", "tint: "},
        {R"({"size": [1]})", "size: "},
        {R"({"visitors": 1})", "visitors: "},
        {R"({"visitor": 1})", "visitor: "},
    };
    for (const Case &each : cases) {
        street.problems.clear();
        const Dictionary tree = Json::Parse(each.text).AsDictionary();
        // Added after the faulty entry, to show that reading goes on. The tree is const, yet its
        // contents can be changed through it.
        tree.Set("discount", 0.25);
        shop.discount = 0;
        ReadFields(Instance::Of(shop), tree, street);
        EXPECT_THAT(street.problems, ElementsAre(testing::StartsWith(each.problem))) << each.text;
        EXPECT_EQ(shop.discount, 0.25f) << each.text;
    }
    EXPECT_TRUE(shop.byOwner.empty());
    EXPECT_EQ(shop.prices.size(), 2u) << "an element that fails keeps its defaults";
}

TEST_F(FieldsTest, ACopyOwnsItsRecordsAndSharesTheRest) {
    ReadFields(Instance::Of(shop), Json::Parse(shopText).AsDictionary(), street);
    shop.sharedAgain = shop.shared;
    // The shop refers to itself here, as an object within the tree that is copied, while ann stays
    // outside.
    shop.byOwner[&shop] = 2;
    shop.visitors = 5;
    shop.onVisit = [] {};

    Shop copy;
    CopyContext context;
    // Must come before CopyFields: this pair is how a reference to the shop is led to the copy.
    // Nothing is added for ann, so references to her stay as they are.
    context.Add(shop, copy);
    CopyFields(Instance::Of(copy), Instance::Of(shop), context);

    EXPECT_EQ(copy.neighbour, &ann);
    EXPECT_EQ(copy.byOwner.at(&copy), 2) << "a reference inside the tree goes to the copy";
    EXPECT_NE(copy.rule, shop.rule);
    EXPECT_EQ(dynamic_cast<TimeRule &>(*copy.rule).seconds, 1.5);
    EXPECT_NE(copy.shared, shop.shared);
    EXPECT_EQ(copy.shared, copy.sharedAgain) << "what was shared is copied once";
    EXPECT_EQ(copy.fixed, shop.fixed) << "what never changes stays shared";
    // Dictionaries are equal if they are the same one, but values if their contents are. Together
    // the two lines show a separate tree with equal contents.
    EXPECT_FALSE(copy.data.AsDictionary() == shop.data.AsDictionary());
    EXPECT_EQ(copy.data, shop.data);
    EXPECT_EQ(DeepCopy(*shop.rule)->limit, 7);
    // Visitors and onVisit are state, so the copy keeps its defaults.
    EXPECT_EQ(copy.visitors, 0);
    EXPECT_FALSE(copy.onVisit);
}

TEST_F(FieldsTest, ARecordIsCopiedAlsoWhereOnlyAFieldNamesItsClass) {
    Door door, copy;
    door.bells.push_back(std::make_shared<Bell>(Bell{7}));
    CopyContext context;
    CopyFields(Instance::Of(copy), Instance::Of(door), context);
    EXPECT_EQ(copy.bells.front()->tone, 7);
}

TEST_F(FieldsTest, PlacesLeadIntoLiveElements) {
    ReadFields(Instance::Of(shop), Json::Parse(shopText).AsDictionary(), street);
    const Instance instance = Instance::Of(shop);

    const Place prices = instance.Find("prices");
    EXPECT_EQ(prices.type->Count(prices.address), 2u);
    // The place holds the address of the element in the vector, not a copy, so the change arrives
    // in the shop. An index past the end gives an empty place.
    prices.type->ElementAt(prices.address, 1).Object().Set("amount", 70);
    EXPECT_EQ(shop.prices[1].amount, 70);
    EXPECT_FALSE(prices.type->ElementAt(prices.address, 2));

    const Place stock = instance.Find("stock");
    // The key is converted to the map's int, so the text "10" finds the entry under 10.
    EXPECT_EQ(stock.type->ElementUnder(stock.address, "10").Get(), Value("ten"));
    EXPECT_FALSE(stock.type->ElementUnder(stock.address, 11));

    const Place data = instance.Find("data");
    const Place list = data.type->ElementUnder(data.address, "list");
    list.type->ElementAt(list.address, 0).Set(8);
    EXPECT_EQ(shop.data.AsDictionary()["list"].AsList()[0], Value(8));

    // Object follows a reference or pointer to what it leads to: here to ann, whose weight is
    // still 1, and next to the TimeRule.
    EXPECT_EQ(instance.Find("neighbour").Object().Get("weight"), Value(1));
    EXPECT_EQ(instance.Find("rule").Object().Get("limit"), Value(7));
    // The text has null for sharedAgain, so this empties shared as well.
    instance.Set("shared", instance.Get("sharedAgain"));
    EXPECT_EQ(shop.shared, nullptr);
    EXPECT_EQ(instance.Get("price").Unbox<Price>()->amount, 3);
    instance.Set("onVisit", Value::Box(Action([this] { ++shop.visitors; })));
    shop.onVisit();
    EXPECT_EQ(shop.visitors, 1);
}

TEST(Types, DescriptionsMayBeAskedForOnManyThreads) {
    std::vector<std::thread> threads;
    std::atomic<int> found = 0;
    // The first use of a description may happen on several threads at once. If each thread sees
    // the same types, it adds the same number, and the sum divides by 8.
    for (int i = 0; i < 8; ++i)
        threads.emplace_back([&] {
            for (const Type *type : Type::AllDerivedFrom(Type::Of<Object>()))
                found += type->FindField("name") != nullptr;
        });
    // The threads write to found, so it may be read only after they have ended.
    for (std::thread &thread : threads)
        thread.join();
    EXPECT_EQ(found % 8, 0);
    EXPECT_GE(found / 8, 4);
}

TEST(Object, ReadsAsNoneAfterItsDestroyedHook) {
    struct Lamp : Object {
        void OnDestroyed() override { idInHook = InstanceId(); }
        uint32_t idInHook = 0;
    };
    // Owned keeps the memory after End, which is what allows the lamp to be asked for its id
    // afterwards.
    const Owned<Lamp> lamp(new Lamp);
    const uint32_t id = lamp->InstanceId();
    EXPECT_NE(id, 0u);
    EXPECT_NE(id, Vase().InstanceId());
    const Ref<Lamp> ref = lamp.get();
    lamp->End();
    // Ending twice must do no more than ending once. If the hook ran again, it would find the id
    // cleared and overwrite the one it had noted.
    lamp->End();
    EXPECT_EQ(lamp->idInHook, id);
    EXPECT_EQ(lamp->InstanceId(), 0u);
    // The memory is still there, but a Ref goes by whether the object has ended, so it reads as
    // none.
    EXPECT_FALSE(ref);
}

}
