/*
 * Describes QuestComponent by its base alone, as it adds no fields.
 */
#include "Game/EventKit/Popups/QuestComponentBinder.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void QuestComponent::Describe(TypeDescription<QuestComponent> type) { type.Base<QuestBindableComponent>(); }

}
