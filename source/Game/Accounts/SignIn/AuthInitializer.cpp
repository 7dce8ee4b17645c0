#include "Game/Accounts/SignIn/AuthInitializer.h"

#include "Game/Accounts/IPlayerInfo.h"
#include "Game/Accounts/PlayerInfoHelper.h"
#include "Game/Accounts/SignIn/PaidGoods.h"
#include "Game/Accounts/SignIn/WhichProgress.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Events/NetworkEvents.h"
#include "Game/Events/PlayerEvents.h"
#include "Game/Flow/GameControllerUtils.h"
#include "Game/Levels/LevelStateManager.h"
#include "Game/Player/FreshState.h"
#include "Game/Player/User.h"

#include "AuthSdk/AuthService.h"
#include "CommonSdk/Executor/Executor.h"
#include "CommonSdk/Injection/CommonContext.h"
#include "Engine/Native/CrashReporter.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/IOstrelService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/Popup.h"
#include "Engine/UI/Screens/PopupWatch.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/Client.h"
#include "GameServices/GS.h"
#include "GameServices/analytics/Analytics.h"
#include "GameServices/data/Data.h"
#include "GameServices/di/DefaultInjector.h"
#include "GameServices/mvcc/SocialStateResolutionManager.h"
#include "GameServices/state/StateManager.h"
#include "GameServices/util/SocialUtils.h"
#include "Hostside/Web/LongestAnswer.h"
#include "Hostside/Web/SharedSecret.h"

