#pragma once

#include "Engine/Services/IGameEvent.h"

namespace Tarrowby {

// Sent when the tracker begins to show what a level has brought, and when it has finished.
struct StartRainbowRunTrackerFlow : Norvex::GameEvent<StartRainbowRunTrackerFlow> {};
struct RainbowRunTrackerFlowComplete : Norvex::GameEvent<RainbowRunTrackerFlowComplete> {};

// The component at the bottom of the map that shows the progress of the run.
class IRainbowRunTrackerView {
public:
    virtual ~IRainbowRunTrackerView() = default;
    virtual bool IsCollapsed() const = 0;
};

}
