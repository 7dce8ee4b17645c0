#pragma once

#include "Game/Accounts/ILaunchSteps.h"

#include "Engine/UI/Screens/Popup.h"
#include "Engine/UI/Screens/PopupWatch.h"

namespace Tarrowby {

struct AuthLinkResultEvent;

// Only for a player who has linked no sign-in.
struct RestoreProgressPopupConfig : Norvex::PopupConfig {
    RestoreProgressPopupConfig();
    bool Valid() const override;
    static void Describe(TypeDescription<RestoreProgressPopupConfig> type);
};

// Offers a player on a new device to sign in and get his progress back. It follows the attempt through the events of
// the accounts, closes the popup, and has it tell what came of it.
class RestoreProgressService final : public Target, public IRestoreProgressPrompt {
public:
    // In seconds: how long the account's state is waited for after a link, and how long the popup's last words stay.
    static constexpr float TIMEOUT = 5;
    static constexpr float POPUP_CLOSE_TIMEOUT = 0.5f;

    RestoreProgressService();
    static void Describe(TypeDescription<RestoreProgressService> type);

    // Whether the offer is due: once at the first start, to a guest without progress who may use social networks.
    bool Active() const override;
    // At most once in a launch.
    void ShowPopup() override;
    bool IsShowing() const override { return isShowing; }
    // For a launch that nobody watches.
    void PassOver() { wasOffered = true; }

    // The launch waits as long as this holds.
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
    // A sign-in from the popup is under way, and what it has come to.
    bool isProcessing = false;
    bool result = false;
};

}
