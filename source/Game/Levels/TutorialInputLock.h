#pragma once

#include "Engine/UI/Tutorials/TutorialEvents.h"
#include "Foundation/Signal.h"

#include <optional>

namespace Tarrowby {

// Restricts touches to what a tutorial leaves open. Each class that handles gestures on the board has such a lock.
class TutorialInputLock final : public Target {
public:
    // Listens to tutorials from now on.
    void Initialize();
    // Called for a new level: lifts a lockDown that the last one has left.
    void Reset() { lockDown = false; }
    // Whether the player may touch this point of the screen.
    bool Allows(const Vector2 &point) const;

private:
    void OnShowTutorialOverlay(Norvex::ShowTutorialOverlay &event);
    void OnUpdateCutouts(Norvex::UpdateTutorialOverlayCutouts &event);
    void OnHideTutorialOverlay();
    void OnResetTutorialComponents(Norvex::ResetTutorialComponents &event);

    // What a tutorial leaves open to touches; nullopt without a tutorial.
    std::optional<std::vector<Ref<Norvex::ITutorialCutout>>> cutouts;
    // True from the moment that a running tutorial is refreshed until its overlay is shown again. No touch is allowed
    // meanwhile.
    bool lockDown = false;
};

}
