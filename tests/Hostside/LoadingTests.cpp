/*
 * Checks how content is loaded over several frames, with small files written for each test and a
 * clock that is moved by hand. Reading a SlowAsset advances that clock, so a test decides how many
 * files fit into a frame, and OnLoaded notes the names in the order in which the assets are
 * finished. The globals link the assets, which the loader creates, to the running test, and the
 * constructor of LoadingTest has to set them anew before anything is loaded.
 */
#include "Foundation/Describe.h"
#include "Hostside/ContentFixture.h"
#include "Hostside/Scene/AssetRequest.h"
#include "Hostside/Scene/HurriedLoading.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> loaded;
// Points to the clock of the running test, so it may be used only while that test lives.
ManualClock *wallClock;
int readingTime;

// Reading one such asset takes longer than the time that a frame gives to loading.
class SlowAsset : public DataAsset {
public:
    static void Describe(TypeDescription<SlowAsset> type) { type.Base<DataAsset>().Fields<&SlowAsset::next>(); }

    Ref<SlowAsset> next;

protected:
    // The clock moves after the fields have been read, so the whole reading time is charged to the
    // frame that reads the file.
    void ReadFrom(const Dictionary &content, ReadContext &context) override {
        DataAsset::ReadFrom(content, context);
        wallClock->Advance(TimeSpan::FromMilliseconds(readingTime));
    }
    void OnLoaded() override { loaded.push_back(Name()); }
};
DESCRIBED_TYPE(SlowAsset, "Tests.SlowAsset")

class SlowComponent : public Component {
public:
    static void Describe(TypeDescription<SlowComponent> type) {
        type.Base<Component>().Fields<&SlowComponent::asset>();
    }

    Ref<SlowAsset> asset;
};
DESCRIBED_TYPE(SlowComponent, "Tests.SlowComponent")

class SlowList : public DataAsset {
public:
    static void Describe(TypeDescription<SlowList> type) { type.Base<DataAsset>().Fields<&SlowList::parts>(); }

    std::vector<Ref<SlowComponent>> parts;
};
DESCRIBED_TYPE(SlowList, "Tests.SlowList")

class LoadingTest : public ContentTest {
protected:
    LoadingTest() {
        loaded.clear();
        wallClock = &clock;
        readingTime = 100;
        // The first asset refers to the second, so loading it takes two files. It cannot be
        // finished before the other is.
        Write("first", R"({"type": "Tests.SlowAsset", "next": "second"})");
        Write("second", R"({"type": "Tests.SlowAsset"})");
        Write("urgent", R"({"type": "Tests.SlowAsset"})");
    }
    ContentLoader &loader = ContentLoader::Current();
};

TEST_F(LoadingTest, TakesAFileAFrameAndTheMostUrgentFirst) {
    // The request with low priority has a frame to itself before the others arrive, and still has
    // to let both of them pass.
    const auto low = loader.LoadAsync<SlowAsset>("first", LoadPriority::Low);
    Step();
    EXPECT_FALSE(low->IsOver());
    const auto normal = loader.LoadAsync<SlowAsset>("second");
    const auto high = loader.LoadAsync<SlowAsset>("urgent", LoadPriority::High);
    EXPECT_FALSE(high->IsOver());
    Step(6);
    // The second asset is wanted twice, by its own request and by the first asset, but it is
    // loaded once.
    EXPECT_THAT(loaded, ElementsAre("urgent", "second", "first"));
    ASSERT_TRUE(low->IsOver() && normal->IsOver() && high->IsOver());
    EXPECT_EQ(low->Asset()->next, normal->Asset());

    const auto again = loader.LoadAsync<SlowAsset>("first");
    EXPECT_FALSE(again->IsOver()) << "it never answers within the call";
    Step();
    EXPECT_EQ(again->Asset(), low->Asset());
}

TEST_F(LoadingTest, ASplashLeavesItMoreOfEachFrame) {
    // The three files now take 3 * 3 = 9 milliseconds together, which is too much for an ordinary
    // frame but not for a hurried one.
    readingTime = 3;
    const auto countInFrame = [&] {
        loader.Unload("");
        loaded.clear();
        for (const char *name : {"first", "urgent"})
            loader.LoadAsync<SlowAsset>(name);
        Step();
        const size_t count = loaded.size();
        // Lets the remaining files finish, so that they are not counted in the next call.
        Step(3);
        return count;
    };
    EXPECT_LT(countInFrame(), 3u);
    // As a named local it lives until the end of the test, and so covers the whole second count.
    const HurriedLoading hurry;
    EXPECT_EQ(countInFrame(), 3u);
}

TEST_F(LoadingTest, WhatLiesInATemplateTakesAFileAFrameToo) {
    // The request asks for a component of the template. The template leads to the first asset and
    // that to the second, so the reading is spread over frames even though one name was requested.
    Write("model", R"({"type": "Template", "object": {"components": {"Tests.SlowComponent": {"asset": "first"}}}})");
    const auto request = loader.LoadAsync<SlowComponent>("model");
    Step(2);
    EXPECT_FALSE(request->IsOver());
    Step(2);
    ASSERT_TRUE(request->Asset());
    EXPECT_EQ(request->Asset()->asset->next->Name(), "second");
}

TEST_F(LoadingTest, SoDoesEachTemplateInAGatheredList) {
    std::filesystem::create_directories(loader.Root() / "shop/lists");
    Write("shop/model",
          R"({"type": "Template", "object": {"components": {"Tests.SlowComponent": {"asset": "first"}}}})");
    // The list names no folder for the part it gathers, which is found in the folder of the shop.
    // The entries in the part are full names again.
    Write("shop/lists/parts", R"({"type": "ListPart", "entries": ["shop/model"]})");
    Write("all", R"({"type": "Tests.SlowList", "parts": [{"gather": "lists/parts"}]})");
    const auto request = loader.LoadAsync<SlowList>("all");
    Step(2);
    EXPECT_FALSE(request->IsOver());
    Step(2);
    ASSERT_TRUE(request->Asset());
    EXPECT_EQ(request->Asset()->parts.at(0)->asset->next->Name(), "second");
}

TEST_F(LoadingTest, WhatIsNeededSoonerCanBeLoadedAtOnce) {
    const auto request = loader.LoadAsync<SlowAsset>("first");
    Step();
    EXPECT_THAT(loaded, IsEmpty());
    EXPECT_EQ(loader.Load<SlowAsset>("first")->next->Name(), "second");
    // The asset that is referred to is finished first, so OnLoaded can rely on it.
    EXPECT_THAT(loaded, ElementsAre("second", "first"));
    Step();
    // The pending request gets the asset that was loaded at once, and nothing is read into a
    // second copy: the count stays at 2.
    EXPECT_EQ(request->Asset()->Name(), "first");
    EXPECT_EQ(loaded.size(), 2u);
}

TEST_F(LoadingTest, FailuresAnswerWithNone) {
    Write("broken", "{");
    const std::pair<const char *, const char *> cases[] = {
        {"missing", "There is no SlowAsset \"missing\""}, {"broken", "broken.json:1: "}, {"", "There is no "}};
    for (const auto &[identifier, problem] : cases) {
        const auto request = loader.LoadAsync<SlowAsset>(identifier);
        Step();
        EXPECT_TRUE(request->IsOver());
        EXPECT_FALSE(request->Asset());
        // Expecting exactly one error in each round also relies on TakeErrors emptying the list.
        EXPECT_THAT(TakeErrors(), ElementsAre(testing::StartsWith(problem)));
    }
}

}
