#pragma once

#include "Game/Tuning/TunedPlayer.h"

// Which blocks come in with the pieces, beyond a level's own.
namespace Tarrowby {

class GenericBlockerSpawnerConfig;

// The configuration's, from a certain level on. The blocks and that level are those of the game's start.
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

// Those of the live events while one of them runs, else the configuration's.
class GlobalBlockInjectorTuningAdapter final : public MatchGame::AbstractLevelTuningAdapter {
public:
    // It may be none.
    explicit GlobalBlockInjectorTuningAdapter(std::unique_ptr<ILevelTuningAdapter> genericBlockerSpawner)
        : genericBlockerSpawner(std::move(genericBlockerSpawner)) {}

    // For a debug screen.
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
