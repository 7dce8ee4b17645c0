#pragma once

#include "Game/Map/Objects/IslandObject.h"

namespace Hostside {
class Sprite;
class SpriteRenderer;
}

namespace Tarrowby {

// Where the airship arrives on an island. Only its picture is scaled and turned.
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
    // Used while the level buttons have their second look.
    Ref<Sprite> spriteABTest;
};

}
