#pragma once

#include "AuthSdk/IAuthService.h"
#include "CommonSdk/Utils/BackOff.h"
#include "Foundation/Types.h"
#include "Hostside/Frames/Routine.h"

#include <set>

namespace gs {
class Client;
}
namespace gs::state {
struct StateEventArgs;
}
namespace Norvex {
class AbstractPopup;
}

namespace Tarrowby {

// Logs the player in at every start, in the background, with this device's guest account. Other accounts, such as
// Google Play, can be linked to him:
//
//     ServiceRef<AuthInitializer>()->Link(std::make_shared<GooglePlayCredentials>(code));
//
// If an account already belongs to another player, the game may switch to that player, and stays with him at later
// starts. The events of AccountEvents.h tell the outcome.
//
// Requests run one after the other. While one waits or runs, others with the same provider are ignored.
class AuthInitializer final : public Target, RoutineOwner {
public:
    using CredentialsPtr = Kelvane::AuthSdk::CredentialsPtr;

    // Starts the account client and binds this service.
    static void Initialize();
    AuthInitializer(std::shared_ptr<Kelvane::AuthSdk::IAuthService> auth, gs::Client &client);
    ~AuthInitializer() override { EndLife(); }
    static void Describe(TypeDescription<AuthInitializer> type);

    // Login and Link are called at the player's request, and dispatch the event SocialConnectEnd when done.
    void Login(const CredentialsPtr &credentials);
    // If the sign-in already has a saved game, the player goes on with whichever game is at the higher level. If he
    // doesn't agree, nothing is linked.
    void Link(const CredentialsPtr &credentials);
    // Links without the player's request: shows no question, and fails rather than lose any saved progress.
    void LinkAutomatically(const CredentialsPtr &credentials, Delegate<void(bool isLinked)> onComplete);
    // Whether a login or a link is under way.
    bool IsBusy() const { return !providersUnderWay.empty(); }

private:
    enum class LinkOutcome { Failed, Linked, StaysWithOther, Declined };

    // --- Guest login ---
    bool IsLoggedIn() const;
    void LogInAsGuest();
    Routine GuestLogin();
    void OnLoginNeeded();
    void OnNetworkBack();
    Routine RetryAfter(TimeSpan pause);

    // --- Sign-ins ---
    bool Enqueue(const CredentialsPtr &credentials, const Routine &flow);
    Routine RunInTurn(std::string provider, Routine flow);
    Routine LoginFlow(CredentialsPtr credentials);
    Routine LinkFlow(CredentialsPtr credentials, bool mayAsk, Delegate<void(bool)> onComplete);
    Routine TryLink(CredentialsPtr credentials, bool mayAsk, LinkOutcome *outcome);
    bool IsFree() const;
    Routine ResolveConflict(CredentialsPtr credentials, bool mayAsk, std::string otherPlayer, LinkOutcome *outcome);
    Kelvane::AuthSdk::FuturePtr<Dictionary> StateOf(const std::string &playerId);
    Routine SwitchTo(CredentialsPtr credentials);

    // --- Player's state ---
    // Empty until the state has been tied to a player.
    std::string PlayerOfState() const;
    Routine SendLastChanges();
    static Routine SendEvents();
    Routine ChangePlayer(std::string playerId);
    void TakePlayer(const std::string &playerId);
    Routine HandOverPaidGoods();
    void OnStateRecovered(const gs::state::StateEventArgs &args);

    const std::shared_ptr<Kelvane::AuthSdk::IAuthService> auth;
    gs::Client &client;

    Routine guestLogin;
    Routine retry;
    Routine earlyRetry;
    Kelvane::CommonSdk::ExponentialBackOff backOff;
    // Whether the guest has to log in: his last login has failed, or its tokens can't be renewed any more.
    bool isLoginDue = true;

    std::set<std::string> providersUnderWay;
    bool isSigningIn = false;
    // The popup from which the player has signed in.
    Ref<Norvex::AbstractPopup> window;
    // While true, the guest and the token may belong to different players.
    bool isSwitching = false;
    Routine change;
    bool isAwaitingState = false;
};

}
