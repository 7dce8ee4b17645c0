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

// The effect that flies: the booster as it will look on the board, and the burst with which it lands.
class BoardBoosterEffect final : public Component, public IBinderReferenceDataAccessor {
public:
    // Shows the booster as a whole view; SetBoosterSprite shows only a picture.
    void SetBooster(MatchGame::BlockView &view);
    void SetBoosterSprite(Sprite *sprite);
    // Takes over from the view which block it shows, so that the theme can give this effect the block's picture.
    // Returns false if the view has no BlockThemeBinder.
    bool TrySetBoosterWeakReferenceView(const Component &view);
    const WeakReference &BindReference() const override { return weakReference; }

    // Replaces the booster by the burst.
    void ShowParticleEffect();
    void ShowRibbonAnimation();

    static void Describe(TypeDescription<BoardBoosterEffect> type);

private:
    Ref<Transform> boosterParent;
    Ref<SpriteRenderer> boosterSpriteRenderer;
    Ref<SceneObject> particleParent;
    // May be null.
    Ref<ClipPlayer> ribbonAnimation;
    WeakReference weakReference;
};

// Flies the boosters that were chosen before the level onto the board. They start from this object.
class BoardBoosterTweener final : public Component {
public:
    // The ids of two effects: for the booster from a video, and for a free one that can be used several times.
    static constexpr std::string_view BOARD_BOOSTER_EFFECT_SOURCE_ADS = "ads";
    static constexpr std::string_view BOARD_BOOSTER_EFFECT_MULTI_USE_BOOSTERS = "multiUse";

    // An effect that replaces the usual one if its id is passed to Play.
    struct BoardBoosterEffectDefinition {
        std::string id;
        Ref<BoardBoosterEffect> prototype;
        static void Describe(TypeDescription<BoardBoosterEffectDefinition> type);
    };

    // Flies a view of the new block to its cell, and calls back when it has landed, so that the board changes the
    // block. Then the view vanishes in a burst.
    void Play(const MatchGame::MorphBlock &command, MatchGame::BoardController &board, const Action &onCompleted,
              std::string_view effectId = {});
    // Flies a picture between two positions in the world, and calls back when it has landed.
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
