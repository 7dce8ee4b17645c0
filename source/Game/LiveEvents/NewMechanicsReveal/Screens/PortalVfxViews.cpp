/*
 * Gives the portal's images and particles the colours of the event. Each view's Setup reads a
 * palette from the model and hands its colours to small helpers, which skip parts that are not
 * set, so a view may lack some of them. Nothing here watches the palette, so other colours need
 * another Setup. The component at the end is independent of this: it swaps an image's sprite
 * according to the level whenever it is bound.
 */
#include "Game/LiveEvents/NewMechanicsReveal/Screens/PortalVfxViews.h"

#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsAssets.h"
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsRevealQuestModel.h"
#include "Game/Player/LevelUtil.h"

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

namespace {

using Portal = NewMechanicsRevealQuestModel;

// The check for an unset image is made here, so that the views can pass on their fields unchecked.
void Tint(const Ref<Image> &image, const Color &color) {
    if (image)
        image->SetColor(color);
}
// Both colours get the same value, so that no second colour set up in the asset remains mixed in.
void Dye(const Ref<ParticleSystem> &particles, const Color &color) {
    if (particles)
        particles->Main().color = particles->Main().otherColor = color;
}
// Also replaces the course of the colour over a particle's life. The overload without a gradient
// leaves that as it was set up in the asset.
void Dye(const Ref<ParticleSystem> &particles, const Color &color, const Gradient &overTime) {
    Dye(particles, color);
    if (particles)
        particles->Main().colorOverLifetime = overTime;
}
// The material is changed only if the event brings one. Otherwise the image keeps its own and just
// takes the colour.
void TintSwirl(const Ref<Image> &image, const Portal &portal) {
    Tint(image, portal.ColorPalettes().portalPalette.outerSwirlColor);
    if (image && portal.Assets().OuterSwirlMaterial)
        image->SetSharedMaterial(portal.Assets().OuterSwirlMaterial.Get());
}
// Passes on unset entries as well, so the given function has to cope with them, as Tint and Dye
// do. An empty list does nothing.
template <typename T>
void ForEach(const std::vector<Ref<T>> &parts, const auto &change) {
    for (const Ref<T> &part : parts)
        change(part);
}

}

void NewMechanicsPortalBubbleVfxView::Setup(const Portal &portal) const {
    const NewMechanicsRevealPortalPalette &palette = portal.ColorPalettes().portalPalette;
    Dye(circlesParticleSystem, palette.circlesParticleSystemStartColor, palette.circleParticleSystemColorOverTime);
    Dye(starsParticleSystem, palette.starsParticleSystemStartColor, palette.starsParticleSystemColorOverTime);
}

void NewMechanicsRevealCompletePortalVfxView::Setup(const Portal &portal) const {
    const NewMechanicsRevealPortalPalette &palette = portal.ColorPalettes().portalPalette;
    Tint(backgroundBloomImage, palette.backgroundBloomColor);
    Tint(middleBloomImage, palette.middleBloomColor);
    Tint(centerBloomImage, palette.centerBloomColor);
    TintSwirl(outerSwirlImage, portal);
    Tint(edgeBrightnessImage, palette.edgeBrightnessColor);
    Tint(edgeLightningImage, palette.edgeLightningColor);
    // Capturing by reference is enough, since ForEach makes its calls before it returns and keeps
    // nothing.
    ForEach(rotatingParticleSystems, [&](const auto &particles) {
        Dye(particles, palette.rotatingParticleSystemStartColor, palette.rotatingParticleSystemColorOverTime);
    });
    Dye(edgeBurstParticleSystem, palette.edgeBurstParticleSystemStartColor,
        palette.edgeBurstParticleSystemColorOverTime);
    // Gets a gradient here, while the lists of the animation's elements below set only the start
    // colour of their edge lightning.
    Dye(edgeLightningParticleSystem, palette.edgeLightningParticleSystemStartColor,
        palette.edgeLightningParticleSystemColorOverTime);
}

void NewMechanicsRevealPortalAnimationElementsVfxView::Setup(const Portal &portal) const {
    // The bubbles are a view of their own that reads the same palette, and are optional like the
    // other parts.
    if (newMechanicsPortalBubbleVfxView)
        newMechanicsPortalBubbleVfxView->Setup(portal);
    const NewMechanicsRevealPortalPalette &palette = portal.ColorPalettes().portalPalette;
    // Applies one colour to a whole list. It serves the plain images, while the swirls go through
    // TintSwirl because their material may change too.
    const auto tint = [](const std::vector<Ref<Image>> &images, const Color &color) {
        ForEach(images, [&](const auto &image) { Tint(image, color); });
    };
    tint(backgroundBloomImages, palette.backgroundBloomColor);
    tint(middleBloomImages, palette.middleBloomColor);
    tint(centerBloomImages, palette.centerBloomColor);
    ForEach(outerSwirlImages, [&](const auto &image) { TintSwirl(image, portal); });
    tint(edgeBrightnessImages, palette.edgeBrightnessColor);
    tint(edgeLightningImages, palette.edgeLightningColor);
    ForEach(rotatingParticleSystems, [&](const auto &particles) {
        Dye(particles, palette.rotatingParticleSystemStartColor, palette.rotatingParticleSystemColorOverTime);
    });
    ForEach(edgeBurstParticleSystems, [&](const auto &particles) {
        Dye(particles, palette.edgeBurstParticleSystemStartColor, palette.edgeBurstParticleSystemColorOverTime);
    });
    // Only the start colour is set for these and for the lightning below, so both keep their own
    // course of colour over time.
    ForEach(burstParticleSystems,
            [&](const auto &particles) { Dye(particles, palette.burstParticleSystemStartColor); });
    ForEach(edgeLightningParticleSystems,
            [&](const auto &particles) { Dye(particles, palette.edgeLightningParticleSystemStartColor); });
}

