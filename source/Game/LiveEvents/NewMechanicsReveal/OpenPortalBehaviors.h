#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Curve.h"

#include <map>

// What designers set for the levels behind a portal: pictures, texts, colours, and the class that changes the levels.
namespace Tarrowby {

// The colours of the portal's swirl, of the orb that feeds it, and of the splash behind its badge.
struct NewMechanicsRevealPortalPalette {
    Color backgroundBloomColor = Color::White;
    Color middleBloomColor = Color::White;
    Color centerBloomColor = Color::White;
    Color outerSwirlColor = Color::White;
    Color innerSwirlColor = Color::White;
    Color edgeBrightnessColor = Color::White;
    Color edgeLightningColor = Color::White;
    Color rotatingParticleSystemStartColor = Color::White;
    Gradient rotatingParticleSystemColorOverTime;
    Color circlesParticleSystemStartColor = Color::White;
    Gradient circleParticleSystemColorOverTime;
    Color starsParticleSystemStartColor = Color::White;
    Gradient starsParticleSystemColorOverTime;
    Color burstParticleSystemStartColor = Color::White;
    Color edgeBurstParticleSystemStartColor = Color::White;
    Gradient edgeBurstParticleSystemColorOverTime;
    Color edgeLightningParticleSystemStartColor = Color::White;
    Gradient edgeLightningParticleSystemColorOverTime;

    static void Describe(TypeDescription<NewMechanicsRevealPortalPalette> type);
};
struct NewMechanicsRevealPortalOrbPalette {
    Color orbColor = Color::White;
    Color orbInnerColor = Color::White;
    Gradient trailGradient;
    Color starsStartColor = Color::White;

    static void Describe(TypeDescription<NewMechanicsRevealPortalOrbPalette> type);
};
struct NewMechanicsRevealBadgeSplashPalette {
    Color raysColor = Color::White;
    Color middleGlowColor = Color::White;
    Color outerRingColor = Color::White;

    static void Describe(TypeDescription<NewMechanicsRevealBadgeSplashPalette> type);
};
struct NewMechanicsPalettes {
    Color badgeInnerRadialBarColor = Color::White;
    NewMechanicsRevealPortalPalette portalPalette;
    NewMechanicsRevealPortalOrbPalette orbPalette;
    NewMechanicsRevealBadgeSplashPalette badgeSplashPalette;

    static void Describe(TypeDescription<NewMechanicsPalettes> type);
};

// The keys of the portal's texts, and the colours of some texts.
struct NewMechanicsLocalizationKeys {
    std::string eventTitleKey;
    // May be empty.
    std::string eventSubTitleKey;
    // For the banner in a level.
    std::string openPortalInGameActiveToastKey;
    std::string openPortalInGameButNotActiveToastKey;
    // For the welcome screen. The singular body is for a portal that opens after one win.
    std::string closedPortalFeaturedWelcomeScreenSingularBodyKey;
    std::string closedPortalFeaturedWelcomeScreenPluralBodyKey;
    std::string openPortalFeaturedWelcomeScreenBodyKey;
    Color openPortalFeaturedWelcomeScreenBodyColorParameter;
    Color closedPortalFeaturedWelcomeScreenSubtitleColor;
    Color openPortalFeaturedWelcomeScreenSubtitleColor;
    // For the event's popups.
    std::string startPopupSingularBodyKey;
    std::string startPopupPluralBodyKey;
    std::string closedPortalWillOpenPopupBodyKey;
    std::string closedPortalJustClosedPopupBodyKey;
    std::string closedPortalNoWinsPopupSingularBodyKey;
    std::string closedPortalNoWinsPopupPluralBodyKey;
    std::string closedPortalSomeWinsPopupBodyKey;
    std::string closedPortalMissingLastWinPopupBodyKey;
    std::string openPortalProgressPopupBodyKey;
    std::string closedPortalEndPopupTopBodyKey;
    std::string closedPortalEndPopupBottomBodyKey;
    std::string openPortalEndPopupTopBodyKey;
    std::string openPortalEndPopupBottomBodyKey;

