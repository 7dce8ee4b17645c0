/*
 * Defines a rule that holds when the model has a group with a user.
 */
#include "Game/EventKit/EventValidators.h"

#include "Engine/LiveEvents/Pvp/PVPRecords.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(PvpEventLocalUserValidator, EventModelRule, IPVPModel &model) {
    return model.PvpGroup() && model.PvpGroup()->User();
}

}
