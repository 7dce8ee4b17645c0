/*
 * Writes small JSON files into a temporary folder, loads them as described classes and checks the
 * instances, the hooks they ran and the problems that were reported. Village and Harbour are the
 * assets; their hooks append to one global list, which shows the order in which assets become
 * ready. The fixture's loader collects problems as texts, so a test can compare them in full.
 * Later tests cover gathered lists, links between folders, fresh loaders over changed files,
 * unloading by folder, and loading in steps that is interrupted by direct loads.
 */
#include "Foundation/AssetLoader.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>
#include <thread>

// This class is defined in TypesTests.cpp. Here it is only declared, to test fields that refer to such a class.
class DistantView;
// Reads the field on behalf of this file, where DistantView stays an incomplete type.
int BrightnessOf(const Ref<DistantView> &view);

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Shared by all tests of the file and not emptied by the fixture, so a test that compares the
// whole list has to clear it first.
std::vector<std::string> hooks;

class Village : public DataAsset {
public:
    static void Describe(TypeDescription<Village> type) {
        type.Base<DataAsset>()
            .Fields<&Village::size, &Village::neighbours, &Village::picture, &Village::view, &Village::crafts>();
    }
    void OnLoaded() override { hooks.push_back("loaded " + Name()); }
    void OnEnabled() override { hooks.push_back("enabled " + Name()); }
    void OnDestroyed() override { hooks.push_back("destroyed " + Name()); }

    // The default shows up wherever a file gives no size, so a 7 in an expectation means "not set
    // by the file".
    int size = 7;
    std::vector<Ref<Village>> neighbours;
    // Holds an identifier without loading it: the first test names a picture that has no file, and
    // no problem is reported.
    WeakReference picture;
    Ref<DistantView> view;
    // Types are written by name, in full or short. A name that can't be resolved leaves a null in
    // its place, so the other entries keep their index.
    std::vector<const Type *> crafts;
    // Left out of Describe on purpose of the copying test: a field that isn't described stays at
    // its default in a copy.
    int visitors = 0;
};
DESCRIBED_TYPE(Village, "Tests.Village")

class Harbour : public Village {
public:
    // Naming the base is enough to take over its fields; the files of harbours set neighbours
    // without a further description here.
    static void Describe(TypeDescription<Harbour> type) { type.Base<Village>(); }
};
DESCRIBED_TYPE(Harbour, "Tests.Harbour")

class Loader : public AssetLoader {
public:
    using AssetLoader::AssetLoader;
    // Collecting the problems keeps their order, which the tests compare too.
    void Report(const std::string &problem) override { problems.push_back(problem); }
    std::vector<std::string> problems;
};

class AssetTest : public testing::Test {
protected:
    // All tests use the same folder, so what one leaves behind would be found by the next.
    ~AssetTest() override { std::filesystem::remove_all(folder); }

    // The name may contain slashes, and missing folders are made. An existing file is replaced.
    // The stream is a temporary that closes at the end of its statement, so the text is complete
    // on disk before the test goes on.
    void Write(const std::string &name, std::string_view text) {
        const std::filesystem::path path = folder / (name + ".json");
        std::filesystem::create_directories(path.parent_path());
        std::ofstream(path) << text;
    }

    // Has to stay above the loader, which is initialized from it.
    const std::filesystem::path folder = testing::TempDir() + "FoundationAssets";
    Loader loader{folder};
};

