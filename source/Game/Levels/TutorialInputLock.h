#pragma once

#include "Engine/UI/Tutorials/TutorialEvents.h"
#include "Foundation/Signal.h"

#include <optional>

namespace Tarrowby {

// Keeps the player's finger to what a tutorial leaves open. Whoever takes gestures on the board has one.
class TutorialInputLock final : public Target {
public:
    // Listens to tutorials from now on.
    void Initialize();
    // A new level begins without a lock.
    void Reset() { lockDown = false; }
    // Whether the player may touch this point of the screen.
    bool Allows(const Vector2 &point) const;

private:
    void OnShowTutorialOverlay(Norvex::ShowTutorialOverlay &event);
    void OnUpdateCutouts(Norvex::UpdateTutorialOverlayCutouts &event);
    void OnHideTutorialOverlay();
    void OnResetTutorialComponents(Norvex::ResetTutorialComponents &event);

    // Unset without a tutorial.
    std::optional<std::vector<Ref<Norvex::ITutorialCutout>>> cutouts;
    // True while a tutorial step that runs again has no overlay yet: then no touch is allowed.
    bool lockDown = false;
};

}
