#pragma once

#include "Game/LiveEvents/BiscuitClimb/ILevelStreakCompetitors.h"

#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Drawing/ParticleSystem.h"

namespace Tarrowby {

class PlayerIconComponent;

// A climber: his picture, which can sink into the pool with a splash.
class BiscaneClimbPlayerToken final : public Component {
public:
    using OnSetupComplete = Delegate<void(BiscaneClimbPlayerToken &token)>;

    // Sets up a rival's token, which stays hidden until ShowCanvas. Only for a bot, it also loads his picture and then
    // calls back.
    void Initialize(std::shared_ptr<WendalLevelStreakCompetitorBase> competitor, OnSetupComplete whenComplete);
    // Sets up the player's own token, which is visible at once.
    void InitializeMainPlayerToken();
    void ShowCanvas();
    void Cleanup();

    void SetVfxColor(const Color &color);
    void ActivateVfx() { SwitchVfx(true); }

    RectMask *TokenMask() const { return tokenMask.Get(); }
    RectTransform *SinkTweenTarget() const { return sinkTweenTarget.Get(); }

    static void Describe(TypeDescription<BiscaneClimbPlayerToken> type);

private:
    void SwitchVfx(bool isOn);
    void OnIconSetupComplete() { onSetupComplete(*this); }

    Ref<PlayerIconComponent> playerIcon;
    Ref<CanvasGroup> canvasGroup;
    Ref<RectMask> tokenMask;
    // The part of the token that tilts and sinks after a fall.
    Ref<RectTransform> sinkTweenTarget;
    std::vector<Ref<SceneObject>> vfxObjects;
    std::vector<Ref<ParticleSystem>> vfxParticles;

    OnSetupComplete onSetupComplete;
    std::shared_ptr<WendalLevelStreakCompetitorBase> competitorBase;
};

}
