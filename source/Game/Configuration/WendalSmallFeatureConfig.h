#pragma once

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Configuration/MatchConfig.h"

#include <set>

namespace Tarrowby {

// The game's small settings. Here stand those with which the board is tuned: how fast pieces fall and break, and when
// special pieces go off.
class WendalSmallFeatureConfig final : public Norvex::AbstractConfigRoot,
                                       public Norvex::IBlockConfigProvider,
                                       public Norvex::IDooberConfigProvider,
                                       public Norvex::IEffectConfigProvider,
                                       public Norvex::IGameplayConfigProvider {
public:
    // The boosters that bring any special onto the board instead of their own, by name.
    std::set<std::string, std::less<>> genericPGBs;

    void FromObject(const Value &value) override;

    std::shared_ptr<const Norvex::BlockConfig> GetBlockConfig() const override { return blockConfig; }
    std::shared_ptr<const Norvex::DooberConfig> GetDooberConfig() const override { return dooberConfig; }
    std::shared_ptr<const Norvex::EffectConfig> GetEffectConfig() const override { return effectConfig; }
    std::shared_ptr<const Norvex::GameplayConfig> GetGameplayConfig() const override { return gameplayConfig; }

    static void Describe(TypeDescription<WendalSmallFeatureConfig> type);

private:
    std::shared_ptr<const Norvex::BlockConfig> blockConfig;
    std::shared_ptr<const Norvex::DooberConfig> dooberConfig;
    std::shared_ptr<const Norvex::EffectConfig> effectConfig;
    std::shared_ptr<const Norvex::GameplayConfig> gameplayConfig;
};

class WendalSmallFeatureConfigHandler final : public Norvex::ConfigRootHandler<WendalSmallFeatureConfig>,
                                              public Norvex::IConfigRootHandler<Norvex::IBlockConfigProvider>,
                                              public Norvex::IConfigRootHandler<Norvex::IDooberConfigProvider>,
                                              public Norvex::IConfigRootHandler<Norvex::IEffectConfigProvider>,
                                              public Norvex::IConfigRootHandler<Norvex::IGameplayConfigProvider> {
public:
    WendalSmallFeatureConfig *Data() const override { return ConfigRootHandler::Data(); }

    static void Describe(TypeDescription<WendalSmallFeatureConfigHandler> type);
};

}
