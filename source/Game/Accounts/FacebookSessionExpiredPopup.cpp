/*
 * Registers the popup with the social login popup as its base, adding no fields or methods.
 */
#include "Game/Accounts/FacebookSessionExpiredPopup.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void FacebookSessionExpiredPopup::Describe(TypeDescription<FacebookSessionExpiredPopup> type) {
    type.Base<SocialLoginPopup>();
}
DESCRIBED_TYPE(FacebookSessionExpiredPopup, "Tarrowby.FacebookSessionExpiredPopup")

}
