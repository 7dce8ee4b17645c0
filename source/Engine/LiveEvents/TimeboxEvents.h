#pragma once

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/IGameEvent.h"

// What happens to the timers in the player's state.
namespace Norvex {

struct AbstractTimeboxEventEvent : IGameEvent {
    explicit AbstractTimeboxEventEvent(ITimeboxService::Timebox model = nullptr) : Model(std::move(model)) {}
    void Reset() override { Model = nullptr; }

    ITimeboxService::Timebox Model;
};

// Also for each running one at the start, and after the backend has changed the state.
struct TimeboxEventStartedEvent : AbstractTimeboxEventEvent {
    using AbstractTimeboxEventEvent::AbstractTimeboxEventEvent;
};
// It lasts longer. Also for each one, running or not, when the backend has changed the state.
struct TimeboxEventUpdatedEvent : AbstractTimeboxEventEvent {
    using AbstractTimeboxEventEvent::AbstractTimeboxEventEvent;
};
// It has run out or was removed. Its end time and data are gone by now.
struct TimeboxEventFinishedEvent : AbstractTimeboxEventEvent {
    using AbstractTimeboxEventEvent::AbstractTimeboxEventEvent;
};

}
