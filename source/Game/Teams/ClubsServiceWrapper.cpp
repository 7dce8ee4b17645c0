/*
 * Passes the game's requests on to the clubs SDK, keeps one shared answer about the player's own
 * club data, and copies his team into the player's state. Requests run through Call, which turns
 * errors into failed futures. Those answered with a changed club run through Change, which also
 * hands the club to TakeOver. The shared answer is currentUser, fetch is the request that is to
 * complete it, and isUserStale makes the next CurrentClubUser replace a finished one. While
 * ErrorGetUserTooEarly is set, CurrentClubUser fails: entering the map clears it, and
 * ResetInstance sets it.
 */
#include "Game/Teams/ClubsServiceWrapper.h"

#include "Game/Events/AccountEvents.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Launch/NetworkOfflineExceptionHandler.h"
#include "Game/Player/IGoldMedalProgression.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"

#include "ClubsSdk/ClubsService.h"
#include "Engine/Services/EventService.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

using ClubsSdk::Club;
using ClubsSdk::ClubException;
using ClubsSdk::FuturePtr;
using Norvex::ServiceRef;
using Norvex::Services;

namespace {

// Makes a future that this class completes itself. The shared user is one of these, so either a
// fetched answer or a changed club can complete it, whichever comes first.
template <typename T>
Kelvane::CommonSdk::SettableFuturePtr<T> NewClubsFuture() {
    return Kelvane::CommonSdk::CommonInjector::Create()->Executor()->CreateSettableFuture<T>();
}

// Lets callers handle an error that came before any request in the same way as a refusal by the
// service.
template <typename T>
FuturePtr<T> FailedClubsFuture(const std::exception_ptr &error) {
    const auto future = NewClubsFuture<T>();
    future->SetException(error);
    return future;
}

// Empty if nobody is signed in. Change relies on this to tell whether the player is still the one
// who sent the request.
std::string SignedInPlayerId() {
    const Kelvane::AuthSdk::PlayerInfoPtr player = Kelvane::AuthSdk::AuthService::Service()->PlayerInfo();
    return player ? player->PlayerId() : "";
}

// Tells whether an error contradicts what is known of the player, for example
// UserInAnotherClubError when he has joined a team elsewhere. An error that is no ClubException
// counts as Other, which is not in the list, so a lost connection doesn't make the user stale.
bool ShowsAStaleUser(const std::exception_ptr &error) {
    using enum ClubsSdk::SubtypeEnum;
    const std::optional<ClubException> refusal = ClubException::In(error);
    const ClubsSdk::SubtypeEnum subtype = refusal ? refusal->Subtype() : Other;
    constexpr std::array surprises{ClubNotFoundError,
                                   UserNotFoundError,
                                   MissingUserError,
                                   UserInAnotherClubError,
                                   UserAlreadyConnectedError,
                                   UserAlreadyBannedError,
                                   ModificationOnSameOrHigherRankError};
    return std::ranges::count(surprises, subtype) > 0;
}

// Writes the team into the player's state, with one ApplyChanges after all the values. Without a
// club, the id becomes empty and the size 0, and WriteTeam leaves a cleared record.
// OnStateReplaced later compares this id with that of the shared user.
void StoreTeam(const ClubUserWrapper &user) {
    const ServiceRef<User> player;
    const Teams &teams = *player->GetComponent<Teams>();
    teams.SetClubId(user.CurrentClub ? user.CurrentClub->Id : "");
    teams.SetClubSize(user.CurrentClub ? static_cast<int32_t>(user.CurrentClub->Users.size()) : 0);
    ClubsServiceWrapper::WriteTeam(teams.GetTeamInfo(), user.CurrentClub, user.UserId);
    player->ApplyChanges();
}

// Updates the user by what the club says of him.
void Merge(ClubUserWrapper &user, const Club &club) {
    // There are three cases. A club that lists the player becomes his own. If it doesn't list him
    // but was his own, he has left it. Any other club leaves his own as it is, for example when he
    // is in A and asks to join B.
    if (club.Users.contains(user.UserId))
        user.CurrentClub = club;
    else if (user.CurrentClub && user.CurrentClub->Id == club.Id)
        user.CurrentClub.reset();

    const ClubsSdk::ClubInfoAttributes info{club, static_cast<int32_t>(club.Users.size())};
    // The old entry is erased first, so an invitation, request or ban that the club no longer
    // holds vanishes here too. After a request is accepted, for instance, the club has no entry
    // for him in Requests, and none is added again. A missing time becomes 0.
    const auto follow = [&](auto &own, const ClubsSdk::ById<ClubsSdk::OperationDateData> &entries, auto time) {
        own.erase(club.Id);
        if (const auto entry = entries.find(user.UserId); entry != entries.end())
            own[club.Id] = {info, (entry->second.*time).value_or(0)};
    };
    follow(user.Invites, club.Invites, &ClubsSdk::OperationDateData::InvitedAt);
    follow(user.Requests, club.Requests, &ClubsSdk::OperationDateData::RequestedAt);
    follow(user.Bans, club.Banned, &ClubsSdk::OperationDateData::BannedAt);
}

// The gold medals of the main world alone, because the level that is reported with them is also that of the main world.
int32_t GoldMedalsOf(const User &user) {
    auto *world = dynamic_cast<IGoldMedalProgression *>(
        user.GetComponent<ILevelProgressionManager>()->GetModel(WorldType::DEFAULT));
    return world ? world->GoldMedalData().GoldMedalCount() : 0;
}

}

