#pragma once

#include "MatchGame/Levels/AbstractsConfig.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace Tarrowby {

// Has to be among a board's definitions for the board to have collectibles.
class CollectibleConfigDefinition : public MatchGame::AbstractMechanicsConfigDefinition {
public:
    // The most collectibles that may stay on the board at the start. Any others are replaced by ordinary pieces.
    int32_t numStart = 0;
    // The number of moves from one new collectible to the next; below 1, a new one comes whenever there are fewer than
    // at the start.
    int32_t spawnInterval = 0;
    // If true, each collected collectible is replaced by a new one, and spawnInterval is ignored.
    bool spawnAfterCollect = false;
    static void Describe(TypeDescription<CollectibleConfigDefinition> type);
};

struct CollectibleSettings : MatchGame::MechanicSettings {
    // Its variants are the kinds that goals ask for.
    Ref<MatchGame::BlockDefinition> collectibleBlockDefinition;
    Ref<MatchGame::BlockDefinition> collectorBlockDefinition;
    // The piece that replaces surplus collectibles at the start.
    Ref<MatchGame::BlockDefinition> defaultBlockDefinition;
    Ref<MatchGame::BoardDepthId> collectorDepthId;
    Ref<Norvex::AnimatorViewParameter> collectorCollect;
    // Played before a collectible is collected, if the configuration asks for that.
    Ref<Norvex::AnimatorViewParameter> collectibleSpecial;
    static void Describe(TypeDescription<CollectibleSettings> type);
};

struct CollectibleState {
    struct Need {
        int32_t variantIndex;
        int32_t count;
    };

    const CollectibleConfigDefinition *config = nullptr;
    // Where collectibles were laid out.
    std::vector<Vector2Int> spawnPositions;
    MatchGame::BlockList activeCollectibles;
    MatchGame::BlockList activeCollectors;
    std::vector<Need> goalsNeeded;
    int32_t move = 0;
    int32_t lastSpawnedOnMove = 0;
    // The number of collectibles that were collected and not replaced yet.
    int32_t numCollected = 0;
    bool didBreak = false;
    bool enableSpecialAnim = false;

    void Visit(MatchGame::KeptBlocks &kept) {
        kept.Same(activeCollectibles);
        kept.Same(activeCollectors);
    }
};

// The ingredients of a level: they fall with the pieces, and are collected on the cell of a collector. The refill
// brings new ones of the kinds that the goals still need.
class Collectible final : public MatchGame::MechanicOf<CollectibleSettings, CollectibleState>,
                          public MatchGame::Mechanic::IBreakBlockObserver,
                          public MatchGame::Mechanic::IMoveIncrementObserver,
                          public MatchGame::Mechanic::IDirtyBoardObserver {
public:
    static constexpr int32_t INVALID_COLLECTIBLE_ID = -1;

    using MechanicOf::MechanicOf;

    void Initialize() override;
    void Finalize(MatchGame::Queue &queue) override;
    bool Apply(MatchGame::Queue &queue) override;
    MatchGame::BlockModel *TrySpawnBlock(MatchGame::TileModel &tile, int distance) override;
    void Abandon() override { isChecking = false; }

    void OnBreakBlock(MatchGame::BreakContext &context, uint32_t delay, MatchGame::Queue &queue) override;
    void OnMoveIncrement(MatchGame::Queue &) override { state.move += isEnabled; }
    void OnDirtyBoard() override;

    // For measuring how far the level has come.
    const MatchGame::BlockList &ActiveCollectibles() const { return state.activeCollectibles; }
    const MatchGame::BlockList &ActiveCollectors() const { return state.activeCollectors; }

private:
    // Counts how many collectibles of each variant the goals need. Called when the goals are final.
    void CountNeeds();
    CollectibleState::Need *NeedOf(int32_t variantIndex);
    // Returns a random variant that the goals need more of than the board has, or INVALID_COLLECTIBLE_ID if there is
    // none.
    int32_t GetNextCollectibleId();
    bool IsSpawnDue() const;
    void ForgetLost();
    void CheckBreak(MatchGame::Queue &queue);
    bool IsOnCollector(const MatchGame::BlockModel &collectible) const;
    bool Collect(MatchGame::BlockModel &collectible, MatchGame::Queue &queue);

    // True during CheckBreak: what a collection breaks must not set off the same collection again.
    bool isChecking = false;
    std::vector<int32_t> candidates;
};

}
