/*
 * Lets the map entry popup open only for an exact PiggyBankQuestModel that wants to surface.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/MarzipanPiggy/IPiggyBankQuestModel.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(PiggyBankMapEntryPopupValidator, ValidatedEventRule, IPiggyBankQuestModel &bank) {
    return IsExactly(bank, "PiggyBankQuestModel") && bank.CanSurfaceOnMapEntry();
}

}
