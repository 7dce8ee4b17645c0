#pragma once

#include "Game/Tuning/TunedPlayer.h"

// Adds blocks to the refill of the board, beyond a level's own.
namespace Tarrowby {

class GenericBlockerSpawnerConfig;

// Adds the configuration's blocks to the board's refill, from level minLevel on. The blocks and minLevel are read only
// when the game starts.
class GenericBlockerSpawnerTuningAdapter final : public MatchGame::AbstractLevelTuningAdapter {
public:
    GenericBlockerSpawnerTuningAdapter();

    bool Enabled() const override;
    std::shared_ptr<MatchGame::TuningData> Apply(int32_t levelId) override;

private:
    const GenericBlockerSpawnerConfig *config;
    int32_t minLevel = 0;
    std::vector<MatchGame::SpawnData> spawnData;
};
using GenericBlockerSpawnerTuningAdapterDefinition = TuningAdapterDefinitionOf<GenericBlockerSpawnerTuningAdapter>;

// Adds the blocks of the live events while one of them runs, else those of the configuration.
class GlobalBlockInjectorTuningAdapter final : public MatchGame::AbstractLevelTuningAdapter {
public:
    // The argument may be null.
    explicit GlobalBlockInjectorTuningAdapter(std::unique_ptr<ILevelTuningAdapter> genericBlockerSpawner)
        : genericBlockerSpawner(std::move(genericBlockerSpawner)) {}

    // Lets the events' blocks come more often than the board's weightCap allows. Set by a debug screen.
    bool DISABLE_CAPPING = false;

    std::shared_ptr<MatchGame::TuningData> Apply(int32_t levelId) override;

private:
    TunedPlayer player;
    std::unique_ptr<ILevelTuningAdapter> genericBlockerSpawner;
};

class GlobalBlockInjectorTuningAdapterDefinition final : public MatchGame::LevelTuningAdapterDefinition {
public:
    Ref<GenericBlockerSpawnerTuningAdapterDefinition> genericBlockSpawner;

    std::unique_ptr<MatchGame::ILevelTuningAdapter> CreateAdapter() const override;
    static void Describe(TypeDescription<GlobalBlockInjectorTuningAdapterDefinition> type);
};

}