ClubsServiceWrapper::ClubsServiceWrapper() {
    // A change of player is handled in two steps: ForgetUser drops what was known of the old one,
    // and OnPlayerIdChanged then compares the stored team with the new id.
    Services::Event()->AddEventHandler<PlayerChanging>(this, &ClubsServiceWrapper::ForgetUser);
    Services::Event()->AddEventHandler<PlayerIdChanged>(this, &ClubsServiceWrapper::OnPlayerIdChanged);
    Services::Event()->AddEventHandler<Norvex::FinishUserStateChangeEvent>(this, &ClubsServiceWrapper::OnStateReplaced);
    Services::Event()->AddEventHandler<EnterGameControllerState>(this, &ClubsServiceWrapper::OnEnterState);
}

void ClubsServiceWrapper::Initialize() {
    // Init has to come before Service(), whose result is bound for the rest of the game.
    ClubsSdk::ClubsService::Init();
    Services::Container().BindInstance<ClubsSdk::IClubsService>(ClubsSdk::ClubsService::Service());
}

// The player may have joined or left a team elsewhere, which must be known even if he opens no screen of teams. So a
// failed request is repeated, unless the service doesn't know the player: then he has no team.
void ClubsServiceWrapper::OnEnterState(EnterGameControllerState &event) {
    if (event.StateName != GameControllerState::MAP_ENTRY)
        return;
    // This must be cleared before the calls below, which would otherwise get only the failure for
    // asking too early.
    ErrorGetUserTooEarly = false;
    // CurrentClubUser keeps an answer that says the player is unknown, unless it has been marked
    // stale. RetryCurrentClubUser drops any other failure and asks again, and also makes the first
    // request if there is no user yet.
    if (currentUser && ShowsAStaleUser(currentUser->Exception()))
        CurrentClubUser();
    else
        RetryCurrentClubUser();
}

void ClubsServiceWrapper::ResetInstance() {
    if (const ServiceRef<ClubsServiceWrapper> shared; shared) {
        // The flag is set before the user is forgotten, because cancelling may run callbacks that
        // ask for the user again. They then get a failure and start no new request.
        shared->ErrorGetUserTooEarly = true;
        shared->ForgetUser();
    }
}

// Runs the operation at once, before returning, so the lambdas passed in may capture their
// arguments by reference. A missing client or an Error thrown on the way gives a failed future
// that hasn't passed through OnFailure. The decltype in the handler only names the result type and
// doesn't run the operation again.
template <typename Operation>
auto ClubsServiceWrapper::Call(Operation operation) {
    try {
        if (!client)
            throw InvalidOperationError("The clubs client has not started");
        return operation()->Catch(Delegate(this, &ClubsServiceWrapper::OnFailure));
    } catch (const Error &) {
        return FailedClubsFuture<typename decltype(operation())::element_type::Result>(std::current_exception());
    }
}

