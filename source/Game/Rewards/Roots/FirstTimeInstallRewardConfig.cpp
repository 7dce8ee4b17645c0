#include "Game/Rewards/Roots/FirstTimeInstallRewardConfig.h"

#include "Game/Player/Sessions/FirstStart.h"
#include "Game/Player/User.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Services.h"
#include "Hostside/Device/Platform.h"

namespace Tarrowby {

using namespace Norvex;

std::string_view FirstTimeInstallRewardConfig::CurrentPlatformKey() {
    if (Platform::IsAndroid)
        return Platform::IsAmazon ? "amazonInstallReward" : "androidInstallReward";
    if (Platform::IsIOS)
        return "iOSInstallReward";
    return Platform::IsWeb ? "fbInstallReward" : "installReward";
}

// Grants a new player the reward, once. While the configuration has none, later calls try again. The last try is the
// first call after the player's first session.
void FirstTimeInstallRewardConfig::ApplyFirstTimeInstallReward() {
    Sessions &sessions = *ServiceRef<BaseUser>()->GetComponent<Sessions>();
    const bool isGranted = firstTimeInstallReward.Quantity != 0;
    if (!sessions.StateData().Has(INSTALL_REWARD_DUE) || (!isGranted && sessions.FirstSession()))
        return;
    sessions.StateData().Remove(INSTALL_REWARD_DUE);
    if (!isGranted)
        return;
    ServiceRef<IRewardService>()->Apply(firstTimeInstallReward, this);
    // New players simply start with this reward, so no popup shows it.
    if (const ServiceRef<IRewardFlowManager> flow; flow)
        flow->RemoveRewards(*this);
}

void FirstTimeInstallRewardConfig::FromObject(const Value &value) {
    ConfigReader(value).ReadWith(CurrentPlatformKey(), [&](const Value &reward) {
        firstTimeInstallReward = ConfigReader::To<RewardModel>(reward);
        FirstTimeInstallRewardUpdated.Raise();
    });
}

void FirstTimeInstallRewardConfig::Describe(TypeDescription<FirstTimeInstallRewardConfig> type) {
    type.Base<AbstractConfigRoot>().Mark(ConfigRootAttribute{"firstTimeInstallReward"});
}
DESCRIBED_TYPE(FirstTimeInstallRewardConfig, "Tarrowby.FirstTimeInstallRewardConfig")

// Grants the reward once the app is initialised, or later when a configuration first brings one.
class FirstTimeInstallRewardConfigHandler final : public ConfigRootHandler<FirstTimeInstallRewardConfig> {
    using Self = FirstTimeInstallRewardConfigHandler;

public:
    void Initialize(const Dictionary &config) override {
        ConfigRootHandler::Initialize(config);
        RootProjectContext::OnAppInitialized().Add(Delegate(this, &Self::OnAppInitialized));
    }

    static void Describe(TypeDescription<Self> type) { type.Base<ConfigRootHandler<FirstTimeInstallRewardConfig>>(); }

private:
    void OnAppInitialized() {
        RootProjectContext::OnAppInitialized().Remove(Delegate(this, &Self::OnAppInitialized));
        Data()->FirstTimeInstallRewardUpdated.Add(Delegate(this, &Self::Grant));
        Grant();
    }
    void Grant() { Data()->ApplyFirstTimeInstallReward(); }
};
DESCRIBED_TYPE(FirstTimeInstallRewardConfigHandler, "Tarrowby.FirstTimeInstallRewardConfigHandler")

}
