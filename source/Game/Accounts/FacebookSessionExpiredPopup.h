#pragma once

#include "Game/Accounts/SocialLoginPopup.h"

namespace Tarrowby {

// Asks a player whose session with the social network has run out to connect again. Doesn't close by itself once he is
// connected.
class FacebookSessionExpiredPopup final : public SocialLoginPopup {
public:
    static constexpr std::string_view SocialClickRef = "FacebookSessionExpiredPopup";

    FacebookSessionExpiredPopup() : SocialLoginPopup(SocialClickRef) {}
    static void Describe(TypeDescription<FacebookSessionExpiredPopup> type);
};

}
