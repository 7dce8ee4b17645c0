#pragma once

#include "Game/UI/Templates/BatchAssetLoaders.h"

#include "Foundation/Asset.h"
#include "Foundation/Geometry.h"
#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// The pictures that show the player what brings points in a ranking. Coordinators may share them, so call Load only if
// IsLoaded is false. It stays false if no picture is set.
class LeaderboardEventGemPvpProgressViewData final : public DataAsset {
public:
    void Load();
    bool IsLoaded() const { return isLoaded; }

    // Shown on the start popup and the badge.
    Ref<Sprite> ProgressSprite;
    Ref<Sprite> StartPopupBackgroundSprite;
    Ref<Sprite> BadgeProgressImage;
    // Shown on the event's main popup.
    Ref<Sprite> MepProgressGradientSprite;
    Ref<Sprite> MepProgressBackgroundSprite;
    Ref<Sprite> MepProgressForegroundSprite;
    Ref<Sprite> MepProgressFlagSprite;
    Ref<Sprite> MepProgressCloudSprite;
    Ref<Sprite> MepMiddleContainerSprite;
    Ref<SceneObject> MepMiddleContainerObj;
    const Color &MepStripesColor() const { return mepStripesColor; }
    // Shown on the page that explains the ranking.
    Ref<Sprite> InfoOneSprite;
    Ref<Sprite> InfoTwoSprite;
    Ref<Sprite> InfoThreeSprite;
    Ref<SceneObject> InfoBottomContainerObj;
    Ref<SceneObject> InfoVfxObj;

    static void Describe(TypeDescription<LeaderboardEventGemPvpProgressViewData> type);

private:
    WeakReference progressSpriteWeakRef;
    WeakReference mepProgressGradientSpriteWeakRef;
    WeakReference mepProgressBackgroundSpriteWeakRef;
    WeakReference mepProgressForegroundSpriteWeakRef;
    WeakReference mepProgressFlagsSpriteWeakRef;
    WeakReference mepProgressCloudsSpriteWeakRef;
    WeakReference mepMiddleContainerSprite;
    WeakReference mepMiddleContainerObjWeakRef;
    WeakReference infoOneSpriteWeakRef;
    WeakReference infoTwoSpriteWeakRef;
    WeakReference infoThreeSpriteWeakRef;
    WeakReference infoBottomContainerObjWeakRef;
    WeakReference startPopupBackgroundSpriteWeakRef;
    WeakReference badgeProgressImage;
    WeakReference infoVfxWeakRef;
    Color mepStripesColor;

    std::unique_ptr<GenericBatchAssetLoader> loader;
    bool isLoaded = false;
};

}