// Like Call, but the club in the answer also updates the shared user. The player's id is noted
// before the request, and an answer that arrives after another player has signed in is not taken
// over, or his state would get the former player's team. The caller receives the club in either
// case.
template <typename Operation>
FuturePtr<Club> ClubsServiceWrapper::Change(Operation operation) {
    const std::string player = client ? SignedInPlayerId() : "";
    return Call(operation)->Then([self = Ref(this), player](const Club &changed) {
        if (self && self->client && (player.empty() || player == SignedInPlayerId()))
            self->TakeOver(changed);
        return changed;
    });
}

void ClubsServiceWrapper::OnFailure(const std::exception_ptr &error) {
    // The flag is only ever raised here, so a later harmless failure can't hide an earlier sign
    // that the user is out of date. Nothing is fetched until somebody calls CurrentClubUser.
    isUserStale |= ShowsAStaleUser(error);
    if (NetworkOfflineExceptionHandler::IsNetworkOfflineException(error))
        NetworkOfflineExceptionHandler::Dispatch("ClubsServiceWrapper");
}

// --- The player's club user ---

FuturePtr<ClubUserWrapper> ClubsServiceWrapper::CurrentClubUser() {
    if (ErrorGetUserTooEarly) {
        const std::string text = "GetUser being called too early! Wait until map idle to minimize network traffic!";
        Console::Error(text);
        return FailedClubsFuture<ClubUserWrapper>(std::make_exception_ptr(InvalidOperationError(text)));
    }
    // A pending request is shared even if the user is marked stale, so several callers at once
    // cause one request. Only a finished answer is replaced.
    if (currentUser && (!isUserStale || !currentUser->IsDone()))
        return currentUser;
    const bool replacesOne = currentUser != nullptr;
    // The future must be in place before FetchUser, since OnUserFetched completes whatever
    // currentUser is then. The local copy keeps the result for this caller even if a listener of
    // the signal changes currentUser.
    const FuturePtr<ClubUserWrapper> user = currentUser = NewClubsFuture<ClubUserWrapper>();
    FetchUser();
    // The first future is not announced, only one that takes the place of another, because those
    // who hold the old one would not learn of it otherwise.
    if (replacesOne)
        CurrentClubUserFutureSet.Raise();
    return user;
}

FuturePtr<ClubUserWrapper> ClubsServiceWrapper::RetryCurrentClubUser() {
    // Without this, CurrentClubUser would hand out the same failure again as long as it isn't
    // stale. A pending or successful answer stays, so calling this repeatedly costs no extra
    // requests.
    if (currentUser && currentUser->Exception())
        currentUser = nullptr;
    return CurrentClubUser();
}

void ClubsServiceWrapper::FetchUser() {
    const FuturePtr<ClubUserWrapper> answer = fetch = GetUser();
    // An answer counts only while it is still the one in fetch. TakeOver and ForgetUser clear
    // fetch to have a late answer ignored. The weak pointer keeps the callback from owning the
    // future that holds it, and the test of fetch itself prevents an expired pointer from matching
    // an empty fetch.
    answer->Finally({this, [this, weak = std::weak_ptr(answer)] {
                         if (fetch && fetch == weak.lock())
                             OnUserFetched(std::exchange(fetch, nullptr));
                     }});
}

void ClubsServiceWrapper::OnUserFetched(const FuturePtr<ClubUserWrapper> &answer) {
    // A copy is held because completing the future runs callbacks, which may put another one into
    // currentUser.
    const auto user = currentUser;
    const std::exception_ptr error = answer->Exception();
    // This is cleared even after a failure, since OnFailure may have set it for this very answer.
    // Left set, it would make each later CurrentClubUser send another request. The team is stored
    // before the future is completed, so those waiting for it find the state up to date.
    isUserStale = false;
    // If the service doesn't know the user, he has no team, which is stored, too.
    if (!error || ShowsAStaleUser(error))
        StoreTeam(answer->Value());
    if (error)
        user->SetException(error);
    else
        user->SetValue(answer->Value());
}

