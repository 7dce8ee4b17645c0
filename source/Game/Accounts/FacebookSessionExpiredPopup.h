#pragma once

#include "Game/Accounts/SocialLoginPopup.h"

namespace Tarrowby {

// Asks a player whose session with the social network has run out to connect again. Stays open even when he is
// connected.
class FacebookSessionExpiredPopup final : public SocialLoginPopup {
public:
    static constexpr std::string_view SocialClickRef = "FacebookSessionExpiredPopup";

    FacebookSessionExpiredPopup() : SocialLoginPopup(SocialClickRef) {}
    static void Describe(TypeDescription<FacebookSessionExpiredPopup> type);
};

}
