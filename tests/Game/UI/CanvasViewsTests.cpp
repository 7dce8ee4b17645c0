/*
 * Builds single canvas views from JSON and checks their alpha, scale and size after events and
 * frames. Only the screen services are bound, so no game is running and a view changes only when a
 * test calls it, dispatches an event or steps.
 */
#include "Engine/ScreensFixture.h"
#include "Game/Events/HudEvents.h"
#include "Game/Map/IslandCanvasView.h"
#include "Game/UI/Binding/CanvasComponents.h"
#include "Game/UI/CameraCanvasViews.h"

#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/UI/Screens/UIManager.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Drawing/Camera.h"

namespace Tarrowby {
namespace {

class CanvasViewsTest : public Norvex::ScreensTest {
protected:
    CanvasViewsTest() {
        // Bound in the constructor, so that the services are there before a test makes its first
        // view.
        services.Bind<Norvex::IScreenManager, Norvex::ScreenManager>();
        services.Bind<Norvex::IUserInterfaceService, Norvex::UIManager>();
    }
    template <typename T>
    T &Make(const std::string &object) {
        // The text is pasted in unchanged, so it must be a complete JSON object with the wanted
        // component at its root.
        const auto *model = Load<SceneObject>("view", R"({"type": "Template", "object": )" + object + "}");
        return *Instantiate(model)->template GetComponent<T>();
    }
};

TEST_F(CanvasViewsTest, TheIslandsCanvasComesBackWhole) {
    auto &view = Make<IslandCanvasView>(R"({
        "components": {"CanvasGroup": {}, "IslandCanvasView": {"portraitCanvasView": "P", "landscapeCanvasView": "L"}},
        "children": [{"name": "P", "components": {"CanvasView": {}}}, {"name": "L", "components": {"CanvasView": {}}}]})");
    const auto alphaAfter = [&](bool enable, bool fade, int frames) {
        IslandCanvasShowEvent event;
        event.Enable = enable;
        event.Fade = fade;
        Norvex::Services::Event()->Dispatch(event);
        Step(frames);
        return view.GetComponent<CanvasGroup>()->Alpha();
    };
    view.ShowView();
    EXPECT_EQ(alphaAfter(false, false, 1), 0);
    // No frame passes here: without a fade, the canvas is back as soon as the event was
    // dispatched.
    EXPECT_EQ(alphaAfter(true, false, 0), 1);
    alphaAfter(false, false, 1);
    // After 30 frames the fade is half done. The next event asks for the same fade again, and 33
    // more frames finish it, so the repeated request does not start it over.
    EXPECT_NEAR(alphaAfter(true, true, 30), 0.5f, 0.03f);
    EXPECT_EQ(alphaAfter(true, true, 33), 1);
}

TEST_F(CanvasViewsTest, ACanvasInTheWorldKeepsItsContentsSize) {
    auto &view = Make<WorldSpaceCanvasView>(
        R"({"components": {"Canvas": {"mode": "World"}, "Camera": {}, "Tarrowby.WorldSpaceCanvasView": {}}})");
    Norvex::ScreenManager::OverrideScreenDim(1080, 1920);
    view.GetComponent<Camera>()->SetOrthographicSize(10);
    view.SizeForWorldSpaceCanvas(view.GetComponent<Camera>());
    const RectTransform &rect = *view.GetComponent<RectTransform>();
    // The camera sees 2 * 10 = 20 units of height, and 1363.64 * 0.014674 is about 20. Width and
    // height keep the screen's ratio, 1080 / 1920 = 0.5625.
    EXPECT_NEAR(rect.LocalScale().x, 0.014674f, 1e-6f);
    EXPECT_NEAR(rect.Width(), 767.05f, 0.01f);
    EXPECT_NEAR(rect.Height(), 1363.64f, 0.01f);
}

TEST_F(CanvasViewsTest, ContentTakesTheHeightOfItsLayoutOnce) {
    auto &updater = Make<ContentSizeUpdater>(R"({"sizeDelta": [500, 10], "components": {"Canvas": {"mode": "World"},
        "VerticalLayoutGroup": {"spacing": 20}, "ContentSizeUpdater": {"contentContainer": ".", "layoutGroup": "."}},
        "children": [{"name": "A", "components": {"Image": {}}}, {"name": "B", "components": {"Image": {}}}]})");
    Step();
    int updates = 0;
    updater.OnLayoutUpdate = [&] { ++updates; };
    updater.Bind();
    Step(4);
    // Two images of 100 and the spacing of 20 make 220, while the width stays as it was.
    EXPECT_EQ(updater.GetComponent<RectTransform>()->Size(), Vector2(500, 220));
    // The group is switched off once it has been measured, and the further frames bring no second
    // update.
    EXPECT_FALSE(updater.GetComponent<LayoutGroup>()->IsEnabled());
    EXPECT_EQ(updates, 1);
}

}
}