TEST_F(AssetTest, ReferencesInCirclesLeadToTheOneLiveInstance) {
    // The mill and the quay refer to each other, and the quay also refers to a part inside the
    // mill's file. A name that begins with # means a part of the same file.
    Write("places/mill", R"({"type": "Tests.Village", "name": "Mill", "size": 3, "neighbours": ["places/quay", "#pond"],
                             "picture": "pictures/mill#wide", "#pond": {"type": "Tests.Village"}})");
    Write("places/quay", R"({"type": "Tests.Harbour", "neighbours": ["places/mill", null, "places/mill#pond"]})");
    hooks.clear();
    const Ref<Village> mill = loader.Load<Village>("places/mill");
    ASSERT_TRUE(mill);
    EXPECT_THAT(loader.problems, IsEmpty());
    // What an asset refers to is finished first: quay, then pond, then the mill itself. The quay
    // can be finished although its mill isn't, since the circle is closed with the instance that
    // already exists. Names come from the file or the part unless the file sets one, as "Mill"
    // does.
    EXPECT_THAT(hooks, ElementsAre("loaded quay", "enabled quay", "loaded pond", "enabled pond", "loaded Mill",
                                   "enabled Mill"));

    const Ref<Village> quay = mill->neighbours[0], pond = mill->neighbours[1];
    EXPECT_EQ(quay->neighbours, (std::vector<Ref<Village>>{mill, nullptr, pond}));
    EXPECT_EQ(quay->size, 7) << "what a file leaves out keeps the default of the class";
    // Asking again, even for the derived class, leads to the same instance and not to a second
    // one.
    EXPECT_EQ(loader.Load<Harbour>("places/quay"), quay);
    EXPECT_EQ(loader.Load<Village>(WeakReference("places/mill", "pond")), pond);
    EXPECT_EQ(mill->picture, WeakReference("pictures/mill", "wide"));
    EXPECT_EQ(pond->Identifier(), "places/mill#pond");

    mill->visitors = 4;
    // The copy is shallow: it is an instance of its own but shares its neighbours with the
    // original.
    const Owned<Village> copy = CopyOf(*mill);
    EXPECT_EQ(copy->visitors, 0);
    EXPECT_EQ(copy->neighbours, mill->neighbours);
    EXPECT_NE(copy->InstanceId(), mill->InstanceId());
    EXPECT_EQ(hooks.back(), "enabled Mill");

    // The quay is written as a reference to its own file and therefore stays the same instance.
    // The pond belongs to the mill's file, so it is written along and becomes a new part of the
    // new file.
    Write("places/again", Json::Stringify(loader.Write(*mill)));
    const Ref<Village> again = loader.Load<Village>("places/again");
    EXPECT_EQ(again->neighbours[0], quay);
    EXPECT_EQ(again->neighbours[1]->Identifier(), "places/again#pond");
    EXPECT_EQ(again->size, 3);
    EXPECT_THAT(loader.problems, IsEmpty());
}

TEST_F(AssetTest, AClassKnownByDeclarationCanBeReferredTo) {
    Write("view", R"({"type": "Tests.DistantView", "brightness": 6})");
    Write("mill", R"({"type": "Tests.Village", "view": "view"})");
    EXPECT_EQ(BrightnessOf(loader.Load<Village>("mill")->view), 6);
    // The mill exists but is no DistantView. The field stays empty, and the problem names the file
    // that holds the reference, not the one it leads to.
    Write("quay", R"({"type": "Tests.Village", "view": "mill"})");
    EXPECT_FALSE(loader.Load<Village>("quay")->view);
    EXPECT_THAT(loader.problems, ElementsAre(testing::StartsWith("quay.json:1: view: ")));
}