// Updates the current user from a changed club. If he is still being fetched, this replaces the answer, which may be
// older.
void ClubsServiceWrapper::TakeOver(const Club &changed) {
    // Starts from what is known, or from an empty user. An error that shows a stale user counts as
    // known too: the empty user is then right, as he has no team.
    ClubUserWrapper user = currentUser ? currentUser->Value() : ClubUserWrapper();
    const bool wasKnown = currentUser && (currentUser->HasValue() || ShowsAStaleUser(currentUser->Exception()));
    user.UserId = SignedInPlayerId();
    Merge(user, changed);
    // If the player has only asked to join this club, his own club stays unknown.
    const bool isKnown = wasKnown || !changed.Requests.contains(user.UserId);
    if (!isKnown) {
        // The invented rest of the user isn't published. The next CurrentClubUser fetches him if
        // the present answer is finished.
        isUserStale = true;
        return;
    }

    // A club that lists the player settles which team he is in, so the mark is removed. Otherwise
    // an earlier mark stays, and he is fetched again at the next call.
    isUserStale &= !changed.Users.contains(user.UserId);
    // From here on the answer of a running request is ignored. If the shared future is still
    // pending, it is completed with the new user below, so nobody waits in vain. A finished one
    // can't take a second value and is replaced.
    fetch = nullptr;
    if (!currentUser || currentUser->IsDone())
        currentUser = NewClubsFuture<ClubUserWrapper>();
    const auto replaced = currentUser;
    StoreTeam(user);
    replaced->SetValue(std::move(user));
    CurrentClubUserFutureSet.Raise();
}

void ClubsServiceWrapper::ForgetUser() {
    // The request is disowned first, so its answer can't reach the next player. The shared future
    // is taken out of currentUser before it is cancelled, so callbacks that run meanwhile no
    // longer find the old user.
    fetch = nullptr;
    chatNotifications = 0;
    if (const auto old = std::exchange(currentUser, nullptr))
        old->Cancel();
}

// By the time this is called, the new player's state has arrived.
void ClubsServiceWrapper::OnPlayerIdChanged() {
    ForgetUser();
    // A player who had no state of his own has got the former player's, and with it a team that he may not be in.
    const std::string member = ServiceRef<User>()->GetComponent<Teams>()->GetTeamInfo().UserId();
    if (!member.empty() && member != SignedInPlayerId())
        StoreTeam({});
    UpdateNotificationPip();
    // Before the map is entered, listeners that ask for the user at this signal would only get an
    // error.
    if (!ErrorGetUserTooEarly)
        CurrentClubUserFutureSet.Raise();
}

// The player may have joined or left a team on the device that the state comes from.
void ClubsServiceWrapper::OnStateReplaced() {
    // A pending answer will write the team itself, and without any user the next call fetches one
    // anyway.
    if (!currentUser || !currentUser->IsDone())
        return;
    const std::optional<Club> club = currentUser->Value().CurrentClub;
    // No team is an empty id on both sides. With "a1" in the state and no club in the user, "a1"
    // differs from "" and the user becomes stale. Equal ids leave an earlier mark as it is.
    isUserStale |= ServiceRef<User>()->GetComponent<Teams>()->ClubId().value_or("") != (club ? club->Id : "");
}

void ClubsServiceWrapper::RefreshUserData() {
    // Returning here avoids the error that CurrentClubUser would log.
    if (ErrorGetUserTooEarly)
        return;
    // Level and medals are read when the user is known, not when this is called. The update ends
    // in TakeOver, which raises CurrentClubUserFutureSet, so a listener of that signal must not
    // call this each time, or the two would go on in turn.
    CurrentClubUser()->Then([self = Ref(this)](const ClubUserWrapper &user) {
        const ServiceRef<User> player;
        if (self && user.CurrentClub)
            self->SetUserData({{UnlockedLevelKey, player->UnlockedLevel()}, {GoldMedalsKey, GoldMedalsOf(*player)}});
    });
}

