#pragma once

#include "Game/EventKit/IEventTraits.h"

#include "Engine/Utilities/ModelManager.h"
#include "Foundation/Signal.h"
#include "GemSdk/GemUserEvent.h"

#include <exception>

namespace Tarrowby {

using Kelvane::GemSdk::GemUserEventState;

// A live event that the servers keep for this player. It is a copy of a designers' template, bound to one user event,
// whose uuid is its id, until the event is no longer listed.
class IGemModel : public virtual Norvex::IEventModel {
public:
    using UserEvent = Kelvane::GemSdk::GemUserEventPtr;
    using StartSucceeded = Delegate<void(IGemModel &model)>;
    using StartFailed = Delegate<void(IGemModel &model, const std::exception_ptr &failure)>;

    // There always is one. It is replaced by each fetch, and by the answer to each change.
    virtual const UserEvent &GemUserEvent() const = 0;
    virtual void SetGemUserEvent(UserEvent userEvent) = 0;

    // Once, as soon as it is made.
    virtual void Initialize(UserEvent userEvent) = 0;
    // False where it doesn't want to begin now; then nobody is called.
    virtual bool ValidateAndStart(StartSucceeded success, StartFailed fail) = 0;
    // The servers have let it begin.
    virtual void Activate() = 0;
    // After each fetch.
    virtual void Refresh() = 0;
    // It is about to be removed.
    virtual void Dispose() = 0;
};

class IGemModelManager : public virtual Norvex::IModelManager {};

}
