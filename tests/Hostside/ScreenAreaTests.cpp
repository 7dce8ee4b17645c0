#include "Foundation/Describe.h"
#include "Hostside/Canvas/FillsWindow.h"
#include "Hostside/CanvasFixture.h"
#include "Hostside/Window/InputShare.h"
#include "Hostside/Window/ScreenArea.h"

namespace {

// A game on the right half of the window, and a tool around it.
class ScreenAreaTest : public CanvasTest {
protected:
    ScreenAreaTest() {
        ScreenArea::Set(RectInt(500, 100, 400, 800));
        tool = SceneObject::New("Tool")->AddComponent<Canvas>();
        tool->AddComponent<FillsWindow>();
        Step();
    }
    ~ScreenAreaTest() override { InputShare::Divide(nullptr); }

    Canvas *tool = nullptr;
};

class Ear final : public Component {
public:
    static void Describe(TypeDescription<Ear> type) { type.Base<Component>(); }
    int keys = 0, touches = 0;

private:
    void OnUpdate() override {
        keys += Input::WentDown(KeyCode('a')) + !Input::TypedText().empty() + Input::Take(KeyCode('b'));
        touches += int(Input::Touches().size()) + (Input::ScrollDelta() != Vector2::Zero);
    }
};
DESCRIBED_TYPE(Ear, "Tests.Ear")

}

TEST_F(ScreenAreaTest, AGameTakesItsPartOfTheWindowForTheWholeScreen) {
    EXPECT_EQ(Screen::Size(), Vector2Int(400, 800));
    EXPECT_EQ(AreaOf(canvas), Rect(0, 0, 400, 800));
    EXPECT_EQ(AreaOf(tool), Rect(-500, -100, 1000, 1000));
    ScreenArea::Set(std::nullopt);
    Step();
    EXPECT_EQ(AreaOf(canvas), Rect(0, 0, 1000, 1000));
    EXPECT_EQ(AreaOf(tool), Rect(0, 0, 1000, 1000));
}

TEST_F(ScreenAreaTest, EachHearsOnlyWhatIsMeantForIt) {
    auto *const inGame = canvas->AddComponent<Ear>(), *const inTool = tool->AddComponent<Ear>();
    InputShare::Divide([](const Component &component) {
        return component.Name() == "Tool" ? InputShare::Part() : InputShare::Part{false, false};
    });
    Input::PostKey(KeyCode('a'), true);
    Input::PostText("a");
    Input::PostTouch(TouchPhase::Began, {10, 10});
    Input::PostScroll({0, 1});
    Step();
    EXPECT_EQ(std::pair(inGame->keys, inGame->touches), std::pair(0, 0));
    EXPECT_EQ(std::pair(inTool->keys, inTool->touches), std::pair(2, 2));
    // Code that runs outside the updates of components gets all input.
    EXPECT_EQ(Input::Touches().size(), 1u);
    // The game and the tool both call Input::Take for this key, but only the tool has the keyboard.
    Input::PostKey(KeyCode('b'), true);
    Step();
    EXPECT_EQ(inGame->keys, 0);
    EXPECT_EQ(inTool->keys, 3);
}
