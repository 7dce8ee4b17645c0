/*
 * Keeps the player's data as values under keys, with sessions and tutorials in separate handlers
 * made by a factory. The client must exist before a DefaultUser is created, as the constructor
 * reads the client's state and then creates both handlers. Setting a value on the user stores it,
 * registers for the late update and tells the listeners at once. OnLateUpdate then lets the client
 * process the change, so several changes in a frame share one update.
 */
#include "Engine/State/DefaultUser.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "Hostside/Device/AppVersion.h"

namespace Norvex {

namespace {

constexpr std::string_view LAST_APP_VERSION = "lastAppVersion";
constexpr std::string_view LAST_RATED_VERSION = "lastRatedVersion";
constexpr std::string_view LAST_RATE_REQUEST_DATE = "lastRateRequestDate";
constexpr std::string_view LAST_SOCIAL_CONNECT_REQUEST_DATE = "lastSocialConnectRequestDate";
constexpr std::string_view LAST_RATE_REQUEST_SESSION = "lastRateRequestSession";
constexpr std::string_view SESSION_COUNT = "sessionCount";
constexpr std::string_view INSTALL_DATE = "localInstallDate";

constexpr std::string_view HAS_PAID = "hasPaid";
constexpr std::string_view HAS_CONNECTED_FB = "hasConnectedFacebook";
constexpr std::string_view PREFERRED_LOCALE = "preferredLocale";

}

void DefaultSessions::Setup(const Dictionary &parentState) {
    // The base class has to load the state first, and the stored version must be read before it is
    // overwritten below. With 1.2 stored and 1.3 running, this start is an Update; the next one
    // finds 1.3 and stays Normal.
    PersistableStateHandler::Setup(parentState);
    const std::string last = LastAppVersion(), current = AppVersion::Current();
    if (last.empty())
        sessionType = SessionType::Install;
    else if (last != current)
        sessionType = SessionType::Update;
    SetLastAppVersion(current);
}

void DefaultSessions::ProcessSession() {
    // Each object counts one start, however often this is called. A count of 0 marks the first
    // start, which also saves the install date. The count then becomes 1, and FirstSession is true
    // until the next start makes it 2.
    if (std::exchange(hasUpdatedSession, true))
        return;
    const int64_t count = GetValue<int64_t>(SESSION_COUNT, 0);
    if (count == 0)
        SetValue(INSTALL_DATE, DateTimeUtil::GetUnixTime());
    SetValue(SESSION_COUNT, count + 1);
}

int32_t DefaultSessions::SessionCount() {
    ProcessSession();
    return int32_t(GetValue<int64_t>(SESSION_COUNT, 0));
}

int64_t DefaultSessions::InstallDate() {
    ProcessSession();
    return GetValue<int64_t>(INSTALL_DATE, 0);
}

// Setup has stored the running version as the last one, so a rating counts only for the version it
// was given for: rated in 1.2, the answer is false again after the update to 1.3.
bool DefaultSessions::HasRated() const {
    const std::string rated = LastRatedVersion();
    return !rated.empty() && rated == LastAppVersion();
}

std::string DefaultSessions::LastAppVersion() const { return GetValue<std::string>(LAST_APP_VERSION, ""); }
void DefaultSessions::SetLastAppVersion(const std::string &version) { SetValue(LAST_APP_VERSION, version); }
std::string DefaultSessions::LastRatedVersion() const { return GetValue<std::string>(LAST_RATED_VERSION, ""); }
void DefaultSessions::SetLastRatedVersion(const std::string &version) { SetValue(LAST_RATED_VERSION, version); }
int64_t DefaultSessions::LastRateRequestDate() const { return GetValue<int64_t>(LAST_RATE_REQUEST_DATE, 0); }
void DefaultSessions::SetLastRateRequestDate(int64_t date) { SetValue(LAST_RATE_REQUEST_DATE, date); }
int64_t DefaultSessions::LastSocialConnectRequestDate() const {
    return GetValue<int64_t>(LAST_SOCIAL_CONNECT_REQUEST_DATE, 0);
}
void DefaultSessions::SetLastSocialConnectRequestDate(int64_t date) {
    SetValue(LAST_SOCIAL_CONNECT_REQUEST_DATE, date);
}
int64_t DefaultSessions::LastRateRequestSession() const { return GetValue<int64_t>(LAST_RATE_REQUEST_SESSION, 0); }
void DefaultSessions::SetLastRateRequestSession(int64_t session) { SetValue(LAST_RATE_REQUEST_SESSION, session); }

void DefaultSessions::Describe(TypeDescription<DefaultSessions> type) {
    type.Base<PersistableStateHandler>().Interface<ISessions>();
}
DESCRIBED_TYPE(DefaultSessions, "Norvex.State.DefaultSessions")

void DefaultTutorials::Reset() {
    state.Clear();
    SaveAndNotifyListeners();
}

void DefaultTutorials::Describe(TypeDescription<DefaultTutorials> type) {
    type.Base<PersistableStateHandler>().Interface<ITutorials>();
}
DESCRIBED_TYPE(DefaultTutorials, "Norvex.State.DefaultTutorials")

DefaultUser::DefaultUser(const Type &sessionsType, const Type &tutorialsType) {
    Setup(Services::Client()->State());
    sessions = CreateComponent<ISessions>(sessionsType);
    tutorials = CreateComponent<ITutorials>(tutorialsType);
}

// The new handler gets a listener that passes its changes on to this object's listeners. The cast
// yields null for a type that doesn't implement Component, and Sessions and Tutorials dereference
// the result, so subclasses must pass fitting types.
template <typename Component>
std::shared_ptr<Component> DefaultUser::CreateComponent(const Type &type) {
    const Listener listener = Delegate(static_cast<StateHandler *>(this), &DefaultUser::NotifyListenersCallback);
    const auto factory = Services::Container().Resolve<IStateHandlerFactory>();
    return std::dynamic_pointer_cast<Component>(Require(factory, "state handler factory").Create(type, listener));
}

int64_t DefaultUser::HasPaid() const { return GetValue<int64_t>(HAS_PAID, 0); }

void DefaultUser::SetHasPaid(int64_t date) {
    // A date of 0 means that none is stored. The identifier is set on each call, so with 100
    // stored and a call with 200, the state keeps 100 while the client gets 200.
    if (HasPaid() == 0)
        SetValue(HAS_PAID, date);
    Services::Client()->SetIdentifier("purchasedAt", ToText(date));
}

bool DefaultUser::HasConnectedFacebook() const { return GetValue<bool>(HAS_CONNECTED_FB, false); }
void DefaultUser::SetHasConnectedFacebook(bool hasConnected) { SetValue(HAS_CONNECTED_FB, hasConnected); }
std::string DefaultUser::PreferredLocale() const { return GetValue<std::string>(PREFERRED_LOCALE, ""); }
void DefaultUser::SetPreferredLocale(const std::string &locale) { SetValue(PREFERRED_LOCALE, locale); }

void DefaultUser::Reinitialize() { Reinitialize(Services::Client()->State()); }

void DefaultUser::SetValue(std::string_view valueKey, Value value) {
    SetValueDontNotify(valueKey, std::move(value));
    Services::Async()->AddUpdateReceiver(*this);
    NotifyListeners();
}

void DefaultUser::OnLateUpdate() {
    // Removed before the update, so that a value set while the client updates can register for
    // another one.
    Services::Async()->RemoveUpdateReceiver(*this);
    Services::Client()->Update();
}

void DefaultUser::Describe(TypeDescription<DefaultUser> type) {
    type.Base<StateHandler>().Interface<IUserStateService>();
}
DESCRIBED_TYPE(DefaultUser, "Norvex.State.DefaultUser")

}
