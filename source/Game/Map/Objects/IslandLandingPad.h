#pragma once

#include "Game/Map/Objects/IslandObject.h"

namespace Hostside {
class Sprite;
class SpriteRenderer;
}

namespace Tarrowby {

// The pad on which the airship arrives at an island. Only the pad's picture is scaled and turned, not this object.
class IslandLandingPad final : public IslandObject {
public:
    Vector3 Scale() const override;
    void SetIslandObjectData(int32_t identifier, const Vector3 &position, const Vector3 &scale, float angle) override;
    bool Setup(const Data &data) override;

    static void Describe(TypeDescription<IslandLandingPad> type);

private:
    Ref<SceneObject> padContainer;
    Ref<SpriteRenderer> padImage;
    Ref<Sprite> spriteOriginal;
    // For the second design of the level buttons.
    Ref<Sprite> spriteABTest;
};

}
