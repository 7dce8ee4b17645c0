/*
 * Keeps the id of the event registered last and raises its activation.
 */
#pragma once

#include "Game/UI/IEventCanvasViewContext.h"

#include "Foundation/Types.h"

namespace Tarrowby {

class EventCanvasViewContext final : public IEventCanvasViewContext {
public:
    const std::string &CurrentEventId() const override { return currentEventId; }
    void RegisterEvent(const std::string &eventId) override {
        /* Stored before the raise, so a listener that asks for CurrentEventId already gets the new
           id. */
        currentEventId = eventId;
        RaiseEventActivated(eventId);
    }

    static void Describe(TypeDescription<EventCanvasViewContext> type);

private:
    std::string currentEventId;
};

}
