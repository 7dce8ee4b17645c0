/*
 * Two rules for the list of events, one for the puzzle's popup and one for the announcement of a
 * new word, which need an active model of exactly the named type.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/IcingLetters/ZozivAdUvuvireQuestModels.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(ZozivAdUvuvireEventPopupValidator, EventListRule, IZozivAdUvuvireSubQuestModel &model) {
    return model.IsActive() && IsExactly(model, "ZozivAdUvuvireSubQuestModel") && model.ShouldShowPopup();
}

RULE_VALIDATOR(ZozivAdUvuvireWatchPopupValidator, EventListRule, ZozivAdUvuvireWatchQuestModel &model) {
    return model.IsActive() && IsExactly(model, "ZozivAdUvuvireWatchQuestModel") && model.ShouldShowWatchPopup();
}

}
