/*
 * Passes a click on to the base button only if enough scene time has gone by since the last
 * accepted click or call to ActivateProtection.
 */
#include "Engine/UI/Controls/SpamClickProtectedButton.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"

namespace Norvex {

static int32_t SceneMilliseconds() { return static_cast<int32_t>(FrameTime::SinceSceneLoad() * 1000); }

void SpamClickProtectedButton::ActivateProtection() { lastTimeClicked = SceneMilliseconds(); }

void SpamClickProtectedButton::OnPointerClick(PointerEvent &event) {
    // A click in an earlier scene doesn't count.
    const int32_t last = SceneMilliseconds() < lastTimeClicked ? 0 : lastTimeClicked;
    // With 200 ms, after a click at 1000 one at 1150 is dropped and one at 1200 counts. Dropped
    // clicks don't restart the wait.
    if (SceneMilliseconds() - last < nonInteractableTime)
        return;
    ActivateProtection();
    Button::OnPointerClick(event);
}

void SpamClickProtectedButton::Describe(TypeDescription<SpamClickProtectedButton> type) {
    using Self = SpamClickProtectedButton;
    type.Base<Button>().Fields<&Self::nonInteractableTime>().Methods<&Self::ActivateProtection>();
}
DESCRIBED_TYPE(SpamClickProtectedButton, "Norvex.SpamClickProtectedButton")

}
