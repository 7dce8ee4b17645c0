#pragma once

#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/Scene/EventList.h"
#include "SecondEngine/Core/BlockViewComponent.h"
#include "SecondEngine/Events/OrderedEvent.h"
#include "SecondEngine/Presentation/ObjectPool.h"

#include <unordered_map>

namespace PuzzleGame {

// Shows one block: follows it, plays a clip for each message that it gets, and gives itself back once the block has
// broken. The board takes it from a pool and lets it go.
class BlockController : public Component, public IHostsidePoolMember {
public:
    struct Clip {
        Ref<AnimationClip> animationClip;
        EventList onPlay;

        static void Describe(TypeDescription<Clip> type);
    };

    // The block has broken, and its time is over.
    Signal<BlockController, BlockController &> onRelease;

    void Initialize(const PuzzleGame::Block &shownBlock, float newSmoothTime);
    const PuzzleGame::Block &Block() const { return block; }

    SpriteRenderer *Sprite() const { return sprite.Get(); }
    void SetSprite(SpriteRenderer *renderer) { sprite = renderer; }
    // Off while something else moves it.
    bool EnableUpdatePosition() const { return enableUpdatePosition; }
    void SetEnableUpdatePosition(bool enabled) { enableUpdatePosition = enabled; }

    // Takes the block's place as its aim.
    void SamplePosition(const PuzzleGame::Block &shownBlock);
    // One frame on its way there.
    void UpdatePosition();
    void Execute(const Ref<Trait> &trait, const BlockParameter &value);
    void DelayBreak(const PuzzleGame::Block &broken, Fix64 duration);
    void Release() { onRelease.Raise(*this); }

    void ResetView();
    // Where it stands itself.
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

    // What clips move, with all its parts. How they were placed is restored for the next block.
    Ref<SceneObject> view;
    Ref<SpriteRenderer> sprite;
    std::vector<Ref<BlockViewComponent>> blockViewComponents;
    Ref<ClipPlayer> animation;
    bool enableUpdatePosition = true;
    // The first frame brings it to its place in any case.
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
    // What enableUpdatePosition was before anybody held it.
    bool followsBlock = true;
};

// Shows a block that holds others.
class ContainerBlockController final : public BlockController {
public:
    SceneObject *ContentView() const { return contentView.Get(); }

    static void Describe(TypeDescription<ContainerBlockController> type);

private:
    Ref<SceneObject> contentView;
};

// Which view shows a kind of blocks.
class BlockPrototype : public DataAsset {
public:
    const Ref<BlockDefinition> &Definition() const { return blockDefinition; }
    // None where it has no view for the block.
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

// One for each value of a trait, such as the colour.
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