TEST_F(AssetTest, EveryFaultIsReportedOnceWithFileLineAndField) {
    Write("broken", "{\n  \"type\": \"Tests.Village\",\n  \"size\": }");
    Write("typeless", "{\"size\": 1}");
    Write("list", "[1]");
    Write("odd", R"({"type": "Tests.Village",
        "size": "big",
        "neighbours": ["broken",
            "missing", "broken", "../odd", {"size": 3}, "#other"],
        "sise": 3, "crafts": ["Harbour", "Tests.Harbuor", ""],
        "#part": {"type": "Tests.Village", "size": []},
        "#other": {"type": "Tests.Vilage"}
    })");
    const Ref<Village> odd = loader.Load<Village>("odd");
    ASSERT_TRUE(odd);
    using testing::StartsWith;
    // Parts are reported before the fields of the asset around them. The second "broken" and the
    // reference to #other add nothing, because their faults have been reported already. The fault
    // inside broken.json is reported with that file's own line, 3, and the empty craft passes as
    // none.
    EXPECT_THAT(loader.problems, ElementsAre(StartsWith("odd.json:7: #other.type: There is no class"),
                                             StartsWith("odd.json:6: #part.size: "), StartsWith("odd.json:2: size: "),
                                             "broken.json:3: Expected a value",
                                             "odd.json:4: neighbours[1]: There is no Village \"missing\"",
                                             StartsWith("odd.json:4: neighbours[3]: "),
                                             StartsWith("odd.json:4: neighbours[4]: Expected the name of a Village"),
                                             StartsWith("odd.json:5: sise: "),
                                             "odd.json:5: crafts[1]: There is no class \"Tests.Harbuor\"; did you mean "
                                             "\"Tests.Harbour\"?"));
    EXPECT_THAT(odd->neighbours, testing::Each(Ref<Village>()));
    EXPECT_THAT(odd->crafts, ElementsAre(&Type::Of<Harbour>(), nullptr, nullptr));

    // An identifier that can't be loaded, with the beginning of the one problem expected for it.
    struct Case {
        const char *identifier;
        const char *problem;
    };
    // The last three lead out of the folder or nowhere, and are reported as if there were no such
    // asset.
    const Case cases[] = {
        {"typeless", "typeless.json:1: "},
        {"list", "list.json:1: "},
        {"missing", "There is no Village \"missing\""},
        {"/etc/hosts", "There is no "},
        {"../secret", "There is no "},
        {"", "There is no "},
    };
    for (const Case &each : cases) {
        // "missing" was reported while odd was loading, yet asking for it directly has to report
        // it again.
        loader.problems.clear();
        EXPECT_FALSE(loader.Load<Village>(each.identifier));
        EXPECT_THAT(loader.problems, ElementsAre(StartsWith(each.problem))) << each.identifier;
    }

    // The same loader has failed on this file before, so a failure must not be remembered as the
    // final result.
    Write("broken", R"({"type": "Tests.Village"})");
    EXPECT_TRUE(loader.Load<Village>("broken")) << "a mended file loads";
    loader.problems.clear();
    // The asset is loaded by now, but a request for a class it doesn't belong to gives none and a
    // problem.
    EXPECT_FALSE(loader.Load<Harbour>("broken"));
    EXPECT_THAT(loader.problems, ElementsAre("\"broken\" is a Tests.Village, not a Tests.Harbour"));
}

