/*
 * Adjusts particle systems in OnCreated, before their effect has its final look. One component
 * replaces lifetime, size and burst counts with its own values if the block configuration asks for
 * a custom setup. The other multiplies gravity by the scale of the level view. Both leave the
 * particles as they are when what they depend on isn't found.
 */
#include "Game/Levels/Scenery/ParticleSetups.h"

#include "Game/Levels/LevelView.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Services/Configuration/MatchConfig.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void ParticleSetupByConfig::OnCreated() {
    const auto *provider = FindConfig<Norvex::IBlockConfigProvider>();
    const auto blocks = provider ? provider->GetBlockConfig() : nullptr;
    if (!particleSystem || !blocks || !blocks->breakParticleCustomSetup)
        return;
    ParticleSystem::Settings &settings = particleSystem->Main();
    settings.lifetime = startLifetime;
    settings.size = startSize;
    // Bursts and counts are paired by index, and whatever is left over on either side is ignored:
    // with 3 bursts and 2 counts, the third burst keeps its own.
    for (size_t i = 0; i < std::min(settings.bursts.size(), emissionBurstCountConstants.size()); ++i) {
        if (!emissionBurstCountConstants[i].IsConstant())
            settings.bursts[i].count = emissionBurstCountConstants[i];
    }
}

void ScalePfxGravityByLevelView::OnCreated() {
    const auto *level = Norvex::ServiceRef<Norvex::IUserInterfaceService>()->ComponentRegistry().Get<LevelView>(
        ScreenOrientation::AutoRotation, UIComponentRegistryKey::LevelView);
    // Only the upper end of a gravity range is used. A maximum of 2 in a level view scaled to 0.5
    // gives a gravity of 1. The scale is read once, so later changes to it don't reach this
    // effect.
    if (level)
        particleSystem->Main().gravity = particleSystem->Main().gravity.max * level->UiTransformer()->LocalScale().x;
}

void ParticleSetupByConfig::Describe(TypeDescription<ParticleSetupByConfig> type) {
    type.Base<Component>()
        .Fields<&ParticleSetupByConfig::particleSystem, &ParticleSetupByConfig::startLifetime,
                &ParticleSetupByConfig::startSize, &ParticleSetupByConfig::emissionBurstCountConstants>();
}
DESCRIBED_TYPE(ParticleSetupByConfig, "Tarrowby.ParticleSetupByConfig")

void ScalePfxGravityByLevelView::Describe(TypeDescription<ScalePfxGravityByLevelView> type) {
    type.Base<Component>().Fields<&ScalePfxGravityByLevelView::particleSystem>();
}
DESCRIBED_TYPE(ScalePfxGravityByLevelView, "Tarrowby.ScalePfxGravityByLevelView")

}
