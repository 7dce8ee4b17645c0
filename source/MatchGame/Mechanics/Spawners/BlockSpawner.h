#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

class BlockSpawner;

struct BlockSpawnerSettings : MechanicSettings {
    // How spawned blocks land on blocks of one kind.
    struct TargetData {
        Ref<BlockDefinition> block;
        // Targets with a higher priority come first.
        int32_t priority = 0;
        // Whether the target accepts only spawned blocks of its own kind. Such a block replaces it, and adds the
        // target's hit points to its own.
        bool stackOnly = false;
        // Whether spawners with a spawn zone may put blocks of other kinds in the target's place, despite stackOnly.
        bool stackCanBreakOnSpawnZone = false;
        // Whether the target is always broken, never replaced.
        bool breakOnly = false;
        bool requiresSpawnZone = false;
        bool useDefaultTargetProperties = false;
        std::vector<PropertyKeyValue> targetProperties;
        static void Describe(TypeDescription<TargetData> type);
    };
    // What one variant of the spawner emits.
    struct SpawnData {
        int32_t variantIndex = 0;
        int32_t numSpawns = 0;
        Ref<BlockModelFactoryDefinition> factory;
        static void Describe(TypeDescription<SpawnData> type);
    };

    // Which blocks are spawners: those of this kind, except for the variants in ignoreVariants.
    Ref<BlockDefinition> blockSpawner;
    std::vector<int32_t> ignoreVariants;
    // Every hit does this damage to a spawner, whatever its own damage.
    int32_t damage = 0;
    Ref<BreakActionDefinition> spawnerBreakAction;
    Ref<EffectorDefinition> hitEffector;
    bool processWhenGameOver = false;
    // Whether every hit emits blocks, even if several come in one pass. Otherwise only the hit that bursts the spawner
    // does.
    bool spawnEveryHit = false;
    // Whether the spawner emits no blocks. It then only reacts to the hit that destroys it, such as with hitEffector.
    bool onlyOnCompletelyBroken = false;
    // Whether the commands of all spawners are always played together, even if the configuration asks for a batch for
    // each spawner.
    bool forceNormalApplyFlow = false;

    // What each variant of the spawner emits. A variant without an entry emits numSpawns blocks from the factory that
    // its FactoryId names.
    std::vector<SpawnData> spawnData;
    int32_t numSpawns = 0;
    // Whether the first emitted block is the one that the player sees inside the spawner (see PreviewGenerator).
    bool generatePreview = false;
    // Whether a coloured block takes the colour of the one that it lands on.
    bool matchTargetVariant = false;

    // Which blocks the new ones can land on. Kinds that aren't in targetData need all of targetProperties, or all of
    // targetProperties2.
    std::vector<TargetData> targetData;
    std::vector<PropertyKeyValue> targetProperties;
    std::vector<PropertyKeyValue> targetProperties2;
    // Whether one block lands on the spawner's own cell: the first one or, with targetBrokenSpawnerLast, the last.
    bool targetBrokenSpawner = false;
    bool targetBrokenSpawnerLast = false;
    bool targetEmptyZoneTiles = false;
    bool replaceTargetsOnly = false;
    // How targets are ordered. If false, those in the spawner's zone come first, then those with a higher priority,
    // then goals. If true, only targets in the zone that have a priority and are no goals come first; all others are
    // equal.
    bool useFallbackSorting = false;
    // Whether the blocks land on tiles that are free at this mechanic's depth, instead of replacing other blocks. The
    // tile must have a valid target at tileFilterDepthId; if that is null, it must have no invalid one at
    // propertyCheckDepths.
    bool useTileTargeting = false;
    Ref<BoardDepthId> tileFilterDepthId;
    std::vector<Ref<BoardDepthId>> propertyCheckDepths;

    // The flight of the blocks. The offset is in cells from the spawner, the delay in milliseconds.
    Ref<Norvex::TweenDefinition> tweener;
    Vector2 spawnOffset;
    uint32_t delayPerSpawn = 0;
    bool changeSortingOrder = false;
    int32_t sortingOrder = 0;
    bool changeSortingLayer = false;
    std::string sortingLayer;
    Ref<Norvex::AnimatorViewParameter> animSpawn;
    // The firework for each colour of block. A block without a colour gets defaultFireworkIndex or, if that is -1, a
    // random entry of this list.
    std::vector<int32_t> fireworkIndices;
    int32_t defaultFireworkIndex = 0;

    // The spawner's own effects: animHit at each hit, charge at the last one, and release when the spawner bursts.
    Ref<Norvex::AnimatorViewParameter> animHit;
    bool waitForAnimHit = false;
    bool waitBeforeApplyingHitEffector = false;
    Ref<Norvex::AnimatorViewParameter> charge;
    Ref<Norvex::AnimatorViewParameter> release;
    bool disableBreakView = false;
    Ref<Norvex::View> onFinalBreakReplaceViewPrototype;
    int32_t hitSound = -1;
    int32_t spawnSound = -1;
    int32_t spawnFinishSound = -1;

    static void Describe(TypeDescription<BlockSpawnerSettings> type);
};

struct BlockSpawnerState {
    // Remembers whether a kind of block was a goal when it was first checked.
    struct CachedGoal {
        NameId name;
        int32_t variantIndex;
        bool isGoal;
    };

