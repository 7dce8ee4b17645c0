#include "Game/Configuration/WendalSmallFeatureConfig.h"

namespace Tarrowby {

using namespace Norvex;

// A new one each time: whoever holds the old one keeps its values.
template <typename Section>
static void Read(const ConfigReader &root, std::string_view key, std::shared_ptr<const Section> &section) {
    const Value *value = root.Find(key);
    if (!value)
        return;
    const auto changed = std::make_shared<Section>();
    changed->FromObject(*value);
    section = changed;
}

void WendalSmallFeatureConfig::FromObject(const Value &value) {
    const ConfigReader root(value);
    Read(root, "block", blockConfig);
    Read(root, "doober", dooberConfig);
    Read(root, "effect", effectConfig);
    Read(root, "gameplay", gameplayConfig);
    if (const Value *generic = root.Find("pgbGeneric"); generic && generic->IsDictionary()) {
        genericPGBs.clear();
        for (const auto &[name, isGeneric] : generic->AsDictionary())
            if (ConfigReader::To<bool>(isGeneric))
                genericPGBs.emplace(name);
    }
}

void WendalSmallFeatureConfig::Describe(TypeDescription<WendalSmallFeatureConfig> type) {
    type.Interface<IBlockConfigProvider>()
        .Interface<IDooberConfigProvider>()
        .Interface<IEffectConfigProvider>()
        .Interface<IGameplayConfigProvider>()
        .Mark(ConfigRootAttribute{"wendalSmallFeature"});
}
void WendalSmallFeatureConfigHandler::Describe(TypeDescription<WendalSmallFeatureConfigHandler> type) {
    type.Base<ConfigRootHandler<WendalSmallFeatureConfig>>();
}
DESCRIBED_TYPE(WendalSmallFeatureConfig, "Tarrowby.WendalSmallFeatureConfig")
DESCRIBED_TYPE(WendalSmallFeatureConfigHandler, "Tarrowby.WendalSmallFeatureConfigHandler")

}