    static void Describe(TypeDescription<NewMechanicsLocalizationKeys> type);
};

class NewMechanicsRevealOpenPortalBehavior final : public DataAsset {
public:
    using Palettes = NewMechanicsPalettes;
    using LocalizationKeys = NewMechanicsLocalizationKeys;

    struct SpriteRef {
        WeakReference spriteReference;

        static void Describe(TypeDescription<SpriteRef> type);
    };
    // What NewMechanicsAssets loads. Each may be empty.
    struct AssetReferences {
        WeakReference openPortalBadgeSpriteReference;
        WeakReference openPortalInGameKeepOpenSpriteReference;
        WeakReference openPortalWelcomeScreenCarouselSpriteReference;
        WeakReference openPortalWelcomeScreenItemSpriteReference;
        std::vector<SpriteRef> openPortalProgressScreenMainSpriteReferences;
        WeakReference inGameProgressPortalPortalOpenSpriteReference;
        WeakReference inGameProgressPortalPortalClosedSpriteReference;
        WeakReference closedPortalInfoPopupContentSubTemplateReference;
        WeakReference openPortalInfoPopupContentSubTemplateReference;
        WeakReference mapOpenPortalOverlayVfxTemplateReference;
        WeakReference inGameOpenPortalOverlayVfxTemplateReference;
        WeakReference mapPlayButtonVfxTemplateReference;
        WeakReference preLevelPlayButtonVfxTemplateReference;
        WeakReference closedPortalWelcomeScreenCarouselSpriteReference;
        WeakReference closedPortalWelcomeScreenItemSpriteReference;
        WeakReference startPopupMainSpriteReference;
        WeakReference closedPortalProgressPopupSmallRewardIconSpriteReference;
        WeakReference closedPortalEndPopupMainSpriteReference;
        WeakReference openPortalEndPopupMainSpriteReference;
        WeakReference progressPopupPlayButtonVfxTemplateReference;
        WeakReference progressPopupContinueButtonVfxTemplateReference;
        WeakReference portalSmallAdTemplateReference;
        WeakReference portalTierChallengeTemplateReference;
        WeakReference outerSwirlMaterialReference;

        static void Describe(TypeDescription<AssetReferences> type);
    };

    // The "openPortalBehaviorKey" of the events that use this behaviour.
    const std::string &BehaviorKey() const { return behaviorKey; }
    // A subclass of AbstractOpenPortalBehaviorController.
    const Type *ControllerType() const { return controllerType; }
    const AssetReferences &OpenPortalAssetReferences() const { return assetReferences; }
    const Palettes &ColorPalettes() const { return palettes; }
    const LocalizationKeys &Localization() const { return localizationKeys; }

    static void Describe(TypeDescription<NewMechanicsRevealOpenPortalBehavior> type);

private:
    std::string behaviorKey;
    const Type *controllerType = nullptr;
    AssetReferences assetReferences;
    Palettes palettes;
    LocalizationKeys localizationKeys;
};

// The behaviours that the event's open portal can have. The event's configuration names one of them by its key.
class NewMechanicsRevealOpenPortalBehaviors final : public DataAsset {
public:
    // Must be called before the functions below. Throws if two behaviours have the same key.
    void Initialize();
    bool HasValidBehavior(std::string_view key) const { return behaviorsPerBehaviorKey.contains(key); }
    // Throws for an unknown key.
    const NewMechanicsRevealOpenPortalBehavior &GetBehavior(std::string_view key) const;

    static void Describe(TypeDescription<NewMechanicsRevealOpenPortalBehaviors> type);

private:
    std::vector<Ref<NewMechanicsRevealOpenPortalBehavior>> behaviors;
    std::map<std::string, Ref<NewMechanicsRevealOpenPortalBehavior>, std::less<>> behaviorsPerBehaviorKey;
};

}
