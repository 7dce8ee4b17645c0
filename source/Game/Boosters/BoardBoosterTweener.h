#pragma once

#include "Engine/UI/Motion/Tweener.h"

namespace MatchGame {
class BlockView;
class BoardController;
class MorphBlock;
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
    static constexpr std::string_view BOARD_BOOSTER_EFFECT_MULTI_USE_BOOSTERS = "multiUse";

    // Another look for some flights.
    struct BoardBoosterEffectDefinition {
        std::string id;
        Ref<BoardBoosterEffect> prototype;
        static void Describe(TypeDescription<BoardBoosterEffectDefinition> type);
    };

    // What a block is to become flies to its cell. The callback comes when it has landed, so that the block changes
    // under the burst.
    void Play(const MatchGame::MorphBlock &command, MatchGame::BoardController &board, const Action &onCompleted,
              std::string_view effectId = {});

    static void Describe(TypeDescription<BoardBoosterTweener> type);

private:
    Routine Fly(Ref<BoardBoosterEffect> effect, Vector3 destination, Action onCompleted);
    void OnStarted(const Ref<BoardBoosterEffect> &effect);
    Routine Land(Ref<BoardBoosterEffect> effect, Action onCompleted);

    Ref<Norvex::Tweener> tweener;
    Ref<BoardBoosterEffect> boosterEffectPrototype;
    std::vector<BoardBoosterEffectDefinition> boosterEffectDefinitions;
    Ref<Norvex::SoundDefinition> pieceFlySoundDefinition;
    Ref<Norvex::SoundDefinition> pieceLandSoundDefinition;
    // In seconds, from the landing to the callback and from there to the burst.
    float spawnDelay = 0;
    float endEffectsDelay = 0;
};

}