TEST_F(AssetTest, ListsAreGatheredFromAllFoldersByOrderAndPath) {
    // The gathered entries take the place of the object that asks for them, between #first and
    // #last. Nothing matches "none", which adds no entry and is no fault.
    Write("map",
          R"({"type": "Village", "neighbours": ["#first", {"gather": "lists/places"}, {"gather": "none"}, "#last"],
                     "#first": {"type": "Village"}, "#last": {"type": "Village"}})");
    // Its #last is the part in this file, not the one in the map.
    Write("a/lists/places", R"({"type": "ListPart", "order": 1, "entries": ["#last"], "#last": {"type": "Village"}})");
    Write("b/lists/places", R"({"type": "ListPart", "entries": ["b/mill", "b/mill#pond"]})");
    Write("b/mill", R"({"type": "Village", "#pond": {"type": "Village"}})");
    Write("c/deep/lists/places", R"({"type": "ListPart", "entries": ["#own"], "#own": {"type": "Village"}})");
    Write("d/lists/places", R"({"type": "ListPart", "order": -1, "needs": "Tests.Village", "entries": ["map"]})");
    // There is no class Tests.Castle, so the whole list is skipped, and even its dangling #castle
    // goes unreported.
    Write("e/lists/places", R"({"type": "ListPart", "needs": "Tests.Castle", "entries": ["#castle"]})");

    std::vector<std::string> found;
    for (const Ref<Village> &place : loader.Load<Village>("map")->neighbours)
        found.push_back(place->Identifier());
    // Lists come by order, then by path: d with -1, then b and c with the default, then a with 1.
    // Going by path alone would put a first.
    EXPECT_THAT(found, ElementsAre("map#first", "map", "b/mill", "b/mill#pond", "c/deep/lists/places#own",
                                   "a/lists/places#last", "map#last"));
    EXPECT_THAT(loader.problems, IsEmpty());
}

TEST_F(AssetTest, FaultsInGatheredListsAreReportedWhereTheyWereWritten) {
    Write("map", "{\"type\": \"Village\", \"neighbours\": [{\"gather\": \"places\"},\n\"lost\",\n\"map\"]}");
    Write("a/places", "{\n\"entries\": [}");
    Write("b/places", "{\"entries\": [\"map\"],\n\"oder\": 1}");
    Write("c/places", "[]");
    Write("d/places", "{\"entries\": [\"map\",\n\n\"gone\"]}");

    using testing::MatchesRegex;
    EXPECT_EQ(loader.Load<Village>("map")->neighbours.size(), 4u);
    // The gathered files are reported first, by path, and then the map's own entry. Leaving out
    // "type" is no fault in a list: b and d lack it and are reported for something else.
    EXPECT_THAT(loader.problems,
                ElementsAre(MatchesRegex("a/places.json:2: .*"), MatchesRegex("b/places.json:2: oder: .*"),
                            MatchesRegex("c/places.json:1: .*"), MatchesRegex("d/places.json:3: .*gone.*"),
                            MatchesRegex("map.json:2: .*lost.*")));
}

TEST_F(AssetTest, LinkedFoldersBelongToTheContentButACircleEnds) {
    Write("places/mill", R"({"type": "Tests.Village"})");
    // A relative target counts from the folder that holds the link, so this one leads to places,
    // and the next one from places back to the root, which closes the circle.
    std::filesystem::create_directory_symlink("places", folder / "linked");
    std::filesystem::create_directory_symlink("..", folder / "places/up");
    // The text isn't JSON, but the leading dot keeps the file out of the list.
    Write("places/._mill", "what a desktop has left there");
    EXPECT_THAT(loader.Identifiers(), ElementsAre("linked/mill", "places/mill"));
    EXPECT_THAT(loader.Identifiers("linked"), ElementsAre("linked/mill"));
}

TEST_F(AssetTest, TheNextLoaderFindsFilesWhereTheyAreNow) {
    Write("fair/shops", "{}");
    Write("port/ships", "{}");
    EXPECT_THAT(Loader(folder).FoldersWith("shops.json"), ElementsAre("fair"));
    // The two files change places, so both folders still hold one file each, and moving leaves the
    // modification times alone. A loader that went by either would miss the change.
    std::filesystem::rename(folder / "fair/shops.json", folder / "port/shops.json");
    std::filesystem::rename(folder / "port/ships.json", folder / "fair/ships.json");
    EXPECT_THAT(Loader(folder).FoldersWith("shops.json"), ElementsAre("port"));
}

TEST_F(AssetTest, TheNextLoaderReadsWhatTheFilesSayNow) {
    Write("lane", R"({"type": "Tests.Village", "neighbours": [{"gather": "lists/places"}]})");
    Write("a/lists/places",
          R"({"type": "ListPart", "entries": ["square", "#shop"], "#shop": {"type": "Tests.Village"}})");
    Write("square", R"({"type": "Tests.Village", "size": 3})");
    const auto sizes = [&] {
        // Waits, since files that have just been written aren't cached yet.
        std::this_thread::sleep_for(std::chrono::milliseconds(120));
        Loader next(folder);
        std::vector<int> found;
        // Setting the size to 100 after reading it spoils this instance. If a later loader took
        // over anything from it, 100 would turn up instead of 3 or 7.
        for (const Ref<Village> &neighbour : next.Load<Village>("lane")->neighbours)
            found.push_back(std::exchange(neighbour->size, 100));
        return found;
    };
    // The first round may fill the cache and the second may use it; both must give the same sizes.
    for (int i = 0; i < 2; ++i)
        EXPECT_THAT(sizes(), ElementsAre(3, 7));
    // Changes one known file and adds a list in a new folder. The sizes become 4 for the square, 7
    // for the shop and 7 for the new quay.
    Write("square", R"({"type": "Tests.Village", "size": 4})");
    Write("b/lists/places", R"({"type": "ListPart", "entries": ["#quay"], "#quay": {"type": "Tests.Harbour"}})");
    EXPECT_THAT(sizes(), ElementsAre(4, 7, 7));
}

TEST_F(AssetTest, BundlesLoadByTypeAndUnloadTogether) {
    Write("places/b/quay", R"({"type": "Tests.Harbour"})");
    Write("places/a", R"({"type": "Tests.Village", "neighbours": ["places/b/quay"]})");
    // The folder's name begins with "places" but is another bundle, so unloading places must leave
    // it alone.
    Write("placesToo/x", R"({"type": "Tests.Harbour"})");
    EXPECT_TRUE(loader.HasBundle("places"));
    EXPECT_FALSE(loader.HasBundle("places/a"));
    EXPECT_FALSE(loader.HasBundle(".."));
    EXPECT_THAT(loader.LoadAll<Village>("nowhere"), IsEmpty());

    const Ref<Harbour> other = loader.Load<Harbour>("placesToo/x");
    const std::vector<Ref<Harbour>> harbours = loader.LoadAll<Harbour>("places");
    ASSERT_EQ(harbours.size(), 1u);
    const std::vector<Ref<Village>> places = loader.LoadAll<Village>("places");
    ASSERT_EQ(places.size(), 2u);
    // Holds when a comes first: places[1] is then the quay, which has no neighbours, and a must
    // refer to that very harbour. In the other order the quay's empty list would be compared with
    // both places and fail.
    EXPECT_EQ(places[0]->neighbours, places[1]->neighbours.empty() ? (std::vector<Ref<Village>>{harbours[0]}) : places);

    hooks.clear();
    // References that are still held read as none from here on, before FreeUnloaded is called.
    loader.Unload("places");
    EXPECT_THAT(hooks, ElementsAre("destroyed a", "destroyed quay"));
    EXPECT_FALSE(harbours[0]);
    EXPECT_TRUE(other);
    loader.FreeUnloaded();
    EXPECT_TRUE(loader.Load<Village>("places/a")) << "and can be loaded afresh";
}

TEST_F(AssetTest, LoadingInStepsReadsOneFileEach) {
    // The remainder joins the ends: file 499 refers to file 0, so the chain is a circle of 500.
    for (int i = 0; i < 500; ++i)
        Write("chain/" + std::to_string(i),
              R"({"type": "Tests.Village", "neighbours": ["chain/)" + std::to_string((i + 1) % 500) + "\"]}");
    AssetLoader::Loading loading(loader, "chain/0", Type::Of<Village>());
    int steps = 0;
    for (; steps < 100; ++steps)
        EXPECT_TRUE(loading.Step());
    // One of the assets is needed before the loading has ended.
    EXPECT_EQ(loader.Load<Village>("chain/400")->neighbours[0]->Name(), "401");
    while (loading.Step())
        ++steps;
    // The direct load above has done part of the work, and the files it read need no step of their
    // own.
    EXPECT_LT(steps, 500);
    EXPECT_EQ(loading.Result()->Name(), "0");
    EXPECT_THAT(loader.problems, IsEmpty());
}

TEST_F(AssetTest, AHalfLoadedCircleIsFinishedForWhoeverNeedsItNow) {
    Write("mill", R"({"type": "Tests.Village", "neighbours": ["quay", "pond", "hill"]})");
    Write("quay", R"({"type": "Tests.Village", "neighbours": ["mill"]})");
    Write("pond", R"({"type": "Tests.Village"})");
    Write("hill", R"({"type": "Tests.Village", "size": 3})");
    hooks.clear();
    AssetLoader::Loading loading(loader, "mill", Type::Of<Village>());
    // Three steps don't reach the hill, the last file that the mill needs.
    for (int files = 0; files < 3; ++files)
        EXPECT_TRUE(loading.Step());
    // The quay is ready, but the mill that it refers to is not.
    ASSERT_THAT(hooks, ElementsAre("loaded quay", "enabled quay"));
    // The quay alone is ready, but handing it out with an unfinished mill behind it would expose
    // empty fields. So this call finishes the mill too, and with it the hill, whose size 3 is read
    // through both.
    const Ref<Village> quay = loader.Load<Village>("quay");
    EXPECT_EQ(quay->neighbours[0]->neighbours[2]->size, 3);
    EXPECT_EQ(hooks.back(), "enabled mill");
    // The mill was the last to become ready, so the remaining steps have no hook left to run.
    const size_t count = hooks.size();
    while (loading.Step()) {
    }
    EXPECT_EQ(hooks.size(), count) << "nothing is enabled twice";
}

TEST_F(AssetTest, WhatIsUnloadedWhileItLoadsIsNone) {
    Write("places/mill", R"({"type": "Tests.Village", "neighbours": ["places/quay"]})");
    Write("places/quay", R"({"type": "Tests.Village"})");
    AssetLoader::Loading loading(loader, "places/mill", Type::Of<Village>());
    EXPECT_TRUE(loading.Step());
    // The mill has been read but still waits for its quay. The loading must cope with losing it
    // and come to an end.
    loader.Unload("places");
    while (loading.Step()) {
    }
    EXPECT_FALSE(loading.Result());
}

}
