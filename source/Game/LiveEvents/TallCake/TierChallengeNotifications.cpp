/*
 * Decides whether the reminder to join the challenge may be queued, and records on the challenge
 * that it was.
 */
#include "Game/Notifications/Kinds/BaseLocalNotification.h"

#include "Game/LiveEvents/TallCake/ITierChallengeModels.h"
#include "Game/Player/User.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Reminds a player who hasn't joined the challenge. Queued once for each challenge.
class BakingChallengeStartNoOptInNotification final : public EventNotification {
public:
    // Answering true has a lasting effect: the challenge is marked and the user's changes are
    // applied first, so a second call for the same challenge returns false. An event of another
    // type fails the cast and is refused.
    bool CanQueue() override {
        auto *challenge =
            EventNotification::CanQueue() ? dynamic_cast<ITierChallengeOptInQuestModel *>(currentEventModel) : nullptr;
        if (!challenge || challenge->OptedIn() || challenge->StartNotificationSent())
            return false;
        challenge->SetStartNotificationSent(true);
        Norvex::ServiceRef<User>()->ApplyChanges();
        return true;
    }
    static void Describe(TypeDescription<BakingChallengeStartNoOptInNotification> type) {
        type.Base<EventNotification>();
    }
};
DESCRIBED_TYPE(BakingChallengeStartNoOptInNotification, "Tarrowby.BakingChallengeStartNoOptInNotification")

}
