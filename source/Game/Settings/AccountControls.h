#pragma once

#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Scene/Component.h"

namespace Hostside {
class Button;
class Image;
class Label;
}

// What the settings offer for the player's account, beside the sign-ins.
namespace Tarrowby {

class ButtonStateController;
class OverlayMessageComponent;
struct AuthLinkResultEvent;
struct AuthUnlinkResultEvent;

// A control for the player's account. It hides itself from players who may not use social networks.
class AccountControl : public Component, public IPointerClickHandler {
public:
    static void Describe(TypeDescription<AccountControl> type);

protected:
    void OnCreated() override;
    virtual bool IsOffered() const;
    virtual void Refresh() = 0;

private:
    void OnComplianceStateChanged();
};

// Opens the popup with the sign-ins. A dot reminds of it while nothing is linked.
class LinkAccountButton final : public AccountControl {
public:
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<LinkAccountButton> type);

private:
    void Refresh() override;

    Ref<Image> pip;
};

// Switches to another account. Shown only once a sign-in is linked: a mere guest could never come back.
class SwitchAccountButton final : public AccountControl {
public:
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<SwitchAccountButton> type);

private:
    bool IsOffered() const override;
    void Refresh() override;
};

// Declines the offer to restore the player's progress.
class ContinueAsGuestButton final : public Component {
public:
    void Click();

    static void Describe(TypeDescription<ContinueAsGuestButton> type);
};

// Asks three times, then has the help desk delete the account.
class DeleteAppleAccountButton final : public Component {
public:
    static constexpr std::string_view DELETE_TITLE = "delete_account";
    static constexpr std::string_view DELETE_ACCOUNT = "delete_account_button";
    static constexpr std::string_view DELETE_ACCOUNT_NEXT = "delete_account_next";
    static constexpr std::string_view DELETE_ACCOUNT_INTRO = "delete_account_intro";
    static constexpr std::string_view DELETE_ACCOUNT_INFO = "delete_account_info";
    static constexpr std::string_view DELETE_ACCOUNT_YOU_SURE = "delete_account_you_sure";

    void OnClicked();
    // Called by the help desk as it deletes the account: unlinks the guest and gives this device a new id. Calls back
    // even if the request to the account service fails.
    static void UnlinkGuest(const Action &onComplete);

    static void Describe(TypeDescription<DeleteAppleAccountButton> type);

protected:
    void OnCreated() override;
};

// Would unlink this device. It is never shown.
class UnlinkDeviceButton final : public Component {
public:
    void OnClicked() {}

    static void Describe(TypeDescription<UnlinkDeviceButton> type);

protected:
    void OnCreated() override;

private:
    static bool CanDisplay() { return false; }
    void Refresh();
    void OnAuthLinkResultEvent(AuthLinkResultEvent &event);
    void OnAuthUnlinkResultEvent(AuthUnlinkResultEvent &event);
    void OnAuthAlreadyLinkToAnotherPlayerEvent();
    void End(std::string_view messageKey);

    Ref<Label> label;
    Ref<Button> button;
    Ref<ButtonStateController> buttonStateController;
    Ref<OverlayMessageComponent> overlayMessage;
    bool processing = false;
};

}
