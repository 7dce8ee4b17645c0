#pragma once

#include "AuthSdk/Credentials.h"
#include "Engine/Services/BusHandlers.h"
#include "Hostside/Scene/Component.h"

namespace Hostside {
class Button;
class Label;
}

namespace Norvex {
struct ServerSideAccessResponse;
}

// One button for each provider that a player may sign in with.
namespace Tarrowby {

// How the game is registered with the providers.
struct GoogleClientId {
    static constexpr std::string_view ANDROID = "305716284093-h2j8g5d1f6s9a3z7x4c0v8b2n5m1q6w3.clients.example";
    static constexpr std::string_view IOS = "305716284093-k4v9m2x7q1w8e3r6t0y5u2i9o4p7a1s3.clients.example";
    static std::string Id();
};
struct Apple {
    static constexpr std::string_view BUNDLE_ID = "com.kelvane.tarrowby";
};

class ButtonStateController;
class OverlayMessageComponent;
struct AuthAlreadyLinkToAnotherPlayerEvent;
struct AuthLinkResultEvent;
struct AuthUnlinkResultEvent;
struct GoogleLoginCompleteEvent;
struct SiwaLoginCompleteEvent;

struct SignInProviderTraits {
    // The provider's name in the keys of texts.
    std::string_view PROVIDER_TEXT_KEY;
    // The key of the caption with which the button offers to sign in.
    std::string_view SIGN_IN;
    Kelvane::AuthSdk::AccountType accountType;
    // For analytics.
    std::string_view networkId;
};

// Links the player's account with a provider, or removes the link. In Mode::Login, switches to the player who is linked
// with the provider's account. Shows the outcome of all such requests, even of other buttons. Templates must connect
// the button's onClick with OnClicked.
class AbstractSignInOutButton : public Component {
public:
    enum class Mode : int32_t { Link, Login };

    virtual void OnClicked();

    static void Describe(TypeDescription<AbstractSignInOutButton> type);

protected:
    using IdentityPtr = Kelvane::AuthSdk::IdentityPtr;

    // Keys of the translation.
    static constexpr std::string_view ALREADY_SIGNED_IN = "sc_AlreadySignedIn";
    static constexpr std::string_view UNLINK_SUCCESS = "sc_account_unlink_success";
    static constexpr std::string_view UNLINK_FAIL = "sc_account_unlink_fail";
    static constexpr std::string_view LINK_SUCCESS = "sign_in_success_title";
    static constexpr std::string_view LINK_FAIL = "sign_in_fail_description";
    static constexpr std::string_view LINK_FAIL_ALREADY_LINKED = "sign_in_fail_already_linked_description";
    static constexpr std::string_view SWITCH_ACCOUNT_SAME_ACCOUNT = "sign_in_fail_same_account_description";

    explicit AbstractSignInOutButton(const SignInProviderTraits &provider) : provider(provider) {}

    void OnCreated() override;

    virtual void OnAuthUnlinkResultEvent(AuthUnlinkResultEvent &event);
    virtual void OnAuthAlreadyLinkToAnotherPlayerEvent(AuthAlreadyLinkToAnotherPlayerEvent &event);
    virtual void OnAuthLinkResultEvent(AuthLinkResultEvent &event);
    // Whether this provider is offered here at all.
    virtual bool IsPlatformMatch() const = 0;
    virtual bool IsAlreadyLinked() const;
    virtual void Link() = 0;
    // Asks the player to confirm first.
    virtual void Unlink();
    virtual void Cancel() { processing = false; }
    virtual void UnlinkInternal();
    // Updates the caption. Hides the button for good if its provider is not offered here.
    virtual void Refresh();

    virtual IdentityPtr IdentityOf(const std::string &accountId) const = 0;
    // Called with the service's answer.
    virtual void OnUnlinked(const std::string &accountId, bool hasSucceeded);

    bool IsConnected() const;
    void AnnounceClick() const;
    // Links or logs in, by the mode of this button.
    void SignInWith(const Kelvane::AuthSdk::CredentialsPtr &credentials) const;
    static void AnnounceLinkFailure();

