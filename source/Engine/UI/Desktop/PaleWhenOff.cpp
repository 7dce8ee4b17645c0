/*
 * Polls the widget's state in each frame and sets the opacity of its canvas group to match.
 */
#include "Engine/UI/Desktop/PaleWhenOff.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Selectable.h"

namespace Norvex {

void PaleWhenOff::Describe(TypeDescription<PaleWhenOff> type) { type.Base<Component>(); }
DESCRIBED_TYPE(PaleWhenOff, "Norvex.PaleWhenOff")

void PaleWhenOff::OnCreated() {
    widget = GetComponent<Selectable>();
    group = GetOrAddComponent<CanvasGroup>();
    OnLateUpdate();
}

void PaleWhenOff::OnLateUpdate() {
    // The exchange stores the new state and returns the old one, so the opacity is written only on
    // a change.
    if (const bool isOff = widget && !widget->IsInteractable(); std::exchange(isPale, isOff) != isOff)
        group->SetAlpha(isOff ? 0.45f : 1);
}

}
