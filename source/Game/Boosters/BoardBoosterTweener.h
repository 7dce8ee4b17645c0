#pragma once

#include "Game/Themes/BlockThemeBinders.h"

#include "Engine/UI/Motion/Tweener.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Drawing/SpriteRenderer.h"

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
class BoardBoosterEffect final : public Component, public IBinderReferenceDataAccessor {
public:
    // A whole view, or only a picture.
    void SetBooster(MatchGame::BlockView &view);
    void SetBoosterSprite(Sprite *sprite);
    // It takes the season's look of this view, if that has one.
    bool TrySetBoosterWeakReferenceView(const Component &view);
    const WeakReference &BindReference() const override { return weakReference; }

    // In the booster's place.
    void ShowParticleEffect();
    void ShowRibbonAnimation();

    static void Describe(TypeDescription<BoardBoosterEffect> type);

private:
    Ref<Transform> boosterParent;
    Ref<SpriteRenderer> boosterSpriteRenderer;
    Ref<SceneObject> particleParent;
    // May be none.
    Ref<ClipPlayer> ribbonAnimation;
    WeakReference weakReference;
};

// Flies boosters onto the board that were chosen before the level. They start from here.
class BoardBoosterTweener final : public Component {
public:
    // The booster is that for a video; it is one of several that time has made free.
    static constexpr std::string_view BOARD_BOOSTER_EFFECT_SOURCE_ADS = "ads";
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
    // The same with a picture, between two places in the world.
    void Play(const Vector3 &origin, const Vector3 &destination, Sprite *boosterSprite, const Action &onCompleted,
              std::string_view effectId = {}, const Component *referenceView = nullptr);

    static void Describe(TypeDescription<BoardBoosterTweener> type);

private:
    BoardBoosterEffect &CreateEffect(std::string_view effectId) const;
    Routine FlyFromHere(Ref<BoardBoosterEffect> effect, Vector3 destination, Action onCompleted);
    void Fly(BoardBoosterEffect &effect, const Vector3 &origin, const Vector3 &destination, const Action &onCompleted);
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
