/*
 * Keeps the player's friends in step with his social record and answers questions about them. A
 * read asks the client for the record; when the record is set, its friends' profiles are loaded,
 * and the end of that load sends FriendsListUpdated. Friends from Facebook are imported once there
 * is both a login and a record. Reads, profile loads and imports share one counter, which tells
 * "still loading" from "has none". StartClient must run before Initialize, which subscribes to
 * nothing if it finds no client.
 */
#include "Game/Friends/SocialHelper.h"

#include "Game/Achievements/IAchievementModel.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Events/FriendEvents.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Friends/DeepLinkFriendHelper.h"
#include "Game/Friends/FacebookFriendImporter.h"
#include "Game/Friends/FriendAttributionChecker.h"
#include "Game/Friends/SocialGraphClient.h"
#include "Game/Invites/IInviteFlowModel.h"
#include "Game/Profile/PlayerProfileUtil.h"
#include "Game/Profile/WendalPlayerProfileWrapper.h"

#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Social/IFacebookProfileService.h"
#include "Foundation/Describe.h"
#include "WendalSocialGraphSdk/WendalSocialGraph.h"

namespace Tarrowby {

void SocialHelper::StartClient() {
    using namespace Kelvane::WendalSocialGraphSdk;
    WendalSocialGraph::Init();
    Norvex::Services::Container().BindInstance<IWendalSocialGraph>(WendalSocialGraph::Service());
}

// The bindings come before the check for a client, so the helper can be found even without one.
// OwnSocialRecord then gives an empty record, and the friends list is empty. The handlers below
// may use the client unchecked because they are added only after the check.
void SocialHelper::Initialize() {
    Norvex::Services::Container().BindInstance<SocialHelper>(this);
    Norvex::Services::Container().BindInstance<ISocialHelper>(this);
    const SocialGraphClient client;
    if (!client)
        return;
    client->OnMySocialRecordSet.Add({this, [this](const SocialRecordPtr &) { OnRecordSet(); }});
    Norvex::EventService &events = *Norvex::Services::Event();
    events.AddEventHandler<PlayerSignedIn>(this, &SocialHelper::OnSignedIn);
    events.AddEventHandler<PlayerChanging>([] { SocialGraphClient()->ForgetMySocialRecord(); });
    events.AddEventHandler<EnterGameControllerState>(this, &SocialHelper::OnEnterState);
    events.AddEventHandler<AuthLinkResultEvent>(this, &SocialHelper::ImportFriends);
    events.AddEventHandler<Norvex::ProfilePopulatedEvent>(this, &SocialHelper::ImportFriends);
    events.AddEventHandler<Norvex::FriendsPopulatedEvent>(this, &SocialHelper::ImportFriends);
    // If the login came before the handlers were added, its event is past, so the same work is
    // started here.
    if (PlayerProfileUtil::IsSignedIn())
        OnSignedIn();
}

// --- The friends ---

std::vector<PlayerPtr> SocialHelper::GetAllFriends() {
    // The local pointer keeps the record alive while the loop walks its Friends. Ids without a
    // loaded profile are skipped: five ids with three loaded profiles give three friends.
    std::vector<PlayerPtr> friends;
    const SocialRecordPtr record = OwnSocialRecord();
    for (const std::string &id : record->Friends)
        if (PlayerPtr profile = Norvex::ServiceRef<WendalPlayerProfileWrapper>()->TryGetPlayerInstant(id))
            friends.push_back(std::move(profile));
    return friends;
}

std::vector<PlayerPtr> SocialHelper::GetVisibleFriends() const {
    // May be null; then FriendAttributionChecker alone decides who is hidden.
    const IInviteFlowModel *invites = FindFirstAchievement<IInviteFlowModel>();
    std::vector<PlayerPtr> friends = GetAllFriends();
    std::erase_if(friends, [&](const PlayerPtr &player) {
        return (invites && invites->ShouldHideFriend(*player)) ||
               Norvex::ServiceRef<FriendAttributionChecker>()->ShouldHideFriend(player->Id);
    });
    return friends;
}

// Meant for an empty list: offline, a record with friends gives Failed without a look at which
// profiles are loaded. A missing connection service counts as being online.
ISocialHelper::NoFriends SocialHelper::WhyNone() const {
    const Norvex::ServiceRef<Norvex::IConnectionService> connection;
    if (!connection || connection->Connected())
        return awaited > 0 ? NoFriends::Loading : NoFriends::HasNone;
    // The device is offline. If there is a record without friends, the player has none; otherwise loading has failed.
    const SocialRecordPtr record = OwnSocialRecord();
    return record->Id.empty() || !record->Friends.empty() ? NoFriends::Failed : NoFriends::HasNone;
}

bool SocialHelper::InstalledFromMyInvite(const std::string &playerId) {
    const SocialRecordPtr record = OwnSocialRecord();
    const auto invite = record->InvitesAccepted.find(playerId);
    return !playerId.empty() && invite != record->InvitesAccepted.end() &&
           invite->second.Channel == DeepLinkFriendHelper::INSTALL_CHANNEL;
}

// --- Updates ---

void SocialHelper::OnSignedIn() {
    // Drops a record that belongs to another player, so his friends don't show while the new one
    // is fetched. An empty Id means that no record is held.
    if (const std::string owner = OwnSocialRecord()->Id; !owner.empty() && owner != PlayerProfileUtil::LocalPlayerId())
        SocialGraphClient()->ForgetMySocialRecord();
    // Raised before the read, so that OnRecordSet finds it whenever the record arrives.
    importsWithNextRecord = true;
    ReadRecord();
}

void SocialHelper::OnEnterState(EnterGameControllerState &event) {
    // lastRead is empty until the first login, so entering the map before that reads nothing.
    // After a read at 100 s, an entry at 130 s is skipped and one at 160 s reads again.
    if (event.StateName == GameControllerState::MAP_ENTRY && lastRead &&
        Clock::Current().Monotonic() - *lastRead >= TimeSpan::FromMinutes(1))
        ReadRecord();
}

void SocialHelper::ReadRecord() {
    lastRead = Clock::Current().Monotonic();
    areProfilesStale = true;
    ++awaited;
    SocialGraphClient()->GetMySocialRecord()->Finally(Action(this, &SocialHelper::OnRecordRequestOver));
}

// If nothing more is awaited and there are still no friends, tells those who wait that there are none.
void SocialHelper::OnRecordRequestOver() {
    // A failed read takes the count from 1 to 0 and, with no friends, sends the event. If a
    // profile load is still running, the count only falls from 2 to 1, and the load's own callback
    // sends it.
    if (--awaited == 0 && GetAllFriends().empty())
        Norvex::Services::Event()->Dispatch<FriendsListUpdated>();
}

void SocialHelper::OnRecordSet() {
    UpdateFriendsListFromRecord();
    if (importsWithNextRecord && !OwnSocialRecord()->Id.empty())
        ImportFriends();
}

void SocialHelper::UpdateFriendsListFromRecord() {
    const SocialRecordPtr record = OwnSocialRecord();
    // Counted before the call, so the count is right even if the callback runs at once. The
    // exchange passes true only for the first load after a read; later loads pass false until
    // ReadRecord raises the flag again.
    ++awaited;
    Norvex::ServiceRef<WendalPlayerProfileWrapper>()->LoadPlayers(
        record->Friends, std::exchange(areProfilesStale, false),
        {this, [this] {
             --awaited;
             Norvex::Services::Event()->Dispatch<FriendsListUpdated>();
         }});
}

// Imports the social network's friends if the player is signed in and his record has come. Called after the login,
// after linking an account, and after each answer of the network, in any order.
void SocialHelper::ImportFriends() {
    // While the login or the record is missing, the flag stays up and OnRecordSet tries again with
    // the next record. Once both are there it is lowered, so later records start no import by
    // themselves.
    importsWithNextRecord = OwnSocialRecord()->Id.empty() || !PlayerProfileUtil::IsSignedIn();
    if (importsWithNextRecord)
        return;
    if (const auto import = FacebookFriendImporter::SyncFacebookFriends()) {
        ++awaited;
        import->Finally(Action(this, &SocialHelper::OnRecordRequestOver));
    }
}

void SocialHelper::Describe(TypeDescription<SocialHelper> type) {
    type.Base<AbstractBootableObject>().Interface<ISocialHelper>();
}
DESCRIBED_TYPE(SocialHelper, "Tarrowby.SocialHelper")

}
