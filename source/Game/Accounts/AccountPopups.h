#pragma once

#include "Game/Accounts/RestoreProgressService.h"
#include "Game/Accounts/SocialLoginPopup.h"
#include "Game/UI/PopupConfigs.h"

#include "Hostside/Text/Label.h"

// The popups around the player's account. For the sign-in buttons in their templates, see SignIn/SignInButtons.h.
namespace Tarrowby {

class OverlayMessageComponent;
struct AuthLinkResultEvent;
struct RestoreProgressPopupFloatUpText;

using LinkAccountPopupConfig = PlainPopupConfig<CanvasViewType::LINK_ACCOUNT>;
using SwitchAccountPopupConfig = PlainPopupConfig<CanvasViewType::SWITCH_ACCOUNT>;
using SocialConnectionPopupConfig = PlainPopupConfig<CanvasViewType::SOCIAL_CONNECTION>;

struct UnlinkConfirmationPopupConfig : Norvex::PopupConfig {
    UnlinkConfirmationPopupConfig() { type = CanvasViewType::UNLINK_CONFIRMATION; }
    static void Describe(TypeDescription<UnlinkConfirmationPopupConfig> type);

    // The provider's name in the keys of texts, such as "facebook".
    std::string ProviderTextKey;
};

// Invites the player to link the account with a sign-in service, and counts these invitations. Closes once a link has
// succeeded.
class LinkAccountPopup final : public BasePopup<LinkAccountPopupConfig> {
public:
    static void Describe(TypeDescription<LinkAccountPopup> type);

protected:
    void OnCreated() override;
    bool Setup() override;

private:
    void OnAuthLinkResultEvent(AuthLinkResultEvent &event);
};

// Lets the player sign in to another account. Closes when that account's state has come.
class SwitchAccountPopup final : public BasePopup<SwitchAccountPopupConfig> {
public:
    static void Describe(TypeDescription<SwitchAccountPopup> type);

protected:
    void OnCreated() override;
};

// Offers a sign-in that restores the player's progress. Afterwards, a message on the closing popup tells him whether it
// has worked.
class RestoreProgressPopup final : public BasePopup<RestoreProgressPopupConfig> {
public:
    // Ends the hide animation early if the player goes on as a guest, as there is no outcome to show. Called by that
    // animation.
    void OnQuickHideComplete();

    static void Describe(TypeDescription<RestoreProgressPopup> type);

protected:
    void OnCreated() override;

private:
    void OnQuickHide() { canQuickHide = true; }
    void OnFloatUpText(RestoreProgressPopupFloatUpText &event);

    Ref<OverlayMessageComponent> FloatUpText;
    bool canQuickHide = false;
};

// Says what the player loses by unlinking. Its buttons run the actions of the configuration.
class UnlinkConfirmationPopup final : public BasePopup<UnlinkConfirmationPopupConfig> {
public:
    static constexpr std::string_view WARNING_KEY_1 = "unlink_warning_1";
    static constexpr std::string_view WARNING_KEY_2 = "unlink_warning_2";

    static void Describe(TypeDescription<UnlinkConfirmationPopup> type);

protected:
    bool Setup() override;

private:
    Ref<Label> unlinkWarning1;
    Ref<Label> unlinkWarning2;
    // The warning about friends, shown only for the social network.
    Ref<Label> unlinkWarning3;
};

// Invites a player who isn't logged in to the social network to do so. Closes once he is connected.
class SocialConnectionPopup final : public SocialLoginPopup {
public:
    static constexpr std::string_view SocialClickRef = "SocialConnectPopup";

    SocialConnectionPopup() : SocialLoginPopup(SocialClickRef) {}
    static void Describe(TypeDescription<SocialConnectionPopup> type);

protected:
    void OnCreated() override;
    bool Setup() override;
    bool IsOffered() const override;

private:
    void OnSocialConnect();
};

}
