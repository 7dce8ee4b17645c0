/*
 * Describes EventCanvasViewContext as an implementation of IEventCanvasViewContext that can be
 * constructed without arguments.
 */
#include "Game/EventKit/Popups/EventCanvasViewContext.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void EventCanvasViewContext::Describe(TypeDescription<EventCanvasViewContext> type) {
    type.Interface<IEventCanvasViewContext>().Constructor<>();
}
DESCRIBED_TYPE(EventCanvasViewContext, "Tarrowby.EventCanvasViewContext")

}
