#pragma once

#include "Hostside/Scene/EventList.h"
#include "SecondEngine/Core/Directions.h"
#include "SecondEngine/Presentation/BlockController.h"

namespace PuzzleGame {

// One piece of a chain: a head, a tail, and bends between them.
class ChainedBlockController final : public BlockViewComponent {
public:
    void InitialSetup(const Block &block) override;
    // For the messages to its block. The chain sends the list of all its blocks.
    void OnExecute(const Ref<Trait> &trait, const BlockParameter &value);

    // The look by the ways from the piece before and to the next one. Widths are in percent, angles in degrees.
    int32_t BodyIndex(Directions::Key previous, Directions::Key next) const;
    static int32_t BodyScaleX(Directions::Key previous, Directions::Key next);
    static int32_t BodyRotation(Directions::Key previous, Directions::Key next);
    static int32_t EndScaleX(Directions::Key direction);
    static int32_t EndRotation(Directions::Key direction);

    static void Describe(TypeDescription<ChainedBlockController> type);

private:
    void OnRefresh(const std::vector<Block> &chain);
    Directions::Key WayOf(const Block &link) const;
    void SetSprite(int32_t index);
    void Turn(int32_t scaleX, int32_t rotationZ);

    std::vector<Ref<Sprite>> sprites;
    Ref<SpriteRenderer> spriteRenderer;
    Ref<Transform> scalingTransform;
    Ref<Trait> nextCellDir, refresh;
    // A tail shows how many are left, up to this one.
    int32_t maxTailIndex = 0;
    int32_t headIndex = 0, bodyIndex = 0;
    int32_t corner1Index = 0, corner2Index = 0, corner3Index = 0, corner4Index = 0;

    Block block;
    int32_t currentIndex = -1;
    Vector3 initialScale = Vector3::One;
};

// One picture for each hit point that is left.
class SpriteSwitcher final : public BlockViewComponent {
public:
    void InitialSetup(const Block &block) override;
    void Set(int32_t index);
    void Next() { Set(currentIndex - 1); }

    static void Describe(TypeDescription<SpriteSwitcher> type);

private:
    std::vector<Ref<Sprite>> sprites;
    Ref<SpriteRenderer> spriteRenderer;
    Ref<Trait> hitPointsTrait;
    int32_t currentIndex = -1;
};

// Runs the last of its entries whose time has come, once each time that this is another one.
class EventSequence {
public:
    struct Entry {
        // In seconds, from the first to the last.
        float time = 0;
        EventList action;

        static void Describe(TypeDescription<Entry> type);
    };

    void SetTime(Fix64 time);

    static void Describe(TypeDescription<EventSequence> type);

private:
    std::vector<Entry> entries;
    const Entry *priorEntry = nullptr;
};

// Shows how long a helper still lives.
class HelperController final : public Component, public IHostsidePoolMember {
public:
    void Initialize(const Block &helperBlock, const Ref<Trait> &trait);
    void OnParameter(const Ref<Trait> &trait, const BlockParameter &value);

    void OnActionOnGet() override;
    void OnActionOnRelease() override;

    static void Describe(TypeDescription<HelperController> type);

private:
    void Forget();

    EventSequence lifeSequence;
    Ref<Trait> helperTrait;
    Block block;
};

}
