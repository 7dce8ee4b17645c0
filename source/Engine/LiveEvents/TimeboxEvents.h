#pragma once

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/IGameEvent.h"

// Events about the timers in the player's state.
namespace Norvex {

struct AbstractTimeboxEventEvent : IGameEvent {
    explicit AbstractTimeboxEventEvent(ITimeboxService::Timebox model = nullptr) : Model(std::move(model)) {}
    void Reset() override { Model = nullptr; }

    ITimeboxService::Timebox Model;
};

// The timebox has begun. Also sent for each running timebox at the start of the game, and after the backend has changed
// the state.
struct TimeboxEventStartedEvent : AbstractTimeboxEventEvent {
    using AbstractTimeboxEventEvent::AbstractTimeboxEventEvent;
};
// The timebox was extended. Also sent for each timebox, running or not, when the backend has changed the state.
struct TimeboxEventUpdatedEvent : AbstractTimeboxEventEvent {
    using AbstractTimeboxEventEvent::AbstractTimeboxEventEvent;
};
// The timebox has run out or was removed. Its end time and data are gone by now.
struct TimeboxEventFinishedEvent : AbstractTimeboxEventEvent {
    using AbstractTimeboxEventEvent::AbstractTimeboxEventEvent;
};

}
