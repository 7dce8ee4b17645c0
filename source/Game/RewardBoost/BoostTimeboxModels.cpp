/*
 * Defines the timebox models of the boosts, one of them with a lowest level.
 */
#include "Game/EventKit/Timeboxes/BaseTimeboxModel.h"
#include "Game/Player/User.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

TIMEBOX_MODEL(BoostACoinTimeboxModel)
TIMEBOX_MODEL(BoostAMoveTimeboxModel)
TIMEBOX_MODEL(BoostATicketTimeboxModel)

// Boosts are only for players who have reached this level.
constexpr int32_t BOOST_A_REWARD_FIRST_LEVEL = 46;
TIMEBOX_MODEL(
    BoostARewardTimeboxModel, bool IsActive() const override {
        // At unlocked level 45 even a running timebox counts as inactive, at 46 it is active.
        return BaseTimeboxModel::IsActive() &&
               Norvex::ServiceRef<BaseUser>()->UnlockedLevel() >= BOOST_A_REWARD_FIRST_LEVEL;
    })

}
