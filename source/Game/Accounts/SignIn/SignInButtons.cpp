/*
 * Runs the buttons that link, unlink or log in with an outside account, one class per provider
 * over a shared base. A click sets processing and ends in Link or Unlink; Link gets credentials
 * from the provider, directly or through a token event, and passes them to AuthInitializer.
 * Results come back as events that the base listens for, which free the button and show a message.
 * Since answers arrive later, processing keeps a second click out meanwhile, and a timer releases
 * it if no answer comes.
 */
#include "Game/Accounts/SignIn/SignInButtons.h"

#include "Game/Accounts/AccountPopups.h"
#include "Game/Accounts/CrossPlayManager.h"
#include "Game/Accounts/IPlayerInfo.h"
#include "Game/Accounts/PlayerInfoHelper.h"
#include "Game/Accounts/SignIn/AccountChanges.h"
#include "Game/Accounts/SignIn/AuthDeviceSocialLoginHelper.h"
#include "Game/Accounts/SignIn/AuthInitializer.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/ClickEvents.h"
#include "Game/UI/Controls/ButtonStateController.h"
#include "Game/UI/Controls/ScreenOverlays.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "AuthSdk/AuthService.h"
#include "Engine/Native/SignInPlugins.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/TranslationService.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "GameServices/mvcc/SocialStateResolutionManager.h"
#include "GameServices/util/SocialUtils.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Scene/Patience.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

using namespace Norvex;
namespace Auth = Kelvane::AuthSdk;

namespace {

using Auth::AccountType;

constexpr SignInProviderTraits gameCenter{"apple_game_center", "sc_apple_game_center_signin",
                                          AccountType::AppleGameCenter, "apple_game_center"};
constexpr SignInProviderTraits apple{"apple", "sc_apple_signin", AccountType::Apple, "siwa"};
constexpr SignInProviderTraits socialNetwork{"facebook", "sc_facebook_signin", AccountType::Facebook, "fb"};
constexpr SignInProviderTraits playGames{"google_play_games", "sc_google_play_games_signin", AccountType::GooglePlay,
                                         "google_play_games"};
constexpr SignInProviderTraits google{"google", "sc_google_signin", AccountType::GoogleSignIn, "google"};

// A configuration that isn't there counts as switched off, which hides the game platform buttons.
bool IsCrossPlayEnabled() {
    const auto *config = Services::Config()->Get<WendalSmallFeatureConfig>();
    return config && config->enableCrossPlay;
}

template <typename Event>
void AnnounceToken(std::string_view token) {
    // Tokens travel as events, even to the button that asked for them, so that phone and editor
    // share the path through OnLoginComplete.
    Event event;
    event.Token = token;
    Services::Event()->Dispatch(event);
}

}

std::string GoogleClientId::Id() { return std::string(Platform::IsIOS ? IOS : ANDROID); }

// --- All buttons ---

void AbstractSignInOutButton::OnCreated() {
    Component::OnCreated();
    using Self = AbstractSignInOutButton;
    // The label depends on the linked accounts and on the language, so a change of either calls
    // Refresh.
    FollowAccount(*this, &Self::Refresh);
    Services::Client()->OnSocialConnect.Add(Delegate(this, &Self::Refresh));
    TranslationService::WhenLocaleChanges(Delegate(this, &Self::Refresh));
    const auto events = Services::Event();
    // The result handlers don't ask which button made the request: a result frees each button that
    // listens, not just the one clicked.
    events->AddEventHandler<PlayerIdNotChanged>(this, &Self::OnPlayerIdNotChanged);
    events->AddEventHandler<AuthLinkResultEvent>(this, &Self::OnAuthLinkResultEvent);
    events->AddEventHandler<AuthUnlinkResultEvent>(this, &Self::OnAuthUnlinkResultEvent);
    events->AddEventHandler<AuthAlreadyLinkToAnotherPlayerEvent>(this, &Self::OnAuthAlreadyLinkToAnotherPlayerEvent);
    Refresh();
}

void AbstractSignInOutButton::Refresh() {
    if (!IsPlatformMatch())
        return Host()->SetActive(false);
    // With the text key "google", a linked account gives "sc_google_unlink"; otherwise the
    // provider's own SIGN_IN key is shown.
    const std::string SIGN_OUT = Format("sc_{0}_unlink", provider.PROVIDER_TEXT_KEY);
    LabelTextUtility::SetKey(label, IsAlreadyLinked() ? SIGN_OUT : provider.SIGN_IN);
}

bool AbstractSignInOutButton::IsConnected() const { return PlayerInfoHelper::HasConnectedWith(provider.accountType); }

