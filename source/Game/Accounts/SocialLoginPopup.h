#pragma once

#include "Game/UI/BasePopup.h"

namespace Tarrowby {

// Invites the player to log in to the social network. This doesn't link his account to it.
class SocialLoginPopup : public BasePopup<> {
public:
    // Begins to log the player in. Does nothing during another attempt, or if IsOffered returns false.
    void OnConnectButtonClicked();

    static void Describe(TypeDescription<SocialLoginPopup> type);

protected:
    // The referrer is for analytics.
    explicit SocialLoginPopup(std::string_view socialReferrer) : socialReferrer(socialReferrer) {}

    void OnCreated() override;
    virtual bool IsOffered() const { return true; }

private:
    void OnPinged(bool isConnected);
    void OnLogin() { processing = false; }
    void OnLoginFailure() { processing = false; }

    const std::string_view socialReferrer;
    bool processing = false;
};

}
