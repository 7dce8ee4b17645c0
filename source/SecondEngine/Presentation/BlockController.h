#pragma once

#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/Scene/EventList.h"
#include "SecondEngine/Core/BlockViewComponent.h"
#include "SecondEngine/Events/OrderedEvent.h"
#include "SecondEngine/Presentation/ObjectPool.h"

#include <unordered_map>

namespace PuzzleGame {

// Shows one block: follows it, plays a clip for each message that it gets, and returns to the board's pool once the
// block has broken.
class BlockController : public Component, public IHostsidePoolMember {
public:
    struct Clip {
        Ref<AnimationClip> animationClip;
        EventList onPlay;

        static void Describe(TypeDescription<Clip> type);
    };

    // Raised when the view is no longer needed, such as after its block has broken.
    Signal<BlockController, BlockController &> onRelease;

    void Initialize(const PuzzleGame::Block &shownBlock, float newSmoothTime);
    const PuzzleGame::Block &Block() const { return block; }

    SpriteRenderer *Sprite() const { return sprite.Get(); }
    void SetSprite(SpriteRenderer *renderer) { sprite = renderer; }
    // False while something else moves the view.
    bool EnableUpdatePosition() const { return enableUpdatePosition; }
    void SetEnableUpdatePosition(bool enabled) { enableUpdatePosition = enabled; }

    // Makes the block's position the view's destination.
    void SamplePosition(const PuzzleGame::Block &shownBlock);
    // Moves the view on by one frame.
    void UpdatePosition();
    void Execute(const Ref<Trait> &trait, const BlockParameter &value);
    void DelayBreak(const PuzzleGame::Block &broken, Fix64 duration);
    void Release() { onRelease.Raise(*this); }

    void ResetView();
    // The cell where the view is now. The block itself may already be in another.
    Vector3Int ViewCell() const;
    void ScaleChildren(float scale);
    void AttachView(SceneObject &object);

    void OnCreateFunc() override;
    void OnActionOnGet() override;
    void OnActionOnRelease() override;

    static void Describe(TypeDescription<BlockController> type);

private:
    static constexpr float sqrMinDistance = 0.001f;

    struct Rest {
        Ref<Transform> part;
        Vector3 position;
        Quaternion rotation;
        Vector3 scale;
    };

    void OnUpdate() override { UpdatePosition(); }
    Routine BreakRoutine(float seconds);
    void Forget();
    void RememberRest(Transform &part);

    // The object that clips animate. Before the view shows another block, this object and its parts return to their
    // original state.
    Ref<SceneObject> view;
    Ref<SpriteRenderer> sprite;
    std::vector<Ref<BlockViewComponent>> blockViewComponents;
    Ref<ClipPlayer> animation;
    bool enableUpdatePosition = true;
    // Brings the view to its place in the first frame, even if enableUpdatePosition is off.
    bool enableInitializedPosition = true;
    OrderedEvent<Ref<Trait>, BlockParameter> execute;
    std::unordered_map<Ref<Trait>, Clip, Ref<Trait>::Identity, Ref<Trait>::Identity> clipMap;
    // In seconds.
    float animationBlendDuration = 0.05f;

    PuzzleGame::Block block;
    float smoothTime = 0;
    Vector3 nextPosition;
    bool positionChanged = false;
    Vector3 velocity;
    std::vector<Rest> restingPose;
    // The original value of enableUpdatePosition, which is restored when the view is reused for another block.
    bool followsBlock = true;
};

class ContainerBlockController final : public BlockController {
public:
    SceneObject *ContentView() const { return contentView.Get(); }

    static void Describe(TypeDescription<ContainerBlockController> type);

private:
    Ref<SceneObject> contentView;
};

// Chooses the view for blocks of one kind.
class BlockPrototype : public DataAsset {
public:
    const Ref<BlockDefinition> &Definition() const { return blockDefinition; }
    // Returns null if there is no view for the block.
    virtual Ref<BlockController> GetBlockController(const Block &block) const = 0;

    static void Describe(TypeDescription<BlockPrototype> type);

private:
    Ref<BlockDefinition> blockDefinition;
};

class SingleBlockPrototype final : public BlockPrototype {
public:
    Ref<BlockController> GetBlockController(const Block &) const override { return prototype; }

    static void Describe(TypeDescription<SingleBlockPrototype> type);

private:
    Ref<BlockController> prototype;
};

// One view for each value of a trait, such as the colour.
class TraitBlockPrototype final : public BlockPrototype {
public:
    const Ref<Trait> &TraitIndexer() const { return traitIndexer; }
    const std::vector<Ref<BlockController>> &BlockControllers() const { return blockControllers; }
    Ref<BlockController> GetBlockController(const Block &block) const override;

    static void Describe(TypeDescription<TraitBlockPrototype> type);

private:
    Ref<Trait> traitIndexer;
    std::vector<Ref<BlockController>> blockControllers;
};

}
