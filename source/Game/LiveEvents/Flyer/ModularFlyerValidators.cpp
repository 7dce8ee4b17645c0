/*
 * Decides whether a flyer's popup may open by itself now, from its time left, its limit and its
 * cooldown.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/Flyer/IModularFlyerGemModel.h"
#include "Game/Player/User.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(ModularFlyerSequencedPopupValidator, ValidatedEventRule, IModularFlyerGemModel &flyer) {
    if (!flyer.IsActiveWithTimeLeft() || (flyer.MaxAutoPopup() >= 0 && flyer.NumAutoPopup() >= flyer.MaxAutoPopup()))
        return false;
    User *user = FindService<User>();
    const int32_t previous = flyer.PreviousAutoPopupSession();
    // After an opening in start 10 with a cooldown of 2, start 12 is refused and start 13 passes.
    return previous == -1 || (user && user->Sessions().SessionCount() - previous > flyer.CooldownSessions());
}

}
