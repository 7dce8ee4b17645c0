#pragma once

#include "Game/LiveEvents/IEventTraits.h"

#include "Engine/Utilities/ModelManager.h"
#include "Foundation/Signal.h"

#include <exception>

namespace Kelvane::GemSdk {
class GemUserEvent;
}

namespace Tarrowby {

// A live event that the servers keep for this player. It is a copy of a designers' template, bound to one user event,
// whose uuid is its id, until the event is no longer listed.
class IGemModel : public virtual Norvex::IEventModel {
public:
    using UserEvent = std::shared_ptr<Kelvane::GemSdk::GemUserEvent>;
    using StartSucceeded = Delegate<void(IGemModel &model)>;
    using StartFailed = Delegate<void(IGemModel &model, const std::exception_ptr &failure)>;

    // Replaced by each fetch, and by the answer to each change.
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

    virtual GemUserEventState UserEventState() const = 0;
    // When the player's part in it ends, in UTC. Some have no end.
    virtual std::optional<DateTime> UserEventEndsAt() const { return std::nullopt; }
};

class IGemModelManager : public virtual Norvex::IModelManager {};

}