void NewMechanicsRevealPortalOrbView::Setup(const Portal &portal) const {
    // The orb has a palette separate from the portal's, so a change to the portal's colours
    // doesn't reach it.
    const NewMechanicsRevealPortalOrbPalette &palette = portal.ColorPalettes().orbPalette;
    Tint(orbImage, palette.orbColor);
    Tint(innerOrbImage, palette.orbInnerColor);
    if (trailRenderer)
        trailRenderer->SetColorGradient(palette.trailGradient);
    Dye(starsParticleSystem, palette.starsStartColor);
}

// Replaces the image's sprite if breakers can be tapped in the upcoming level.
class NewGameplaySpriteSwitcher final : public Norvex::AbstractBindableComponent {
public:
    // Chooses afresh each time, so the change works both ways: a bind before a level with the new
    // gameplay shows the alternate sprite, and a later bind before another level brings the
    // original back.
    void Bind() override {
        image->SetSprite((LevelUtil::IsInLevelNewGameplay() ? alternateSprite : originalSprite).Get());
    }
    // Nothing to undo, since the next Bind sets the sprite in either case.
    void Unbind() override {}

    // The original sprite is left out because it is taken from the image at run time. The other
    // two fields have to be filled from outside.
    static void Describe(TypeDescription<NewGameplaySpriteSwitcher> type) {
        type.Base<Norvex::AbstractBindableComponent>()
            .Fields<&NewGameplaySpriteSwitcher::image, &NewGameplaySpriteSwitcher::alternateSprite>();
    }

protected:
    void OnCreated() override {
        // Must be read before the base class runs: if that already binds, the image may show the
        // alternate sprite, and the original would be lost.
        originalSprite = image->Sprite();
        AbstractBindableComponent::OnCreated();
    }

private:
    Ref<Image> image;
    Ref<Hostside::Sprite> alternateSprite;
    Ref<Hostside::Sprite> originalSprite;
};
DESCRIBED_TYPE(NewGameplaySpriteSwitcher, "Tarrowby.NewGameplaySpriteSwitcher")

void NewMechanicsPortalBubbleVfxView::Describe(TypeDescription<NewMechanicsPortalBubbleVfxView> type) {
    using Self = NewMechanicsPortalBubbleVfxView;
    type.Base<Component>().Fields<&Self::circlesParticleSystem, &Self::starsParticleSystem>();
}
void NewMechanicsRevealCompletePortalVfxView::Describe(TypeDescription<NewMechanicsRevealCompletePortalVfxView> type) {
    using Self = NewMechanicsRevealCompletePortalVfxView;
    // A new part needs an entry here and a line of its own in Setup, because Setup names each part
    // and doesn't go through the described fields.
    type.Base<Component>()
        .Fields<&Self::backgroundBloomImage, &Self::middleBloomImage, &Self::centerBloomImage, &Self::outerSwirlImage,
                &Self::edgeBrightnessImage, &Self::edgeLightningImage, &Self::edgeBurstParticleSystem,
                &Self::edgeLightningParticleSystem, &Self::rotatingParticleSystems>();
}
void NewMechanicsRevealPortalAnimationElementsVfxView::Describe(
    TypeDescription<NewMechanicsRevealPortalAnimationElementsVfxView> type) {
    using Self = NewMechanicsRevealPortalAnimationElementsVfxView;
    // Apart from the bubble view these are lists, so a clip can have several copies of a part, all
    // coloured alike.
    type.Base<Component>()
        .Fields<&Self::newMechanicsPortalBubbleVfxView, &Self::backgroundBloomImages, &Self::middleBloomImages,
                &Self::centerBloomImages, &Self::outerSwirlImages, &Self::edgeBrightnessImages,
                &Self::edgeLightningImages, &Self::rotatingParticleSystems, &Self::edgeBurstParticleSystems,
                &Self::burstParticleSystems, &Self::edgeLightningParticleSystems>();
}
void NewMechanicsRevealPortalOrbView::Describe(TypeDescription<NewMechanicsRevealPortalOrbView> type) {
    using Self = NewMechanicsRevealPortalOrbView;
    type.Base<Component>()
        .Fields<&Self::orbImage, &Self::innerOrbImage, &Self::trailRenderer, &Self::starsParticleSystem>();
}
DESCRIBED_TYPE(NewMechanicsPortalBubbleVfxView, "Tarrowby.NewMechanicsPortalBubbleVfxView")
DESCRIBED_TYPE(NewMechanicsRevealCompletePortalVfxView, "Tarrowby.NewMechanicsRevealCompletePortalVfxView")
DESCRIBED_TYPE(NewMechanicsRevealPortalAnimationElementsVfxView,
               "Tarrowby.NewMechanicsRevealPortalAnimationElementsVfxView")
DESCRIBED_TYPE(NewMechanicsRevealPortalOrbView, "Tarrowby.NewMechanicsRevealPortalOrbView")

}
