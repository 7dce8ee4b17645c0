#include "GameFixture.h"

#include "Engine/Services/BlockadeService.h"
#include "Foundation/Random.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Window/Input.h"
#include "Hostside/Window/Screen.h"

#include <cstdlib>

// Players who do anything at any moment, on the map and in levels: tap, swipe, go back, turn the screen, leave the app.
// Nothing of it may be an error (the fixture looks for those) or end where nobody can play on. More players than those
// of the tests:
//
//     RESTLESS_PLAYERS=100 ./test RestlessPlayer

using namespace Tarrowby;

namespace {

struct RestlessPlayerTest : GameTest, testing::WithParamInterface<int32_t> {
    void Act() {
        const int chance = random.NextInt(0, 20);
        if (chance == 0)
            Screen::SetSize(random.NextInt(0, 2) ? Vector2Int(1920, 1080) : Vector2Int(1080, 1920));
        else if (chance == 1)
            GoBack();
        else if (chance == 2)
            LeaveTheApp();
        else if (chance < 10)
            Swipe(AnyPoint(), {});
        else
            Swipe(AnyPoint(), Directions[random.NextInt(0, 4)] * 150);
        // Mostly without patience.
        Step(random.NextInt(0, 4) ? random.NextInt(1, 20) : 120);
    }
    bool CanPlayOn() {
        const Norvex::AbstractPopup *popup = Norvex::ServiceRef<Norvex::IPopupService>()->CurrentPopup();
        if (popup || !Levels().GetBoardController())
            return std::ranges::any_of(Buttons(), [&](const Button *button) {
                return !popup || button->GetTransform()->IsChildOf(popup->GetTransform());
            });
        return State() != MatchGame::InputState::DISABLED && State() != MatchGame::InputState::RESOLVING;
    }

private:
    static constexpr std::array<Vector2, 4> Directions{{{1, 0}, {-1, 0}, {0, 1}, {0, -1}}};

    void GoBack() {
        for (const bool isDown : {true, false}) {
            Hostside::Input::PostKey(KeyCode::Escape, isDown);
            Step();
        }
    }
    void LeaveTheApp() {
        Stage::Current().SetPaused(true);
        Step(2);
        Stage::Current().SetPaused(false);
    }
    void Swipe(const Vector2 &from, const Vector2 &way) {
        Hostside::Input::PostTouch(TouchPhase::Began, from);
        Step();
        if (way != Vector2()) {
            Hostside::Input::PostTouch(TouchPhase::Moved, from + way);
            Step();
        }
        Hostside::Input::PostTouch(TouchPhase::Ended, from + way);
        Step();
    }
    // Rather on a button than on anything else.
    Vector2 AnyPoint() {
        const std::vector<Button *> buttons = Buttons();
        if (!buttons.empty() && random.NextInt(0, 3) == 0)
            return PlaceOf(*buttons[random.NextInt(0, buttons.size())]);
        return {random.NextFloat() * Screen::Size().x, random.NextFloat() * Screen::Size().y};
    }
    // Those that a finger reaches.
    static std::vector<Button *> Buttons() {
        std::vector<Button *> buttons = Stage::Current().FindComponents<Button>();
        std::erase_if(buttons, [](const Button *button) {
            const std::vector<RaycastHit> hits = EventSystem::Current()->RaycastAll(PlaceOf(*button));
            return !button->IsActiveAndEnabled() || !button->IsInteractable() || hits.empty() ||
                   hits.front().object->GetComponentInParent<Button>() != button;
        });
        return buttons;
    }
    static Vector2 PlaceOf(const Button &button) {
        const auto corners = static_cast<const RectTransform *>(button.GetTransform())->WorldCorners();
        const Vector3 middle = (corners[0] + corners[2]) / 2;
        const Camera *camera = Canvas::Of(button)->WorldCamera();
        return camera ? camera->WorldToScreenPoint(middle).XY() : middle.XY();
    }

    RandomGenerator random{GetParam()};
};

TEST_P(RestlessPlayerTest, IsNeverStuck) {
    Player().SetUnlockedLevel(GetParam() * 5 % 30 + 1);
    ReloadMap();
    for (int act = 0; act < 150; ++act)
        Act();
    for (int frame = 0; frame < 1800 && !CanPlayOn(); ++frame)
        Step();
    EXPECT_TRUE(CanPlayOn()) << Flow().StateAnimator().CurrentState().name << ", input state " << State();

    // Whatever is open is closed, until the map is at rest with nothing holding it back.
    const Norvex::ServiceRef<Norvex::IPopupService> popups;
    for (int second = 0; second < 60 && (popups->Showing() || !Flow().IsInState("Wait for Input")); ++second) {
        if (Norvex::AbstractPopup *popup = popups->CurrentPopup())
            Flow().IsInState("Quit Level Popup") ? popup->Affirmative() : popup->Close();
        else
            Flow().QuitLevel();
        Step(60);
    }
    StepToMap();
    EXPECT_FALSE(Norvex::Services::Blockade()->IsBlocked(Norvex::BlockadeType::All));
}

int32_t WantedPlayers() {
    const char *wanted = std::getenv("RESTLESS_PLAYERS");
    return wanted ? std::atoi(wanted) : 4;
}
INSTANTIATE_TEST_SUITE_P(All, RestlessPlayerTest, testing::Range(1, WantedPlayers() + 1));

}