// In Login mode this is false even for a connected account, so a click there leads to Link, never
// to Unlink.
bool AbstractSignInOutButton::IsAlreadyLinked() const { return mode == Mode::Link && IsConnected(); }

void AbstractSignInOutButton::OnClicked() {
    if (processing || !IsPlatformMatch())
        return;
    // awaitsPhone outlives processing: the timer clears only processing, so a late answer of the
    // phone is still used, once.
    processing = awaitsPhone = true;
    // Stops the timer of the previous click, which could otherwise end this one's wait too early.
    // If the wait were 10 seconds and a first click answered after 2, a second click at 8 seconds
    // would be released at 10 instead of 18.
    patience.Stop();
    patience = Patience::CallAfter(Patience::Usual, {this, [this] { processing = false; }});
    if (IsAlreadyLinked())
        Unlink();
    else
        Link();
}

void AbstractSignInOutButton::AnnounceClick() const {
    GameSocialClickEvent click;
    const Transform *parent = GetTransform()->Parent();
    click.SocialReferrer = parent ? parent->Name() : "";
    click.NetworkId = provider.networkId;
    Services::Event()->Dispatch(click);
}

void AbstractSignInOutButton::SignInWith(const Auth::CredentialsPtr &credentials) const {
    // Only a Link button checks for a connection, as the account may have been linked while the
    // provider was answering; then nothing is sent.
    if (mode == Mode::Login)
        ServiceRef<AuthInitializer>()->Login(credentials);
    else if (!IsConnected())
        ServiceRef<AuthInitializer>()->Link(credentials);
}

// Relies on a newly made event counting as a failure. The dispatch also comes back to
// OnAuthLinkResultEvent, which clears processing.
void AbstractSignInOutButton::AnnounceLinkFailure() { Services::Event()->Dispatch<AuthLinkResultEvent>(); }

// --- Unlinking ---

void AbstractSignInOutButton::Unlink() {
    const auto config = std::make_shared<UnlinkConfirmationPopupConfig>();
    config->ProviderTextKey = provider.PROVIDER_TEXT_KEY;
    config->affirmativeActions.push_back(Delegate(this, &AbstractSignInOutButton::UnlinkInternal));
    config->closeActions.push_back(Delegate(this, &AbstractSignInOutButton::Cancel));
    // If the popup can't be displayed, neither of its actions will come, so the request is
    // cancelled here.
    if (!Services::Popup()->DisplayImmediate(config))
        Cancel();
}

void AbstractSignInOutButton::UnlinkInternal() {
    processing = false;
    const std::optional<std::string> accountId = PlayerInfoHelper::FirstIdOf(provider.accountType);
    // Without an account id there is nothing to unlink, and no result is announced.
    if (!accountId)
        return;
    const auto unlink = Auth::AuthService::Service()->UnlinkId(IdentityOf(*accountId));
    // The answer is a plain pointer: a shared one inside the future's own callback would let the
    // future keep itself alive. The id is copied, as accountId ends with this function.
    unlink->Finally(Action(this, [this, answer = unlink.get(), id = *accountId] {
        // An exception from the answer or from OnUnlinked is logged and announced as a failure, so
        // that listeners aren't left waiting.
        try {
            OnUnlinked(id, answer->Get().Status == Auth::UnlinkResultStatus::Success);
        } catch (...) {
            CaughtExceptionLogger::Error<AbstractSignInOutButton>();
            Services::Event()->Dispatch<AuthUnlinkResultEvent>();
        }
    }));
}

void AbstractSignInOutButton::OnUnlinked(const std::string &, bool hasSucceeded) {
    AuthUnlinkResultEvent result;
    result.Success = hasSucceeded;
    Services::Event()->Dispatch(result);
}

// --- Outcome of a request ---

void AbstractSignInOutButton::ShowMessage(std::string_view key) const {
    if (overlayMessage)
        overlayMessage->ShowMessage(Services::Translation()->Translate(key));
}

void AbstractSignInOutButton::OnAuthLinkResultEvent(AuthLinkResultEvent &event) {
    processing = false;
    ShowMessage(event.Success ? LINK_SUCCESS : LINK_FAIL);
}

void AbstractSignInOutButton::OnAuthUnlinkResultEvent(AuthUnlinkResultEvent &event) {
    processing = false;
    ShowMessage(event.Success ? UNLINK_SUCCESS : UNLINK_FAIL);
}

void AbstractSignInOutButton::OnAuthAlreadyLinkToAnotherPlayerEvent(AuthAlreadyLinkToAnotherPlayerEvent &event) {
    processing = false;
    ShowMessage(event.IsWanted ? "which_progress_stayed" : LINK_FAIL_ALREADY_LINKED);
}

