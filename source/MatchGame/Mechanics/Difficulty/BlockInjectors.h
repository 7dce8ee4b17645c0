#pragma once

#include "MatchGame/Mechanics/Difficulty/DifficultyInterfaces.h"
#include "MatchGame/Mechanics/Difficulty/InjectedBlocks.h"
#include "MatchGame/Mechanics/MechanicLink.h"

// Spawn overrides that sometimes spawn a block from the level's tuning in place of the spawner's own. Tiles can opt out
// ("disableGlobalInjection").
namespace MatchGame {

struct BlockInjectorSettings : MechanicSettings {
    // The highest probability that a block is injected, in parts of weightRange.
    int32_t weightCap = 0;
    int32_t weightRange = 10000;
    static void Describe(TypeDescription<BlockInjectorSettings> type);
};

struct GlobalInjection {
    std::shared_ptr<const InjectedBlocks> factory;
    int32_t weight = 0;
};

// Injects blocks with the same probability throughout the level.
class GlobalBlockInjector final : public MechanicOf<BlockInjectorSettings, GlobalInjection> {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override;
    bool Apply(Queue &queue) override { return false; }
    BlockModel *TrySpawnBlock(TileModel &tile, int distance) override;
};

struct DTSInjection {
    const LevelStartDTSTuningData *dtsTuningData = nullptr;
    // The blocks to inject, for each range of the difficulty controller's output.
    std::shared_ptr<const std::vector<InjectedBlocks>> factories;
    const InjectedBlocks *currentFactory = nullptr;
};

// Injects blocks from the level's tuning, chosen by the difficulty controller's output. Must be both among the turn's
// mechanics, to choose the blocks, and in the board's spawnOverrideMechanicDefinition, to spawn them.
class DTSBlockInjector final : public MechanicOf<BlockInjectorSettings, DTSInjection> {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override;
    bool Apply(Queue &queue) override;
    BlockModel *TrySpawnBlock(TileModel &tile, int distance) override;

private:
    MechanicLink<IDifficultyController> perMoveDTS;
};

}
