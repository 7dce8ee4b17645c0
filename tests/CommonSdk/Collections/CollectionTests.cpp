/*
 * Checks collections that share, watch, store or gather values. Views show their owner's data, and
 * tracked collections pass changes up to the one that holds them. Storage dictionaries and queues
 * keep their entries in files, so a second object from the same factory finds them. The
 * accumulator merges the answers of providers and lets validators report on the result. Trouble
 * that must not stop the caller is checked through the logged lines.
 */
#include "CommonSdk/Collections/ChangeTracking.h"
#include "CommonSdk/Collections/DictionaryAccumulator.h"
#include "CommonSdk/Collections/StorageQueue.h"
#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/LoggedLines.h"
#include "CommonSdk/SteppedExecutor.h"
#include "Foundation/Files.h"

#include <gmock/gmock.h>

namespace Kelvane::CommonSdk {

using testing::ElementsAre;
using testing::Pair;
using testing::StartsWith;

namespace {

using Words = ChangeTrackingList<std::string>;
using WordsByKey = ChangeTrackingDictionary<std::string, std::shared_ptr<Words>>;
using LevelsByKey = std::map<std::string, LogLevel>;

struct Shelf {
    static void Describe(TypeDescription<Shelf> type) {
        type.Field<&Shelf::words>("words").Field<&Shelf::levels>("levels");
    }
    std::shared_ptr<WordsByKey> words;
    ReadOnlyDictionary<LevelsByKey> levels;
};

class StorageDictionaries : public testing::Test {
protected:
    LoggedLines logged;
    // Must stand before factory, which is made from it.
    const std::filesystem::path root = testing::TempDir() + ToText(Uuid::Random());
    FileSystemStorageDictionaryFactory factory{root};
};

class Accumulating : public testing::Test {
protected:
    SteppedExecutor stepped;
    LoggedLines logged;
    // Warn is the level for errors that name none themselves.
    DictionaryAccumulator accumulator{stepped.executor,
                                      std::make_shared<DictionaryAccumulatorValidationLogger>("Test", LogLevel::Warn)};
};

}

TEST(Collections, ViewsShowWhatTheirOwnerChanges) {
    const auto levels = std::make_shared<LevelsByKey>();
    // Shares the map instead of copying it, so the assignment below shows in the view.
    const ReadOnlyDictionary<LevelsByKey> view(levels);
    *levels = {{"a", LogLevel::Info}, {"b", LogLevel::Warn}};
    EXPECT_EQ(view.ToString(), "{a:Info,b:Warn}");
    EXPECT_THROW(view["c"], MissingKeyError);

    const auto set = std::make_shared<std::unordered_set<int>>();
    ReadOnlyHashSet<int> setView(set);
    set->insert(7);
    EXPECT_FALSE(setView.Add(7));
    EXPECT_EQ(setView.ToString(), "{7}");
}

TEST(Collections, AreCopiedOnlyWhereTheyFit) {
    std::vector<std::pair<std::string, Value>> pairs(3);
    const ReadOnlyDictionary<> view(Dictionary{{"b", 1}, {"a", 2}});
    // Two entries need two places: from 2 on only one of the three is left, and 4 is beyond the
    // end.
    EXPECT_THROW(view.CopyTo(pairs, 2), OutOfRangeError);
    EXPECT_THROW(view.CopyTo(pairs, 4), OutOfRangeError);
    ChangeTrackingDictionary<std::string, Value> tracked;
    tracked.Add("c", 3);
    tracked.CopyTo(std::span(pairs), 0);
    view.CopyTo(pairs, 1);
    EXPECT_THAT(pairs, ElementsAre(Pair("c", Value(3)), Pair("b", Value(1)), Pair("a", Value(2))));
}

TEST(Collections, ChangesReachTheRootUntilTheirPlaceIsRemoved) {
    const auto first = std::make_shared<Words>(), second = std::make_shared<Words>();
    WordsByKey root(std::make_shared<WordsByKey::Plain>(WordsByKey::Plain{{"a", first}}));
    int raised = 0;
    // Adds 1 only if the sender is the root, so an event passed up with the inner list as its
    // sender would not count.
    root.Changed.Add([&](IChangedEvent &sender) { raised += &sender == &root; });

    // Each step stands with the number of events it must raise at the root. A list reports even
    // the removal of a missing word, but the dictionary does not, and a call that throws raises
    // nothing. A list held under two keys reports once for each: second raises 2 under b and c,
    // then 1 after b is removed. After Clear the lists are no longer tied to the root.
    const std::pair<std::function<void()>, int> steps[] = {
        {[&] { first->Add("x"); }, 1},
        {[&] { first->Remove("missing"); }, 1},
        {[&] { EXPECT_THROW(first->RemoveAt(1), OutOfRangeError); }, 0},
        {[&] { EXPECT_THROW(root.Add("a", second), DuplicateKeyError); }, 0},
        {[&] { root.Add("b", second), root.Set("c", second); }, 2},
        {[&] { second->Insert(0, "held twice"); }, 2},
        {[&] { root.Remove("b"), root.Remove("missing"); }, 1},
        {[&] { second->Set(0, "held once"); }, 1},
        {[&] { root.Clear(); }, 1},
        {[&] { first->Clear(), second->Clear(); }, 0},
    };
    for (const auto &step : steps) {
        step.first();
        EXPECT_EQ(std::exchange(raised, 0), step.second) << "Step " << &step - steps;
    }
}

TEST(Collections, WrappersStandInJsonAsWhatTheyWrap) {
    // The single text z is read as a list of one, and null stays null. The lists are tied to their
    // dictionary at once, as the event below shows.
    const Shelf shelf = FromJson<Shelf>(R"({"words":{"a":["x","y"],"b":"z","c":null},"levels":{"a":2}})");
    int raised = 0;
    shelf.words->Changed.Add([&](IChangedEvent &) { ++raised; });
    (*shelf.words)["a"]->Remove("x");
    EXPECT_EQ(raised, 1);
    EXPECT_EQ(ToJson(shelf, AdvancedFormatting::None, {.namesEnums = true}),
              R"({"words":{"a":["y"],"b":["z"],"c":null},"levels":{"a":"Info"}})");
    EXPECT_THROW(FromJson<Shelf>(R"({"words":"a"})"), FormatError);
}

TEST_F(StorageDictionaries, EveryChangeReachesTheDiskAtOnce) {
    const auto store = factory.Create("???");
    store->Set("???", "one");
    store->Add("b", "two");
    store->Add("c", "three");
    EXPECT_THROW(store->Add("b", "other"), DuplicateKeyError);
    // Removes only if the value matches too, and b holds "two".
    EXPECT_FALSE(store->Remove("b", "other"));
    store->Set("c", std::nullopt);
    // The dictionary names the folder and the key names the file, both encoded, since not every
    // file system allows question marks.
    EXPECT_EQ(ReadFile(root / "Pz8_" / "Pz8_"), "one");
    EXPECT_THAT(factory.Create("???")->Entries(), ElementsAre(Pair("???", "one"), Pair("b", "two")));

    store->Clear();
    // A cleared dictionary still exists, until Delete gets its name.
    EXPECT_EQ(factory.Create("???")->Count(), 0u);
    factory.Delete("");
    EXPECT_TRUE(factory.Exists("???"));
    factory.Delete("???");
    EXPECT_FALSE(factory.Exists("???"));
}

TEST_F(StorageDictionaries, TroubleWithTheDiskIsOnlyLogged) {
    // Opening a reads the folder YQ==. This file name is no valid key, so the file is reported and
    // deleted, while .b64url is left alone.
    WriteFile(root / "YQ==" / "no base64", "");
    WriteFile(root / "YQ==" / ".b64url", "");
    const auto store = factory.Create("a");
    // Longer than common file systems allow for a name, so the write fails, but the entry stays in
    // memory.
    const std::string tooLong(300, 'k');
    store->Set(tooLong, "kept");
    factory.Delete("b");

    EXPECT_THAT(store->Entries(), ElementsAre(Pair(tooLong, "kept")));
    EXPECT_FALSE(std::filesystem::exists(root / "YQ==" / "no base64"));
    EXPECT_TRUE(std::filesystem::exists(root / "YQ==" / ".b64url"));
    EXPECT_THAT(logged.Take(),
                ElementsAre(StartsWith("Error: Bad key in filesystem: "), StartsWith("Error: Cannot write"),
                            StartsWith("Error: Could not delete FileStorageDictionary b: ")));
}

TEST_F(StorageDictionaries, QueuesOutliveTheirCache) {
    StorageQueueCache before(factory);
    for (const int32_t number : {1, 2})
        before.Get<int32_t>("numbers")->Enqueue(number);
    before.Get<std::string>("words")->Enqueue("x");
    before.Get<std::string>("words")->Clear();
    // The name already belongs to a queue of numbers, so asking for another type gives nothing.
    EXPECT_FALSE(before.Get<std::string>("numbers"));
    // A queue is one entry with a JSON array; the emptied queue of words leaves none.
    EXPECT_THAT(factory.Create("Kelvane.CommonSdk.Collections.StorageQueueCache")->Entries(),
                ElementsAre(Pair("numbers", "[1,2]")));

    const auto queue = StorageQueueCache(factory).Get<int32_t>("numbers");
    // Braces keep the calls in order: Peek leaves 1 in place, and the last Dequeue finds the queue
    // empty and gives 0.
    EXPECT_THAT((std::array{queue->Peek(), queue->Dequeue(), queue->Dequeue(), queue->Dequeue()}),
                ElementsAre(1, 1, 2, 0));
}

TEST_F(Accumulating, TheLaterAnswerWinsAndCarelessProvidersAreSkipped) {
    // Added first but answers last, so its 2 for a replaces the 1 from quick.
    const auto slow = stepped->CreateSettableFuture<ReadOnlyDictionary<>>();
    const DictionaryAccumulatorProvider quick = [] { return Dictionary{{"a", 1}, {"b", 1}}; };
    accumulator.AddProvider([&] { return slow; });
    accumulator.AddProvider(quick);
    // Adding the same provider twice counts once; otherwise b would be reported as a repeated key
    // too.
    accumulator.AddProvider(quick);
    accumulator.AddProvider([]() -> Dictionary { throw Error("careless"); });
    accumulator.AddProvider([] { return std::optional(std::pair<std::string, Value>("c", 3)); });

    const auto future = accumulator.AccumulateFuture(true);
    slow->SetValue(Dictionary{{"a", 2}});
    EXPECT_EQ(future->Get(0).ToString(), "{a:2,b:1,c:3}");
    EXPECT_THAT(logged.Take(), ElementsAre("Error: Problem executing provider: careless",
                                           "Error: Multiple DictionaryAccumulatorProviders returned key `a`!"));
    accumulator.RemoveProvider(quick);
    // With false the earlier future comes back, although a provider has gone since; with true the
    // remaining ones are asked again.
    EXPECT_EQ(accumulator.AccumulateFuture(false), future);
    EXPECT_EQ(accumulator.Accumulate(true).ToString(), "{a:2,c:3}");

    // A provider that throws is skipped, but one whose future fails makes the whole call fail.
    accumulator.AddProvider(
        [&] { return FailedFuture<ReadOnlyDictionary<>>(*stepped, std::make_exception_ptr(Error("gone"))); });
    EXPECT_THROW(accumulator.Accumulate(true), FutureCollectorException<ReadOnlyDictionary<>>);
}

TEST_F(Accumulating, ValidatorsOnlyReport) {
    accumulator.AddProvider([] { return Dictionary{{"a", 1}, {"b", 2}}; });
    accumulator.AddKeyValidator("a", [](std::string_view, const Value &) { return "too small"; });
    accumulator.AddKeyValidator("b", [](std::string_view, const Value &) -> std::string { throw Error("careless"); });
    // k brings its own level and the others take Warn. The last error has no message, so it is
    // counted but not logged.
    accumulator.AddDictionaryValidator([](const ReadOnlyDictionary<> &) {
        return DictionaryAccumulatorErrors{
            {"k", {}, "missing", LogLevel::Error}, {{}, "v", "odd"}, {{}, {}, "wrong"}, {"silent"}};
    });
    EXPECT_EQ(accumulator.Accumulate(true).Count(), 2u);
    // One from the validator of a and four from the dictionary validator. The exception from the
    // validator of b is logged but not counted.
    EXPECT_EQ(accumulator.ValidationErrors().size(), 5u);
    EXPECT_THAT(logged.Take(),
                ElementsAre("Error: Validation failed for key 'b', value '2': careless",
                            "Warn: Test:Validation error for key 'a', value '1': too small",
                            "Error: Test:Validation error for key 'k': missing",
                            "Warn: Test:Validation error for value 'v': odd", "Warn: Test:Validation error: wrong"));
}

}
