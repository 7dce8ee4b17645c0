#pragma once

#include "MatchGame/Mechanics/Difficulty/DifficultyInterfaces.h"
#include "MatchGame/Mechanics/Difficulty/InjectedBlocks.h"
#include "MatchGame/Mechanics/MechanicLink.h"

// Spawn overrides that now and then bring a block of the level's tuning in place of the spawner's own. Tiles can opt
// out ("disableGlobalInjection").
namespace MatchGame {

struct BlockInjectorSettings : MechanicSettings {
    // The greatest chance, in parts of the range.
    int32_t weightCap = 0;
    int32_t weightRange = 10000;
    static void Describe(TypeDescription<BlockInjectorSettings> type);
};

struct GlobalInjection {
    std::shared_ptr<const InjectedBlocks> factory;
    int32_t weight = 0;
};

// With the same chance throughout the level.
class GlobalBlockInjector final : public MechanicOf<BlockInjectorSettings, GlobalInjection> {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override;
    bool Apply(Queue &queue) override { return false; }
    BlockModel *TrySpawnBlock(TileModel &tile, int distance) override;
};

struct DTSInjection {
    const LevelStartDTSTuningData *dtsTuningData = nullptr;
    // One for each range of the tuning.
    std::shared_ptr<const std::vector<InjectedBlocks>> factories;
    const InjectedBlocks *currentFactory = nullptr;
};

// As the range says in which the difficulty controller's output lies. It also stands in the turn.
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
