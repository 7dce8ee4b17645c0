/*
 * Accepts a group competition only when it has a group and the player is in it.
 */
#include "Game/LiveEvents/EventValidators.h"
#include "Game/LiveEvents/Pvp/IPVPGroup.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(PvpEventLocalUserValidator, EventModelRule, IPVPGroupModel &model) {
    return model.PvpGroup() && model.PvpGroup()->HasUser();
}

}
