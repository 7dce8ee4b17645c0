/*
 * Shows one climber's picture, and keeps a rival's token hidden until it is told to appear. For a
 * bot, Initialize asks the icon to load and passes its signal on to the caller together with the
 * token; the caller then decides when ShowCanvas is due. Splash effects are tinted and switched on
 * separately.
 */
#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbPlayerToken.h"

#include "Game/Profile/PlayerIconComponent.h"

#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"

namespace Tarrowby {

void BiscaneClimbPlayerToken::Initialize(std::shared_ptr<WendalLevelStreakCompetitorBase> competitor,
                                         OnSetupComplete whenComplete) {
    if (canvasGroup)
        canvasGroup->SetAlpha(0);
    competitorBase = std::move(competitor);
    onSetupComplete = std::move(whenComplete);
    if (!competitorBase || competitorBase->GetLevelStreakCompetitorType() != LevelStreakCompetitorType::Bot)
        return;
    // A PlayerId of "17" gives profile 17, and one that isn't a number gives profile 0.
    playerIcon->SetupWithBotProfileId(TryParse<int32_t>(competitorBase->Competitor.PlayerId).value_or(0));
    playerIcon->AddSetupCompleteListener(Delegate(this, &BiscaneClimbPlayerToken::OnIconSetupComplete));
}

void BiscaneClimbPlayerToken::InitializeMainPlayerToken() {
    // The splash stays off until ActivateVfx is called.
    SwitchVfx(false);
    playerIcon->SetupWithLocalPlayer();
}

void BiscaneClimbPlayerToken::ShowCanvas() {
    if (canvasGroup)
        canvasGroup->SetAlpha(1);
}

void BiscaneClimbPlayerToken::Cleanup() {
    // Listeners go first, so that an icon that loads late can't call the callback cleared below.
    if (playerIcon)
        playerIcon->CleanupListeners();
    competitorBase = nullptr;
    onSetupComplete = {};
}

void BiscaneClimbPlayerToken::SetVfxColor(const Color &color) {
    for (const Ref<ParticleSystem> &particles : vfxParticles)
        particles->Main().color = particles->Main().otherColor = color;
}

void BiscaneClimbPlayerToken::SwitchVfx(bool isOn) {
    for (const Ref<SceneObject> &object : vfxObjects)
        object->SetActive(isOn);
}

void BiscaneClimbPlayerToken::Describe(TypeDescription<BiscaneClimbPlayerToken> type) {
    using Self = BiscaneClimbPlayerToken;
    type.Base<Component>()
        .Fields<&Self::playerIcon, &Self::canvasGroup, &Self::tokenMask, &Self::sinkTweenTarget, &Self::vfxObjects,
                &Self::vfxParticles>();
}
DESCRIBED_TYPE(BiscaneClimbPlayerToken, "Tarrowby.BiscaneClimbPlayerToken")

}
