/*
 * Ties the social network's login to a one-time payment in two steps. LoginCompleteEvent only sets
 * isWaiting; whichever of FinishUserStateChangeEvent and SocialConnectEnd comes next clears it
 * and, if the saved state has no mark of an earlier connection, pays the configured reward and
 * sets the mark. Waiting matters because a login may replace the saved state, and a reward paid
 * before that would go to the state that is given up.
 */
#include "Game/Events/AccountEvents.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Rewards/RewardSource.h"
#include "Engine/Services/Bootable.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Configuration/IFacebookConfig.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Engine/State/IUserStateService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// Rewards the player once for connecting to the social network, as soon as it is decided which saved state he goes on
// with.
class FirstTimeLoginRewardHandler final : public Norvex::AbstractBootableObject, public Norvex::IRewardSource {
public:
    void Initialize() override {
        using Self = FirstTimeLoginRewardHandler;
        const auto events = Services::Event();
        events->AddEventHandler<Norvex::LoginCompleteEvent>(this, &Self::OnLoginComplete);
        events->AddEventHandler<Norvex::FinishUserStateChangeEvent>(this, &Self::OnStateSettled);
        events->AddEventHandler<SocialConnectEnd>(this, &Self::OnStateSettled);
    }

    std::optional<std::string> Id() const override { return rewardIdentifier; }
    std::optional<std::string> DisplayName() const override { return rewardName; }
    std::string Context() const override { return rewardContext; }

    static void Describe(TypeDescription<FirstTimeLoginRewardHandler> type) {
        using Self = FirstTimeLoginRewardHandler;
        type.Base<AbstractBootableObject>().Fields<&Self::rewardIdentifier, &Self::rewardName, &Self::rewardContext>();
    }

private:
    void OnLoginComplete() { isWaiting = true; }

    void OnStateSettled() {
        const ServiceRef<Norvex::IUserStateService> user;
        // std::exchange clears the flag even when the player has connected before. If both events
        // follow one login, the first finds true and goes on, the second finds false and returns.
        if (!std::exchange(isWaiting, false) || user->HasConnectedFacebook())
            return;
        const auto *config = Services::Config()->Get<Norvex::IFacebookConfig>();
        const Norvex::RewardModel *reward = config ? config->ConnectionReward() : nullptr;
        // Without a configuration, or with a Quantity of 0, nothing is paid, but the steps below
        // still run, so this player gets no reward from here later either.
        if (reward && reward->Quantity > 0)
            Norvex::PaidOnce::Pay(Norvex::PaidOnce::TREAT, "first sign-in",
                                  [&] { ServiceRef<Norvex::IRewardService>()->Apply(*reward, this); });
        Services::Event()->Dispatch<Norvex::FirstTimeLoginEvent>();
        user->SetHasConnectedFacebook(true);
        Services::Client()->Update();
    }

    std::string rewardIdentifier;
    std::string rewardName;
    std::string rewardContext;
    bool isWaiting = false;
};
DESCRIBED_TYPE(FirstTimeLoginRewardHandler, "Tarrowby.FirstTimeLoginRewardHandler")

}
