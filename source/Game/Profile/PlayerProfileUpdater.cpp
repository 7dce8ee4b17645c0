/*
 * Decides when the local player's profile is sent to the profile client. Events only set a flag
 * and ask for a call at the end of the frame, so several changes in one frame lead to one update.
 * That call sends the profile if the builder reports a change, but holds back while a request is
 * under way or the account is changing. A request that ends asks again if the flag was set in the
 * meantime. The client must be bound before Initialize runs.
 */
#include "Game/Profile/PlayerProfileUpdater.h"

#include "Game/Events/AccountEvents.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Profile/PlayerProfileBuilder.h"
#include "Game/Profile/PlayerProfileUtil.h"
#include "Game/Profile/WendalPlayerProfileWrapper.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Social/IFacebookProfileService.h"
#include "Foundation/Describe.h"
#include "WendalPlayerProfileSdk/WendalPlayerProfile.h"

namespace Tarrowby {

using Kelvane::WendalPlayerProfileSdk::IWendalPlayerProfile;
using ProfileClient = Norvex::ServiceRef<IWendalPlayerProfile>;

void PlayerProfileUpdater::StartClient() {
    using Kelvane::WendalPlayerProfileSdk::WendalPlayerProfile;
    WendalPlayerProfile::Init();
    Norvex::Services::Container().BindInstance<IWendalPlayerProfile>(WendalPlayerProfile::Service());
}

void PlayerProfileUpdater::Initialize() {
    const ProfileClient client;
    // Without a client no handler is added, which is why the handlers below use the client without
    // checking it.
    if (!client)
        return;
    Norvex::EventService &events = *Norvex::Services::Event();
    events.AddEventHandler<PlayerProfileDisplayEdited>(this, &PlayerProfileUpdater::RequestUpdate);
    events.AddEventHandler<AuthLinkResultEvent>(this, &PlayerProfileUpdater::RequestUpdate);
    events.AddEventHandler<AuthUnlinkResultEvent>(this, &PlayerProfileUpdater::RequestUpdate);
    events.AddEventHandler<Norvex::ProfilePopulatedEvent>(this, &PlayerProfileUpdater::RequestUpdate);
    events.AddEventHandler<EnterGameControllerState>(this, &PlayerProfileUpdater::OnEnterState);
    events.AddEventHandler<PlayerSignedIn>(this, &PlayerProfileUpdater::OnSignedIn);
    events.AddEventHandler<PlayerChanging>(this, &PlayerProfileUpdater::OnPlayerChanging);
    events.AddEventHandler<PlayerIdChanged>(this, &PlayerProfileUpdater::OnPlayerChanged);
    client->OnMyPlayerSet.Add(
        Delegate(&*Norvex::ServiceRef<WendalPlayerProfileWrapper>(), &WendalPlayerProfileWrapper::Remember));
    // A login before this point raised its event while nobody listened, so it is made up for here.
    if (PlayerProfileUtil::IsSignedIn())
        OnSignedIn();
}

void PlayerProfileUpdater::OnSignedIn() {
    const ProfileClient client;
    // A profile left over from another account is forgotten before the new one is read. With the
    // stored id "A" and the account "B" it goes; an equal or empty id leaves it alone.
    if (const std::string owner = client->MyPlayer()->Id; !owner.empty() && owner != PlayerProfileUtil::LocalPlayerId())
        client->ForgetMyPlayer();
    // Passing the read through WaitFor counts it as a request, so no update is sent before the
    // read is over.
    WaitFor(*client->GetMyPlayer());
}

void PlayerProfileUpdater::OnPlayerChanging() {
    // From here until OnPlayerChanged, UpdateIfRequested gives up early but leaves the request
    // standing.
    isChangingPlayer = true;
    ProfileClient()->ForgetMyPlayer();
}

void PlayerProfileUpdater::OnPlayerChanged() {
    isChangingPlayer = false;
    // An update that was held back doesn't schedule itself again, so this request is what brings
    // it back.
    RequestUpdate();
}

void PlayerProfileUpdater::OnEnterState(EnterGameControllerState &event) {
    if (event.StateName == GameControllerState::MAP_ENTRY)
        RequestUpdate();
}

void PlayerProfileUpdater::RequestUpdate() {
    isUpdateRequested = true;
    Norvex::Services::Async()->AtEndOfFrame(Delegate(this, &PlayerProfileUpdater::UpdateIfRequested));
}

void PlayerProfileUpdater::UpdateIfRequested() {
    // The order matters: the flag is cleared only if nothing stands in the way. If the exchange
    // came first, a change made during a running request would be lost. When several calls are
    // queued in a frame, the first takes the flag and the others return.
    if (requestsUnderWay > 0 || isChangingPlayer || !std::exchange(isUpdateRequested, false))
        return;
    if (PlayerPtr player; PlayerProfileBuilder::BuildUpdatedPlayerProfile(player))
        WaitFor(*ProfileClient()->UpdatePlayer(player));
}

// A counter is needed because the read after a login can overlap with an update. It then goes 2,
// 1, 0, and the next update can go out only at 0.
void PlayerProfileUpdater::WaitFor(Kelvane::CommonSdk::IFuture<PlayerPtr> &request) {
    ++requestsUnderWay;
    request.Finally({this, [this] {
                         --requestsUnderWay;
                         // RequestUpdate uses the async service unchecked, so a request that ends
                         // after that service has gone must not get there.
                         if (isUpdateRequested && Norvex::Services::Async())
                             RequestUpdate();
                     }});
}

void PlayerProfileUpdater::Describe(TypeDescription<PlayerProfileUpdater> type) { type.Base<AbstractBootableObject>(); }
DESCRIBED_TYPE(PlayerProfileUpdater, "Tarrowby.PlayerProfileUpdater")

}
