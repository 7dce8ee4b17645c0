/*
 * Stores a clone of the parameters as the whole set of quests, so a quest that the parameters lack
 * is gone from the state afterwards.
 */
#include "GameServices/quest/UpdateQuestsOp.h"

#include "Foundation/Describe.h"
#include "GameServices/quest/QuestConstants.h"

namespace gs::quest {

void UpdateQuestsOp::Execute(const Dictionary &state, const Dictionary &params, state::SyncOpServices &) {
    state.Set(QuestConstants::Quests, Value(params).Clone());
}

void UpdateQuestsOp::Describe(TypeDescription<UpdateQuestsOp> type) { type.Constructor<>(); }
DESCRIBED_TYPE(UpdateQuestsOp, "gs.quest.UpdateQuestsOp")

}
