#pragma once

// Those who keep the live events up to date.
namespace Tarrowby {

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
    // Nothing has been answered since they were asked for: what there is may be the device's own copies.
    virtual bool AreEventsComing() const = 0;
};

}
