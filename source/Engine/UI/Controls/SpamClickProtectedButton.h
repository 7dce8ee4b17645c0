#pragma once

#include "Hostside/Canvas/Selectable.h"

namespace Norvex {

// Passes over clicks that follow too fast on the last one.
class SpamClickProtectedButton final : public Button {
public:
    // As if it had been clicked just now.
    void ActivateProtection();
    void OnPointerClick(PointerEvent &event) override;
    static void Describe(TypeDescription<SpamClickProtectedButton> type);

private:
    // In milliseconds since the scene was loaded.
    int32_t nonInteractableTime = 200;
    int32_t lastTimeClicked = 0;
};

}
