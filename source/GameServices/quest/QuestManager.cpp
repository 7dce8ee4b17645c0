/*
 * Describes the quest manager that does nothing, with its default constructor.
 */
#include "GameServices/quest/QuestManager.h"

#include "Foundation/Describe.h"

namespace gs::quest {

void NullQuestManager::Describe(TypeDescription<NullQuestManager> type) { type.Constructor<>(); }
DESCRIBED_TYPE(NullQuestManager, "gs.quest.NullQuestManager")

}
