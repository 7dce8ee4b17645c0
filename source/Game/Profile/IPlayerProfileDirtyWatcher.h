#pragma once

namespace Tarrowby {

class IPlayerProfileDirtyWatcher {
public:
    virtual ~IPlayerProfileDirtyWatcher() = default;
    // Sends the profile where it has changed.
    virtual void CheckIfDirtyAndUpdateIfNeeded() = 0;
};

}
