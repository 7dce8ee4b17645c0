/*
 * Checks that the difference between two trees rebuilds the second from the first. It takes two
 * forms: a delta is a list of paths with or without a value, and an overlay is a tree with marked
 * keys. The tables hold relaxed JSON; a change is built from two trees, compared with the expected
 * text, then applied. Other tests feed in hand-written changes, broken ones included, and cover
 * merging, key comparison and the error type of the templates.
 */
#include "CommonSdk/Data/Overlay.h"

#include "Foundation/Text.h"

#include <gtest/gtest.h>

#include <cmath>

namespace Kelvane::CommonSdk {
namespace {

Dictionary TreeOf(std::string_view relaxedJson) { return JSON::LaxParse<Dictionary>(relaxedJson); }

// Reads relaxed JSON in which a backslash has no special meaning.
Value Plain(std::string_view relaxedJson) { return JSON::LaxParse(Replace(relaxedJson, "\\", "\\\\")); }

// For deltas and overlays these are the old tree, the new tree and the change. MergesTrees fills
// them with the given value, the tree it goes into and the merged result.
struct Change {
    std::string_view from;
    std::string_view to;
    std::string_view change;
};

// An entry with two elements sets the value at its path, and one with a path alone deletes there.
// From [1,2,3] to [1,5] the delta sets l[1] to 5 and deletes l[2]. Deleting an index cuts the list
// off at that point.
TEST(DataDelta, LeadsFromOneTreeToTheOther) {
    const Change changes[] = {
        {"{a:1}", "{a:1}", "[]"},
        {"{a:1}", "{a:1, b:2}", "[['b',2]]"},
        {"{a:1, b:2}", "{a:1}", "[['b']]"},
        {"{a:1, b:2}", "{a:3, b:4}", "[['a',3],['b',4]]"},
        {"{l:[1,2,3]}", "{l:[1,5]}", "[['l[1]',5],['l[2]']]"},
        {"{l:[1]}", "{l:[1,null]}", "[['l[1]',null]]"},
        {"{l:[[1],{a:1}]}", "{l:[[2,3],{a:2}]}", "[['l[0][0]',2],['l[0][1]',3],['l[1].a',2]]"},
        {"{l:[1]}", "{l:'x'}", "[['l','x']]"},
        {"{m:{'a.b':1, 'c[0]':1}}", "{m:{'a.b':2, 'c[0]':1}}", R"([['m.a\.b',2]])"},
        // A dictionary is sent whole if it has at least as many changes as it had entries, unless it had only one entry
        // or a list inside has changed.
        {"{x:{a:1, b:2}}", "{x:{a:3, b:4}}", "[['x',{a:3, b:4}]]"},
        {"{x:{a:1, b:2}}", "{x:{a:1, b:3, c:4}}", "[['x',{a:1, b:3, c:4}]]"},
        {"{x:{a:1}}", "{x:{a:2}}", "[['x.a',2]]"},
        {"{x:{l:[1], k:1}}", "{x:{l:[2], k:5}}", "[['x.l[0]',2],['x.k',5]]"},
        // A key that ends in a backslash, and an empty key.
        {R"({x:{'k\':1}, y:1})", R"({x:{'k\':2}, y:1})", R"([['x.k\',2]])"},
        {"{'':{a:1}, a:5}", "{'':{a:2}, a:5}", "[['.a',2]]"},
        {"{'':[1], a:5}", "{'':[2], a:5}", "[['[0]',2]]"},
    };
    for (const auto &[from, to, change] : changes) {
        const Dictionary before = Plain(from).AsDictionary();
        const Dictionary after = Plain(to).AsDictionary();
        const List delta = Data::GetDelta(before, after);
        EXPECT_EQ(JSON::Stringify(delta), JSON::Stringify(Plain(change))) << from << " " << to;
        EXPECT_EQ(Value(Data::ApplyDelta(before, delta)), Value(after)) << from << " " << to;
        // ApplyDelta must leave its input alone, nested dictionaries and lists included.
        EXPECT_EQ(Value(before), Plain(from));
    }
}

TEST(DataDelta, SurvivesTheWayToTheBackend) {
    const Dictionary before = TreeOf("{lv:{a:1,b:2}, inbox:{'msg.1':{r:0}}, l:[1,2,3], coins:5}");
    const Dictionary after = TreeOf("{lv:{a:3,c:4}, inbox:{'msg.1':{r:1}}, l:[1,9], coins:5.0}");
    const std::string text = JSON::Stringify(Data::GetDelta(before, after));
    // In lv there were two entries and there are three changes (a set, c added, b gone), so it is
    // sent whole. The inbox had one entry, so the path goes down to r, and the dot in msg.1 gets a
    // backslash, which JSON doubles. The coins give no entry because 5 and 5.0 count as equal.
    EXPECT_EQ(text, R"([["lv",{"a":3,"c":4}],["inbox.msg\\.1.r",1],["l[1]",9],["l[2]"]])");
    EXPECT_EQ(JSON::Stringify(Data::ApplyDelta(before, JSON::Parse<List>(text))),
              R"({"lv":{"a":3,"c":4},"inbox":{"msg.1":{"r":1}},"l":[1,9],"coins":5})");
}

// The order of a pair matters. The number 1 followed by the text 1 counts as equal, but not the
// other way round, and true followed by 1 is equal while 1 followed by true is not. Likewise 1
// followed by infinity gives no delta, but infinity followed by 1 does.
TEST(DataDelta, ComparesLeavesByValue) {
    struct Leaves {
        Value before;
        Value after;
        bool areEqual;
    };
    const Leaves cases[] = {
        {5, 5.0, true},      {int64_t(5), int32_t(5), true},
        {2.5, 2, false},     {2.0, 2, true},
        {0.1, 0.1f, true},   {uint64_t(-1), int64_t(-1), false},
        {1, "1", true},      {"1", 1, false},
        {true, 1, true},     {1, true, false},
        {"a", "A", false},   {nullptr, 0, false},
        {0, nullptr, false}, {HUGE_VAL, nullptr, true},
        {1, HUGE_VAL, true}, {HUGE_VAL, 1, false},
    };
    for (const auto &[before, after, areEqual] : cases) {
        // The leaves go in as Values because JSON text could not tell int32_t from int64_t or hold
        // an infinity.
        EXPECT_EQ(Data::GetDelta(Data::Obj("k", before), Data::Obj("k", after)).IsEmpty(), areEqual)
            << JSON::Stringify(List{before, after});
        EXPECT_EQ(Data::GetDelta(Data::Obj("l", List{before}), Data::Obj("l", List{after})).IsEmpty(), areEqual)
            << JSON::Stringify(List{before, after});
    }
}

// A path makes what is missing on its way: a.b.c creates two dictionaries, and l[3] on a list of
// one fills the gap with nulls. The ending << appends, and starts a new list if the value there is
// none, so 5 becomes [4]. Deleting at a missing path changes nothing.
TEST(DataDelta, AppliesWhatTheBackendSends) {
    const Change changes[] = {
        {"{}", "{a:{b:{c:1}}}", "[['a.b.c',1]]"}, {"{l:[1]}", "{l:[1,null,null,7]}", "[['l[3]',7]]"},
        {"{l:[1,2,3]}", "{l:[1]}", "[['l[1]']]"}, {"{}", "{}", "[['q.r']]"},
        {"{l:[1]}", "{l:[1,4]}", "[['l<<',4]]"},  {"{l:5}", "{l:[4]}", "[['l<<',4]]"},
    };
    for (const auto &[from, to, change] : changes) {
        const Dictionary tree = TreeOf(from);
        EXPECT_EQ(Data::ApplyDeltaInPlace(tree, Plain(change).AsList()), tree);
        EXPECT_EQ(Value(tree), Plain(to)) << change;
    }
    const auto apply = [](std::string_view delta) { return Data::ApplyDelta(Dictionary(), Plain(delta).AsList()); };
    EXPECT_THROW(apply("[1]"), MissingReferenceError);
    EXPECT_THROW(apply("[[1,2]]"), CastError);
    EXPECT_THROW(apply("[[]]"), OutOfRangeError);
    EXPECT_THROW(apply("[['l<<']]"), OutOfRangeError);
    EXPECT_THROW(apply("[['a[',1]]"), DataError);
    // Padding with nulls has a limit, so an index this large is refused before a huge list is
    // made.
    EXPECT_THROW(apply("[['a[99999999]',1]]"), OutOfRangeError);
}

// List elements that are not lists themselves are passed over, but an empty entry throws because
// it has no path to give.
TEST(DataDelta, ListsItsPaths) {
    using Keys = std::vector<std::string>;
    EXPECT_EQ(Data::GetKeys(Plain("[['a.b',1],['c']]")), (Keys{"a.b", "c"}));
    EXPECT_EQ(Data::GetKeys(Plain("[1,2]")), Keys());
    EXPECT_EQ(Data::GetKeys(Plain("{x:1, y:2}")), (Keys{"x", "y"}));
    EXPECT_THROW(Data::GetKeys(Plain("[[]]")), OutOfRangeError);
    EXPECT_THROW(Data::GetKeys("x"), DataError);
}

// Where both trees hold a plain value the target's stays, even a null. Lists are joined with the
// target's elements first, so [3] into [1,2] gives [1,2,3], and a single value is appended to a
// list. Dictionaries merge key by key, but the number 3 takes the place of a whole dictionary.
TEST(Data, MergesTrees) {
    const Change merges[] = {
        {"{a:2, l:[3], d:{p:1}, n:5}", "{a:1, l:[1,2], d:{q:2}}", "{a:1, l:[1,2,3], d:{q:2,p:1}, n:5}"},
        {"{l:4}", "{l:[1]}", "{l:[1,4]}"},
        {"{d:3}", "{d:{x:1}}", "{d:3}"},
        {"{a:1}", "{a:null}", "{a:null}"},
    };
    for (const auto &[value, into, merged] : merges) {
        const Dictionary target = TreeOf(into);
        EXPECT_EQ(JSON::Stringify(Data::MergeData(TreeOf(value), target)), JSON::Stringify(TreeOf(merged)));
        EXPECT_EQ(Value(target), Value(TreeOf(into)));
    }
    EXPECT_THROW(Data::MergeData(nullptr, Dictionary()), MissingReferenceError);
}

// Both results take their values and their order from the first tree, so c comes before b although
// the second tree has b first.
TEST(KeyUtils, ComparesKeysOnly) {
    const Dictionary first = TreeOf("{c:1, a:2, b:3}");
    const Dictionary second = TreeOf("{b:0, c:0, d:0}");
    EXPECT_EQ(JSON::Stringify(KeyUtils::DiffKeys(first, second)), R"({"a":1})");
    EXPECT_EQ(JSON::Stringify(KeyUtils::CommonKeys(first, second)), R"({"c":1,"b":1})");
}

struct OtherError : BasicDataError<CodedError> {
    using BasicDataError::BasicDataError;
};
struct OtherLibrary {
    using DataError = OtherError;
    static void LogInvalidNumber(const std::string &) {}
    static void LogUnsupportedType(const std::string &) {}
};

TEST(Data, FailsWithTheErrorOfItsLibrary) {
    EXPECT_THROW(BasicData<OtherLibrary>::Get<int>(Dictionary(), "a"), OtherError);
    EXPECT_THROW(BasicData<OtherLibrary>::Del(List(), "a"), OtherError);
    EXPECT_THROW(BasicOverlayUtils<OtherLibrary>::ConstructOverlay(nullptr, nullptr), OtherError);
}

// In an overlay, = before a key replaces the whole value, + holds elements to append, and a number
// names an index. The key - lists deleted keys in a dictionary, or counts the elements cut from
// the end of a list. Tree keys that begin with -, = or a backslash get a backslash in front, but
// not after =, as in =-s.
TEST(DataOverlay, IsTheShorterWayToTheNewTree) {
    const Change overlays[] = {
        {"{a:1, l:[1,{b:2}]}", "{a:1, l:[1,{b:2}]}", "{}"},
        {"{k:{a:1,b:'x'}}", "{k:{a:2,b:'x'}}", "{k:{a:2}}"},
        {"{k:{a:1}}", "{k:{a:2}}", "{'=k':{a:2}}"},
        {"{a:1, b:2, c:3}", "{a:1, b:2}", "{'-':['c']}"},
        {"{l:[10,20,30,40,50]}", "{l:[10,20,30,40,99]}", "{l:{'4':99}}"},
        {"{l:[1,2,3]}", "{l:[1,2,4,5]}", "{l:[1,2,4,5]}"},
        {"{l:['abcdef','ghijkl',1,2]}", "{l:['abcdef','ghijkl']}", "{l:{'-':2}}"},
        {"{l:['abcdef','ghijkl']}", "{l:['abcdef','ghijkl',{x:1}]}", "{l:{'+':[{x:1}]}}"},
        {"{l:['abcdef',{a:1}]}", "{l:['abcdef',{a:2}]}", "{l:{'=1':{a:2}}}"},
        {"{n:1}", "{n:1.0}", "{n:1.0}"},
        {"{s:'v'}", "{s:{x:1}}", "{'=s':{x:1}}"},
        {"{'-s':'v'}", "{'-s':{x:1}}", "{'=-s':{x:1}}"},
        {"{'-s':1, '=':1}", "{'-s':2, '':1}", R"({'':1, '\-s':2, '-':['\=']})"},
        {R"({'\x':1, '-x':1})", "{}", R"({'-':['\\x','\-x']})"},
        // The overlay holds the new value or only the deletions, whichever has fewer UTF-16 units. If UTF-8 bytes were
        // counted, both cases here would have the deletions.
        {"{k:{a:'😀', b:1, c:1}}", "{k:{a:'😀'}}", "{'=k':{a:'😀'}}"},
        {"{k:{a:'😀!!', b:1, c:1}}", "{k:{a:'😀!!'}}", "{k:{'-':['b','c']}}"},
    };
    for (const auto &[from, to, expected] : overlays) {
        const Dictionary before = Plain(from).AsDictionary();
        const Dictionary overlay = OverlayUtils::ConstructOverlay(before, Plain(to).AsDictionary());
        EXPECT_EQ(JSON::Stringify(overlay), JSON::Stringify(Plain(expected))) << from << " " << to;
        // With true as the last argument the given tree stays as it was, which the next line
        // checks. Without it, as in the test below, the tree itself is changed.
        EXPECT_EQ(Value(OverlayUtils::Apply(before, overlay, true)), Plain(to)) << from << " " << to;
        EXPECT_EQ(Value(before), Plain(from));
    }
    EXPECT_THROW(OverlayUtils::ConstructOverlay(nullptr, Dictionary()), DataError);
}

// A dictionary laid over a dictionary adds to it, and over the number 5 it changes nothing. That
// is why ConstructOverlay has to write =s when a text gives way to a dictionary.
TEST(DataOverlay, LaysOneTreeOverAnother) {
    const Change overlays[] = {
        {"{d:{y:2}}", "{d:{y:2,x:1}}", "{d:{x:1}}"},
        {"{d:{y:2}}", "{d:{x:1}}", "{'=d':{x:1}}"},
        {"{d:5}", "{d:5}", "{d:{x:1}}"},
        {"{}", "{d:{x:1}}", "{d:{x:1}}"},
        {"{}", "{'=a':1}", R"({'\=a':1})"},
        {"{a:1, '-b':2, c:3}", "{c:3}", R"({'-':['a','\-b']})"},
        {"{l:[1,2,3]}", "{l:[1,2]}", "{l:{'-':2}}"},
        {"{l:[1,2,3]}", "{l:[1,2,3,4]}", "{l:{'+':[4]}}"},
        {"{l:[1,2,3]}", "{l:[1,9,3]}", "{l:{'1':9}}"},
        {"{l:[1,{y:0},3]}", "{l:[1,{y:0,x:1},{x:1}]}", "{l:{'1':{x:1}, '=2':{x:1}}}"},
    };
    for (const auto &[from, to, overlay] : overlays) {
        const Dictionary tree = Plain(from).AsDictionary();
        EXPECT_EQ(OverlayUtils::Apply(tree, Plain(overlay).AsDictionary()), tree);
        EXPECT_EQ(Value(tree), Plain(to)) << overlay;
    }
    const auto apply = [](std::string_view overlay) { OverlayUtils::Apply(TreeOf("{l:[1]}"), TreeOf(overlay)); };
    // A number reaches existing elements only. The list has one element, so index 1 is out of
    // range and a longer list needs + instead.
    EXPECT_THROW(apply("{l:{'1':2}}"), OutOfRangeError);
    EXPECT_THROW(apply("{l:{'-':2}}"), OutOfRangeError);
    EXPECT_THROW(apply("{l:{'-':-1}}"), OutOfRangeError);
    EXPECT_THROW(apply("{l:{x:2}}"), FormatError);
    EXPECT_THROW(apply("{'-':5}"), CastError);
}

}
}
