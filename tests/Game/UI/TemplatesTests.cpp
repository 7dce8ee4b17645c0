/*
 * Tests how UI templates are loaded and their instances reused, how batches of assets report their
 * end, and how a simple future tells its listeners. Loads finish only as frames are stepped, so
 * the checks before a Step see the waiting state and those after it the loaded one.
 */
#include "Engine/ScreensFixture.h"
#include "Game/EventKit/FakeEvents.h"
#include "Game/UI/Templates/BatchAssetLoaders.h"
#include "Game/UI/Templates/SimpleFuture.h"
#include "Game/UI/Templates/UITemplateComponent.h"

namespace Tarrowby {
namespace {

class TemplatesTest : public Norvex::ScreensTest {
protected:
    // Writes the "badge" asset, an empty template that both the component and the batches load.
    TemplatesTest() { Write("badge", R"({"type": "Template", "object": {}})"); }
};

TEST_F(TemplatesTest, ATemplateIsHandedOutOnceLoadedAndItsInstancesAreUsedAgain) {
    auto &badges = *Load<UITemplateComponent>("badges", R"({"type": "UITemplateComponent", "templateGuid": "badge"})");
    FakeEventModel event;
    Norvex::IComponentHolder &holder = event;
    std::vector<bool> calls;
    const auto wait = [&] {
        return UITemplateComponent::WhenTemplateAssetLoaded(
            [&](int, UITemplateComponent &, bool isImmediate) { calls.push_back(isImmediate); }, 0, badges);
    };
    // Before LoadAsset the wait returns false and its callback is never called. That is why three
    // waits lead to only two entries in calls.
    EXPECT_FALSE(wait() || badges.ShouldShow(holder));
    badges.LoadAsset();
    // True as soon as the load was asked for, although there is no instance to hand out yet. This
    // callback comes later, with isImmediate false.
    EXPECT_TRUE(wait() && badges.ShouldShow(holder));
    EXPECT_FALSE(badges.GetTemplateInstance(screens));
    Step(5);
    wait();
    EXPECT_THAT(calls, testing::ElementsAre(false, true));
    event.theIsActive = false;
    EXPECT_FALSE(badges.ShouldShow(holder));

    SceneObject *first = badges.GetTemplateInstance(screens), *second = badges.GetTemplateInstance(screens);
    badges.ReleaseInstance(first);
    badges.ReleaseInstance(second);
    // A released instance can be destroyed while it lies in the pool. The next request must pass
    // over it and return the second one.
    DestroyImmediate(first);
    EXPECT_EQ(badges.GetTemplateInstance(nullptr), second);
    EXPECT_TRUE(second->IsActiveSelf());

    // The screens are scaled to the window. A reused instance must keep its own scale.
    screens->SetLocalScale(Vector3::One * 0.5f);
    badges.ReleaseInstance(second);
    EXPECT_EQ(badges.GetTemplateInstance(screens)->GetTransform()->LocalScale(), Vector3::One);
}

TEST_F(TemplatesTest, ABatchEndsWithItsLastAssetUnlessItWasDisposed) {
    BatchAssetLoader<SceneObject> batch;
    // The callback of the disposed batch would add 10 and the others add 1, so the sum shows which
    // of them ran.
    int ends = 0;
    const auto dropped = batch.AddWeakReference(WeakReference("badge"));
    batch.Load([&] { ends += 10; });
    batch.Dispose();
    const auto badge = batch.AddWeakReference(WeakReference("badge"));
    const auto missing = batch.AddWeakReference(WeakReference("missing"));
    batch.Load([&] { ++ends; });
    EXPECT_FALSE(missing->HasValue());

    GenericBatchAssetLoader generic;
    EXPECT_FALSE(generic.AddWeakReference<SceneObject>({}));
    generic.Load([&] { ++ends; });
    // Reads the count and sets it back to 0. The first batch hasn't ended yet, so the 1 comes from
    // the empty one.
    EXPECT_EQ(std::exchange(ends, 0), 1) << "An empty one is complete at once";
    const auto other = generic.AddWeakReference<SceneObject>(WeakReference("badge"));
    generic.Load([&] { ++ends; });
    // Nothing can be added once the batch is loading, so the result is null.
    EXPECT_FALSE(generic.AddWeakReference<SceneObject>(WeakReference("badge")));
    Step(5);
    // One end for each batch. The missing asset still counts as done, or the first batch would
    // never end.
    EXPECT_EQ(ends, 2);
    EXPECT_TRUE(badge->Value() && other->Value() && !missing->Value() && !dropped->HasValue());
    TakeErrors();
}

TEST(SimpleFutureTest, ListenersAreDoneWithTheFinalValue) {
    SimpleFuture<int> future;
    std::vector<int> heard;
    future.AddListener([&](int value) { heard.push_back(value); });
    future.SetTempData(1);
    future.SetData(2);
    future.AddListener([&](int value) { heard.push_back(-value); });
    future.SetData(3);
    // The temporary value reaches the listener and keeps it. The final 2 reaches it for the last
    // time, a listener added later hears 2 at once as -2, and the 3 reaches nobody.
    EXPECT_THAT(heard, testing::ElementsAre(1, 2, -2));
}

}
}
