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
        // The fireworks that fly along. The configuration chooses an option.
        std::vector<FireworkIndicesOption> fireworkIndicesOption;
        // Fired where a seeker takes off.
        Ref<EffectorDefinition> originEffector;
        static void Describe(TypeDescription<EffectData> type);
    };

    // Seekers must have a SeekerBreakActionDefinition, and break with overrideBreakAction where they land.
    std::vector<Ref<BlockDefinition>> seekers;
    Ref<BreakActionDefinition> overrideBreakAction;
    // The last entry for a kind counts.
    std::vector<EffectData> effectsData;

    TargetSelector::Settings targetSelector;
    // Marks cells that seekers should prefer in a level: with a "priority", until the block at the "depth" has been
    // broken "hp" times.
    Ref<TileMetaDataId> priorityTileId;
    // Only seekers that take off from such a block look for cells to which the block could spread.
    Ref<BlockDefinition> spreadBlock;

    // The seeker that tuning sends along with every other one. It must be among the seekers.
    Ref<BlockDefinition> bonusSeekerDefinition;
    int32_t bonusSeekerVariant = 0;

    // The flight, and the view that marks its target. The configuration chooses one of each.
    std::vector<Ref<Norvex::TweenDefinition>> tween;
    std::vector<Ref<Norvex::View>> targetHighlightView;
    // The sorting layer of a marked target, and of the blocks on its cell at these depths; 0 keeps their own.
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
        // The seeker's variant for its effector, taken from the break by which the seeker took off.
        int32_t effectorVariant;
    };
    struct Priority {
        Vector2Int gridKey;
        int32_t value;
    };

    // Seekers that have taken off, and wait for a target.
    std::vector<Seeker> brokenSeekers;
    // The priorities of marks that have attracted a seeker. Until the end of the turn such a mark has none, so that it
    // attracts no other seeker.
    std::vector<Priority> prevPriorities;
    int32_t bonusSeekers = 0;

    void Visit(KeptBlocks &kept) {
        for (const Seeker &seeker : brokenSeekers)
            kept.Same(seeker.block);
    }
};

// Seekers are blocks that take off when they would break. This finds each a target, flies it there and breaks it on
// that cell, where its effector goes off. One that finds no target waits in the air.
//
// A seeker is protected when it takes off: apply this after the protection of a cascade has been cleared.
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
    // lastSpread tells whether the previous seeker could spread a block, if there was one.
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

    // The selector looks through the board again in every Apply, so nothing that it has found needs to be kept.
    TargetSelector selector;
    std::vector<Flight> flights;
};

}
