#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Foundation/Geometry.h"
#include "Foundation/Object.h"

#include <vector>

// How tutorials shade the screen, and who hears of it.
namespace Norvex {

// A hole in the shade.
class ITutorialCutout {
public:
    virtual ~ITutorialCutout() = default;
    // Whether a touch at this point of the screen goes through.
    virtual bool AllowInput(const Vector2 &point) const = 0;
};

struct ShowTutorialOverlay : GameEvent<ShowTutorialOverlay> {
    // Without any, nothing may be touched.
    std::vector<Ref<ITutorialCutout>> cutouts;
};
struct HideTutorialOverlay : ContextlessEvent {};
// The tutorial begins anew, or its present step does.
struct ResetTutorialComponents : GameEvent<ResetTutorialComponents> {
    bool refreshing = false;
};

}
