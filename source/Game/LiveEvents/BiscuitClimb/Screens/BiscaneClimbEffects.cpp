/*
 * Animates two effects with tween sequences: images whose alpha pulses, and a panel that springs
 * open while its texture scrolls. The glow keeps the images' alphas and its sequences, which
 * StopSequence needs to end the pulse and put the alphas back. The transition saves its material's
 * offset and tiling in OnStart, and its other methods change or restore these values, so OnStart
 * must run before them.
 */
#include "Game/Debug/IDebugService.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Drawing/Material.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Window/Input.h"

// Effects that designers wire to the climb's views.
namespace Tarrowby {

// Lets images glow. A higher GlowTier is brighter.
class BiscaneClimbGlowTween final : public Component {
public:
    enum class GlowTier : int32_t { Tier_1, Tier_2, Tier_3 };

    void StartSequence() { SetGlowSettings(); }
    void StopSequence() {
        // Killed first, since a running sequence would write its own alpha over the restored one.
        for (TweenSequence &glow : glowSequences)
            glow.Kill();
        ResetGlow();
    }
    // Restores the original alpha values.
    void ResetGlow() {
        // Images and alphas pair by index. Checking both sizes lets this run before StartSequence,
        // when initAlpha may be empty.
        for (size_t i = 0; i < images.size() && i < initAlpha.size(); ++i)
            images[i]->SetColor(images[i]->Color().WithAlpha(initAlpha[i]));
    }

    static void Describe(TypeDescription<BiscaneClimbGlowTween> type);

private:
    void SetGlowSettings();
    void PlayTweenSquence(Image &image, float maxGlow, float minGlow);
    float PeakOf(float alpha) const {
        // An alpha of 0.3 peaks at 0.65 in Tier_2. The sum isn't capped here: 0.6 in Tier_3 gives
        // 1.15.
        switch (currTier) {
        case GlowTier::Tier_1:
            return alpha + 0.2f;
        case GlowTier::Tier_2:
            return alpha + 0.35f;
        case GlowTier::Tier_3:
            return alpha + 0.55f;
        }
        // Reached only by a value outside the enum, which then gives no glow.
        return alpha;
    }

    std::vector<Ref<Image>> images;
    GlowTier currTier = GlowTier::Tier_1;
    // In seconds: how long the glow takes to rise, and again to fall.
    float fadeDuration = 1;
    // With the defaults, 20 loops of one second up and one second down last 40 seconds.
    int32_t loopCount = 20;
    std::vector<float> initAlpha;
    std::vector<TweenSequence> glowSequences;
};

void BiscaneClimbGlowTween::SetGlowSettings() {
    for (const Ref<Image> &image : images) {
        // Read before the sequence starts, as this alpha is both the pulse's low point and the
        // value that ResetGlow restores.
        const float alpha = image->Color().a;
        initAlpha.push_back(alpha);
        PlayTweenSquence(*image, PeakOf(alpha), alpha);
    }
}

void BiscaneClimbGlowTween::PlayTweenSquence(Image &image, float maxGlow, float minGlow) {
    // Takes the image's colour when the step is built, so both steps share its red, green and blue
    // and differ only in alpha.
    const auto fadeTo = [&](float alpha) {
        return TweenStep::Change(&image, "color", image.Color().WithAlpha(alpha), fadeDuration);
    };
    TweenSequence glow;
    glow.LinkTo(image.Host())
        .Append(fadeTo(maxGlow))
        .Append(fadeTo(minGlow))
        .SetLoops(loopCount)
        .SetEase(EaseKind::Linear);
    glowSequences.push_back(glow);
}

void BiscaneClimbGlowTween::Describe(TypeDescription<BiscaneClimbGlowTween> type) {
    using Self = BiscaneClimbGlowTween;
    type.Base<Component>()
        .Fields<&Self::images, &Self::currTier, &Self::fadeDuration, &Self::loopCount, &Self::initAlpha>()
        .Methods<&Self::StartSequence, &Self::StopSequence, &Self::ResetGlow>();
}
DESCRIBED_TYPE(BiscaneClimbGlowTween, "Tarrowby.BiscaneClimbGlowTween")
DESCRIBED_ENUM(BiscaneClimbGlowTween::GlowTier, "Tarrowby.BiscaneClimbGlowTween.GlowTier",
               {"Tier_1", BiscaneClimbGlowTween::GlowTier::Tier_1}, {"Tier_2", BiscaneClimbGlowTween::GlowTier::Tier_2},
               {"Tier_3", BiscaneClimbGlowTween::GlowTier::Tier_3})

// A panel of syrup that springs open while its texture runs down.
class BiscaneClimbTransition final : public Component {
public:
    void TransitionNow();
    // A wide view repeats the texture more often.
    void HorizontalView() { SetTiling(transitionMat->TextureScale().x * horTileScale); }
    // Goes back to the saved tiling, whereas HorizontalView multiplies the current one: 1 becomes
    // 2 with the default factor.
    void VerticalView() { SetTiling(startxTile); }
    void ResetTransition() { SetOffset(startyOffset); }

