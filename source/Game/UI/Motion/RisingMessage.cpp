/*
 * Lets a label, or the object it stands on, rise and fade over a given time, then hides it and
 * puts it back. SetUp stores the height at rest, Show starts a routine that works on its own
 * copies of the values, and that routine's state tells whether a message is visible.
 */
#include "Game/UI/Motion/RisingMessage.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

void RisingMessage::SetUp(const Ref<Label> &newLabel, Transform *newStand) {
    label = newLabel;
    // Without a label and a newStand, stand stays null, and Show does nothing.
    stand = newStand || !label ? newStand : label->GetTransform();
    restingHeight = stand ? stand->LocalPosition().y : 0;
}

void RisingMessage::Show(std::string_view text, float height, float seconds) {
    if (!label || !stand || IsSeen())
        return;
    label->SetText(text);
    stand->Host()->SetActive(true);
    // The async service runs the routine, since the message has to end even if the screen is hidden.
    rising = Norvex::Services::Async()->StartRoutine(Rise(stand, restingHeight, height, seconds));
}

static void PlaceMessage(Transform &stand, float height, float alpha) {
    Vector3 position = stand.LocalPosition();
    position.y = height;
    stand.SetLocalPosition(position);
    stand.GetOrAddComponent<CanvasGroup>()->SetAlpha(alpha);
}

Routine RisingMessage::Rise(Ref<Transform> stand, float from, float height, float seconds) {
    for (float left = seconds; left > 0 && stand; left -= FrameTime::Delta()) {
        // rest falls from 1 to 0, so the rise starts fast and slows down, and the fade fills the
        // second half. At rest 0.5, the message has risen 0.875 of the height and is still opaque;
        // at 0.25, its alpha is 0.5.
        const float rest = left / seconds;
        PlaceMessage(*stand, from + height * (1 - rest * rest * rest), std::min(2 * rest, 1.0f));
        co_await NextFrame();
    }
    // The object can disappear while the routine waits for a frame.
    if (!stand)
        co_return;
    // Hidden first, so that the jump back to the start isn't seen.
    stand->Host()->SetActive(false);
    PlaceMessage(*stand, from, 1);
}

// Height and alpha stay as they are, since the next Rise begins by setting both.
void RisingMessage::Cancel() {
    rising.Stop();
    if (stand)
        stand->Host()->SetActive(false);
}

}
