#pragma once

#include "Game/Map/Objects/IslandObject.h"

namespace Tarrowby {

// A step of the road between two buttons. It is lit once the player has come past.
class IslandDot final : public IslandObject {
public:
    enum class IslandDotState : int32_t { On, Off };

    IslandDotState DotState() const { return dotState; }
    // Whether the dot is hidden behind scenery. It still belongs to the path.
    bool IsInvisible() const { return isInvisible; }
    // The level that the dot leads to.
    int32_t ButtonID() const { return buttonId; }

    void SetDotData(int32_t buttonIdentifier, IslandDotState state, bool wantInvisible);
    void ChangeState(IslandDotState state);
    void Reset() override;

    static void Describe(TypeDescription<IslandDot> type);

private:
    Ref<SceneObject> dotContainer;
    Ref<SceneObject> onObject;
    Ref<SceneObject> offObject;

    IslandDotState dotState = IslandDotState::Off;
    bool isInvisible = false;
    int32_t buttonId = 0;
};

}
