#pragma once

#include "MatchGame/Effects/EffectorDefinition.h"
#include "MatchGame/Effects/TargetSelector.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct BreakSeekersSettings : MechanicSettings {
    struct FireworkIndicesOption {
        // By the seeker's variant, else the first one; -1 for none.
        std::vector<int32_t> fireworkIndices;
        static void Describe(TypeDescription<FireworkIndicesOption> type);
    };
    struct EffectData {
        std::vector<Ref<BlockDefinition>> seekers;
        // What flies along. Configuration picks one.
        std::vector<FireworkIndicesOption> fireworkIndicesOption;
        // Fired where a seeker takes off.
        Ref<EffectorDefinition> originEffector;
        static void Describe(TypeDescription<EffectData> type);
    };

    // They have a SeekerBreakActionDefinition, and break with this action where they land.
    std::vector<Ref<BlockDefinition>> seekers;
    Ref<BreakActionDefinition> overrideBreakAction;
    // The last one for a kind holds.
    std::vector<EffectData> effectsData;

    TargetSelector::Settings targetSelector;
    // Marks cells that a level wants to be sought: with a "priority", until the block at its "depth" has gone "hp"
    // times.
    Ref<TileMetaDataId> priorityTileId;
    // Only seekers that take off from such a block look for cells to which it could spread.
    Ref<BlockDefinition> spreadBlock;

    // What tuning sends along with every seeker. It must be one of the seekers.
    Ref<BlockDefinition> bonusSeekerDefinition;
    int32_t bonusSeekerVariant = 0;

    // The flight, and what marks its target. Configuration picks one of each.
    std::vector<Ref<Norvex::TweenDefinition>> tween;
    std::vector<Ref<Norvex::View>> targetHighlightView;
    // A marked target is shown in this layer, with what lies on its cell at these depths; 0 leaves them in theirs.
    int32_t highlightedSortingLayer = 0;
    std::vector<Ref<BoardDepthId>> highlightShiftedDepths;
    // Characters follow it with their eyes.
    bool lookAtSeeker = false;
    bool syncTweensWithFirework = false;
    // Milliseconds from one seeker to the next.
    uint32_t breakInterval = 0;
    // Which of the configured speeds it has. Without the getter that is 1.
    EffectorDefinition::EffectorSpeedType effectorSpeedType = EffectorDefinition::EffectorSpeedType::NONE;
    Ref<Norvex::EffectorSpeedFloatGetter> configSpeedGetter;

    static void Describe(TypeDescription<BreakSeekersSettings> type);
};

struct BreakSeekersState {
    struct Seeker {
        BlockId block;
        // That of the break by which it took off.
        int32_t effectorVariant;
    };
    struct Priority {
        Vector2Int gridKey;
        int32_t value;
    };

    // They have taken off, and wait for a target.
    std::vector<Seeker> brokenSeekers;
    // Of the marks that have drawn a seeker in this turn, and draw no other until its end.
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
        // The seeker as it was before it left its cell.
        BreakContext::Instigator instigator;
    };

    TargetScene Scene() const;
    const Settings::EffectData *EffectDataOf(const BlockModel &seeker) const;
    void LaunchBonusSeekers(const BlockModel &seeker, uint32_t delay, Queue &queue);

    // Leaves in the flights those that have found a target.
    void PlaceSeekers(Queue &queue);
    // The spread state is that of the seeker before, if any.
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

    // It looks through the board anew in every Apply, so nothing that it has found needs to be kept.
    TargetSelector selector;
    std::vector<Flight> flights;
};

}