    Mode mode = Mode::Link;
    // While processing is true, clicks are ignored. A timeout resets it, as the phone may never answer. awaitsPhone
    // ensures that only the phone's first answer counts, even if it comes after the timeout.
    bool processing = false;
    bool awaitsPhone = false;

private:
    void OnPlayerIdNotChanged() { ShowMessage(SWITCH_ACCOUNT_SAME_ACCOUNT); }
    void ShowMessage(std::string_view key) const;

    const SignInProviderTraits &provider;
    Routine patience;

    Ref<Label> label;
    Ref<Button> button;
    Ref<ButtonStateController> buttonStateController;
    // Shows the outcome. May be null.
    Ref<OverlayMessageComponent> overlayMessage;
    bool useLoadingSortingLayer = false;
};

// The base of the buttons for providers that are a phone's own game platform. These buttons always link, whatever their
// Mode.
class PlatformSignInOutButton : public AbstractSignInOutButton {
public:
    static void Describe(TypeDescription<PlatformSignInOutButton> type);

protected:
    using AbstractSignInOutButton::AbstractSignInOutButton;
    void Link() override;
    void UnlinkInternal() override;

    virtual std::string ClientId() const = 0;
    virtual Kelvane::AuthSdk::CredentialsPtr CredentialsOf(const Norvex::ServerSideAccessResponse &access) const = 0;
};

class AppleGameCenterSignInOutButton final : public PlatformSignInOutButton {
public:
    AppleGameCenterSignInOutButton();
    static void Describe(TypeDescription<AppleGameCenterSignInOutButton> type);

private:
    bool IsPlatformMatch() const override;
    std::string ClientId() const override { return ""; }
    Kelvane::AuthSdk::CredentialsPtr CredentialsOf(const Norvex::ServerSideAccessResponse &access) const override;
    IdentityPtr IdentityOf(const std::string &accountId) const override;
};

class GooglePlayGamesSignInOutButton final : public PlatformSignInOutButton {
public:
    GooglePlayGamesSignInOutButton();
    static void Describe(TypeDescription<GooglePlayGamesSignInOutButton> type);

private:
    bool IsPlatformMatch() const override;
    std::string ClientId() const override { return std::string(GoogleClientId::ANDROID); }
    Kelvane::AuthSdk::CredentialsPtr CredentialsOf(const Norvex::ServerSideAccessResponse &access) const override;
    IdentityPtr IdentityOf(const std::string &accountId) const override;
};

class AppleSignInOutButton final : public AbstractSignInOutButton {
public:
    AppleSignInOutButton();
    static void Describe(TypeDescription<AppleSignInOutButton> type);

private:
    bool IsPlatformMatch() const override;
    void Link() override;
    void OnLoginComplete(SiwaLoginCompleteEvent &event);
    void RemoveLoginHandlers();
    IdentityPtr IdentityOf(const std::string &accountId) const override;
    Norvex::BusHandlers handlers;
};

class GoogleSignInOutButton final : public AbstractSignInOutButton {
public:
    GoogleSignInOutButton();
    static void Describe(TypeDescription<GoogleSignInOutButton> type);

private:
    bool IsPlatformMatch() const override;
    void Link() override;
    void OnLoginComplete(GoogleLoginCompleteEvent &event);
    void RemoveLoginHandlers();
    IdentityPtr IdentityOf(const std::string &accountId) const override;
    Norvex::BusHandlers handlers;
};

// The button for the social network. Unlinking also logs the player out there, and this button shows no message about
// it.
class FacebookSignInOutButton final : public AbstractSignInOutButton {
public:
    FacebookSignInOutButton();
    static void Describe(TypeDescription<FacebookSignInOutButton> type);

private:
    bool IsPlatformMatch() const override;
    void Link() override;
    void UnlinkInternal() override;
    void OnAuthUnlinkResultEvent(AuthUnlinkResultEvent &event) override;
    void OnUnlinked(const std::string &accountId, bool hasSucceeded) override;
    void OnLoginComplete();
    void OnLoginFailure();
    void RemoveLoginHandlers();
    IdentityPtr IdentityOf(const std::string &accountId) const override;
    Norvex::BusHandlers handlers;
};

}
