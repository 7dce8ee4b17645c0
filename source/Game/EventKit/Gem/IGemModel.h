#pragma once

#include "Game/EventKit/IEventTraits.h"

#include "Engine/Utilities/ModelManager.h"
#include "Foundation/Signal.h"
#include "GemSdk/GemUserEvent.h"

#include <exception>

namespace Tarrowby {

using Kelvane::GemSdk::GemUserEventState;

// The model of a user event, which the servers keep for this player. It is copied from a designers' template, has the
// event's uuid as its id, and lasts until the event is no longer listed.
class IGemModel : public virtual Norvex::IEventModel {
public:
    using UserEvent = Kelvane::GemSdk::GemUserEventPtr;
    using StartSucceeded = Delegate<void(IGemModel &model)>;
    using StartFailed = Delegate<void(IGemModel &model, const std::exception_ptr &failure)>;

    // Never null. Replaced by each fetch, and by the answer to each change.
    virtual const UserEvent &GemUserEvent() const = 0;
    virtual void SetGemUserEvent(UserEvent userEvent) = 0;

    // Called once, as soon as the model is made.
    virtual void Initialize(UserEvent userEvent) = 0;
    // Starts the event. Returns false if the event doesn't want to begin now; then neither callback is called.
    virtual bool ValidateAndStart(StartSucceeded success, StartFailed fail) = 0;
    // Called when the servers have let the event begin.
    virtual void Activate() = 0;
    // Called after each fetch.
    virtual void Refresh() = 0;
    // Called when the model is about to be removed.
    virtual void Dispose() = 0;
};

class IGemModelManager : public virtual Norvex::IModelManager {};

}
