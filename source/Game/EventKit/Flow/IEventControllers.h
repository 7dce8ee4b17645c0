#pragma once

// Services that keep the live events up to date.
namespace Tarrowby {

// Lets the events count the level that has been won.
class IEventTrackingController {
public:
    virtual ~IEventTrackingController() = default;
    virtual void TrackProgress() = 0;
};

// Keeps the models of all live events up to date.
class IEventModelInstanceManager {
public:
    virtual ~IEventModelInstanceManager() = default;
    virtual void RefreshEventModelInstanceManagers() = 0;
    // Whether the last request for events has no answer yet. Until then, the models may show the device's own copies.
    virtual bool AreEventsComing() const = 0;
};

}