void ClubsServiceWrapper::WriteTeam(const Teams::TeamInfo &record, const std::optional<Club> &club, Text userId) {
    // The record is emptied first, so members who have left don't remain, and without a club it
    // stays empty.
    record.Users().Clear();
    record.StateData().Clear();
    if (!club)
        return;
    // An empty id isn't written, and OnPlayerIdChanged then has no member to compare with the new
    // player.
    if (!userId.empty())
        record.SetUserId(userId);
    record.SetId(club->Id);
    record.SetCreatedBy(club->CreatedBy);
    record.SetCreatedAt(club->CreatedAt);
    record.SetName(club->Name);
    record.SetImage(club->Image);
    record.SetMotto(club->Motto);
    record.SetDescription(club->Description);
    record.SetVisibility(int32_t(club->Visibility));
    record.SetJoinPermission(int32_t(club->JoinPermission));
    record.SetLanguage(club->Language);
    record.SetCountry(club->Country);
    record.SetRegion(int32_t(club->Region));
    record.SetMaxCapacity(club->MaxCapacity);
    for (const auto &[id, user] : club->Users) {
        const Teams::TeamMemberUser member = record.GetTeamMemberUser(id);
        member.SetRank(int32_t(user.Rank));
        member.SetJoinedAt(user.JoinedAt);
        // A member without data gets an empty dictionary, not a null one.
        member.SetData(user.Data ? user.Data : Dictionary());
    }
}

// --- Club operations ---

FuturePtr<Club> ClubsServiceWrapper::SetClubData(std::string_view key, const Value &value) {
    return Change([&] { return client->UpdateClubData(ClubsSdk::ModificationsBuilder().Add(key, value).Build()); });
}

// All values go into one request, so the club is taken over and the signal raised once, not for
// each key.
FuturePtr<Club> ClubsServiceWrapper::SetUserData(const Dictionary &values) {
    ClubsSdk::ModificationsBuilder changes;
    for (const auto &[key, value] : values)
        changes.Add(key, value);
    return Change([&] { return client->UpdateUserData(changes.Build()); });
}

// Sends a request each time and leaves the shared user alone. Screens that want the player's own
// data are better served by CurrentClubUser, which keeps the answer.
FuturePtr<ClubsSdk::ClubUser> ClubsServiceWrapper::GetUser() {
    return Call([&] { return client->GetUser(); });
}

// Reading a club goes through Call, so looking at a team changes neither the shared user nor the
// stored team.
FuturePtr<Club> ClubsServiceWrapper::GetClub(Text clubId) {
    return Call([&] { return client->GetClub(clubId); });
}

FuturePtr<ClubsSdk::ClubSearchResult> ClubsServiceWrapper::Search(const ClubsSdk::SearchArgs &search,
                                                                  const ClubsSdk::SortArgs &sort,
                                                                  const ClubsSdk::PaginationArgs &page) {
    return Call([&] { return client->Search(search, sort, page); });
}

FuturePtr<Club> ClubsServiceWrapper::Create(const ClubsSdk::ClubAttributes &attributes) {
    return Change([&] { return client->Create(attributes); });
}

FuturePtr<Club> ClubsServiceWrapper::Join(Text clubId, const Value &data) {
    return Change([&] { return client->Join(clubId, data); });
}

// If nothing is known of the player yet, the answer lists his request but not his own team, so
// TakeOver only marks him stale.
FuturePtr<Club> ClubsServiceWrapper::RequestToJoin(Text clubId, const Value &data) {
    return Change([&] { return client->RequestToJoin(clubId, data); });
}

FuturePtr<Club> ClubsServiceWrapper::AcceptInvite(Text clubId, const Value &data) {
    return Change([&] { return client->AcceptInvite(clubId, data); });
}

// Once the answered club no longer lists the player, Merge clears his own club, and StoreTeam
// empties the team in the state.
FuturePtr<Club> ClubsServiceWrapper::Leave() {
    return Change([&] { return client->Leave(); });
}

// This and the changes below concern the club or its other members, but still go through Change,
// so the stored member list, ranks and size follow the answer.
FuturePtr<Club> ClubsServiceWrapper::AcceptRequest(Text playerId, const Value &data) {
    return Change([&] { return client->AcceptRequest(playerId, data); });
}

FuturePtr<Club> ClubsServiceWrapper::Invite(Text playerId, const Value &data) {
    return Change([&] { return client->Invite(playerId, data); });
}

FuturePtr<Club> ClubsServiceWrapper::UnInvite(Text playerId) {
    return Change([&] { return client->UnInvite(playerId); });
}

