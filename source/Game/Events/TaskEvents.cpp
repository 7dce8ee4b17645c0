/*
 * Describes the task and timebox events under their text names. TaskEvent, the base of the two
 * generic ones, has no entry here.
 */
#include "Game/Events/TaskEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(GenericTaskStartEvent, "Tarrowby.GenericTaskStartEvent")
DESCRIBED_TYPE(GenericTaskUpdateEvent, "Tarrowby.GenericTaskUpdateEvent")
DESCRIBED_TYPE(TimeboxStartEvent, "Tarrowby.TimeboxStartEvent")
DESCRIBED_TYPE(TimeboxUpdateEvent, "Tarrowby.TimeboxUpdateEvent")

}
