/*
 * Finds a portal's behaviour by its key, and describes the data that designers fill in. Initialize
 * builds a map from the list of behaviours, and lookups read only that map, so a behaviour in the
 * list stays unknown until Initialize has run. The descriptions are nested like the data: the list
 * holds behaviours, and a behaviour holds asset references, palettes and text keys. A field added
 * to one of these types also needs an entry in its Describe to be part of the description.
 */
#include "Game/LiveEvents/NewMechanicsReveal/OpenPortalBehaviors.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void NewMechanicsRevealOpenPortalBehaviors::Initialize() {
    // Makes a repeated call possible. Without it, the second call would find the keys of the first
    // and throw.
    behaviorsPerBehaviorKey.clear();
    // Empty entries are skipped. The emplace call leaves an existing entry alone and reports
    // false, so the keys a, b, a throw at the third behaviour, with a and b already in the map.
    for (const auto &behavior : behaviors)
        if (behavior && !behaviorsPerBehaviorKey.emplace(behavior->BehaviorKey(), behavior).second)
            throw ArgumentError("Two behaviours of a portal have the key " + behavior->BehaviorKey());
}

const NewMechanicsRevealOpenPortalBehavior &
NewMechanicsRevealOpenPortalBehaviors::GetBehavior(std::string_view key) const {
    // The map's transparent comparison lets it search by string_view directly; a std::string is
    // built only for the error message.
    const auto found = behaviorsPerBehaviorKey.find(key);
    if (found == behaviorsPerBehaviorKey.end())
        throw ArgumentError("No portal has a behaviour " + std::string(key));
    // Initialize puts no empty entries into the map, which is why there is no null check here.
    return *found->second;
}

void NewMechanicsRevealPortalPalette::Describe(TypeDescription<NewMechanicsRevealPortalPalette> type) {
    using Self = NewMechanicsRevealPortalPalette;
    // The particle systems each have a start colour, and all but the plain burst also have a
    // gradient over time. For the circles, the two names differ in spelling: "circles" for the
    // start colour, "circle" for the gradient.
    type.Fields<&Self::backgroundBloomColor, &Self::middleBloomColor, &Self::centerBloomColor, &Self::outerSwirlColor,
                &Self::innerSwirlColor, &Self::edgeBrightnessColor, &Self::edgeLightningColor,
                &Self::rotatingParticleSystemStartColor, &Self::rotatingParticleSystemColorOverTime,
                &Self::circlesParticleSystemStartColor, &Self::circleParticleSystemColorOverTime,
                &Self::starsParticleSystemStartColor, &Self::starsParticleSystemColorOverTime,
                &Self::burstParticleSystemStartColor, &Self::edgeBurstParticleSystemStartColor,
                &Self::edgeBurstParticleSystemColorOverTime, &Self::edgeLightningParticleSystemStartColor,
                &Self::edgeLightningParticleSystemColorOverTime>();
}
void NewMechanicsRevealPortalOrbPalette::Describe(TypeDescription<NewMechanicsRevealPortalOrbPalette> type) {
    using Self = NewMechanicsRevealPortalOrbPalette;
    // The colours start as white, so one left unset shows as white rather than black; the trail is
    // a gradient and has no such default.
    type.Fields<&Self::orbColor, &Self::orbInnerColor, &Self::trailGradient, &Self::starsStartColor>();
}
void NewMechanicsRevealBadgeSplashPalette::Describe(TypeDescription<NewMechanicsRevealBadgeSplashPalette> type) {
    using Self = NewMechanicsRevealBadgeSplashPalette;
    type.Fields<&Self::raysColor, &Self::middleGlowColor, &Self::outerRingColor>();
}
void NewMechanicsPalettes::Describe(TypeDescription<NewMechanicsPalettes> type) {
    using Self = NewMechanicsPalettes;
    // Holds one colour of its own and three palettes with their own descriptions above, so a new
    // portal, orb or splash colour belongs there.
    type.Fields<&Self::badgeInnerRadialBarColor, &Self::portalPalette, &Self::orbPalette, &Self::badgeSplashPalette>();
}

