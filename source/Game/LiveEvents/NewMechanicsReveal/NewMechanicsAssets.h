#pragma once

#include "Game/LiveEvents/NewMechanicsReveal/OpenPortalBehaviors.h"
#include "Game/UI/Templates/BatchAssetLoaders.h"

#include "Hostside/Drawing/Material.h"
#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// Pictures and templates for the event's screens. They are loaded before the event becomes active. Any may be null.
struct NewMechanicsAssets {
    NewMechanicsAssets() = default;
    explicit NewMechanicsAssets(const NewMechanicsRevealOpenPortalBehavior::AssetReferences &references);

    // For the badge on the map.
    Ref<Sprite> OpenPortalBadgeSprite;
    // For the banner in a level.
    Ref<Sprite> OpenPortalInGameKeepOpenSprite;
    // For the welcome screen: Carousel is for the event's banner, Item for its tile.
    Ref<Sprite> OpenPortalWelcomeScreenCarouselSprite;
    Ref<Sprite> OpenPortalWelcomeScreenItemSprite;
    Ref<Sprite> ClosedPortalWelcomeScreenCarouselSprite;
    Ref<Sprite> ClosedPortalWelcomeScreenItemSprite;
    // For the progress badge.
    Ref<Sprite> InGameProgressPortalPortalOpenSprite;
    Ref<Sprite> InGameProgressPortalPortalClosedSprite;
    // For the event's popups. The main sprites show the rewards of an open portal.
    std::vector<Ref<Sprite>> OpenPortalProgressScreenMainSprites;
    Ref<SceneObject> ClosedPortalInfoPopupContentSubTemplate;
    Ref<SceneObject> OpenPortalInfoPopupContentSubTemplate;
    Ref<Sprite> StartPopupMainSprite;
    Ref<Sprite> ClosedPortalProgressPopupSmallRewardIconSprite;
    Ref<Sprite> ClosedPortalEndPopupMainSprite;
    Ref<Sprite> OpenPortalEndPopupMainSprite;
    Ref<Material> OuterSwirlMaterial;
    // The effects that show an open portal: frames, and glows on the play buttons.
    Ref<SceneObject> MapOpenPortalOverlayVfxTemplate;
    Ref<SceneObject> InGameOpenPortalOverlayVfxTemplate;
    Ref<SceneObject> MapPlayButtonVfxTemplate;
    Ref<SceneObject> PreLevelPlayButtonVfxTemplate;
    Ref<SceneObject> ProgressPopupPlayButtonVfxTemplate;
    Ref<SceneObject> ProgressPopupContinueButtonVfxTemplate;
    Ref<SceneObject> PortalSmallAdTemplate;
    Ref<SceneObject> PortalTierChallengeTemplate;

    // Calls back when all assets have been loaded. A further call while they are being loaded is ignored.
    void Load(const Action &loaded) { batchAssetLoader.Load(loaded); }

private:
    template <typename T>
    void Queue(const WeakReference &reference, Ref<T> &place);

    GenericBatchAssetLoader batchAssetLoader;
};

}
