#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Views/Views.h"
#include "Hostside/Canvas/Image.h"

// Components that keep an object moving without a clip.
namespace Tarrowby {

// Makes a transform grow and shrink at an even speed.
class SimplePulse final : public Component {
public:
    void StartPulse();
    // Keeps the current scale. The next pulse goes on from there.
    void StopPulse() { pulseRoutine.Stop(); }

    static void Describe(TypeDescription<SimplePulse> type);

private:
    Routine Pulse();

    Ref<Transform> rootTransform;
    // The seconds from the smallest to the largest scale. The pulseScaleOffset is the growth per second.
    float duration = 1;
    float pulseScaleOffset = 0.1f;

    float currentTime = 0;
    Routine pulseRoutine;
};

// Rotates an object, except while its screen is hidden.
class RotateContinuously final : public Norvex::AbstractBindableComponent {
public:
    // The transform to rotate; if null, that of this object.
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

// Scrolls repeating textures across their images.
class UvScroller final : public Component {
public:
    struct ScrollParam {
        Ref<RawImage> rawImage;
        // In whole textures per second.
        Vector2 scrollSpeed;

        static void Describe(TypeDescription<ScrollParam> type);
    };

    static void Describe(TypeDescription<UvScroller> type);

private:
    void OnLateUpdate() override;

    std::vector<ScrollParam> scrollParams;
};

// Plays a flip-book of sprites on an image.
class UiSpriteAnimator final : public Norvex::SpriteAnimator {
public:
    static void Describe(TypeDescription<UiSpriteAnimator> type);

protected:
    void OnStart() override;
    void OnUpdate() override;
    void SetFlipBookSprite(Sprite *sprite) override;

private:
    Ref<Image> imageRenderer;
    // The animation pauses while this object is inactive.
    Ref<SceneObject> animatedComponentsSceneObject;
};

// Swings its object about the parent's origin, in random directions that keep changing, and tilts it with the swing.
class DynamicShakeTransform final : public Component {
public:
    static void Describe(TypeDescription<DynamicShakeTransform> type);

private:
    void OnUpdate() override;
    void Wander();

    // The largest distance from the origin.
    float magnitude = 1;
    // The number of new random directions per second. The object also swings to and fro at this speed, in radians per
    // second.
    float frequency = 1;
    // The side and the strength of the tilt, from -1 to 1.
    float rotation = 0;

    Vector3 oldRandomPos;
    Vector3 randomPos;
    float randomTimer = 0;
    float offsetValue = 0;
};

}