// --- The phone's game platform ---

void PlatformSignInOutButton::Link() {
    // May run twice for one click. If the player isn't authenticated, the last branch signs him in
    // and calls Link again, which then takes the middle branch and asks for the access that the
    // credentials are made from. awaitsPhone, set by the click, stays true in between.
    ServiceRef<AuthDeviceSocialLoginHelper>()->ResetAttemptsCounter();
    AnnounceClick();
    if (Platform::IsEditor) {
        AnnounceLinkFailure();
        processing = false;
    } else if (CrossPlay::LocalUser().authenticated()) {
        const auto onAccess = [this](const ServerSideAccessResponse &access) {
            processing = false;
            // Takes one answer for each click. A second answer finds awaitsPhone false and
            // returns, so the account isn't linked twice.
            if (!std::exchange(awaitsPhone, false))
                return;
            if (access.Result)
                ServiceRef<AuthInitializer>()->Link(CredentialsOf(access));
            else
                AnnounceLinkFailure();
        };
        CrossPlay::RequestServerSideAccess(ClientId(), {this, onAccess});
    } else {
        const auto onAuthenticated = [this](bool isSignedIn) {
            if (isSignedIn)
                Link();
            else
                AnnounceLinkFailure();
        };
        ServiceRef<CrossPlayManager>()->Authenticate({this, onAuthenticated});
    }
}

void PlatformSignInOutButton::UnlinkInternal() {
    // Keeps the next launch from linking the account again.
    ServiceRef<AuthDeviceSocialLoginHelper>()->SetUnlinked(true);
    if (!Platform::IsEditor)
        return AbstractSignInOutButton::UnlinkInternal();
    processing = false;
    Services::Event()->Dispatch<AuthUnlinkResultEvent>();
}

AppleGameCenterSignInOutButton::AppleGameCenterSignInOutButton() : PlatformSignInOutButton(gameCenter) {}
bool AppleGameCenterSignInOutButton::IsPlatformMatch() const { return Platform::IsIOS && IsCrossPlayEnabled(); }
Auth::CredentialsPtr AppleGameCenterSignInOutButton::CredentialsOf(const ServerSideAccessResponse &access) const {
    // Game Center signs the team player id, bundle id, timestamp and salt together, so these have
    // to reach the server unchanged for the signature to hold.
    return std::make_shared<Auth::AppleGameCenterCredentials>(access.GamePlayerId, access.Url, access.Sig, access.Salt,
                                                              access.Timestamp, access.TeamPlayerId, Apple::BUNDLE_ID);
}
Auth::IdentityPtr AppleGameCenterSignInOutButton::IdentityOf(const std::string &accountId) const {
    return std::make_shared<Auth::AppleGameCenterIdentity>(accountId);
}

GooglePlayGamesSignInOutButton::GooglePlayGamesSignInOutButton() : PlatformSignInOutButton(playGames) {}
bool GooglePlayGamesSignInOutButton::IsPlatformMatch() const {
    return Platform::IsAndroid && !Platform::IsAmazon && !Platform::IsFlexion && IsCrossPlayEnabled();
}
Auth::CredentialsPtr GooglePlayGamesSignInOutButton::CredentialsOf(const ServerSideAccessResponse &access) const {
    return std::make_shared<Auth::GooglePlayCredentials>(access.Token);
}
Auth::IdentityPtr GooglePlayGamesSignInOutButton::IdentityOf(const std::string &accountId) const {
    return std::make_shared<Auth::GooglePlayIdentity>(accountId);
}

// --- Providers that hand out a token ---

// These buttons listen for a token only until their own sign-in has ended, well or not: the next token may be meant for
// another button.

AppleSignInOutButton::AppleSignInOutButton() : AbstractSignInOutButton(apple) {}
bool AppleSignInOutButton::IsPlatformMatch() const { return Platform::IsIOS; }

