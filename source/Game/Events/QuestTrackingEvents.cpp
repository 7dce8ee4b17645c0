#include "Game/Events/QuestTrackingEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(TaskUpdateEvent, "Tarrowby.TaskUpdateEvent")
DESCRIBED_TYPE(BaseQuestEvent, "Tarrowby.BaseQuestEvent")
DESCRIBED_TYPE(QuestStartEvent, "Tarrowby.QuestStartEvent")
DESCRIBED_TYPE(QuestUpdateEvent, "Tarrowby.QuestUpdateEvent")

}
