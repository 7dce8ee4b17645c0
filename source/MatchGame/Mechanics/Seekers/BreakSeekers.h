#pragma once

#include "MatchGame/Effects/EffectorDefinition.h"
#include "MatchGame/Effects/TargetSelector.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct BreakSeekersSettings : MechanicSettings {
    struct FireworkIndicesOption {
        // The firework for each variant of the seeker; -1 for none. Variants beyond the end of the list use the first
        // entry.
        std::vector<int32_t> fireworkIndices;
        static void Describe(TypeDescription<FireworkIndicesOption> type);
    };
    struct EffectData {
        std::vector<Ref<BlockDefinition>> seekers;
        // Sets of fireworks that fly along with the seekers. The configuration chooses which set is used.
        std::vector<FireworkIndicesOption> fireworkIndicesOption;
        // Fired where a seeker takes off.
        Ref<EffectorDefinition> originEffector;
        static void Describe(TypeDescription<EffectData> type);
    };

    // Seekers must have a SeekerBreakActionDefinition, and break with overrideBreakAction where they land.
    std::vector<Ref<BlockDefinition>> seekers;
    Ref<BreakActionDefinition> overrideBreakAction;
    // If several entries name the same seeker, the last one counts.
    std::vector<EffectData> effectsData;

    TargetSelector::Settings targetSelector;
    // The mark of cells that seekers prefer. It has three values: "priority" ranks it among the marks, and once "hp"
    // blocks at "depth" have been broken on its cell, it is removed.
    Ref<TileMetaDataId> priorityTileId;
    // A block that spreads. Only seekers that take off from its cells look for cells to which it could spread.
    Ref<BlockDefinition> spreadBlock;

    // The bonus seeker, of which BonusSeekerTuningData adds some whenever another seeker takes off. It must be one of
    // `seekers`.
    Ref<BlockDefinition> bonusSeekerDefinition;
    int32_t bonusSeekerVariant = 0;

    // The flight, and the view that marks its target. The configuration chooses one of each.
    std::vector<Ref<Norvex::TweenDefinition>> tween;
    std::vector<Ref<Norvex::View>> targetHighlightView;
    // The sorting layer of a marked target, and of the blocks on its cell at highlightShiftedDepths; 0 keeps their own.
    int32_t highlightedSortingLayer = 0;
    std::vector<Ref<BoardDepthId>> highlightShiftedDepths;
    // Whether characters follow the seeker with their eyes.
    bool lookAtSeeker = false;
    bool syncTweensWithFirework = false;
    // Milliseconds from one seeker to the next.
    uint32_t breakInterval = 0;
    // Which of the configured speeds is used. Without configSpeedGetter the speed is 1.
    EffectorDefinition::EffectorSpeedType effectorSpeedType = EffectorDefinition::EffectorSpeedType::NONE;
    Ref<Norvex::EffectorSpeedFloatGetter> configSpeedGetter;

    static void Describe(TypeDescription<BreakSeekersSettings> type);
};

struct BreakSeekersState {
    struct Seeker {
        BlockId block;
        // The variant in which the seeker's effector is shown at the landing; -1 for the seeker's own variant. Taken
        // from the break that made the seeker take off.
        int32_t effectorVariant;
    };
    struct Priority {
        Vector2Int gridKey;
        int32_t value;
    };

    // Seekers that have taken off, and wait for a target.
    std::vector<Seeker> brokenSeekers;
    // The priorities that cells get back at the end of the turn. A cell loses its priority when a seeker chooses it, so
    // that not all seekers fly there.
    std::vector<Priority> prevPriorities;
    int32_t bonusSeekers = 0;

    void Visit(KeptBlocks &kept) {
        for (const Seeker &seeker : brokenSeekers)
            kept.Same(seeker.block);
    }
};

// When a seeker would be destroyed, it flies to a target instead, and breaks there. Without a target it waits in the
// air.
//
// A seeker that takes off is protected from hits, even from the one at its target. So this must be applied after
// Simulator::ClearProtectedBlockKeys.
class BreakSeekers final : public MechanicOf<BreakSeekersSettings, BreakSeekersState>,
                           public Mechanic::IBreakBlockObserver,
                           public Mechanic::IResolveEndObserver {
public:
    static constexpr std::string_view PRIORITY_ID = "priority";
    static constexpr std::string_view PRIORITY_DEPTH_ID = "depth";
    static constexpr std::string_view PRIORITY_HP_ID = "hp";
    static constexpr int32_t MOVE_SORTING_ORDER = 2;

    explicit BreakSeekers(const Settings &settings) : MechanicOf(settings), selector(settings.targetSelector) {}

    void Initialize() override;
    bool Apply(Queue &queue) override;
    void CopyState(const Mechanic &source) override;

    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;
    void OnResolveEnd(Queue &queue, bool resolveDidChange) override;

private:
    struct Flight {
        BlockModel *seeker;
        int32_t effectorVariant;
        // Describes the seeker as it was before it left its cell.
        BreakContext::Instigator instigator;
    };

    TargetScene Scene() const;
    const Settings::EffectData *EffectDataOf(const BlockModel &seeker) const;
    void LaunchBonusSeekers(const BlockModel &seeker, uint32_t delay, Queue &queue);

    // Finds the targets, and removes seekers without one from the flights.
    void PlaceSeekers(Queue &queue);
    // Pass the same lastSpread for all seekers: it keeps whether the previous one could spread a block.
    std::optional<Vector3Int> FindTarget(const BlockModel &seeker, std::optional<bool> &lastSpread);
    bool ContainsSpreadBlock(const Vector2Int &gridKey) const;
    void BreakSeeker(const Flight &flight, Queue &queue);

    TileModel::MetaData *MarkAt(const Vector2Int &gridKey) const;
    void WearMark(const BlockModel &brokenBlock);
    void SuspendMark(const Vector2Int &gridKey);

    void MoveSeeker(BlockModel &seeker, const Vector3Int &target, uint32_t delay, int32_t sortingOrder, Queue &queue);
    void ShowFlight(const BlockModel &seeker, const Vector3Int &origin, uint32_t delay, int32_t sortingOrder,
                    Queue &queue) const;
    void ChangeSortingLayer(const BlockModel *block, bool restoreCached, Queue &queue) const;
    void ChangeSortingDepths(const Vector2Int &gridKey, bool restoreCached, Queue &queue) const;
    template <typename T>
    const T *SelectSeekerTargetOption(const std::vector<T> &options) const;

    // Chooses the targets. Each Apply must reset it first, since blocks that it remembers may be gone by then.
    TargetSelector selector;
    std::vector<Flight> flights;
};

}
