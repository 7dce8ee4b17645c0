#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Views/Views.h"
#include "Hostside/Canvas/Image.h"

// Keep something moving, with no clip and no code.
namespace Tarrowby {

// Grows and shrinks evenly.
class SimplePulse final : public Component {
public:
    void StartPulse();
    // The scale stays where it is, and goes on from there the next time.
    void StopPulse() { pulseRoutine.Stop(); }

    static void Describe(TypeDescription<SimplePulse> type);

private:
    Routine Pulse();

    Ref<Transform> rootTransform;
    // Seconds from the smallest to the largest, and how much it grows in one.
    float duration = 1;
    float pulseScaleOffset = 0.1f;

    float currentTime = 0;
    Routine pulseRoutine;
};

// Spins, except while its screen is hidden.
class RotateContinuously final : public Norvex::AbstractBindableComponent {
public:
    // None for its own.
    Ref<Transform> TransformOverride;
    // In degrees a second.
    float RotationX = 0, RotationY = 0, RotationZ = 0;
    float Multiplier = 1;

    void Bind() override { SetEnabled(true); }
    void Unbind() override { SetEnabled(false); }

    static void Describe(TypeDescription<RotateContinuously> type);

private:
    void OnUpdate() override;
};

// Lets textures that repeat drift through their images.
class UvScroller final : public Component {
public:
    struct ScrollParam {
        Ref<RawImage> rawImage;
        // Whole textures a second.
        Vector2 scrollSpeed;

        static void Describe(TypeDescription<ScrollParam> type);
    };

    static void Describe(TypeDescription<UvScroller> type);

private:
    void OnLateUpdate() override;

    std::vector<ScrollParam> scrollParams;
};

// A flip-book on an image.
class UiSpriteAnimator final : public Norvex::SpriteAnimator {
public:
    static void Describe(TypeDescription<UiSpriteAnimator> type);

protected:
    void OnStart() override;
    void OnUpdate() override;
    void SetFlipBookSprite(Sprite *sprite) override;

private:
    Ref<Image> imageRenderer;
    // It waits while this is inactive.
    Ref<SceneObject> animatedComponentsSceneObject;
};

// Swings about the origin of its parent, in a direction that wanders, and tilts with the swing.
class DynamicShakeTransform final : public Component {
public:
    static void Describe(TypeDescription<DynamicShakeTransform> type);

private:
    void OnUpdate() override;
    void Wander();

    // The furthest that it goes.
    float magnitude = 1;
    // New directions a second, and radians of the swing.
    float frequency = 1;
    // From -1 to 1: to which side it tilts, and how far.
    float rotation = 0;

    Vector3 oldRandomPos;
    Vector3 randomPos;
    float randomTimer = 0;
    float offsetValue = 0;
};

}