void AppleSignInOutButton::Link() {
    // Takes off the handler of an earlier click first. Two handlers would turn one token into two
    // sign-ins.
    RemoveLoginHandlers();
    handlers.Add<SiwaLoginCompleteEvent>(this, &AppleSignInOutButton::OnLoginComplete);
    AnnounceClick();
    if (Platform::IsEditor) {
        // In the editor no provider is asked; the token event is sent at once, and OnLoginComplete
        // receives it because its handler is already added.
        AnnounceToken<SiwaLoginCompleteEvent>("8064925");
        processing = false;
        return;
    }
    const auto onLogin = [this](const SignInWithApple::UserInfo &user) {
        // Success needs no clean-up here, as OnLoginComplete removes the handler when the token
        // event arrives. After a failure no such event comes, so the handler is removed by hand.
        if (user.DidSucceed())
            return AnnounceToken<SiwaLoginCompleteEvent>(user.IdToken);
        RemoveLoginHandlers();
        AnnounceLinkFailure();
    };
    // onLogin is captured by copy, because Link may have returned by the time the phone answers.
    const auto onState = [this, onLogin](SignInWithApple::UserCredentialState state) {
        // A user who has already authorized the app gets the quick login; any other state needs
        // the full one, which also asks for the name.
        if (state == SignInWithApple::UserCredentialState::Authorized)
            SignInWithApple::QuickLogin({this, onLogin});
        else
            SignInWithApple::Login(SignInWithApple::LoginOptions::IncludeName, {this, onLogin});
        // The button is free as soon as the login has been started; a further click then replaces
        // the handler.
        processing = false;
    };
    SignInWithApple::GetCredentialState("", {this, onState});
}

void AppleSignInOutButton::RemoveLoginHandlers() { handlers.Remove(); }

void AppleSignInOutButton::OnLoginComplete(SiwaLoginCompleteEvent &event) {
    // Removed before signing in, so a token that comes during the sign-in isn't taken for this
    // button's.
    RemoveLoginHandlers();
    SignInWith(std::make_shared<Auth::AppleCredentials>(event.Token));
}
Auth::IdentityPtr AppleSignInOutButton::IdentityOf(const std::string &accountId) const {
    return std::make_shared<Auth::AppleIdentity>(accountId);
}

GoogleSignInOutButton::GoogleSignInOutButton() : AbstractSignInOutButton(google) {}
bool GoogleSignInOutButton::IsPlatformMatch() const {
    const auto *config = Services::Config()->Get<SmallFeatureConfig>();
    return !Platform::IsWeb && !Platform::IsFlexion && !Platform::IsAmazon && config && config->googleSignInEnabled;
}

void GoogleSignInOutButton::Link() {
    RemoveLoginHandlers();
    handlers.Add<GoogleLoginCompleteEvent>(this, &GoogleSignInOutButton::OnLoginComplete);
    AnnounceClick();
    if (Platform::IsEditor) {
        AnnounceToken<GoogleLoginCompleteEvent>("99173");
        processing = false;
        return;
    }
    GoogleSignIn::Initialize(GoogleClientId::Id());
    const auto onLogin = [this](const GoogleSignIn::UserInfo &user) {
        if (user.DidSucceed()) {
            AnnounceToken<GoogleLoginCompleteEvent>(user.IdToken);
        } else {
            RemoveLoginHandlers();
            AnnounceLinkFailure();
        }
        // Cleared when the answer is in, unlike in the Apple button, which clears it when the
        // login starts.
        processing = false;
    };
    GoogleSignIn::SignIn({this, onLogin}, *Services::Async()->Dispatcher());
}

void GoogleSignInOutButton::RemoveLoginHandlers() { handlers.Remove(); }

void GoogleSignInOutButton::OnLoginComplete(GoogleLoginCompleteEvent &event) {
    RemoveLoginHandlers();
    SignInWith(std::make_shared<Auth::GoogleSignInCredentials>(event.Token));
}
Auth::IdentityPtr GoogleSignInOutButton::IdentityOf(const std::string &accountId) const {
    return std::make_shared<Auth::GoogleSignInIdentity>(accountId);
}

FacebookSignInOutButton::FacebookSignInOutButton() : AbstractSignInOutButton(socialNetwork) {}
bool FacebookSignInOutButton::IsPlatformMatch() const { return !Platform::IsWeb; }

void FacebookSignInOutButton::Link() {
    RemoveLoginHandlers();
    // LoginCompleteEvent comes from FacebookEventHandler once the network service reports a login.
    // Either of the two handlers removes both, so none is left over for the next login.
    handlers.Add<LoginCompleteEvent>(this, &FacebookSignInOutButton::OnLoginComplete);
    handlers.Add<LoginFailureEvent>(this, &FacebookSignInOutButton::OnLoginFailure);
    AnnounceClick();
    Services::Facebook()->LoginWithReadPermissions();
    processing = false;
}

void FacebookSignInOutButton::OnLoginComplete() {
    RemoveLoginHandlers();
    const IFacebookService &network = *Services::Facebook();
    SignInWith(std::make_shared<Auth::FacebookClassicCredentials>(network.Token(), network.ID().value_or("")));
}

void FacebookSignInOutButton::OnLoginFailure() {
    RemoveLoginHandlers();
    AnnounceLinkFailure();
}