void NewMechanicsLocalizationKeys::Describe(TypeDescription<NewMechanicsLocalizationKeys> type) {
    using Self = NewMechanicsLocalizationKeys;
    // Three of these entries are colours, not keys. The welcome screen puts the body's colour
    // parameter into the translated text, and wraps the subtitle in the colour for the open or
    // closed portal.
    type.Fields<&Self::eventTitleKey, &Self::eventSubTitleKey, &Self::openPortalInGameActiveToastKey,
                &Self::openPortalInGameButNotActiveToastKey, &Self::closedPortalFeaturedWelcomeScreenSingularBodyKey,
                &Self::closedPortalFeaturedWelcomeScreenPluralBodyKey, &Self::openPortalFeaturedWelcomeScreenBodyKey,
                &Self::openPortalFeaturedWelcomeScreenBodyColorParameter,
                &Self::closedPortalFeaturedWelcomeScreenSubtitleColor,
                &Self::openPortalFeaturedWelcomeScreenSubtitleColor, &Self::startPopupSingularBodyKey,
                &Self::startPopupPluralBodyKey, &Self::closedPortalWillOpenPopupBodyKey,
                &Self::closedPortalJustClosedPopupBodyKey, &Self::closedPortalNoWinsPopupSingularBodyKey,
                &Self::closedPortalNoWinsPopupPluralBodyKey, &Self::closedPortalSomeWinsPopupBodyKey,
                &Self::closedPortalMissingLastWinPopupBodyKey, &Self::openPortalProgressPopupBodyKey,
                &Self::closedPortalEndPopupTopBodyKey, &Self::closedPortalEndPopupBottomBodyKey,
                &Self::openPortalEndPopupTopBodyKey, &Self::openPortalEndPopupBottomBodyKey>();
}

void NewMechanicsRevealOpenPortalBehavior::SpriteRef::Describe(TypeDescription<SpriteRef> type) {
    type.Fields<&SpriteRef::spriteReference>();
}
void NewMechanicsRevealOpenPortalBehavior::AssetReferences::Describe(TypeDescription<AssetReferences> type) {
    using Self = AssetReferences;
    // These are single weak references, except for the progress screen's main sprites: they are a
    // list of SpriteRef, which can hold several pictures or none.
    type.Fields<
        &Self::openPortalBadgeSpriteReference, &Self::openPortalInGameKeepOpenSpriteReference,
        &Self::openPortalWelcomeScreenCarouselSpriteReference, &Self::openPortalWelcomeScreenItemSpriteReference,
        &Self::openPortalProgressScreenMainSpriteReferences, &Self::inGameProgressPortalPortalOpenSpriteReference,
        &Self::inGameProgressPortalPortalClosedSpriteReference, &Self::closedPortalInfoPopupContentSubTemplateReference,
        &Self::openPortalInfoPopupContentSubTemplateReference, &Self::mapOpenPortalOverlayVfxTemplateReference,
        &Self::inGameOpenPortalOverlayVfxTemplateReference, &Self::mapPlayButtonVfxTemplateReference,
        &Self::preLevelPlayButtonVfxTemplateReference, &Self::closedPortalWelcomeScreenCarouselSpriteReference,
        &Self::closedPortalWelcomeScreenItemSpriteReference, &Self::startPopupMainSpriteReference,
        &Self::closedPortalProgressPopupSmallRewardIconSpriteReference, &Self::closedPortalEndPopupMainSpriteReference,
        &Self::openPortalEndPopupMainSpriteReference, &Self::progressPopupPlayButtonVfxTemplateReference,
        &Self::progressPopupContinueButtonVfxTemplateReference, &Self::portalSmallAdTemplateReference,
        &Self::portalTierChallengeTemplateReference, &Self::outerSwirlMaterialReference>();
}
void NewMechanicsRevealOpenPortalBehavior::Describe(TypeDescription<NewMechanicsRevealOpenPortalBehavior> type) {
    using Self = NewMechanicsRevealOpenPortalBehavior;
    // The class offers only getters for these private fields, so their values come in through this
    // description. Initialize files the behaviour under its behaviorKey.
    type.Base<DataAsset>()
        .Fields<&Self::behaviorKey, &Self::controllerType, &Self::assetReferences, &Self::palettes,
                &Self::localizationKeys>();
}
void NewMechanicsRevealOpenPortalBehaviors::Describe(TypeDescription<NewMechanicsRevealOpenPortalBehaviors> type) {
    // Only the list is described. The map is derived from it by Initialize, so it isn't part of
    // the asset's data.
    type.Base<DataAsset>().Fields<&NewMechanicsRevealOpenPortalBehaviors::behaviors>();
}
// Only the two asset types are registered by name here; the structs are described as parts of
// them.
DESCRIBED_TYPE(NewMechanicsRevealOpenPortalBehavior, "Tarrowby.NewMechanicsRevealOpenPortalBehavior")
DESCRIBED_TYPE(NewMechanicsRevealOpenPortalBehaviors, "Tarrowby.NewMechanicsRevealOpenPortalBehaviors")

}
