#pragma once

#include "Game/Accounts/ILaunchSteps.h"

#include "Engine/UI/Screens/Popup.h"
#include "Engine/UI/Screens/PopupWatch.h"

namespace Tarrowby {

struct AuthLinkResultEvent;

// Opens the popup with the offer to restore progress, but only for a player who has linked no sign-in.
struct RestoreProgressPopupConfig : Norvex::PopupConfig {
    RestoreProgressPopupConfig();
    bool Valid() const override;
    static void Describe(TypeDescription<RestoreProgressPopupConfig> type);
};

// Offers a player on a new device to sign in and get his progress back. Follows the sign-in through the events of the
// accounts. When that has ended, the popup shows the outcome while it closes.
class RestoreProgressService final : public Target, public IRestoreProgressPrompt {
public:
    // In seconds: how long to wait for the account's state after a sign-in, and then for the popup to close.
    static constexpr float TIMEOUT = 5;
    static constexpr float POPUP_CLOSE_TIMEOUT = 0.5f;

    RestoreProgressService();
    static void Describe(TypeDescription<RestoreProgressService> type);

    // Whether the offer is due: once at the first start, to a guest without progress who may use social networks.
    bool Active() const override;
    // Shows the offer, but at most once in a launch.
    void ShowPopup() override;
    bool IsShowing() const override { return isShowing; }
    // Prevents the offer, for a launch with nobody to answer it.
    void PassOver() { wasOffered = true; }

    // The launch waits while this is true.
    bool isShowing = false;

private:
    void OnPopupShown();
    void OnPopupEnded(bool wasShown);
    bool IsPopupShowing() const { return popup && popup->IsShowing(); }

    void OnAlreadyLinked();
    void OnLinkResult(AuthLinkResultEvent &event);
    void OnTimeout();
    void OnUserStateUpdated();
    void OnSocialConnectEnd() { Complete(true); }
    void OnContinueAsGuest();
    void Complete(bool hasSucceeded);
    void OnRestoreProgressCompleteEvent();

    Norvex::PopupWatch watch;
    Connection nextShow;
    Ref<Norvex::AbstractPopup> popup;
    bool wasOffered = false;
    // Whether a sign-in from the popup is under way, and whether it has succeeded.
    bool isProcessing = false;
    bool result = false;
};

}
