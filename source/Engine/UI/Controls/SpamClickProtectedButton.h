#pragma once

#include "Hostside/Canvas/Selectable.h"

namespace Norvex {

// A button that ignores clicks which come too soon after the last one.
class SpamClickProtectedButton final : public Button {
public:
    // Ignores clicks for the same time as after a click.
    void ActivateProtection();
    void OnPointerClick(PointerEvent &event) override;
    static void Describe(TypeDescription<SpamClickProtectedButton> type);

private:
    // How long clicks are ignored after a click, and when the last one came, counted from the loading of the scene.
    // Both in milliseconds.
    int32_t nonInteractableTime = 200;
    int32_t lastTimeClicked = 0;
};

}
