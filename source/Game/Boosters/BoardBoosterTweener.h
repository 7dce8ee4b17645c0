#pragma once

#include "Engine/UI/Motion/Tweener.h"

namespace MatchGame {
class BlockView;
}

namespace Norvex {
class SoundDefinition;
}

namespace Tarrowby {

// What flies: the booster as it will look on the board, and the burst with which it lands.
class BoardBoosterEffect final : public Component {
public:
    void SetBooster(MatchGame::BlockView &view);
    void Burst();

    static void Describe(TypeDescription<BoardBoosterEffect> type);

private:
    Ref<Transform> boosterParent;
    Ref<SceneObject> particleParent;
};

// Flies boosters onto the board that were chosen before the level. They start from here.
class BoardBoosterTweener final : public Component {
public:
    // To a place in the world, below a parent that stands at its origin. The view is used up. The callback comes when
    // it has landed, so that the block on the board appears under the burst.
    void Play(MatchGame::BlockView &booster, Transform &parent, const Vector3 &destination, const Action &onCompleted);

    static void Describe(TypeDescription<BoardBoosterTweener> type);

private:
    Routine Fly(Ref<BoardBoosterEffect> effect, Vector3 destination, Action onCompleted);
    void OnStarted(const Ref<BoardBoosterEffect> &effect);
    Routine Land(Ref<BoardBoosterEffect> effect, Action onCompleted);

    Ref<Norvex::Tweener> tweener;
    Ref<BoardBoosterEffect> boosterEffectPrototype;
    Ref<Norvex::SoundDefinition> pieceFlySoundDefinition;
    Ref<Norvex::SoundDefinition> pieceLandSoundDefinition;
    // In seconds, from the landing to the callback and from there to the burst.
    float spawnDelay = 0;
    float endEffectsDelay = 0;
};

}
