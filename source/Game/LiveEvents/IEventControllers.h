#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

// Those who ask the backend how the player stands in the live events.
namespace Tarrowby {

class IPVPController {
public:
    virtual ~IPVPController() = default;
    virtual void Check() = 0;
    virtual void UpdateScore() = 0;
    // The competitions that run now, under "events" by their ids. A failure is not answered.
    virtual void GetEvents(Delegate<void(const Dictionary &answer)> onSuccess) = 0;
};

// Has the events count the level that has been won.
class IEventTrackingController {
public:
    virtual ~IEventTrackingController() = default;
    virtual void TrackProgress() = 0;
};

// Keeps the one live model of each class of event.
class IEventModelInstanceManager {
public:
    virtual ~IEventModelInstanceManager() = default;
    virtual void RefreshEventModelInstanceManagers() = 0;
};

}
