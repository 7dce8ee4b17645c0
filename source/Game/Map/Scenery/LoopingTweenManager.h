#pragma once

#include "Hostside/Drawing/SpriteRenderer.h"

namespace Tarrowby {

// Lets sprites slide from one point to another along one axis, again and again, each at a speed of its own: the clouds
// that drift over the map.
class LoopingTweenManager final : public Component {
public:
    enum class Axis : int32_t { None = 0, X = 1, Y = 2, Z = 4 };

    struct LoopingTransform {
        static void Describe(TypeDescription<LoopingTransform> type);

        Ref<SpriteRenderer> target;
        // The part of its way that the sprite covers in a second.
        float baseSpeed = 0;

        float lerpValue = 0;
        Vector3 startPos;
        Vector3 endPos;
        float speed = 0;
    };

    // Shows the sprites, spread along their ways. They move until the component is disabled.
    void Init();
    // Stops the sprites and hides them.
    void Disable();
    // Varies the speed by up to 30 %.
    static float RandomizeSpeed(float speed);

    static void Describe(TypeDescription<LoopingTweenManager> type);

protected:
    void OnDisabled() override;

private:
    void OnUpdate() override;
    Vector3 LevelWith(const Transform &point, Vector3 position) const;

    Ref<Transform> startPoint;
    Ref<Transform> endPoint;
    // None counts as X.
    Axis axis = Axis::X;
    std::vector<LoopingTransform> targetTrans;

    bool initialized = false;
};

}
