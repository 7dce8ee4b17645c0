#pragma once

#include "Game/UI/BasePopup.h"

namespace Tarrowby {

// Asks a player whose session with the social network has run out to connect again. It stays open after that.
class FacebookSessionExpiredPopup final : public BasePopup<> {
public:
    static constexpr std::string_view SocialClickRef = "FacebookSessionExpiredPopup";

    // Ignored while an attempt is under way.
    void OnConnectButtonClicked();

    static void Describe(TypeDescription<FacebookSessionExpiredPopup> type);

protected:
    void OnCreated() override;

private:
    void OnPinged(bool isConnected);
    void OnLogin() { processing = false; }
    void OnLoginFailure() { processing = false; }

    bool processing = false;
};

}
