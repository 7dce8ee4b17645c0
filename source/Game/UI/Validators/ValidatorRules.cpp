/*
 * Answers common questions of validator rules about the player and about cooldowns; without a
 * User, the level is 0 and no tutorial counts as completed.
 */
#include "Game/UI/Validators/ValidatorRules.h"

#include "Game/Player/User.h"

#include <cmath>

namespace Tarrowby {

int32_t PlayersUnlockedLevel() {
    const User *user = FindService<User>();
    return user ? user->UnlockedLevel() : 0;
}

bool HasCompletedTutorial(const std::string &name) {
    User *user = FindService<User>();
    return user && user->Tutorials().HasCompleted(name);
}

// With a base of 10 and a multiplier of 2, the third question gives 10 * 2^2 = 40, so the cooldown
// runs at 39 and is over at 40. Counts of 0 and 1 both give the plain base.
bool IsInGrowingCooldown(double base, double multiplier, int32_t timesAsked, int64_t elapsed) {
    return base * std::pow(multiplier, std::max(timesAsked - 1, 0)) > double(elapsed);
}

}
