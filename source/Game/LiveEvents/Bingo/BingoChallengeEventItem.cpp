#include "Game/LiveEvents/Bingo/IBingoModels.h"
#include "Game/Welcome/WelcomeEventItem.h"

#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// The challenge's tile on the welcome screen. Once the player takes part, it shows the time left, in days or by the
// clock.
class BingoChallengeEventItem final : public WelcomeEventItem {
public:
    static void Describe(TypeDescription<BingoChallengeEventItem> type) { type.Base<WelcomeEventItem>(); }

private:
    void UpdateTimerOnSecond() override {
        const auto *challenge = ModelAs<IBingoChallengeQuestModel>();
        if (!challenge || !challenge->OptedIn())
            return WelcomeEventItem::UpdateTimerOnSecond();
        if (challenge->TimeLeft() <= 0)
            return ShowExpired();
        ShowText(eventTimer, TimeFormat::SecondsToHumanReadable(challenge->TimeLeft() / 1000, TimePrecision::Days));
    }
};
DESCRIBED_TYPE(BingoChallengeEventItem, "Tarrowby.BingoChallengeEventItem")

}
