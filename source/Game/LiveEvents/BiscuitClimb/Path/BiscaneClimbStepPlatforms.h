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

// One entry of the path: where the players start, and a stone for each win.
class IBiscaneClimbStepPlatform {
public:
    virtual ~IBiscaneClimbStepPlatform() = default;
    virtual void Initialize(bool isChamp) = 0;
    virtual void ToggleSceneObject(bool isActive) = 0;
    // It floats, and jumps aim at it.
    virtual RectTransform *GetMainRectTransform() const = 0;
    // Tokens stand on it.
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

    // Where its pieces lie when it crumbles.
    RectTransform *BiscaneCrumbleParent() const { return crumbleParent.Get(); }
    void SetChampionStatus(bool isChampion);
    void ToggleImages(bool isShown);
    void OnPlatformTap();

    static void Describe(TypeDescription<BiscaneClimbStepPlatform> type);

private:
    Ref<RectTransform> mainRect;
    Ref<RectTransform> crumbleParent;
    Ref<RectTransform> spawnPlayersRect;
    // Shared by all stones.
    Ref<SimpleTooltip> simpleTooltip;
    Ref<Image> originalImage;
    Ref<Image> championClimbImage;
};

// It has a shape of its own for each side on which the screen may stand, and sinks when it is left.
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
    // Worn only in a season.
    Ref<Image> verticalBiscaneDecorImage;
    Ref<Image> horizontalBiscaneDecorImage;

    Ref<RectTransform> spawnAreaRectTransform;
    Norvex::BusHandlers handlers;
};

}
