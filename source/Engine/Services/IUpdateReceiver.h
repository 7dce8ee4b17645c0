#pragma once

#include "Foundation/Signal.h"

namespace Norvex {

// Called once in every frame, in the update phase, if it was added to the AsyncService. Components don't need it: they
// have an update function of the same name.
class IUpdateReceiver {
public:
    virtual ~IUpdateReceiver() = default;
    virtual void OnUpdate() = 0;
};

// Called once in every frame, after all updates.
class ILateUpdateReceiver {
public:
    virtual ~ILateUpdateReceiver() = default;
    virtual void OnLateUpdate() = 0;
};

// Calls its subscribers in every frame, with the game time that the frame took in seconds.
class IUpdater {
public:
    using Callback = Delegate<void(float deltaTime)>;

    virtual ~IUpdater() = default;
    virtual void Subscribe(const Callback &callback) = 0;
    virtual void Unsubscribe(const Callback &callback) = 0;
};

}
