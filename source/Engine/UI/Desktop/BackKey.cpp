/*
 * Takes the escape key in the input phase of the frame and does one thing with it: it closes the
 * topmost popup, else the dialog, else reverts the focused text field, else runs the configured
 * calls.
 */
#include "Engine/UI/Desktop/BackKey.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DesktopPopup.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Window/Input.h"

namespace Norvex {

void BackKey::Describe(TypeDescription<BackKey> type) { type.Base<Component>().Fields<&BackKey::onBack>(); }
DESCRIBED_TYPE(BackKey, "Norvex.BackKey")

void BackKey::OnCreated() { FrameLoop::Current().AddStep(FramePhase::Input, Delegate(this, &BackKey::OnInput)); }

void BackKey::OnInput() {
    // The order matters: an inactive tool must not take the key from others.
    if (!IsActiveAndEnabled() || !Input::Take(KeyCode::Escape))
        return;
    if (DesktopPopup *popup = DesktopPopup::Topmost())
        return popup->Close();
    if (DesktopDialog *dialog = DesktopDialog::Topmost())
        return dialog->Dismiss();
    if (TextField *field = TextField::Focused())
        return field->Revert();
    onBack.Invoke();
}

}
