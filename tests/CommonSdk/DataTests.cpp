/*
 * Checks how trees of dictionaries and lists are read, written, cloned and built through keys and
 * paths, and how failures are reported. In the larger tables a row holds an action, and Outcome
 * turns its result or error into one text for Check to compare. Dictionary and Value have
 * overloads that treat the same text differently in places, so rows exist for both. Further tests
 * cover path splitting, locators, error types and JSON parsing.
 */
#include "CommonSdk/Data/Data.h"

#include "Foundation/Describe.h"

#include <gtest/gtest.h>

namespace Kelvane::CommonSdk {
namespace {

enum class Rank { Low = 1, High = 2 };
DESCRIBED_ENUM(Rank, "Tests.Rank", {"Low", Rank::Low}, {"High", Rank::High})

struct Popup {};

Dictionary Tree(std::string_view relaxedJson) { return JSON::LaxParse<Dictionary>(relaxedJson); }

// Returns the action's result as JSON, or its error: a DataError as "message|path", others in words, such as "cast".
template <typename F>
std::string Outcome(F action) {
    // An error without a handler here goes on to the test and fails it. A DataError without a path
    // ends in none, and "missing value" means that the parameter called value was missing.
    try {
        return JSON::Stringify(action());
    } catch (const DataError &error) {
        return error.OriginalMessage() + "|" + error.Path().value_or("none");
    } catch (const ArgumentMissingError &error) {
        return "missing " + error.ParameterName();
    } catch (const OutOfRangeError &) {
        return "out of range";
    } catch (const OverflowError &) {
        return "overflow";
    } catch (const CastError &) {
        return "cast";
    } catch (const MissingReferenceError &) {
        return "missing reference";
    }
}

struct Case {
    std::function<Value()> action;
    std::string outcome;
};

void Check(std::span<const Case> cases) {
    for (size_t index = 0; index < cases.size(); ++index)
        EXPECT_EQ(Outcome(cases[index].action), cases[index].outcome) << "case " << index;
}

// A fallback covers what is missing, not what has the wrong type: Opt<Rank> on the text 12 throws
// instead of giving Low. Steps given one by one may run through a number, so i, y, z ends in the
// fallback 5 although i is 7. With y.z as a single step the same way throws.
TEST(Data, ReadsByKeyAndByPath) {
    // The key 'a[0]' looks like a path into a. Reading it from the Dictionary gives 3, so the text
    // is taken as a plain key there.
    const Dictionary tree = Tree("{n:null, i:7, t:'12', x:'abc', a:{k:null, b:[1,{c:2.5}]}, 'a[0]':3}");
    const Value value = tree;
    const Dictionary none = nullptr;
    const std::string missing = "Missing property: j=" + JSON::Stringify(tree);
    const std::string mismatch = " Data=" + JSON::Stringify(tree);
    const Case cases[] = {
        // Read by a plain key, null gives 0 or null. Read by a path, it counts as missing.
        {[&] { return Data::Get<int>(tree, "n"); }, "0"},
        {[&] { return Data::Get<int>(value, "n"); }, "0"},
        {[&] { return Data::Get<Dictionary>(tree, "n"); }, "null"},
        {[&] { return Data::Opt<int>(tree, "n", 5); }, "0"},
        {[&] { return Data::OptPath<int>(value, 5, "n"); }, "5"},
        {[&] { return Data::Get<int>(tree, "a.k"); }, missing + "|a.k"},
        {[&] { return Data::Opt<int>(tree, "a.k", 5); }, "5"},

        {[&] { return Data::Get<int>(tree, "t"); }, "12"},
        {[&] { return Data::Get<std::string>(tree, "i"); }, "\"7\""},
        {[&] { return Data::Get<double>(tree, "a.b[1].c"); }, "2.5"},
        {[&] { return Data::Get<double>(tree, "a", "b", 1, "c"); }, "2.5"},
        {[&] { return Data::Get<double>(value, "a.b", 1.0, "c"); }, "2.5"},
        {[&] { return Data::Get<int>(tree, "a[0]"); }, "3"},
        {[&] { return Data::Opt<int>(tree, "y", 5); }, "5"},
        {[&] { return Data::OptPath<int>(tree, 5, "a", "y"); }, "5"},
        {[&] { return Data::OptPath<int>(tree, 5, "i", "y", "z"); }, "5"},
        {[&] { return Data::OptPath<int>(tree, 5, "a", "y", "z"); }, "5"},
        {[&] { return Data::OptPath<List>(tree, nullptr, "a", "b"); }, R"([1,{"c":2.5}])"},

        {[&] { return Data::Get<int>(tree, "y"); }, missing + "|y"},
        {[&] { return Data::Get<int>(tree, "a", "b", 7); }, missing + "|a.b[7]"},
        {[&] { return Data::Get<int>(tree, "x"); },
         "Property type mismatch. Expected=Int32 Found=String" + mismatch + "|x"},
        {[&] { return Data::Opt<std::string>(tree, "a", "y"); },
         "Property type mismatch. Expected=String Found=Dictionary`2" + mismatch + "|a"},
        {[&] { return Data::Opt<Rank>(value, "t", Rank::Low); },
         "Property type mismatch. Expected=Rank Found=String" + mismatch + "|t"},
        {[&] { return Data::Get<int>(none, "y"); }, "Null obj attempted to access key: y|none"},
        {[&] { return Data::Opt<int>(none, "y", 5); }, "5"},
        {[&] { return Data::Opt<int>(none, "y.z", 5); }, "Non-Dictionary Get access: null|y.z"},
        {[&] { return Data::Opt<int>(Value(), "y", 5); }, "Non-Dictionary Get access: null|y"},
        {[&] { return Data::Get<int>(List{1}, "y"); }, "Non-Dictionary Get access: List`1|y"},
        {[&] { return Data::OptPath<int>(tree, 5, "i", "y.z"); }, "Non-Dictionary Get access: null|y.z"},
        {[&] { return Data::OptPath<int>(value, 5); }, "At least one element must be used as key or path|none"},
        {[&] { return Data::OptPath<int>(value, 5, 1, "a"); }, "The initial key or path must be a string|none"},
        {[&] { return Data::OptPath<int>(value, 5, Value()); }, "missing value"},
        {[&] { return Data::Get<int>(value, "a.b[x]"); }, "Invalid path|a.b[x]"},
        {[&] { return Data::Get<int>(value, "a.b[99999999999]"); }, "overflow"},
        {[&] { return Data::Get<int>(value, "a.b", -1); }, "out of range"},
    };
    Check(cases);
}

TEST(Data, ReadsBackWhatCodeStored) {
    const Dictionary tree;
    const auto popup = std::make_shared<Popup>();
    Data::Set(tree, "rank", Rank::High);
    Data::Set(tree, "popup", popup);
    // An empty optional is stored as null and a full one as the bare number, so the tree holds no
    // optional itself.
    Data::Set(tree, "none", std::optional<int64_t>());
    Data::Set(tree, "some", std::optional<int64_t>(4));
    EXPECT_EQ(Data::Get<Rank>(tree, "rank"), Rank::High);
    EXPECT_EQ(Data::Get<std::string>(tree, "rank"), "High");
    EXPECT_EQ(Data::Get<std::shared_ptr<Popup>>(tree, "popup"), popup);
    EXPECT_THROW(Data::Get<std::shared_ptr<std::string>>(tree, "popup"), DataError);
    EXPECT_TRUE(tree["none"].IsNull());
    EXPECT_TRUE(tree["some"].Is<int64_t>());
}

// Missing steps are made as the path needs them, so a[2] gives a list padded to [null,null,5], and
// a value in the way is replaced. Set takes a[0] as a plain key when given a Dictionary, but as a
// path when given a Value. Del at a[1] cuts the list off there and leaves [1]. With an empty
// optional, SetIfParamNotNull does nothing, even for the unreadable path a[.
TEST(Data, WritesAndMakesWhatIsMissing) {
    struct Write {
        std::string_view tree;
        std::function<void(const Dictionary &)> action;
        std::string_view expected;
    };
    const Write writes[] = {
        {"{}", [](auto &tree) { Data::Set(tree, "a.b", 1); }, R"({"a":{"b":1}})"},
        {"{}", [](auto &tree) { Data::Set(tree, "a[0]", 1); }, R"({"a[0]":1})"},
        {"{}", [](auto &tree) { Data::Set(Value(tree), "a[0]", 1); }, R"({"a":[1]})"},
        {"{}", [](auto &tree) { Data::SetPath(tree, 5, "a[2]"); }, R"({"a":[null,null,5]})"},
        {"{}", [](auto &tree) { Data::SetPath(tree, 5, "levels", 1, "stars"); }, R"({"levels":[null,{"stars":5}]})"},
        {"{a:'x', b:2}", [](auto &tree) { Data::SetPath(tree, 1, "a.b"); }, R"({"a":{"b":1},"b":2})"},
        {"{a:{b:1}}", [](auto &tree) { Data::SetPath(tree, 1, "a[0].b"); }, R"({"a":[{"b":1}]})"},
        {"{a:1}", [](auto &tree) { Data::SetIfParamNotNull(tree, "a[", std::optional<int>()); }, R"({"a":1})"},
        {"{}", [](auto &) { Data::Set(Dictionary(nullptr), "a", 1); }, "{}"},

        {"{a:[1,2,3]}", [](auto &tree) { Data::Del(tree, "a[1]"); }, R"({"a":[1]})"},
        {"{a:[1,2,3]}", [](auto &tree) { Data::Del(tree, "a[5]"); }, R"({"a":[1,2,3]})"},
        {"{a:[1,2,3]}", [](auto &tree) { Data::Del(tree, "a.b"); }, R"({"a":[1,2,3]})"},
        {"{a:{b:1,c:2}}", [](auto &tree) { Data::Del(tree, "a.b"); }, R"({"a":{"c":2}})"},
        {"{a:1}", [](auto &tree) { Data::Del(tree, "x.y"); }, R"({"a":1})"},

        // AddAll treats a key that exists already as a path, so the value at the plain key 'x.y' stays 1.
        {"{a:{b:1}, 'x.y':1}", [](auto &tree) { Data::AddAll(tree, Tree("{a:2, c:3, 'x.y':4}")); },
         R"({"a":2,"x.y":1,"c":3,"x":{"y":4}})"},
    };
    for (const auto &[tree, action, expected] : writes) {
        const Dictionary changed = Tree(tree);
        action(changed);
        EXPECT_EQ(JSON::Stringify(changed), expected);
    }
    // The comma gives each action the Value that Case asks for. A null Value throws on Set, while
    // a null Dictionary in the table above ignores it.
    const Case failures[] = {
        {[] { return Data::Set(Value(), "a", 1), Value(); }, "Non-Dictionary Set access: null|a"},
        {[] { return Data::Del(Value("x"), "a"), Value(); }, "Non-Dictionary Del access: String|a"},
        {[] { return Data::SetPath(Dictionary(), 1, "a[2000000000]"), Value(); }, "out of range"},
    };
    Check(failures);
}

TEST(Data, StoresADefaultOnce) {
    const Dictionary tree = Tree("{n:null}");
    int made = 0;
    // Counts its calls, so making the default a second time would give 2 and not the stored 1.
    const auto make = [&made] { return ++made; };
    EXPECT_EQ(Data::GetOSD<int>(tree, "a.b", make), 1);
    EXPECT_EQ(Data::GetOSD<int>(tree, "a.b", make), 1);
    // The null at n counts as missing here, so 7 takes its place in the tree.
    EXPECT_EQ(Data::GetPathOSD<int>(tree, 7, "n"), 7);
    EXPECT_EQ(Data::GetPathOSD<std::string>(tree, "x", "l", 0), "x");
    EXPECT_EQ(JSON::Stringify(tree), R"({"n":7,"a":{"b":1},"l":["x"]})");
}

TEST(Data, TellsWhatItHas) {
    const Dictionary tree = Tree("{k:null, x:'abc', t:'12', a:[{b:1}]}");
    // A key that holds null counts as present, even when an int is asked for. Otherwise a type
    // asks whether the value can be read that way: the text 12 can, abc can't.
    EXPECT_TRUE(Data::Has(tree, "k") && Data::Has<int>(tree, "k"));
    EXPECT_TRUE(Data::Has(tree, "x") && !Data::Has<int>(tree, "x") && Data::Has<int>(tree, "t"));
    EXPECT_TRUE(Data::Has(tree, "a", 0, "b") && Data::Has(tree, "a[0].b") && !Data::Has(tree, "a.b"));
    EXPECT_FALSE(Data::Has(tree, "y") || Data::Has<int>(tree, "y") || Data::Has(Value(), "y"));
    const std::vector<Value> keys{"a", 0};
    EXPECT_TRUE(Data::Has(tree, keys));
}

// Keys become text and indexes become numbers; a path that can't be split gives no steps at all. A
// leading index gets an empty key before it, so [3] gives two steps. A backslash takes the special
// meaning from a dot or bracket after it, and at the very end it stands for itself. An index left
// open is accepted if a dot or another bracket follows.
TEST(Data, SplitsPaths) {
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"", R"([""])"},
        {"a.b", R"(["a","b"])"},
        {"a[0].b", R"(["a",0,"b"])"},
        {"a[1][2]", R"(["a",1,2])"},
        {"[3]", R"(["",3])"},
        {"a.", R"(["a",""])"},
        {"a..b", R"(["a","","b"])"},
        {"a[1.b", R"(["a",1,"b"])"},
        {"a[1[2", R"(["a",1,2])"},
        {R"(a\.b.c)", R"(["a.b","c"])"},
        {R"(a\[0])", R"(["a[0]"])"},
        {R"(x.a\\b)", R"(["x","ab"])"},
        {R"(x.a\)", R"(["x","a\\"])"},
        {"a[]", "none"},
        {"a[x]", "none"},
        {"a[-1]", "none"},
        {R"(a[\1])", "none"},
        {"a[1]b", "none"},
    };
    for (const auto &[path, expected] : cases) {
        const std::optional<PathSteps> steps = Data::SplitObjPath(path);
        const List list;
        for (const Value &step : steps.value_or(PathSteps()))
            list.Add(step);
        EXPECT_EQ(steps ? JSON::Stringify(list) : "none", expected) << path;
    }
    std::string endless;
    for (int level = 0; level < 100'000; ++level)
        endless += "a.";
    // The depth is limited, so a path is refused for its length although every step is well
    // formed.
    EXPECT_FALSE(Data::SplitObjPath(endless));
}

// A locator for a path keeps its answer: after its own Set it still says that nothing exists, and
// only a new locator sees the value. The one for the plain key c does see what it has set.
TEST(Data, LocatorsKeepTheirAnswer) {
    const Dictionary tree;
    const auto locate = [&tree](const Value &path) { return LocatorFactory<DataError>::Create(tree, {&path, 1}); };
    const auto path = locate("a.b");
    path->Set(1);
    EXPECT_FALSE(path->Exists());
    EXPECT_TRUE(locate("a.b")->Exists());
    const auto key = locate("c");
    key->Set(1);
    EXPECT_TRUE(key->Exists());
}

TEST(Data, ClonesTreesButNoObjects) {
    const Dictionary tree = Tree("{x:[1,{y:'a long text that stands elsewhere'}]}");
    Data::Set(tree, "done", Action([] {}));
    const Dictionary clone = Data::Clone(tree);
    EXPECT_EQ(clone["x"], tree["x"]);
    // Writing two levels down shows that inner lists and dictionaries are copied and not shared.
    Data::SetPath(clone, 2, "x[1].y");
    EXPECT_EQ(Data::Get<std::string>(tree, "x", 1, "y"), "a long text that stands elsewhere");
    EXPECT_FALSE(Data::Clone(Dictionary(nullptr)));

    const Dictionary bad = Tree("{a:{b:[1]}}");
    // This lands at index 1, after the number 1, which is why the error must name a.b[1].
    bad["a"].AsDictionary()["b"].AsList().Add(Value::Box(Popup()));
    const std::string name = Type::Of<Popup>().FullName();
    EXPECT_EQ(Outcome([&] { return Data::Clone(bad); }),
              "Can't clone object with invalid data type '" + name + "'|a.b[1]");

    // Each round wraps the list so far in a new one. Clone has to give up with a DataError, since
    // recursion through that many levels could use up the stack.
    Value endless;
    for (int level = 0; level < 100'000; ++level)
        endless = List{endless};
    EXPECT_THROW(Data::Clone(endless), DataError);
}

// Arguments alternate between key and value, so an odd count throws, as do a repeated key and a
// key that is not text. As answers a list with an empty result instead of an error.
TEST(Data, BuildsTreesFromArguments) {
    EXPECT_EQ(JSON::Stringify(Data::Obj("a", 1, "b", Data::Arr(1, "x", nullptr))), R"({"a":1,"b":[1,"x",null]})");
    EXPECT_EQ(Data::Obj().Count(), 0);
    EXPECT_THROW(Data::Obj("a"), OutOfRangeError);
    EXPECT_THROW(Data::Obj("a", 1, "a", 2), DuplicateKeyError);
    EXPECT_THROW(Data::Obj(1, 2), CastError);
    EXPECT_FALSE(Data::As(List()));
}

// A bool and an enum are not numbers, though a bool is a simple type. IsValidNumber accepts null
// but not an infinity.
TEST(Data, KnowsNumbersAndErrors) {
    EXPECT_TRUE(Data::IsNumber(1.5f) && !Data::IsNumber(true) && !Data::IsNumber(Rank::Low) && !Data::IsNumber("1"));
    EXPECT_TRUE(Data::IsSimpleType(true) && !Data::IsSimpleType(Rank::Low) && !Data::IsSimpleType(Dictionary()));
    EXPECT_TRUE(Data::IsValidNumber(Value()) && !Data::IsValidNumber(HUGE_VAL));

    const auto first = std::make_exception_ptr(FormatError("first"));
    const auto second = std::make_exception_ptr(FormatError("second"));
    // The first error in the list is taken. Exception pointers are equal only if they refer to the
    // same exception object, so a copy would not pass.
    EXPECT_EQ(Data::FindError(Data::Arr(nullptr, "x", first, second)), first);
    EXPECT_FALSE(Data::FindError(nullptr));
}

// The outer path goes in front of the inner one, with a dot between them unless the inner begins
// with a bracket: list and [2] give list[2], while x, a and b give x.a.b. An empty inner path adds
// no dot.
TEST(DataError, JoinsPathsOnTheWayUp) {
    const auto wrap = [](const auto &inner, std::string_view path) {
        return DataError(std::make_exception_ptr(inner), path);
    };
    EXPECT_STREQ(wrap(DataError("lost", "[2]"), "list").what(), "lost at path list[2]");
    EXPECT_STREQ(wrap(wrap(DataError("lost", "b"), "a"), "x").what(), "lost at path x.a.b");
    EXPECT_EQ(wrap(DataError("lost", ""), "a").Path(), "a");
    const DataError outer = wrap(FormatError("text"), "a");
    // For an error of another type the message is the type's name, and its text is reached through
    // the cause.
    EXPECT_EQ(outer.OriginalMessage(), "FormatError");
    EXPECT_EQ(MessageOf(outer.Cause()), "text");
    // Wrapping a DataError leaves no cause, even though the inner one had its own.
    EXPECT_FALSE(wrap(outer, "b").Cause());
}

// Arguments fill the format, and the last error among them becomes the cause, where FindError
// takes the first. Without arguments the text is not treated as a format, so its braces stay.
TEST(APIError, TakesItsCauseFromTheArguments) {
    const auto first = std::make_exception_ptr(FormatError("first"));
    const auto second = std::make_exception_ptr(FormatError("second"));
    const APIError error("No {0}", std::string("offer"), first, second);
    EXPECT_STREQ(error.what(), "No offer");
    EXPECT_EQ(error.Cause(), second);
    EXPECT_STREQ(APIError().what(), "General Error");
    EXPECT_STREQ(APIError(404).what(), "Error with code.");
    EXPECT_EQ(APIError(404, "gone").Code(), 404);
    EXPECT_STREQ(APIError("{as it is}").what(), "{as it is}");
}

TEST(JSON, ReadsTypesAsTheyAre) {
    EXPECT_EQ(JSON::Parse<int64_t>("5 not read"), 5);
    EXPECT_EQ(JSON::LaxParse<std::string>("'x'"), "x");
    EXPECT_FALSE(JSON::Parse<Dictionary>("null"));
    const auto failure = [](auto parse) {
        try {
            parse();
            return std::string("none");
        } catch (const ArgumentError &error) {
            return error.Message();
        }
    };
    EXPECT_EQ(failure([] { JSON::Parse(" "); }), "Invalid JSON: Unexpected EOS, json: ' '");
    EXPECT_EQ(failure([] { JSON::Parse<List>("{}"); }),
              "Invalid JSON: Expected a list, found a dictionary, json: '{}'");
    EXPECT_EQ(failure([] { JSON::LaxParse("{a:'"); }).substr(0, 22), "Invalid JSON: The stri");
    // A string_view without data is reported as a missing argument and not as JSON that ends too
    // early.
    EXPECT_EQ(failure([] { JSON::Parse(std::string_view()); }), "Missing argument: json");

    MemoryStream stream;
    JSON::Stringify(Data::Obj("b", 1, "a", 2), stream);
    // Writing has moved the position, so it must go back to 0 for Parse to read the text from its
    // start.
    stream.SetPosition(0);
    EXPECT_EQ(JSON::StringifyWithOrder(JSON::Parse(stream)), R"({"a":2,"b":1})");
}

}
}
