/*
 * Turns the login service's stream of events into the start, complete and disconnect events that
 * analytics gets. Initialize subscribes the handlers, and each one either sends an event or stores
 * state for a later one. Two fields carry that state: lastSocialReferrer, set when a login
 * completes, and friendsPopulated, which lets the profile and the friends arrive in either order.
 */
#include "Engine/Social/SocialConnectTracker.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Norvex {

void SocialConnectTracker::Initialize() {
    const auto events = Services::Event();
    events->AddEventHandler<LoginStartEvent>(this, &SocialConnectTracker::OnLoginStart);
    events->AddEventHandler<LoginCompleteEvent>(this, &SocialConnectTracker::OnLoginComplete);
    events->AddEventHandler<LogoutEvent>(this, &SocialConnectTracker::OnLogout);
    events->AddEventHandler<ProfilePopulatedEvent>(this, &SocialConnectTracker::OnProfilePopulated);
    events->AddEventHandler<FriendsPopulatedEvent>(this, &SocialConnectTracker::OnFriendsPopulated);
    friendsPopulated = false;
}

void SocialConnectTracker::OnLoginStart(const LoginStartEvent &event) {
    SocialConnectStartEvent start;
    start.SocialReferrer = event.SocialReferrer;
    Services::Event()->Dispatch(start);
}

void SocialConnectTracker::OnLoginComplete(const LoginCompleteEvent &event) {
    // Stored because the profile and log-out handlers take their referrer from here, not from
    // their own events.
    lastSocialReferrer = event.SocialReferrer;
}

void SocialConnectTracker::OnProfilePopulated(const ProfilePopulatedEvent &event) {
    SocialConnectCompleteEvent complete;
    complete.SocialReferrer = lastSocialReferrer;
    // Read when the profile arrives, so a wait for the friends doesn't change the reported result.
    complete.Success = Services::Facebook()->LoggedIn();
    complete.Data = event.Data;
    // If the friends came first, the flag is set and the event goes out at once. If the profile
    // came first, a copy of the event waits in the lambda for the next FriendsPopulatedEvent.
    if (friendsPopulated)
        CompleteSocialConnect(std::move(complete));
    else
        Services::Event()->OnNextDispatch<FriendsPopulatedEvent>([this, complete] { CompleteSocialConnect(complete); });
}

void SocialConnectTracker::OnFriendsPopulated() { friendsPopulated = true; }

void SocialConnectTracker::CompleteSocialConnect(SocialConnectCompleteEvent event) {
    Services::Event()->Dispatch(event);
    friendsPopulated = false;
}

void SocialConnectTracker::OnLogout() {
    SocialDisconnectEvent disconnect;
    disconnect.SocialReferrer = lastSocialReferrer;
    // A log-out counts as successful only if the service no longer reports a login.
    disconnect.Success = !Services::Facebook()->LoggedIn();
    Services::Event()->Dispatch(disconnect);
}

void SocialConnectTracker::Describe(TypeDescription<SocialConnectTracker> type) { type.Base<AbstractBootableObject>(); }
DESCRIBED_TYPE(SocialConnectTracker, "Norvex.SocialConnectTracker")

void SocialConnectStartEvent::Describe(TypeDescription<SocialConnectStartEvent> type) { type.Interface<IGameEvent>(); }
void SocialConnectCompleteEvent::Describe(TypeDescription<SocialConnectCompleteEvent> type) {
    type.Interface<IGameEvent>();
}
void SocialDisconnectEvent::Describe(TypeDescription<SocialDisconnectEvent> type) { type.Interface<IGameEvent>(); }
DESCRIBED_TYPE(SocialConnectStartEvent, "Norvex.SocialConnectStartEvent")
DESCRIBED_TYPE(SocialConnectCompleteEvent, "Norvex.SocialConnectCompleteEvent")
DESCRIBED_TYPE(SocialDisconnectEvent, "Norvex.SocialDisconnectEvent")

}