FuturePtr<Club> ClubsServiceWrapper::UpdateUserRank(Text playerId, ClubsSdk::UserRank rank) {
    return Change([&] { return client->UpdateUserRank(playerId, rank); });
}

FuturePtr<Club> ClubsServiceWrapper::Ban(Text playerId, int64_t durationInSeconds) {
    return Change([&] { return client->Ban(playerId, durationInSeconds); });
}

FuturePtr<Club> ClubsServiceWrapper::ChangeName(Text name) {
    return Change([&] { return client->ChangeName(name); });
}

FuturePtr<Club> ClubsServiceWrapper::ChangeDescription(Text description) {
    return Change([&] { return client->ChangeDescription(description); });
}

FuturePtr<Club> ClubsServiceWrapper::ChangeMotto(Text motto) {
    return Change([&] { return client->ChangeMotto(motto); });
}

FuturePtr<Club> ClubsServiceWrapper::ChangeImage(Text key) {
    return Change([&] { return client->ChangeImage(key); });
}

FuturePtr<Club> ClubsServiceWrapper::ChangeLanguage(Text language) {
    return Change([&] { return client->ChangeLanguage(language); });
}

FuturePtr<Club> ClubsServiceWrapper::ChangeJoinPermission(ClubsSdk::JoinPermissionType permission) {
    return Change([&] { return client->ChangeJoinPermission(permission); });
}

FuturePtr<Club> ClubsServiceWrapper::ChangeVisibility(ClubsSdk::Visibility visibility) {
    return Change([&] { return client->ChangeVisibility(visibility); });
}

// Gifts, chat and data blobs use Call, as their answers hold no club to take over. Their failures
// still reach OnFailure and can mark the user stale.
FuturePtr<std::vector<ClubsSdk::ClubGiftRequest>>
ClubsServiceWrapper::GetGiftRequests(const ClubsSdk::SearchGiftRequestArgs &search,
                                     const ClubsSdk::PaginationArgs &page) {
    return Call([&] { return client->GetGiftRequests(search, page); });
}

FuturePtr<ClubsSdk::ClubGiftRequest>
ClubsServiceWrapper::CreateGiftRequest(const ClubsSdk::GiftRequestAttributes &attributes) {
    return Call([&] { return client->CreateGiftRequest(attributes); });
}

FuturePtr<ClubsSdk::ClubGiftRequest> ClubsServiceWrapper::GrantGiftRequest(const Gift &request, int32_t amount) {
    return Call([&] { return client->GrantGiftRequest(request, amount); });
}

FuturePtr<ClubsSdk::ClubGiftRequest> ClubsServiceWrapper::RedeemGiftRequest(const Gift &request) {
    return Call([&] { return client->RedeemGiftRequest(request); });
}

FuturePtr<bool> ClubsServiceWrapper::DeleteGiftRequest(const Gift &request) {
    return Call([&] { return client->DeleteGiftRequest(request); });
}

FuturePtr<ClubsSdk::ChatMessage> ClubsServiceWrapper::SendChatMessage(Text clubId, Text message,
                                                                      const Dictionary &data) {
    return Call([&] { return client->SendChatMessage(clubId, message, data); });
}

FuturePtr<std::vector<ClubsSdk::ChatMessage>> ClubsServiceWrapper::GetChatMessages(Text clubId, Text lastMessageId) {
    return Call([&] { return client->GetChatMessages(clubId, lastMessageId); });
}

FuturePtr<ClubsSdk::UserDataBlob> ClubsServiceWrapper::UpdateUserDataBlob(const ClubsSdk::TextMap &data) {
    return Call([&] { return client->UpdateUserDataBlob(data); });
}

FuturePtr<std::vector<ClubsSdk::UserDataBlob>>
ClubsServiceWrapper::GetUsersDataBlob(const std::vector<std::string> &userIds) {
    return Call([&] { return client->GetUsersDataBlob(userIds); });
}

void ClubsServiceWrapper::Describe(TypeDescription<ClubsServiceWrapper> type) { type.Interface<IClubsService>(); }
DESCRIBED_TYPE(ClubsServiceWrapper, "Tarrowby.ClubsServiceWrapper")

}
