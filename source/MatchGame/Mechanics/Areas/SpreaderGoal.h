#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

class SpawnBlockEffectDefinition;

struct SpreaderGoalSettings : MechanicSettings {
    // The cover that the player spreads over the board. It lies at its default depth.
    Ref<BlockDefinition> spreaderBlock;
    // Creates the cover, and decides which cells can be covered.
    Ref<SpawnBlockEffectDefinition> createEffect;
    // -1 plays none.
    int32_t audioClipIndex = -1;
    // Specials, such as the rainbow, that spread the cover only from the cell where they start, not from cells that
    // they pass. In a combo with one of shootThroughSecondaryInstigators, they do both.
    std::vector<Ref<BlockDefinition>> noShootThrough;
    std::vector<Ref<BlockDefinition>> shootThroughSecondaryInstigators;
    // Blocks at these depths keep the cover from spreading, except for those in spreadBlockerExceptions.
    std::vector<Ref<BoardDepthId>> blockerDepths;
    Ref<BlockDefinitionList> spreadBlockerExceptions;
    static void Describe(TypeDescription<SpreaderGoalSettings> type);
};

struct SpreaderGoalState {
    bool levelHasSpreaderGoal = false;
    // The cascade to which the two lists below belong. They hold the cells that count as covered, and the pairs (from,
    // to) between which the cover can't spread.
    int32_t cascade = 0;
    std::vector<int32_t> tempInstigatorSpreaders;
    std::vector<int32_t> tempBlockedNeighbors;
};

// A cover that the player spreads over the board: matches and specials that touch it, or pass over it, carry it to the
// cells that they break. The level's goal for it asks for all cells that can still be covered.
class SpreaderGoal final : public MechanicOf<SpreaderGoalSettings, SpreaderGoalState>,
                           public Mechanic::IBreakBlockObserver,
                           public Mechanic::IEmptyBreakObserver,
                           public Mechanic::IResolveEndObserver,
                           public Mechanic::IMorphBlockObserver,
                           public Mechanic::IBoosterObserver {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override;
    bool Apply(Queue &) override { return false; }
    void Abandon() override { ResetTempValues(); }

    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;
    void OnEmptyBreak(BreakContext &context, uint32_t delay, Queue &queue) override {
        OnBreakBlock(context, delay, queue);
    }
    void OnMorphBlock(BreakContext &context, uint32_t delay, Queue &queue) override {
        OnBreakBlock(context, delay, queue);
    }
    void OnBooster(Queue &queue, BoosterContext &context) override;
    void OnResolveEnd(Queue &, bool) override { ResetTempValues(); }

    // The number of cells that can still be covered.
    int32_t NumSpreaderGoalsLeft() const { return NumSpreaderGoalsLeft(Board()); }
    int32_t NumSpreaderGoalsLeft(BoardModel &board) const;

private:
    void ResetTempValues();
    void FollowCascade();

    bool TryDoMatchSpread(const BreakContext &context, uint32_t delay, Queue &queue);
    bool InstigatorCarriesCover(const BreakContext &context) const;
    bool TryAddSpreader(const Vector3Int &cell, uint32_t delay, Queue &queue);

    bool ContainsSpreaderGoal(const Vector3Int &cell) const;
    // Whether a block on the cell stops the spreading cover, or the way from the source to the cell is blocked. (0, 0,
    // 0) means no source.
    bool ContainsSpreadBlocker(const Vector3Int &cell, const Vector3Int &source = {}) const;
    bool CanSpreadFrom(const Vector3Int &cell) const {
        return ContainsSpreaderGoal(cell) && !ContainsSpreadBlocker(cell);
    }
    bool ValidButNotCurrently(const Vector3Int &cell, const Vector3Int &source) const;
    // Whether the goal's cover lies on a cell between the source and the target, and can spread from there.
    bool SpreaderBetween(const Vector3Int &source, const Vector3Int &target) const;
    bool SpreaderBetweenStep(const Vector3Int &source, const Vector3Int &target, const Vector2Int &step) const;

    static int32_t CalcNeighborHash(const Vector3Int &source, const Vector3Int &target) {
        return GridToHashKey(target.XY()) | GridToHashKey(source.XY()) << 16;
    }
    bool IsWayBlocked(const Vector3Int &source, const Vector3Int &target) const;
    bool IsException(const BlockModel &block) const;
    bool CanBeCovered(const Vector3Int &cubeKey, BoardModel &board) const;
    Vector3Int CoverKey(const Vector2Int &gridKey) const { return {gridKey, settings.spreaderBlock->DefaultDepth()}; }
};

}
