/*
 * Describes the events with which quests report their tasks to analytics, bases included, under
 * their text names. The quest events rest on TaskUpdateEvent, even QuestStartEvent and
 * QuestTaskStartEvent, which report a start.
 */
#include "Game/Events/QuestTrackingEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(TaskStartEvent, "Tarrowby.TaskStartEvent")
DESCRIBED_TYPE(TaskUpdateEvent, "Tarrowby.TaskUpdateEvent")
DESCRIBED_TYPE(BaseQuestEvent, "Tarrowby.BaseQuestEvent")
DESCRIBED_TYPE(QuestStartEvent, "Tarrowby.QuestStartEvent")
DESCRIBED_TYPE(QuestUpdateEvent, "Tarrowby.QuestUpdateEvent")
DESCRIBED_TYPE(BaseQuestTaskEvent, "Tarrowby.BaseQuestTaskEvent")
DESCRIBED_TYPE(QuestTaskStartEvent, "Tarrowby.QuestTaskStartEvent")
DESCRIBED_TYPE(QuestTaskUpdateEvent, "Tarrowby.QuestTaskUpdateEvent")
DESCRIBED_TYPE(BasePVPEvent, "Tarrowby.BasePVPEvent")

}
