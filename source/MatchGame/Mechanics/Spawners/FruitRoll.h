#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

class PreviewGenerator;

struct FruitRollSettings : MechanicSettings {
    using Animations = std::vector<Ref<Norvex::AnimatorViewParameter>>;

    // The kinds of the pieces. Their own break action must leave them standing.
    std::vector<Ref<BlockDefinition>> fruitRolls;
    // The break action of the piece that is removed.
    Ref<BreakActionDefinition> breakAction;
    // Kinds of blocks whose hits ignore a roll's protection, and don't protect the roll themselves.
    std::vector<Ref<BlockDefinition>> noProtectionFromInstigators;
    // Kinds whose tail stays a corner when the configuration says so.
    std::vector<Ref<BlockDefinition>> fruitRollCornerTailUpdateList;

    // The looks of head and tail: by the number of pieces left, from one up, or by the share that is left.
    Animations animHead;
    Animations animTail;
    bool usePercentConversion = false;
    bool useHeadOnLastBlock = false;
    Ref<Norvex::AnimatorViewParameter> animConvertToBody;
    Ref<Norvex::AnimatorViewParameter> animFinalBreak;
    Ref<Norvex::View> convertToTailEffect;
    bool waitForBreakAnim = false;
    bool discardImmediately = false;
    // Milliseconds from a break to the new looks, if the configuration plays both together.
    uint32_t breakScrollDelay = 0;

    static void Describe(TypeDescription<FruitRollSettings> type);
};

struct FruitRollState {
    struct Roll {
        // The index of the head in pieces, and how many pieces are left, with the head.
        int32_t first = 0;
        int32_t count = 0;
        int32_t maxCount = 0;
        // Whether the roll is protected against all hits, against seekers, and against matches.
        bool isProtected = false;
        bool isTargetProtected = false;
        bool isMatchProtected = false;
    };
    struct InstigatorProtection {
        int32_t instigatorKey;
        size_t roll;
        bool operator==(const InstigatorProtection &) const = default;
    };

    // All pieces, roll after roll, each from head to tail.
    BlockList pieces;
    std::vector<Roll> rolls;
    std::vector<InstigatorProtection> instigatorProtectedGroups;
    // Includes pieces that belong to no roll.
    int32_t totalCount = 0;
    int32_t brokenCount = 0;
    bool didBreak = false;
    bool previousDidBreak = false;
    bool dirty = false;
    bool enableParallelEffect = false;
    bool fruitRollCornerTailUpdateDir = true;

    void Visit(KeptBlocks &kept);
};

// Chains of pieces that wind up from their far end: wherever a roll is hit, its tail breaks. The head is the piece
// with an Origin above 0, and each piece leads to the next (see PathOrientation). The head goes last, and only that
// counts for the goals. With a FactoryId on the head, every piece leaves a new block behind.
class FruitRoll final : public MechanicOf<FruitRollSettings, FruitRollState>,
                        public Mechanic::IBreakBlockObserver,
                        public Mechanic::IDirtyBoardObserver,
                        public Mechanic::IClearProtectionObserver,
                        public Mechanic::IRemoveProtectionObserver,
                        public Mechanic::ISeekerTargetedObserver {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override;
    void Finalize(Queue &queue) override;
    bool Apply(Queue &queue) override;
    int32_t TotalProgressIndex() const override { return state.totalCount; }
    int32_t CurrentProgressIndex() const override { return state.brokenCount; }
    void CopyState(const Mechanic &source) override;

    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;
    void OnDirtyBoard() override;
    void OnClearProtection(BreakCadence cadence) override;
    void OnRemoveProtection(BlockModel &block) override;
    void OnSeekerTargeted(const Vector3Int &cubeKey) override;

    // Whether a hit only protects the roll from its own instigator or, if it came from a match, from matches.
    bool UnprotectTarget() const;
    // Returns null if the board has none.
    MatchGame::PreviewGenerator *PreviewGenerator();

private:
    using Roll = FruitRollState::Roll;
    // The breaks of one roll are shown one after the other, until protections are cleared.
    struct BreakQueue {
        size_t roll;
        uint32_t resolveCount;
        Queue *queue;
        bool isEnqueued = false;
    };

    void InitFruitRolls();
    void CreateGroups();
    void AssignGroupId(const BlockModel &head);
    // Returns the piece on the cell; null if there is none.
    BlockModel *GetFruitRoll(const Vector2Int &gridKey) const;
    std::optional<size_t> RollOf(const BlockModel *piece) const;
    BlockModel &PieceOf(const Roll &roll, int32_t index) const {
        return *Board().Find(state.pieces[roll.first + index]);
    }

    bool IsGuarded(size_t roll, const BreakContext &hit) const;
    void Protect(size_t roll, const BreakContext &hit);
    BreakQueue &GetBreakQueue(size_t roll, uint32_t delay);
    void BreakTail(size_t roll, const BreakContext &hit, Queue &breakQueue, Queue &spawnQueue);
    bool TryBreak(BlockModel &tail, bool isLast, int32_t damage, Queue &queue);
    void FactorySpawn(const BlockModel &head, const BlockModel &tail, Queue &queue);

    void UpdateStates(Queue &queue);
    void UpdateState(const Roll &roll, Queue &queue, uint32_t delay);
    void UpdateLonelyHead(const Roll &roll, Queue &queue, uint32_t delay);
    void UpdateTail(const Roll &roll, Queue &queue, uint32_t delay);
    void Straighten(BlockModel &tail, Queue &queue, uint32_t delay) const;
    void ShowAsEnd(BlockModel &piece, const Norvex::AnimatorViewParameter *animation, Queue &queue, uint32_t delay);
    const Norvex::AnimatorViewParameter *GetConvertAnim(const Settings::Animations &animations, const Roll &roll) const;
    int32_t NumStates() const;
    void SetTileProperties(const Roll &roll) const;
    void RemoveTileProperties(const BlockModel &piece) const;

    Blocks activeFruitRolls;
    std::vector<BreakQueue> existingBreakQueues;
    std::optional<MatchGame::PreviewGenerator *> previewGenerator;
};

}
