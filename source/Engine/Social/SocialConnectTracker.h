#pragma once

#include "Engine/Services/Bootable.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Engine/Social/IFacebookProfileService.h"

namespace Norvex {

class EventService;
class IFacebookService;

// How the connection with the social network has changed, for analytics.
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
    // What the network says of the player. May be none.
    Dictionary Data = nullptr;
};
struct SocialDisconnectEvent : SocialConnectChangeEvent {
    void Reset() override { *this = {}; }
    static void Describe(TypeDescription<SocialDisconnectEvent> type);

    bool Success = false;
};

// Makes one event of each of them out of the many steps of a login. It is complete when both the profile and the
// friends have come, in either order.
class SocialConnectTracker final : public AbstractBootableObject {
public:
    void Initialize() override;
    // Where the last login was asked for. It stays over a log-out.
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