    static void Describe(TypeDescription<BiscaneClimbTransition> type);

protected:
    void OnStart() override { InitiateDefaultState(); }

private:
    void OnUpdate() override;
    void InitiateDefaultState() {
        startyOffset = transitionMat->TextureOffset().y;
        startxTile = transitionMat->TextureScale().x;
        // Lets the texture repeat, however far it runs down.
        if (Texture *syrup = transitionMat->GetTexture("_MainTex"))
            syrup->SetWrap(WrapMode::Repeat);
    }
    // The material takes offset and tiling as pairs, so the half that doesn't change is read back
    // and passed along.
    void SetOffset(float y) { transitionMat->SetTextureOffset({transitionMat->TextureOffset().x, y}); }
    void SetTiling(float x) { transitionMat->SetTextureScale({x, transitionMat->TextureScale().y}); }

    Ref<Material> transitionMat;
    float duration = 3.2f;
    Ref<ParticleSystem> gooParticle;
    float horTileScale = 2;
    // OnStart overwrites this and startxTile with the material's own values.
    float startyOffset = 0;
    float startxTile = 1;
};

void BiscaneClimbTransition::TransitionNow() {
    if (gooParticle)
        gooParticle->Play();
    // Flattens the panel so that it grows from no height at all.
    GetTransform()->SetLocalScale({1, 0, 1});
    // Both steps run side by side for the whole duration: the height goes from 0 to 1.3 while the
    // offset goes from its saved value to 0.82. At the end only the offset goes back; the height
    // stays at 1.3.
    TweenSequence()
        .LinkTo(Host())
        .Append(TweenStep::Scale(GetTransform(), {1, 1.3f, 1}, duration).SetEase(EaseKind::OutBounce))
        .Join(TweenStep::Number(startyOffset, 0.82f, duration, Delegate(this, &BiscaneClimbTransition::SetOffset))
                  .SetEase(EaseKind::InOutCubic))
        .OnComplete(Delegate(this, &BiscaneClimbTransition::ResetTransition));
}

// Testers can start the transition by a key.
void BiscaneClimbTransition::OnUpdate() {
    // The focus check keeps a q typed into a text field from starting the transition.
    if (!Input::WentDown(KeyCode('q')) || TextField::Focused())
        return;
    const ServiceRef<IDebugService> debug;
    // The debug service may be absent, so it is tested before its methods are called.
    if (debug && debug->Enabled() && !debug->IsAnyMenuOpen())
        TransitionNow();
}

void BiscaneClimbTransition::Describe(TypeDescription<BiscaneClimbTransition> type) {
    using Self = BiscaneClimbTransition;
    type.Base<Component>()
        .Fields<&Self::transitionMat, &Self::duration, &Self::gooParticle, &Self::horTileScale, &Self::startyOffset,
                &Self::startxTile>()
        .Methods<&Self::TransitionNow, &Self::HorizontalView, &Self::VerticalView, &Self::ResetTransition>();
}
DESCRIBED_TYPE(BiscaneClimbTransition, "Tarrowby.BiscaneClimbTransition")

}