namespace Tarrowby {

using gs::util::SocialUtils;
using Norvex::Services;
namespace Auth = Kelvane::AuthSdk;

namespace {

// The shortest time from a refused login to the next attempt, however many requests ask for one.
const TimeSpan shortestLoginPause = TimeSpan::FromSeconds(5);

// Identifies the guest by the device, so that a new installation goes on as the same guest.
class GuestOfDevice final : public Auth::IGuestProvider {
public:
    explicit GuestOfDevice(std::string id) : id(std::move(id)) {}
    std::shared_ptr<Auth::IGuest> Create() override { return std::make_shared<Auth::GsGuest>(id); }

private:
    const std::string id;
};

class LinkedSignIns final : public IPlayerInfo {
public:
    std::string PlayerId() const override {
        const Auth::PlayerInfoPtr player = PlayerInfoHelper::PlayerInfo();
        return player ? player->PlayerId() : "";
    }
    bool HasConnectedWithFacebook() const override {
        return PlayerInfoHelper::HasConnectedWith(Auth::AccountType::Facebook);
    }
    bool HasConnectedWithAnyProvider() const override { return PlayerInfoHelper::HasConnectedWithAnyProvider(); }
};

std::string SocialIdOfPlayer(const std::string &playerId) {
    return std::string(SocialUtils::PLAYERID.Value) + playerId;
}

std::optional<int32_t> UnlockedLevelIn(const Dictionary &state) { return Lenient<int32_t>(state, "unlockedLevel"); }

std::string PlayerIdIn(const Auth::LoginResult &result) {
    if (result.Status != Auth::LoginResultStatus::Success)
        throw InvalidOperationError("The account service has refused the credentials");
    return result.PlayerInfo->PlayerId();
}

void RequireLinked(const Auth::LinkResult &result) {
    if (result.Status != Auth::LinkResultStatus::Success)
        throw InvalidOperationError("The account service has refused the link");
}

}

void AuthInitializer::Initialize() {
    const Norvex::ServiceRef<Norvex::IOstrelService> device;
    Auth::AuthService::Init(Auth::AuthSettingsBuilder::Create(SharedSecret::Current())
                                .HttpServiceQueue(true)
                                .Timeout(LongestAnswer)
                                .Build(),
                            device ? std::make_shared<GuestOfDevice>(device->GetOstrel()) : nullptr);
    Services::Container().BindInstance<IPlayerInfo>(std::make_shared<LinkedSignIns>());
    Services::Container().BindInstance(
        std::make_shared<AuthInitializer>(Auth::AuthService::Service(), *Services::Client()));
}

AuthInitializer::AuthInitializer(std::shared_ptr<Auth::IAuthService> service, gs::Client &client)
    : auth(std::move(service)), client(client) {
    auth->OnUnauthenticated.Add(Delegate(this, &AuthInitializer::OnLoginNeeded));
    auth->OnRefreshExpired.Add(Delegate(this, &AuthInitializer::OnLoginNeeded));
    auth->OnResumeOnline.Add(Delegate(this, &AuthInitializer::OnNetworkBack));
    Services::Event()->AddEventHandler<NetworkOnline>(this, &AuthInitializer::OnNetworkBack);
    client.OnStateRecovered.Add(Delegate(this, &AuthInitializer::OnStateRecovered));
    client.OnSocialConnect.Add(Action(this, [this] { isAwaitingState = false; }));
    LogInAsGuest();
}

// --- Guest login ---

bool AuthInitializer::IsLoggedIn() const {
    const Auth::PlayerInfoPtr player = auth->PlayerInfo();
    return player && player->Authenticated();
}

void AuthInitializer::LogInAsGuest() {
    if (isSwitching || !guestLogin.IsOver())
        return;
    retry.Stop();
    earlyRetry.Stop();
    guestLogin = GuestLogin();
    StartRoutine(guestLogin);
}

Routine AuthInitializer::GuestLogin() {
    const auto login = auth->Login(std::make_shared<Auth::GuestCredentials>());
    co_await login;
    try {
        const std::string playerId = PlayerIdIn(login->Get());
        if (!isSigningIn)
            PaidGoods::DropThoseOf(playerId);
        if (PlayerOfState().empty() || PlayerOfState() == playerId)
            TakePlayer(playerId);
        else if (change.IsOver())
            StartRoutine(change = ChangePlayer(playerId));
        isLoginDue = false;
        backOff.Reset();
    } catch (const std::exception &) {
        Norvex::CaughtExceptionLogger::Warning<AuthInitializer>();
        auth->Unblock();
        retry = StartRoutine(RetryAfter(TimeSpan::FromMilliseconds(backOff.NextBackOff())));
    }
}

Routine AuthInitializer::RetryAfter(TimeSpan pause) {
    co_await WaitForSecondsRealtime(float(pause.TotalSeconds()));
    LogInAsGuest();
}

void AuthInitializer::OnLoginNeeded() {
    isLoginDue = true;
    // No login can succeed before the switch has ended, so requests that wait for one have to fail.
    if (isSwitching)
        auth->Unblock();
    else if (retry.IsOver())
        LogInAsGuest();
    else if (earlyRetry.IsOver())
        earlyRetry = StartRoutine(RetryAfter(shortestLoginPause));
}

void AuthInitializer::OnNetworkBack() {
    if (isLoginDue)
        LogInAsGuest();
}

// --- Sign-ins ---

void AuthInitializer::Login(const CredentialsPtr &credentials) {
    window = Services::Popup()->CurrentPopup();
    Enqueue(credentials, LoginFlow(credentials));
}

void AuthInitializer::Link(const CredentialsPtr &credentials) {
    window = Services::Popup()->CurrentPopup();
    Enqueue(credentials, LinkFlow(credentials, true, [](bool) { Services::Event()->Dispatch<SocialConnectEnd>(); }));
}

void AuthInitializer::LinkAutomatically(const CredentialsPtr &credentials, Delegate<void(bool)> onComplete) {
    if (!Enqueue(credentials, LinkFlow(credentials, false, onComplete)))
        onComplete(false);
}

bool AuthInitializer::Enqueue(const CredentialsPtr &credentials, const Routine &flow) {
    const std::string provider = Require(credentials, "credentials").Path().front();
    if (!providersUnderWay.insert(provider).second)
        return false;
    StartRoutine(RunInTurn(provider, flow));
    return true;
}

Routine AuthInitializer::RunInTurn(std::string provider, Routine flow) {
    while (isSigningIn || isAwaitingState)
        co_await NextFrame();
    isSigningIn = true;
    co_await flow;
    isSigningIn = false;
    providersUnderWay.erase(provider);
}

Routine AuthInitializer::LoginFlow(CredentialsPtr credentials) {
    try {
        co_await SwitchTo(credentials);
    } catch (const std::exception &) {
        Norvex::CaughtExceptionLogger::Warning<AuthInitializer>();
        Services::Event()->Dispatch<AuthLinkResultEvent>();
    }
    Services::Event()->Dispatch<SocialConnectEnd>();
}

Routine AuthInitializer::LinkFlow(CredentialsPtr credentials, bool mayAsk, Delegate<void(bool)> onComplete) {
    LinkOutcome outcome = LinkOutcome::Failed;
    try {
        co_await TryLink(credentials, mayAsk, &outcome);
    } catch (const std::exception &) {
        Norvex::CaughtExceptionLogger::Warning<AuthInitializer>();
    }
    AuthLinkResultEvent result;
    result.Success = outcome == LinkOutcome::Linked;
    AuthAlreadyLinkToAnotherPlayerEvent stays;
    stays.IsWanted = outcome == LinkOutcome::Declined;
    if (outcome == LinkOutcome::StaysWithOther || stays.IsWanted)
        Services::Event()->Dispatch(stays);
    else
        Services::Event()->Dispatch(result);
    onComplete(outcome == LinkOutcome::Linked);
}

Routine AuthInitializer::TryLink(CredentialsPtr credentials, bool mayAsk, LinkOutcome *outcome) {
    if (isLoginDue)
        LogInAsGuest();
    co_await WaitUntil([this] { return guestLogin.IsOver(); });
    if (!IsLoggedIn())
        throw InvalidOperationError("There is no player to link the sign-in to");

    const auto link = auth->Link(credentials);
    co_await link;
    const Auth::LinkResult result = link->Get();
    if (result.Status == Auth::LinkResultStatus::AccountLinkedToAnotherPlayer && result.ConflictingPlayerId) {
        co_await ResolveConflict(credentials, mayAsk, *result.ConflictingPlayerId, outcome);
    } else {
        RequireLinked(result);
        *outcome = LinkOutcome::Linked;
    }
}

static Routine AskWhichProgress(std::shared_ptr<WhichProgressPopupConfig> question, bool *isAgreed) {
    bool isOver = false;
    Norvex::PopupWatch watch;
    watch.Begin(question, [&isOver](bool) { isOver = true; });
    question->affirmativeActions.push_back([isAgreed] { *isAgreed = true; });
    if (!Services::Popup()->DisplayImmediate(question))
        co_return;
    co_await WaitUntil([&isOver] { return isOver; });
    // The player's answer may come just after the popup's end, so one more frame is waited.
    co_await NextFrame();
}

// Whether the player can be switched: he isn't in a level, or the popup of the sign-in is still open.
bool AuthInitializer::IsFree() const {
    return (window && window->IsOpen()) ||
           (!LevelStateManager::IsInLevel() && !GameControllerUtils::IsOnTheWayToLevel());
}

Routine AuthInitializer::ResolveConflict(CredentialsPtr credentials, bool mayAsk, std::string otherPlayer,
                                         LinkOutcome *outcome) {
    if (PlayerInfoHelper::HasConnectedWithAnyProvider()) {
        const auto other = auth->LookupPlayer(otherPlayer);
        co_await other;
        if (PlayerInfoHelper::HasConflictingProviders(*other->Get())) {
            *outcome = LinkOutcome::StaysWithOther;
            co_return;
        }
    }
    Auth::FuturePtr<Dictionary> other;
    do {
        if (mayAsk)
            co_await WaitUntil([this] { return IsFree(); });
        other = StateOf(otherPlayer);
        co_await other;
    } while (mayAsk && !IsFree());
    const auto games = std::make_shared<WhichProgressPopupConfig>(client.State(), other->Get());
    if (WhichProgressPopupConfig::HasProgress(games->IsThereFurther() ? client.State() : other->Get())) {
        bool isAgreed = false;
        if (mayAsk)
            co_await AskWhichProgress(games, &isAgreed);
        if (!isAgreed) {
            *outcome = mayAsk ? LinkOutcome::Declined : LinkOutcome::StaysWithOther;
            co_return;
        }
    }
    if (!games->IsThereFurther()) {
        const auto forced = auth->Link(credentials, true);
        co_await forced;
        RequireLinked(forced->Get());
    } else {
        if (!games->HasOtherSignIn)
            PaidGoods::Keep(PlayerOfState(), otherPlayer, client.State());
        // Switches to the other player's id, to which team, friends and inbox belong.
        co_await SwitchTo(credentials);
    }
    *outcome = LinkOutcome::Linked;
}

Auth::FuturePtr<Dictionary> AuthInitializer::StateOf(const std::string &playerId) {
    const auto answer = Kelvane::CommonSdk::CommonInjector::Create()->Executor()->CreateSettableFuture<Dictionary>();
    client.SocialStateResolutionManager().GetSocialStateContents(
        SocialIdOfPlayer(playerId), [answer](const Dictionary &result) { answer->SetValue(result); },
        [answer](const gs::APIError &error) { answer->SetException(std::make_exception_ptr(error)); });
    return answer->Then([](const Dictionary &result) {
        const Dictionary state = DictionaryAt(result, "state");
        if (!UnlockedLevelIn(state))
            throw FormatError("The other player's state has no unlocked level");
        return state;
    });
}

// Links the guest to the new player before the state changes. So if the game ends in between, the guest's login at the
// next start finishes the switch.
Routine AuthInitializer::SwitchTo(CredentialsPtr credentials) {
    // A level that is being played must end first, as its result belongs to the player who began it.
    const auto canBegin = [this] { return guestLogin.IsOver() && IsFree(); };
    co_await WaitUntil(canBegin);
    co_await SendEvents();
    // Waits again, as another login or level may have begun while the events were being sent.
    co_await WaitUntil(canBegin);
    isSwitching = true;
    std::string playerId;
    try {
        const auto login = auth->Login(credentials);
        co_await login;
        playerId = PlayerIdIn(login->Get());
        isLoginDue = false;
        if (playerId != PlayerOfState()) {
            const auto guest = auth->Link(std::make_shared<Auth::GuestCredentials>(), true);
            co_await guest;
            RequireLinked(guest->Get());
        }
    } catch (const std::exception &) {
        isSwitching = false;
        // If the login has failed, the guest still has his paid goods, so their record is dropped. If the link has
        // failed, the backend may still have made it. After the logout, a new guest login tells who the player is.
        if (playerId.empty())
            PaidGoods::DropThoseOf(PlayerOfState());
        else
            auth->Logout();
        auth->Unblock();
        OnNetworkBack();
        throw;
    }
    isSwitching = false;
    if (playerId == PlayerOfState()) {
        TakePlayer(playerId);
        Services::Event()->Dispatch<PlayerIdNotChanged>();
    } else {
        change = ChangePlayer(playerId);
        co_await change;
    }
}

// --- Player's state ---

std::string AuthInitializer::PlayerOfState() const {
    const gs::OptionalText socialId = client.SocialId();
    return SocialUtils::IsConnectedToNetwork(SocialUtils::PLAYERID, socialId) ? *SocialUtils::ExtractNetworkId(socialId)
                                                                              : "";
}

// Sends the last changes of the state before the player changes: the backend takes them only from the player whose tree
// they belong to.
Routine AuthInitializer::SendLastChanges() {
    auto &state = gs::GS::GetInjector()->GetService<gs::state::StateManager>();
    state.SendNow();
    co_await WaitWhile([&state] { return state.IsSending(); });
}

// Fetches the live events, which also sends the scores that were counted offline. Once the player has changed, the
// service wouldn't take them any more.
Routine AuthInitializer::SendEvents() {
    const Norvex::ServiceRef<GemServiceWrapper> events;
    const auto isOver = std::make_shared<bool>(!events);
    const auto end = [isOver] { *isOver = true; };
    if (events)
        events->GetUserEvents({}, [end](const auto &) { end(); }, end);
    co_await WaitUntil([&isOver] { return *isOver; });
}

// Changes to this player and his state. If a level begins before that state has come, the former player is taken back
// until the level ends, since it counts for him.
Routine AuthInitializer::ChangePlayer(std::string playerId) {
    const gs::OptionalText former = client.SocialId();
    PlayerChanging changing;
    PlayerIdChanged changed;
    changed.OldPlayerId = changing.OldPlayerId = PlayerOfState();
    changed.NewPlayerId = changing.NewPlayerId = playerId;
    for (bool hasCome = false; !hasCome;) {
        isAwaitingState = true;
        co_await WaitUntil([this] { return IsFree(); });
        co_await SendLastChanges();
        if (!IsFree())
            continue;
        Services::Event()->Dispatch(changing);
        // Set again: the server's answers to SendLastChanges may have reset it.
        isAwaitingState = true;
        TakePlayer(playerId);
        co_await WaitUntil([this] { return !isAwaitingState || !IsFree(); });
        hasCome = !isAwaitingState;
        if (!hasCome) {
            client.ForceSetLocalStateSocialId(former);
            client.Update();
        }
    }
    co_await WaitWhile(&IsNewStateWaiting);
    Services::Event()->Dispatch(changed);
}

void AuthInitializer::TakePlayer(const std::string &playerId) {
    // The state gets the player's id by ForceSetLocalStateSocialId, since SetSocialId refuses a new id on a device that
    // has lost its record of the last one.
    if (PlayerOfState() != playerId) {
        PaidGoods::KeepAnew(PlayerOfState(), playerId, client.State());
        client.ForceSetLocalStateSocialId(SocialIdOfPlayer(playerId));
        client.Update();
    }
    client.Analytics().PushGlobalParameter("playerId", playerId);
    Kelvane::CommonSdk::CommonInjector::Create()->CommonContext()->AddProvider(
        Kelvane::CommonSdk::CommonContextKey::PlayerId, Value(playerId));
    Norvex::FirebaseCrashlytics::SetUserId(playerId);
    PlayerSignedIn signedIn;
    signedIn.PlayerId = playerId;
    Services::Event()->Dispatch(signedIn);
    if (PaidGoods::AreKeptFor(playerId))
        StartRoutine(HandOverPaidGoods());
}

Routine AuthInitializer::HandOverPaidGoods() {
    // Waits for the player's own state: after a start, the client may still hold the guest's, which already contains
    // these goods.
    co_await WaitWhile([this] { return isAwaitingState || !User::Initialized() || !IsStateFresh(); });
    if (PaidGoods::AreKeptFor(PlayerOfState()))
        PaidGoods::HandOver(client);
}

// On a device that has lost its files, chooses between its new game and the one that the backend has stored: the game
// with the higher level goes on.
void AuthInitializer::OnStateRecovered(const gs::state::StateEventArgs &args) {
    const Dictionary state = client.State(), &stored = args.RecoveredState;
    const bool isNewFurther = UnlockedLevelIn(stored).value_or(0) < UnlockedLevelIn(state).value_or(1);
    // Records the paid goods of both saved games for the game that the player ends up with. That may even be a third
    // one, from his account.
    PaidGoods::Keep("", PlayerOfState(), isNewFurther ? state : stored, isNewFurther ? stored : state);
    if (!isNewFurther) {
        state.Clear();
        gs::data::Data::AddAll(state, gs::data::Data::Clone(stored));
        UserStateRecovered recovered;
        recovered.StateReplaced = true;
        Services::Event()->Dispatch(recovered);
        client.Update();
    }
    StartRoutine(HandOverPaidGoods());
}

void AuthInitializer::Describe(TypeDescription<AuthInitializer>) {}
DESCRIBED_TYPE(AuthInitializer, "Tarrowby.AuthInitializer")

}
