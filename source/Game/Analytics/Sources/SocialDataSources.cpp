/*
 * Supplies analytics values about the player's profile, friends, gifts, deep links, cross-play and
 * Facebook connection. Most keys simply read a member of the event being reported, so the code
 * that dispatches the event has to fill it in. The others ask a service when their lambda runs:
 * the inboxes, the friend list, the Facebook profile or the handler that times the social
 * connection. Two sources share CountVisibleFriends, which keeps their idea of a friend in the
 * game the same.
 */
#include "Game/Accounts/ISocialHelper.h"
#include "Game/Accounts/PlayerInfoHelper.h"
#include "Game/Analytics/AnalyticsUtil.h"
#include "Game/Analytics/Sources/LoadingAnalyticsEventsHandler.h"
#include "Game/Events/FriendEvents.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Inbox/IInboxManager.h"

#include "Engine/Analytics/StandardDataSources.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/Services.h"
#include "Engine/Social/IFacebookProfileService.h"
#include "Engine/Social/SocialConnectTracker.h"
#include "Foundation/Describe.h"

// Data for analytics about the player as others see him, his friends, and what they send each other.
namespace Tarrowby {

using namespace Norvex;

// Counts friends in the game, not on Facebook. It serves num_friends when a friend is removed, and
// num_app_friends.
static int64_t CountVisibleFriends() { return int64_t(ServiceRef<ISocialHelper>()->GetVisibleFriends().size()); }

class PlayerProfileDataSource final : public AnalyticsDataSource {
public:
    PlayerProfileDataSource() {
        Provide({"management_type"}, &PlayerProfileManageEvent::ManagementType);
        Provide({"player_name"}, &PlayerProfileManageEvent::PlayerName);
        Provide({"avatar_image"}, &PlayerProfileManageEvent::AvatarImage);
        Provide({"player_stats"}, &PlayerProfileManageEvent::PlayerStats);
    }
    static void Describe(TypeDescription<PlayerProfileDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(PlayerProfileDataSource, "Tarrowby.PlayerProfileDataSource")

class SocialGraphDataSource final : public AnalyticsDataSource {
public:
    SocialGraphDataSource() {
        Provide<FriendRemovedEvent>({"friend_id"}, &FriendRemovedEvent::FriendId);
        Provide<FriendRemovedEvent>({"friend_name"}, &FriendRemovedEvent::FriendName);
        // Ignores the event and counts anew, so the removed friend is missing from the number only
        // if the list was updated before this runs.
        Provide<FriendRemovedEvent>({"num_friends"},
                                    [](const FriendRemovedEvent &) { return int32_t(CountVisibleFriends()); });
    }
    static void Describe(TypeDescription<SocialGraphDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(SocialGraphDataSource, "Tarrowby.SocialGraphDataSource")

class SocialGiftDataSource final : public AnalyticsDataSource {
public:
    SocialGiftDataSource() {
        // Adds up both inboxes: 3 messages in one and 2 in the other give 5.
        Provide({"inbox_size"},
                [] { return ServiceRef<IInboxManager>()->InboxSize() + ServiceRef<IInboxV3Manager>()->InboxSize(); });
        // An item without a mapping keeps its own ID, so the key has a value either way.
        Provide({"gift_id"}, [](const SocialGiftBaseEvent &event) {
            return AnalyticsUtil::GetMapping(AnalyticsMapping::Items, event.GiftId).value_or(event.GiftId);
        });
        // These two apply to events that derive from SentSocialGiftBaseEvent, while sender_id
        // below is tied to a received gift.
        Provide({"recipient_id"}, &SentSocialGiftBaseEvent::RecipientId);
        Provide({"request_id"}, &SentSocialGiftBaseEvent::RequestId);
        Provide<ReceivedSocialGiftEvent>({"sender_id"}, &ReceivedSocialGiftEvent::Sender);
    }
    static void Describe(TypeDescription<SocialGiftDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(SocialGiftDataSource, "Tarrowby.SocialGiftDataSource")

class DeeplinkDataSource final : public AnalyticsDataSource {
public:
    // Unlike keys such as gift_id, these are in camel case. Changing one changes the name under
    // which its value is provided.
    DeeplinkDataSource() {
        Provide({"linkId"}, &DeeplinkEvent::LinkId);
        Provide({"producerId"}, &DeeplinkEvent::ProducerId);
        Provide({"linkType"}, &DeeplinkEvent::LinkType);
        Provide({"dataType"}, &DeeplinkEvent::DataType);
        Provide({"interactionType"}, &DeeplinkEvent::InteractionType);
        Provide({"executionResult"}, &DeeplinkEvent::ExecutionResult);
        Provide({"firstDispatch"}, &DeeplinkEvent::FirstDispatch);
        Provide({"complete"}, &DeeplinkEvent::Complete);
    }
    static void Describe(TypeDescription<DeeplinkDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(DeeplinkDataSource, "Tarrowby.DeeplinkDataSource")

class CrossPlayDataSource final : public AnalyticsDataSource {
public:
    // Achievements and login attempts are separate events, so each key names its own event type.
    CrossPlayDataSource() {
        Provide<CrossPlayAchievementEvent>({"achievement_type"}, &CrossPlayAchievementEvent::AchievementID);
        Provide<CrossPlayAchievementEvent>({"achievement_score"}, &CrossPlayAchievementEvent::Score);
        Provide<CrossPlayLoginAttemptEvent>({"login_result"}, &CrossPlayLoginAttemptEvent::LoginResult);
    }
    static void Describe(TypeDescription<CrossPlayDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(CrossPlayDataSource, "Tarrowby.CrossPlayDataSource")

class GameFacebookDataSource final : public FacebookDataSource {
public:
    explicit GameFacebookDataSource(IFacebookService &facebook) : FacebookDataSource(facebook) {
        // The lambda refers to the service itself and reads the permissions when it runs, so the
        // service has to outlive this data source.
        Provide<SocialConnectCompleteEvent>(
            {"fb_permissions"}, [&facebook](const SocialConnectCompleteEvent &) { return facebook.Permissions(); });
        Provide({"num_app_friends"}, [] { return CountVisibleFriends(); });
        // Counts friends on Facebook, in contrast to num_app_friends. A missing service or friend
        // list gives 0, not null.
        Provide<SocialConnectCompleteEvent>({"num_friends"}, [](const SocialConnectCompleteEvent &) {
            const ServiceRef<IFacebookProfileService> profile;
            const auto friends = profile ? profile->Friends() : nullptr;
            return friends ? friends->TotalNumberOfFriends() : 0;
        });
        Provide<SocialConnectCompleteEvent>({"connect_time"}, [](const SocialConnectCompleteEvent &) {
            auto *const loading = ServiceRef<IAnalyticsEventHandler>()->GetAdapter<LoadingAnalyticsEventsHandler>();
            const int64_t time = Require(loading, "loading handler").GetSocialConnectTime();
            // A time below 1 becomes null, so that 0 is reported as no time rather than as an
            // instant connection.
            return time >= 1 ? std::optional(time) : std::nullopt;
        });
    }
    static void Describe(TypeDescription<GameFacebookDataSource> type) {
        // The constructor takes an argument, so its parameter type is stated here, which the other
        // data sources don't need.
        type.Base<FacebookDataSource>().Constructor<IFacebookService &>();
    }

protected:
    std::string NetworkID() const override {
        // Apple is checked first and wins even if the player has connected with Facebook, too. In
        // all other cases the answer is "FB".
        return PlayerInfoHelper::HasConnectedWith(Kelvane::AuthSdk::AccountType::Apple) ? "siwa" : "FB";
    }
};
DESCRIBED_TYPE(GameFacebookDataSource, "Tarrowby.GameFacebookDataSource")

}
