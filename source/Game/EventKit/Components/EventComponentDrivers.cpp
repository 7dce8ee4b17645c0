/*
 * Registers the drivers for events and quests with the type system; both take all their behaviour
 * from AbstractComponentDriver and differ only in the model type.
 */
#include "Game/EventKit/Components/EventComponentDrivers.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void EventModelComponentDriver::Describe(TypeDescription<EventModelComponentDriver> type) {
    type.Base<AbstractComponentDriver>();
}
void BaseQuestModelComponentDriver::Describe(TypeDescription<BaseQuestModelComponentDriver> type) {
    type.Base<AbstractComponentDriver>();
}
DESCRIBED_TYPE(EventModelComponentDriver, "Tarrowby.EventModelComponentDriver")
DESCRIBED_TYPE(BaseQuestModelComponentDriver, "Tarrowby.BaseQuestModelComponentDriver")

}
