#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

class PreviewGenerator;

struct FruitRollSettings : MechanicSettings {
    using Animations = std::vector<Ref<Norvex::AnimatorViewParameter>>;

    // The kinds of blocks that rolls consist of. Their own break action must not remove them, since a hit removes only
    // the roll's tail.
    std::vector<Ref<BlockDefinition>> fruitRolls;
    // The break action that removes the tail of a roll when the roll is hit.
    Ref<BreakActionDefinition> breakAction;
    // Kinds of blocks that can hit even a protected roll, and whose hits don't protect it from further ones.
    std::vector<Ref<BlockDefinition>> noProtectionFromInstigators;
    // Kinds of pieces that stay bent when a corner of the roll becomes its tail; other kinds are straightened. Only
    // used if the configuration's fruitRollCornerTailUpdateDir is false.
    std::vector<Ref<BlockDefinition>> fruitRollCornerTailUpdateList;

    // The looks of the head and of the tail: for one piece left, for two, and so on. With usePercentConversion, the
    // share of pieces left decides instead.
    Animations animHead;
    Animations animTail;
    bool usePercentConversion = false;
    bool useHeadOnLastBlock = false;
    Ref<Norvex::AnimatorViewParameter> animConvertToBody;
    Ref<Norvex::AnimatorViewParameter> animFinalBreak;
    Ref<Norvex::View> convertToTailEffect;
    bool waitForBreakAnim = false;
    bool discardImmediately = false;
    // Milliseconds from a break to the roll's new looks. Only used if enableFruitRollParallelEffect is set.
    uint32_t breakScrollDelay = 0;

    static void Describe(TypeDescription<FruitRollSettings> type);
};

struct FruitRollState {
    struct Roll {
        // The head's index in `pieces`, and how many pieces the roll has left, with the head.
        int32_t first = 0;
        int32_t count = 0;
        int32_t maxCount = 0;
        // isProtected protects the roll against all hits, and isMatchProtected against matches. isTargetProtected keeps
        // seekers from choosing it.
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
    // The number of pieces that the board had at the last search for rolls, and how many have broken since.
    int32_t totalCount = 0;
    int32_t brokenCount = 0;
    bool didBreak = false;
    bool previousDidBreak = false;
    bool dirty = false;
    bool enableParallelEffect = false;
    bool fruitRollCornerTailUpdateDir = true;

    void Visit(KeptBlocks &kept);
};

// Rolls: chains of pieces from a head to a tail. A hit on any piece breaks only the tail, so the head breaks last. Only
// the head counts for the goals. It has an Origin above 0, and each piece leads to the next (see PathOrientation). If
// the head has a FactoryId, each broken piece leaves a new block behind.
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

    // Whether a roll that was just hit can still be hit by something else, such as a bomb after a match. If false, the
    // properties of the roll's head decide.
    bool UnprotectTarget() const;
    // Returns null if the board has none.
    MatchGame::PreviewGenerator *PreviewGenerator();

private:
    using Roll = FruitRollState::Roll;
    // A queue that shows the breaks of one roll one after the other. It is used until the next Resolve or
    // OnClearProtection.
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
