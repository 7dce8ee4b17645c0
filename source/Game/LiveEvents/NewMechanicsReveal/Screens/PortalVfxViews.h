#pragma once

#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/LineRenderer.h"
#include "Hostside/Drawing/ParticleSystem.h"

// Drawn portals and the effects around them. They take their colours from the portal's event, so that one template
// serves all portals, and are moved by clips. Any part may be missing.
namespace Tarrowby {

class NewMechanicsRevealQuestModel;

// The bubbles and stars around a portal.
class NewMechanicsPortalBubbleVfxView final : public Component {
public:
    void Setup(const NewMechanicsRevealQuestModel &portal) const;
    static void Describe(TypeDescription<NewMechanicsPortalBubbleVfxView> type);

private:
    Ref<ParticleSystem> circlesParticleSystem;
    Ref<ParticleSystem> starsParticleSystem;
};

// One drawn portal, with its glows, its swirl and its particles.
class NewMechanicsRevealCompletePortalVfxView final : public Component {
public:
    void Setup(const NewMechanicsRevealQuestModel &portal) const;
    static void Describe(TypeDescription<NewMechanicsRevealCompletePortalVfxView> type);

private:
    Ref<Image> backgroundBloomImage, middleBloomImage, centerBloomImage;
    Ref<Image> outerSwirlImage;
    Ref<Image> edgeBrightnessImage, edgeLightningImage;
    Ref<ParticleSystem> edgeBurstParticleSystem, edgeLightningParticleSystem;
    std::vector<Ref<ParticleSystem>> rotatingParticleSystems;
};

// The parts of an animation that shows several portals.
class NewMechanicsRevealPortalAnimationElementsVfxView final : public Component {
public:
    void Setup(const NewMechanicsRevealQuestModel &portal) const;
    static void Describe(TypeDescription<NewMechanicsRevealPortalAnimationElementsVfxView> type);

private:
    Ref<NewMechanicsPortalBubbleVfxView> newMechanicsPortalBubbleVfxView;
    std::vector<Ref<Image>> backgroundBloomImages, middleBloomImages, centerBloomImages;
    std::vector<Ref<Image>> outerSwirlImages;
    std::vector<Ref<Image>> edgeBrightnessImages, edgeLightningImages;
    std::vector<Ref<ParticleSystem>> rotatingParticleSystems, edgeBurstParticleSystems, burstParticleSystems,
        edgeLightningParticleSystems;
};

// The orb that flies to the portal when a win feeds it.
class NewMechanicsRevealPortalOrbView final : public Component {
public:
    void Setup(const NewMechanicsRevealQuestModel &portal) const;
    static void Describe(TypeDescription<NewMechanicsRevealPortalOrbView> type);

private:
    Ref<Image> orbImage, innerOrbImage;
    Ref<TrailRenderer> trailRenderer;
    Ref<ParticleSystem> starsParticleSystem;
};

}
