#pragma once

#include "MatchGame/Mechanics/Matching/MatchFilter.h"
#include "MatchGame/Mechanics/Matching/MatchMaker.h"
#include "MatchGame/Mechanics/MechanicMap.h"

namespace MatchGame {

namespace Commands {
class SwapBlocks;
}

struct MatchSettings : MechanicSettings, MatchRules {
    struct SpawnSound {
        Ref<BlockDefinition> block;
        int32_t soundIndex = 0;
        static void Describe(TypeDescription<SpawnSound> type);
    };

    // Blocks that are never replaced by a new special.
    std::vector<Ref<BlockDefinition>> doNotSpawnOver;
    std::vector<SpawnSound> spawnSounds;
    // Whether no specials are made while the end of the level is played.
    bool preventBlockCreationOnLevelEnd = false;
    // Whether a match also breaks the matching blocks that continue its shape, in the directions set for the shape's
    // cells.
    bool breakMatchExtensions = false;
    // How blocks fly into a special. The kinds in doNotCombine never do.
    Ref<Norvex::TweenDefinition> combineTweenDefinition;
    Ref<Norvex::AnimatorViewParameter> animCombine;
    std::vector<Ref<BlockDefinition>> doNotCombine;
    // Whether blocks that fly into a special still fire their effectors.
    bool allowEffectorsWithCombine = false;
    Ref<Norvex::AnimatorViewParameter> animCreate;
    // Whether the spawn score of a special is a percentage of the match's points, not a bonus.
    bool useSpawnScoreAsMultiplier = false;
    // In seconds. A swap that is taken back uses refusedSwapDuration for each way.
    float swapDuration = 0.2f;
    float refusedSwapDuration = 0.2f;
    // By the number of cascades. The last one is also for all further cascades.
    std::vector<int32_t> cascadeSounds;
    // The configuration chooses one of these.
    std::vector<Ref<MatchSpawnEffectDefinition>> matchSpawnEffectList;
    Ref<Norvex::VibrationDefinition> matchVibration;
    // -1 plays none.
    int32_t swapAudioClipIndex = -1;
    int32_t unSwapAudioClipIndex = -1;
    // The effects that trail a swapped block: for a move north, south, east and west, in this order.
    std::vector<Ref<EffectorControllerDefinition>> directionEffectorControllerDefinition;

    static void Describe(TypeDescription<MatchSettings> type);
};

struct MatchState {
    // Chosen at the start of the level.
    const MatchShapesDefinition *shapes = nullptr;
    const MatchSpawnEffectDefinition *spawnEffects = nullptr;
    uint32_t cascadeMatchBreakDelay = 0;
    uint32_t userMatchBreakDelay = 0;
    float combineSpeed = 1;

    // The id of the next match or combo.
    int32_t matchId = 0;
    // Grows with each match of a turn.
    int32_t scoreMultiplier = 1;
    // Whether a block has broken since the last Apply. If so, the mechanics after Match are applied even if Match
    // changes nothing. Breaks with disableBreakEffector don't count.
    bool forceApply = false;
};

// Makes the player's swap, and takes it back if it has no effect. Breaks the matches that the swap or the last fall has
// formed, makes specials and gives points.
class Match final : public MechanicOf<MatchSettings, MatchState>,
                    public IInputHandler<DualVector2>,
                    public Mechanic::IResolveStartObserver,
                    public Mechanic::IClearProtectionObserver,
                    public Mechanic::IBreakBlockObserver {
public:
    explicit Match(const Settings &settings)
        : MechanicOf(settings), matchMaker(Depth()), combos(settings.matchCombos) {}

    void Initialize() override;
    bool Apply(Queue &queue) override;
    void OnResolveStart() override { state.scoreMultiplier = 1; }
    void OnClearProtection(BreakCadence cadence) override;
    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;

private:
    // Blocks that match in one shape.
    struct Found {
        const Shape *shape;
        Vector2Int cell;
        Blocks blocks;
    };
    // A match with its score, for showing it.
    struct Made {
        const Shape *shape;
        Vector2Int cell;
        int32_t score;
        int32_t variantIndex;
        Vector3Int combineTarget;
        bool useSpawnedBlockForCombining;
        Blocks combineBlocks;
        Blocks brokenBlocks;
    };
    struct MadeSpecial {
        BlockModel *block;
        Vector2Int cell;
    };
    // A list whose entries keep their memory when it is emptied.
    template <typename T>
    struct Reused {
        std::vector<T> entries;
        size_t count = 0;

        T &Add() {
            if (count == entries.size())
                entries.emplace_back();
            return entries[count++];
        }
        std::span<T> Used() { return {entries.data(), count}; }
    };

    // --- Swaps ---
    bool ApplySwap(DualVector2 swap, Queue &queue);
    // Returns the command that shows the swap; null if the queue doesn't record commands.
    Commands::SwapBlocks *MoveBlocks(BlockModel &block0, BlockModel *block1, const Vector2Int &destination,
                                     int32_t audioIndex, Queue &queue);
    void ShowTrail(const BlockModel &block, Directions::Key direction, Queue &queue);
    void EnqueueSwap(Queue &swapQueue, const DualVector2 &swap, CommandBatchManager::BatchType type, Queue &queue);

    // --- Matches, combos and single breaks ---
    bool ApplyMatches(Queue &queue);
    void MakeCombo();
    void ChooseComboEffects(const Combo &combo, BlockModel &primary, BlockModel &secondary, BreakContext &context);
    std::optional<MorphEffectContext> MorphContextOf(const Combo &combo) const;
    void MakeSingles();
    void HandleDeferredBreaks();
    void MakeMatches(Queue &queue);
    void FindMatches(BlockGroup &group);
    const Shape *FindBestFit(const BlockGroup &group, Vector2Int &cell);
    void AddStraggler(Found &found, BlockGroup &group);
    void Break(const Found &found, int32_t variantIndex, Queue &queue);
    // The damage that breaks the weakest of the blocks.
    int32_t DamageFor(const Blocks &blocks) const;
    BreakContext ContextFor(const Found &found, const BlockSpawnEffect &effect) const;
    void MakeSpecial(const Found &found, const BlockSpawnEffect &effect, Made &made);
    const TileModel &GetMostRecentlyChangedTile(const Blocks &blocks) const;
    const BlockSpawnEffect &SpawnEffectOf(const Shape &shape) const;
    int32_t ScoreOf(const Found &found, int32_t points) const;

    // --- Showing and breaking matches ---
    void PlayCascadeSound(Queue &queue);
    void ShowMatches(Queue &queue);
    void ShowCombining(const Made &made, Queue &queue);
    void BreakBlocks(Queue &queue);
    // Breaks the target, then puts a new block on its cell and breaks that, too.
    void BreakTwice(BreakContext &context, Queue &queue);
    void SpawnBlocks(Queue &queue);
    void PlaySpawnSound(const BlockModel &special, Queue &queue);

    MatchFilter matchFilter;
    MatchMaker matchMaker;
    MatchCombos combos;
    bool isLevelOver = false;
    const Combo *madeCombo = nullptr;
    std::vector<BreakContext> breakList;
    std::vector<MadeSpecial> spawnList;
    // For each cell the index of the shape that is tried there next.
    Grid<int32_t> nextShapes;
    Reused<Found> foundMatches;
    Reused<Made> madeMatches;
    Blocks canSpawnOn;
};

}
