/*
 * Exercises Value, which holds one of several exact kinds, together with its List and Dictionary
 * containers and boxed native objects. Copies of a container share their contents until Clone
 * separates them, so several tests change one handle and look through another. Other tests fix the
 * iteration order of Dictionary, the errors for bad access, and what may change during a walk. The
 * helpers at the top build deep trees and count living objects, which makes recursion and object
 * lifetime testable.
 */
#include "Foundation/Value.h"

#include <gtest/gtest.h>

#include <functional>
#include <thread>
#include <vector>

namespace {

// Joins the keys in iteration order, which turns the slot order into one comparable text.
// Single-letter keys keep the result unambiguous.
std::string KeysOf(const Dictionary &dictionary) {
    std::string keys;
    for (auto [key, value] : dictionary)
        keys += key;
    return keys;
}

// Builds from the leaf outwards, with a Dictionary at even levels and a List at odd ones. An even
// count above zero therefore ends with a List outermost: for 300000 the last level is 299999.
Value Nested(int levels) {
    Value tree = "leaf";
    for (int level = 0; level < levels; ++level)
        tree = level % 2 ? Value(List{tree}) : Value(Dictionary{{"child", tree}});
    return tree;
}

// Counts how many objects of its kind live.
struct Counted {
    explicit Counted(int &alive) : alive(&alive) { ++alive; }
    Counted(const Counted &other) : alive(other.alive) { ++*alive; }
    ~Counted() { --*alive; }
    int *alive;
};

// Offer has two unrelated polymorphic bases, so a cast from one to the other has to go through the
// object's real class.
struct Named {
    virtual ~Named() = default;
    std::string name = "named";
};
struct Priced {
    virtual ~Priced() = default;
    int price = 7;
};
struct Offer : Named, Priced {};

TEST(Value, KeepsTheExactKind) {
    EXPECT_EQ(Value(int32_t(5)).Get<int32_t>(), 5);
    EXPECT_THROW(Value(int32_t(5)).Get<int64_t>(), CastError);
    EXPECT_NE(Value(int32_t(5)), Value(int64_t(5)));
    EXPECT_NE(Value(5.0), Value(5.0f));
    EXPECT_EQ(Value(-0.0), Value(0.0));
    // This is the largest 64-bit number, which would be lost if the value passed through a signed
    // integer or a double.
    EXPECT_EQ(Value(uint64_t(-1)).Get<uint64_t>(), uint64_t(-1));
    EXPECT_TRUE(Value(true).Is<bool>() && !Value(true).IsNumber());
    EXPECT_THROW(Value("5").AsList(), CastError);
    // A null Value gives a null Dictionary handle without complaint; the error comes only when
    // that handle is used.
    EXPECT_FALSE(Value().AsDictionary());
    EXPECT_THROW(Value().AsDictionary().Count(), MissingReferenceError);
}

TEST(Value, TextsOfEveryLengthAreValuesAndKeys) {
    // The explicit length 3 keeps the zero byte inside the text. With 24 and 26 letters more there
    // are 53 characters, and the suffixes taken below run from the empty text to all 53.
    const std::string all = std::string("a\0b", 3) + "cdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
    Dictionary dictionary;
    for (size_t length = 0; length <= all.size(); ++length) {
        std::string_view text = std::string_view(all).substr(all.size() - length);
        Value value(text);
        EXPECT_EQ(value.AsText(), text);
        dictionary.Add(text, value);
    }
    for (size_t length = 0; length <= all.size(); ++length) {
        std::string text = all.substr(all.size() - length);
        EXPECT_EQ(dictionary[text].AsText(), text);
        // One more character must make a different key, even where the stored text is a prefix of
        // it.
        text += '!';
        EXPECT_FALSE(dictionary.Has(text));
    }
}

TEST(Dictionary, NewKeysTakeTheSlotFreedLast) {
    // The keys start in slots 0 to 3. Removing b and then c frees slots 1 and 2, so x takes slot 2
    // and y takes slot 1. Setting a again keeps its slot, and z, with no slot left free, goes to
    // the end.
    Dictionary dictionary{{"a", 1}, {"b", 2}, {"c", 3}, {"d", 4}};
    dictionary.Remove("b");
    dictionary.Remove("c");
    dictionary.Set("x", 9);
    EXPECT_EQ(KeysOf(dictionary), "axd");
    dictionary.Set("y", 8);
    dictionary.Set("a", 0);
    dictionary.Set("z", 7);
    EXPECT_EQ(KeysOf(dictionary), "ayxdz");

    dictionary.Remove("y");
    // The clone does not take over the slot that y left: e lands at the end. In the source, the
    // next new key would go into that gap.
    Dictionary clone = Value(dictionary).Clone().AsDictionary();
    clone.Set("e", 1);
    EXPECT_EQ(KeysOf(clone), "axdze");
}

TEST(Dictionary, FindsEveryKeyThroughGrowthAndRemovals) {
    Dictionary dictionary;
    // Holds the step last stored under each key, or -1 for an absent key. Steps are never
    // negative, so the two cannot be confused.
    std::vector<int> expected(3000, -1);
    auto keyOf = [](int index) { return (index % 3 ? "k" : "a key beyond the short ones ") + std::to_string(index); };
    for (int step = 0; step < 20000; ++step) {
        // 7919 has no common factor with 3000, so any 3000 steps in a row visit each index once,
        // in scattered order.
        int index = int(step * 7919LL % 3000);
        if (step % 3 == 0) {
            EXPECT_EQ(dictionary.Remove(keyOf(index)), expected[index] >= 0);
            expected[index] = -1;
        } else
            dictionary.Set(keyOf(index), expected[index] = step);
    }
    Dictionary clone = Value(dictionary).Clone().AsDictionary();
    size_t count = 0;
    for (int index = 0; index < 3000; ++index) {
        Value *found = dictionary.Find(keyOf(index));
        ASSERT_EQ(found ? found->Get<int>() : -1, expected[index]);
        ASSERT_EQ(clone.Has(keyOf(index)), found != nullptr);
        count += found != nullptr;
    }
    EXPECT_EQ(dictionary.Count(), count);
    EXPECT_EQ(Value(dictionary), Value(clone));
}

TEST(Dictionary, MissingAndDuplicateKeysThrow) {
    Dictionary dictionary{{"a", 1}};
    // Unlike std::map, the index operator does not insert a missing key.
    EXPECT_THROW(dictionary["b"], MissingKeyError);
    EXPECT_THROW(dictionary.Add("a", 2), DuplicateKeyError);
    EXPECT_THROW((Dictionary{{"a", 1}, {"a", 2}}), DuplicateKeyError);
    EXPECT_EQ(dictionary["a"], Value(1));
}

TEST(List, ItemsMoveWithInsertingAndRemoving) {
    List list{1, "two", 3};
    // The inserted item comes from the list itself, so its value must survive the shifting. The
    // list becomes 1, 3, "two", 3; index 4 then equals the count and appends.
    list.Insert(1, list[2]);
    list.Insert(4, "end");
    list.RemoveAt(0);
    EXPECT_EQ(Value(list), Value(List{3, "two", 3, "end"}));
    list.Resize(1);
    // Growing again yields nulls, not the items cut off before.
    list.Resize(3);
    EXPECT_EQ(Value(list), Value(List{3, nullptr, nullptr}));
    EXPECT_THROW(list[3], OutOfRangeError);
    EXPECT_THROW(list.Insert(4, 0), OutOfRangeError);
    EXPECT_THROW(list.RemoveAt(3), OutOfRangeError);
}

TEST(Containers, AreSharedUntilCloned) {
    Value tree = Dictionary{{"list", List{1}}};
    Value shared = tree;
    Value clone = tree.Clone();
    // The change goes two containers deep, which shows that Clone copies nested containers and not
    // just the outer one.
    tree.AsDictionary()["list"].AsList().Add(2);
    EXPECT_EQ(shared.AsDictionary()["list"].AsList().Count(), 2u);
    EXPECT_EQ(clone, Value(Dictionary{{"list", List{1}}}));
    EXPECT_NE(clone, tree);
}

TEST(Containers, ThrowWhenChangedWhileWalked) {
    auto walkList = [](auto change) {
        List list{1, 2};
        for ([[maybe_unused]] const Value &item : list)
            change(list);
    };
    // A const handle can still change the list, because const covers the handle and not the shared
    // contents. The error may come from the change itself or from the next step of the walk.
    EXPECT_THROW(walkList([](const List &list) { list.Add(3); }), InvalidOperationError);
    EXPECT_THROW(walkList([](const List &list) { list.RemoveAt(0); }), InvalidOperationError);
    EXPECT_THROW(walkList([](const List &list) { list.Clear(); }), InvalidOperationError);

    auto walkDictionary = [](auto change) {
        Dictionary dictionary{{"a", 1}, {"b", 2}};
        for ([[maybe_unused]] auto entry : dictionary)
            change(dictionary);
    };
    EXPECT_THROW(walkDictionary([](const Dictionary &dictionary) { dictionary.Set("c", 3); }), InvalidOperationError);
    EXPECT_THROW(walkDictionary([](const Dictionary &dictionary) { dictionary.Remove("a"); }), InvalidOperationError);
    EXPECT_THROW(walkDictionary([](const Dictionary &dictionary) { dictionary.Clear(); }), InvalidOperationError);
}

TEST(Containers, ValuesMayBeReplacedAndTheContainerLetGoWhileWalked) {
    List list{1, 2};
    Dictionary dictionary{{"a", 1}, {"b", 2}};
    for (auto [key, value] : dictionary)
        dictionary.Set(key, list);
    for (Value &item : list) {
        item = "replaced";
        // The dictionary's values still hold the list's contents, and the walk must go on to the
        // second item although its own handle is now null.
        list = nullptr;
    }
    EXPECT_EQ(dictionary["b"], Value(List{"replaced", "replaced"}));
}

TEST(Containers, DeepTreesAreFreedClonedAndComparedWithoutRecursion) {
    // Deeper than a recursion could go on any stack.
    Value tree = Nested(300'000);
    Value clone = tree.Clone();
    EXPECT_EQ(tree, clone);
    // Frees the whole tree at once while the clone must stay intact.
    tree = nullptr;
    EXPECT_TRUE(clone.IsList());
}

TEST(Containers, CloneMayLiveOnAnotherThread) {
    const std::string text = "a text that both trees hold";
    Value tree = Dictionary{{text, List{text, Value::Box(text)}}};
    // The capture is cloned on this thread before the other one starts. Afterwards both threads
    // clone and drop trees at the same time, so anything the two trees still share has to tolerate
    // that.
    std::thread other([clone = tree.Clone()]() mutable {
        for (int round = 0; round < 10000; ++round)
            clone = clone.Clone();
    });
    for (int round = 0; round < 10000; ++round)
        tree = tree.Clone();
    other.join();
    EXPECT_EQ(tree.AsDictionary()[text].AsList()[0].AsText(), text);
}

TEST(Box, ReadsBackAsItsOwnType) {
    int alive = 0;
    {
        Value box = Value::Box(Counted(alive));
        Value clone = List{box}.Count() ? Value(List{box}).Clone() : Value();
        // The temporary is gone and the clone refers to the same boxed object, so one instance
        // remains. Cloning a container does not copy what is in a box.
        EXPECT_EQ(alive, 1);
        EXPECT_EQ(box.Unbox<Counted>()->alive, &alive);
        EXPECT_EQ(box.Unbox<int>(), nullptr);
        EXPECT_EQ(clone.AsList()[0], box);
    }
    EXPECT_EQ(alive, 0);
    EXPECT_TRUE(Value::Box(std::function<void()>()).IsNull());
}

TEST(Box, SharedObjectsReadBackAsAnyBaseOfTheirClass) {
    auto offer = std::make_shared<Offer>();
    // Boxed through a pointer to one base, yet readable as the full class and as the other base:
    // the object's real class counts, not the pointer's type.
    Value box = Value::Box(std::shared_ptr<Named>(offer));
    EXPECT_EQ(box.UnboxShared<Named>(), offer);
    EXPECT_EQ(box.UnboxShared<Offer>(), offer);
    EXPECT_EQ(box.UnboxShared<Priced>(), offer);
    EXPECT_EQ(box.UnboxShared<const Priced>()->price, 7);
    EXPECT_EQ(box.UnboxShared<Counted>(), nullptr);
    EXPECT_EQ(box.BoxedType(), typeid(Offer));
    // Boxes are equal when they hold the same object; a second Offer with equal contents differs.
    EXPECT_EQ(box, Value::Box(offer));
    EXPECT_NE(box, Value::Box(std::make_shared<Offer>()));

    Value readOnly = Value::Box(std::shared_ptr<const Offer>(offer));
    // Constness is kept in the box, so a read without const gives null.
    EXPECT_EQ(readOnly.UnboxShared<Named>(), nullptr);
    EXPECT_EQ(readOnly.UnboxShared<const Named>(), offer);
}

}
