#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Signal.h"
#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// The templates of the effects that show an open portal.
struct NewMechanicsAssets {
    Ref<SceneObject> MapPlayButtonVfxTemplate;
    Ref<SceneObject> PreLevelPlayButtonVfxTemplate;
    Ref<SceneObject> ProgressPopupPlayButtonVfxTemplate;
    Ref<SceneObject> ProgressPopupContinueButtonVfxTemplate;
    Ref<SceneObject> PortalSmallAdTemplate;
    Ref<SceneObject> PortalTierChallengeTemplate;
    Ref<SceneObject> InGameOpenPortalOverlayVfxTemplate;
    Ref<SceneObject> MapOpenPortalOverlayVfxTemplate;
    // On its progress badge.
    Ref<Sprite> InGameProgressPortalPortalOpenSprite;
    Ref<Sprite> InGameProgressPortalPortalClosedSprite;
    // On the welcome screen.
    Ref<Sprite> OpenPortalWelcomeScreenCarouselSprite;
    Ref<Sprite> ClosedPortalWelcomeScreenCarouselSprite;
    Ref<Sprite> OpenPortalWelcomeScreenItemSprite;
    Ref<Sprite> ClosedPortalWelcomeScreenItemSprite;
};

// The keys of its texts, and their colours, which go by what the portal leads to.
struct NewMechanicsLocalizationKeys {
    std::string eventTitleKey;
    // May be empty.
    std::string eventSubTitleKey;
    std::string closedPortalFeaturedWelcomeScreenSingularBodyKey;
    std::string closedPortalFeaturedWelcomeScreenPluralBodyKey;
    std::string openPortalFeaturedWelcomeScreenBodyKey;
    Color openPortalFeaturedWelcomeScreenBodyColorParameter;
    Color closedPortalFeaturedWelcomeScreenSubtitleColor;
    Color openPortalFeaturedWelcomeScreenSubtitleColor;
};

// The event in which a portal opens to levels with new mechanics. It is active only once its assets have been loaded.
class INewMechanicsRevealQuestModel : public virtual Norvex::IEventModel {
public:
    virtual bool IsPortalOpen() const = 0;
    // The player has seen it open.
    virtual bool IsPortalVisuallyOpen() const = 0;
    virtual void TryOpenPortalVisually() {}
    virtual bool PortalWasOpenOnBeginningOfTheLastLevelPlayed() const = 0;
    virtual std::string OpenPortalBehaviorKey() const = 0;
    // An open portal also drops a cake into each level.
    virtual bool FreeSuperRainbowCakeEnabled() const { return false; }
    // The wins that open the portal.
    virtual int32_t CurrentWinCount() const { return 0; }
    virtual int32_t WinRequireLevels() const { return 0; }
    // Whatever the player has done for it.
    virtual void DebugForceOpenPortal() {}
    virtual bool WillLoseProgressOnLoss() const = 0;
    virtual bool CanAutoPopProgressPopup() const = 0;
    // The lost level has closed the portal, which the player is to see on the map.
    bool ShouldSkipTryAgainPopup() const { return !IsPortalOpen() && PortalWasOpenOnBeginningOfTheLastLevelPlayed(); }

    virtual bool IsPreWarmed() const = 0;
    virtual const NewMechanicsAssets &Assets() const = 0;
    virtual const NewMechanicsLocalizationKeys *Localization() const { return nullptr; }
    // It has no end.
    virtual bool IsEvergreen() const { return false; }
    // It also runs while the player is in a side world.
    virtual bool AllowInSideContent() const = 0;
    Signal<INewMechanicsRevealQuestModel> PortalVisualStateChanged;

protected:
    void RaisePortalVisualStateChanged() { PortalVisualStateChanged.Raise(); }
};

}
