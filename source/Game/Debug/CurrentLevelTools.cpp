/*
 * Finds the level on the screen and gives testers buttons that call its methods directly. Buttons
 * that end the level, start auto-play or toggle the tuning overlay also close the menu, while
 * those for moves leave it open and can be pressed repeatedly.
 */
#include "Game/Debug/CurrentLevelTools.h"

#include "Game/Hud/LevelCanvasView.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"

namespace Tarrowby {

LevelCanvasView *ShownLevel() {
    const Norvex::ServiceRef<Norvex::IUserInterfaceService> screens;
    // The cast also gives null when the root canvas is of another kind, so callers must expect
    // null outside a level.
    return screens ? dynamic_cast<LevelCanvasView *>(screens->CurrentRootCanvasView()) : nullptr;
}

void CloseShownPopup() {
    auto *const popups = FindFeature<Norvex::IPopupService>();
    // Null if either the service or a current popup is missing, and then nothing happens.
    if (Norvex::AbstractPopup *const popup = popups ? popups->CurrentPopup() : nullptr)
        popup->Close();
}

CANVAS_TOOL(CurrentLevelDebugWidget) {
    using Level = LevelCanvasView;
    const auto level = page.Of<Level>(&ShownLevel);
    const DebugRowOptions closes{.then = AfterEdit::Close};
    const auto ends = level.Row();
    ends.Button("Win", &Level::Win, closes);
    ends.Button("Quick Win", &Level::QuickWin, closes);
    ends.Button("Lose", &Level::Lose, closes);
    const auto stars = level.Row();
    // The count is captured by value, since the loop is long over when a button is pressed.
    for (const int32_t count : {1, 2, 3})
        stars.Button(
            count == 1 ? "1 Star" : Format("{0} Stars", count), [count](Level &shown) { shown.WinWithStars(count); },
            closes);
    const auto moves = level.Row();
    moves.Button("+1 Move", &Level::AddMove);
    moves.Button("-1 Move", &Level::ConsumeMove);
    const auto watching = level.Row();
    watching.Button("Auto-Play", &Level::AutoPlay, closes);
    watching.Button("Tuning", &Level::TuningOverlayToggle, closes);
}

}
