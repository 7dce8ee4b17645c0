#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/HappyHour/HappyHourPopup.h"

#include "Engine/LiveEvents/TimeboxModelManager.h"

namespace Tarrowby {

// It runs, and the player has not been told yet.
RULE_VALIDATOR(HappyHourBeginsValidator, ValidatedEventRule, Norvex::AbstractTimeboxModel &model) {
    return model.IsActiveWithTimeLeft() && !model.State()->Data().Has(HappyHourPopup::SEEN);
}

}