void FacebookSignInOutButton::RemoveLoginHandlers() { handlers.Remove(); }

void FacebookSignInOutButton::UnlinkInternal() {
    // Logs out before the server is asked, so the session on this device ends even if unlinking
    // fails.
    if (IsConnected())
        Services::Facebook()->LogOut();
    AbstractSignInOutButton::UnlinkInternal();
}

void FacebookSignInOutButton::OnAuthUnlinkResultEvent(AuthUnlinkResultEvent &) {
    // Unlike the base, shows no message. Dropping the handlers keeps a login that ends after the
    // unlinking from linking the account again.
    processing = false;
    RemoveLoginHandlers();
}

// Disconnects the account from the game services, too.
void FacebookSignInOutButton::OnUnlinked(const std::string &accountId, bool hasSucceeded) {
    const std::string socialId = std::string(gs::util::SocialUtils::FACEBOOKID.Value) + accountId;
    // Captures the id by value and not the button, so the error can be logged even after the
    // button is gone.
    const auto onFailure = [socialId](const gs::APIError &error) {
        Services::GetLogger<FacebookSignInOutButton>().Error(
            "UnlinkInternal: Unable to disconnectSocialFromPlayer for {0}, current PlayerId {1}, error: {2}", socialId,
            ServiceRef<IPlayerInfo>()->PlayerId(), error.what());
    };
    // A failure here is only logged: the result that the base announces next depends on
    // hasSucceeded alone, and doesn't wait for this answer.
    Services::Client()->SocialStateResolutionManager().DisconnectSocialFromPlayer(
        socialId, [](const Dictionary &) {}, onFailure);
    AbstractSignInOutButton::OnUnlinked(accountId, hasSucceeded);
}

Auth::IdentityPtr FacebookSignInOutButton::IdentityOf(const std::string &accountId) const {
    return std::make_shared<Auth::FacebookClassicIdentity>(accountId);
}

// --- Descriptions ---

void AbstractSignInOutButton::Describe(TypeDescription<AbstractSignInOutButton> type) {
    // The fields and the click method are described once, here; the descriptions of the derived
    // buttons just name their base.
    type.Base<Component>()
        .Fields<&AbstractSignInOutButton::mode, &AbstractSignInOutButton::label, &AbstractSignInOutButton::button,
                &AbstractSignInOutButton::buttonStateController, &AbstractSignInOutButton::overlayMessage,
                &AbstractSignInOutButton::useLoadingSortingLayer>()
        .Methods<&AbstractSignInOutButton::OnClicked>();
}
void PlatformSignInOutButton::Describe(TypeDescription<PlatformSignInOutButton> type) {
    type.Base<AbstractSignInOutButton>();
}
void AppleGameCenterSignInOutButton::Describe(TypeDescription<AppleGameCenterSignInOutButton> type) {
    type.Base<PlatformSignInOutButton>();
}
void GooglePlayGamesSignInOutButton::Describe(TypeDescription<GooglePlayGamesSignInOutButton> type) {
    type.Base<PlatformSignInOutButton>();
}
void AppleSignInOutButton::Describe(TypeDescription<AppleSignInOutButton> type) {
    type.Base<AbstractSignInOutButton>();
}
void GoogleSignInOutButton::Describe(TypeDescription<GoogleSignInOutButton> type) {
    type.Base<AbstractSignInOutButton>();
}
void FacebookSignInOutButton::Describe(TypeDescription<FacebookSignInOutButton> type) {
    type.Base<AbstractSignInOutButton>();
}
DESCRIBED_ENUM(AbstractSignInOutButton::Mode, "Tarrowby.AbstractSignInOutButton.Mode",
               {"Link", AbstractSignInOutButton::Mode::Link}, {"Login", AbstractSignInOutButton::Mode::Login})
DESCRIBED_TYPE(AbstractSignInOutButton, "Tarrowby.AbstractSignInOutButton")
DESCRIBED_TYPE(PlatformSignInOutButton, "Tarrowby.PlatformSignInOutButton")
DESCRIBED_TYPE(AppleGameCenterSignInOutButton, "Tarrowby.AppleGameCenterSignInOutButton")
DESCRIBED_TYPE(GooglePlayGamesSignInOutButton, "Tarrowby.GooglePlayGamesSignInOutButton")
DESCRIBED_TYPE(AppleSignInOutButton, "Tarrowby.AppleSignInOutButton")
DESCRIBED_TYPE(GoogleSignInOutButton, "Tarrowby.GoogleSignInOutButton")
DESCRIBED_TYPE(FacebookSignInOutButton, "Tarrowby.FacebookSignInOutButton")

}