    std::vector<BreakContext> hitSpawners;
    // Spawners that burst in this pass.
    BlockList brokenSpawners;
    std::vector<CachedGoal> cachedGoalCount;
    bool commandBatch = false;

    void Visit(KeptBlocks &kept) { kept(hitSpawners); }
};

// Blocks that send out other blocks when they are hit. Each of these flies to a place on the board. The last hit
// doesn't break a spawner at once: Apply does that later, and shows it after the last block has left.
class BlockSpawner final : public MechanicOf<BlockSpawnerSettings, BlockSpawnerState>,
                           public Mechanic::IBreakBlockObserver {
public:
    using TargetData = BlockSpawnerSettings::TargetData;
    using SpawnData = BlockSpawnerSettings::SpawnData;
    using MechanicOf::MechanicOf;

    void Initialize() override;
    bool Apply(Queue &queue) override;
    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;
    void Abandon() override;

private:
    // Queues that are played one after the other.
    struct Queues {
        Queue &effect;
        Queue &target;
        Queue &wait;
        Queue &resetView;
    };
    struct TargetSortingData {
        int32_t priority = 0;
        int32_t spawnZone = 0;
        bool isGoal = false;
    };
    struct Candidate {
        // Null for an empty tile.
        BlockModel *block;
        Vector3Int cubeKey;
        TargetSortingData sorting;
    };
    struct Source {
        BlockModelFactory *factory;
        int32_t numToSpawn;
    };
    struct Spawn {
        BlockModel *block = nullptr;
        bool usePreview = false;
    };
    enum class Landing { Refused, Plain, Stack, Break };

    // --- Hits: BlockSpawner.cpp ---

    bool IsAsleep() const;
    bool Reacts(const BreakContext &context) const;
    void ShowHit(const BlockModel &spawner, uint32_t delay, Queue &queue) const;
    void Charge(BreakContext &context, uint32_t delay, Queue &queue);
    void ApplyUnbatched(Queue &queue);
    void ApplyBatched(Queue &queue);
    void Process(BreakContext &hit, const Queues &queues, bool isBatched);
    void Burst(BreakContext &hit, Queue &breakQueue, bool isBatched);
    Queues NewQueues() const;
    static void HandOver(const Queues &queues, Queue &queue);

    // --- Targets and emission: BlockSpawnerEmission.cpp ---

    void GenerateTargetData();
    bool IsGoal(const BlockModel &block);
    const TargetData *RuleFor(const BlockModel *block) const;
    bool IsTargetValid(BlockModel *block, int32_t zone) const;
    bool CheckTargetProperties(BlockModel &block, const std::vector<PropertyKeyValue> &properties) const;
    void GetTargetList(int32_t zone);
    Landing LandingOn(const BlockModel *target, const BlockModel &spawned, int32_t zone) const;
    bool MakeRoom(BlockModel &target, Landing landing, Queue &targetQueue);
    // Emit the spawner's blocks, onto other blocks or onto free tiles. Both return how many there were.
    int32_t ExplodeSpawnerOnTargets(BlockModel &spawner, const Queues &queues, bool targetSpawner);
    int32_t ExplodeSpawnerOnTiles(BlockModel &spawner, const Queues &queues);
    bool EmitOnOwnCell(BlockModel &spawner, const Spawn &spawn, int32_t zone, const Queues &queues);
    bool EmitOnTarget(BlockModel &spawner, const Spawn &spawn, int32_t zone, const Queues &queues);

    bool IsTileUsable(const TileModel &tile, int32_t zone) const;
    // Lists the zone's usable tiles at the first call, and returns whether any are left.
    bool HasTiles(int32_t zone);
    std::optional<Vector2Int> TakeTiles(int32_t zone, const Vector2Int &size);

    Source GetSpawnFactory(const BlockModel &spawner) const;
    Spawn GetSpawnBlock(const BlockModel &spawner, BlockModelFactory *factory) const;
    void Emit(BlockModel &spawner, const Spawn &spawn, const Vector3Int &cubeKey, const BlockModel *target,
              const Queues &queues);
    void Stack(BlockModel &block, int32_t hp, Queue &targetQueue) const;
    void AnimateSpawnBlock(const Vector3Int &cubeKey, BlockModel &block, const BlockModel &spawner, uint32_t delay,
                           const Queues &queues);
    void Raise(const BlockModel &block, uint32_t delay, const Queues &queues) const;
    int32_t FireworkFor(const BlockModel &block) const;

    // Used during one Apply. All hit spawners share these lists, so that no target or tile is used twice.
    std::vector<BreakContext> currentHitSpawners;
    std::vector<Candidate> targetMap;
    std::vector<Candidate> targetList;
    std::vector<TileModel *> tileMap;
    std::vector<int32_t> listedZones;
    Blocks spawnedBlocks;
    uint32_t currentSpawnCount = 0;
};

class CustomBlockSpawnerHandler : public DataAsset {
public:
    // Emits the blocks of a spawner that bursts. Returns how many there were.
    virtual int32_t OnExplode(BlockSpawner &mechanic, BlockModel &spawner, BoardModel &board, Simulator &simulator,
                              Queue &effectQueue, Queue &targetQueue, Queue &resetViewQueue) const = 0;
};

}
