/*
 * Passes if at least one active sprint has its unlock popup or full race end animation to show;
 * without sprints it fails.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/SugarSprint/IVazedUreradV2QuestModel.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(VazedUreradV2SequencedPopupValidator, PlainRule, ) {
    return std::ranges::any_of(FindEvents<IVazedUreradV2QuestModel>(), [](const IVazedUreradV2QuestModel *race) {
        return race->IsActive() && (race->ShowUnlockPopup() || race->ShowFullRaceEndAnimation());
    });
}

}
