#pragma once

#include "Engine/Services/Bootable.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Engine/Social/IFacebookProfileService.h"

namespace Norvex {

class EventService;
class IFacebookService;

// A change of the connection to the social network, for analytics.
struct SocialConnectChangeEvent : IGameEvent, ICategoryIDEvent, Tells<SocialConnectChangeEvent, ISocialReferrerEvent> {
    std::string CategoryID() const override { return categoryID; }
    void Reset() override { *this = {}; }

    std::string SocialReferrer;
    std::string categoryID;
};
struct SocialConnectStartEvent : SocialConnectChangeEvent {
    static void Describe(TypeDescription<SocialConnectStartEvent> type);
};
struct SocialConnectCompleteEvent : SocialConnectChangeEvent {
    void Reset() override { *this = {}; }
    static void Describe(TypeDescription<SocialConnectCompleteEvent> type);

    bool Success = false;
    // The network's data about the player. May be null.
    Dictionary Data = nullptr;
};
struct SocialDisconnectEvent : SocialConnectChangeEvent {
    void Reset() override { *this = {}; }
    static void Describe(TypeDescription<SocialDisconnectEvent> type);

    bool Success = false;
};

// Sends one event for each start, end and loss of a connection, though a login has many steps. A connection is complete
// when the profile and the friends have arrived.
class SocialConnectTracker final : public AbstractBootableObject {
public:
    void Initialize() override;
    // The place where the player last asked to log in. Kept after a log-out.
    const std::string &LastSocialReferrer() const { return lastSocialReferrer; }

    static void Describe(TypeDescription<SocialConnectTracker> type);

private:
    void OnLoginStart(const LoginStartEvent &event);
    void OnLoginComplete(const LoginCompleteEvent &event);
    void OnProfilePopulated(const ProfilePopulatedEvent &event);
    void OnLogout();
    void OnFriendsPopulated();
    void CompleteSocialConnect(SocialConnectCompleteEvent event);

    std::string lastSocialReferrer;
    bool friendsPopulated = false;
};

}
