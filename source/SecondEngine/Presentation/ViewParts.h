#pragma once

#include "Hostside/Scene/EventList.h"
#include "SecondEngine/Core/Directions.h"
#include "SecondEngine/Presentation/BlockController.h"

namespace PuzzleGame {

// Shows one piece of a chain: its head, its tail, or a piece between them.
class ChainedBlockController final : public BlockViewComponent {
public:
    void InitialSetup(const Block &block) override;
    // Handles the messages to the block. The chain sends the list of all its blocks with the message `refresh`.
    void OnExecute(const Ref<Trait> &trait, const BlockParameter &value);

    // How a piece looks, by the directions from the previous piece and to the next one. Widths are in percent, angles
    // in degrees.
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
    // A tail's sprite index is the number of blocks before it, but at most this.
    int32_t maxTailIndex = 0;
    int32_t headIndex = 0, bodyIndex = 0;
    int32_t corner1Index = 0, corner2Index = 0, corner3Index = 0, corner4Index = 0;

    Block block;
    int32_t currentIndex = -1;
    Vector3 initialScale = Vector3::One;
};

// Shows another picture for each number of hit points that are left.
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

// A list of actions with their times. SetTime() calls the last action before the given time, but not the same one twice
// in a row.
class EventSequence {
public:
    struct Entry {
        // In seconds. The entry with the earliest time must come first.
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

// Shows the remaining time of a helper, a block that disappears after a while.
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
