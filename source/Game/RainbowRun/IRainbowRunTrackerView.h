#pragma once

#include "Engine/Services/IGameEvent.h"

namespace Tarrowby {

// The tracker begins to show what a level has brought, and is through with that.
struct StartRainbowRunTrackerFlow : Norvex::GameEvent<StartRainbowRunTrackerFlow> {};
struct RainbowRunTrackerFlowComplete : Norvex::GameEvent<RainbowRunTrackerFlowComplete> {};

// The component at the foot of the map that shows how the run goes.
class IRainbowRunTrackerView {
public:
    virtual ~IRainbowRunTrackerView() = default;
    virtual bool IsCollapsed() const = 0;
};

}
