#pragma once

#include "Engine/Sound/SoundDefinition.h"
#include "Foundation/Geometry.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// Flies a token to the counter of moves, with the tweener beside it.
class GameMoveTweener : public Component {
public:
    // From a place in the world. Where there is nothing to fly to, it has landed at once.
    virtual void Play(const Vector3 &origin, const Action &onCompleted);
    // What the counter does after the landing; here nothing.
    virtual void ExtraAnimation(const Action &callback) { callback(); }

    static void Describe(TypeDescription<GameMoveTweener> type);

private:
    Ref<SceneObject> plusOneObject;
    // For screens without the counter.
    Ref<Transform> defaultDestination;
    Ref<Norvex::SoundDefinition> pieceFlySoundDefinition;
    Ref<Norvex::SoundDefinition> pieceLandSoundDefinition;
};

}
