#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Window/Screen.h"

namespace Hostside {
class AnimationClip;
class ClipPlayer;
}
namespace Norvex {
struct ScreenOrientationChangeEvent;
}

namespace Tarrowby {

class SimpleTooltip;

// A place on the path where players stand: the start, or the stone for one of the wins.
class IBiscaneClimbStepPlatform {
public:
    virtual ~IBiscaneClimbStepPlatform() = default;
    virtual void Initialize(bool isChamp) = 0;
    virtual void ToggleSceneObject(bool isActive) = 0;
    // The part that can float, and to which the player's token jumps.
    virtual RectTransform *GetMainRectTransform() const = 0;
    // The area where tokens stand.
    virtual RectTransform *GetSpawnAreaRectTransform() = 0;
    virtual void Cleanup() = 0;
};

class BiscaneClimbStepPlatform final : public Component, public IBiscaneClimbStepPlatform {
public:
    void Initialize(bool isChamp) override { ToggleSceneObject(true); }
    void ToggleSceneObject(bool isActive) override { Host()->SetActive(isActive); }
    RectTransform *GetMainRectTransform() const override { return mainRect.Get(); }
    RectTransform *GetSpawnAreaRectTransform() override { return spawnPlayersRect.Get(); }
    void Cleanup() override {}

    // The parent of the stone's pieces.
    RectTransform *BiscaneCrumbleParent() const { return crumbleParent.Get(); }
    void SetChampionStatus(bool isChampion);
    void ToggleImages(bool isShown);
    void OnPlatformTap();

    static void Describe(TypeDescription<BiscaneClimbStepPlatform> type);

private:
    Ref<RectTransform> mainRect;
    Ref<RectTransform> crumbleParent;
    Ref<RectTransform> spawnPlayersRect;
    // The one tooltip that all these platforms share.
    Ref<SimpleTooltip> simpleTooltip;
    Ref<Image> originalImage;
    Ref<Image> championClimbImage;
};

// The start of the path. It has one shape for upright screens and another for wide ones, and sinks once it is empty.
class BiscaneClimbMainStepPlatform final : public Component, public IBiscaneClimbStepPlatform {
public:
    void Initialize(bool isChamp) override;
    void ToggleSceneObject(bool isActive) override { Host()->SetActive(isActive); }
    RectTransform *GetMainRectTransform() const override { return mainRectTransform.Get(); }
    RectTransform *GetSpawnAreaRectTransform() override;
    void Cleanup() override {}

    void AnimateMainStepFalling();
    void DisableMainStepObjects();
    void HandleOrientationChange(ScreenOrientation orientation);

    static void Describe(TypeDescription<BiscaneClimbMainStepPlatform> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override { handlers.Remove(); }

private:
    void OnTurned(const Norvex::ScreenOrientationChangeEvent &event);
    void ShowShape(bool isPortrait);

    Ref<RectTransform> mainRectTransform;
    Ref<RectTransform> spawnAreaVerticalRectTransform;
    Ref<RectTransform> spawnAreaHorizontalRectTransform;
    Ref<ClipPlayer> startBiscaneAnimation;
    Ref<AnimationClip> initClip;
    Ref<AnimationClip> startSinkClip;
    Ref<SceneObject> verticalBiscane;
    Ref<SceneObject> horizontalBiscane;
    // Only shown if the event's theme has a sprite for them.
    Ref<Image> verticalBiscaneDecorImage;
    Ref<Image> horizontalBiscaneDecorImage;

    Ref<RectTransform> spawnAreaRectTransform;
    Norvex::BusHandlers handlers;
};

}
