#pragma once

#include "MatchGame/Mechanics/Difficulty/Cascades/CascadesGenerator.h"
#include "MatchGame/Mechanics/Difficulty/Cascades/CascadesGeneratorV2.h"
#include "MatchGame/Mechanics/Difficulty/InjectedBlocks.h"

#include <map>

namespace MatchGame {

struct CascadeInjection {
    // The blocks to create for each entry of the generator's lists of spawns.
    std::shared_ptr<const std::map<const SpawnData *, InjectedBlocks>> factories;
    AbstractCascadesGenerator::Spawns current;
    int32_t remainingSpawnBlocks = 0;
};

// After the cascades generator has acted, spawns the blocks that the level's tuning lists for this. Must be listed
// twice: in the turn's mechanics, after the generator, and in those of the board's spawnOverrideMechanicDefinition.
class AbstractCascadesBlockInjector : public MechanicOf<MechanicSettings, CascadeInjection> {
public:
    void Initialize() override;
    bool Apply(Queue &queue) override;
    BlockModel *TrySpawnBlock(TileModel &tile, int distance) override;

protected:
    AbstractCascadesBlockInjector(const MechanicSettings &settings, int32_t TuningCooldowns::*counter)
        : MechanicOf(settings), cooldown(counter) {}

    // Null if the board has none.
    virtual const AbstractCascadesGenerator *Generator() const = 0;

private:
    LevelCooldown cooldown;
};

template <typename CascadesSource, int32_t TuningCooldowns::*counter>
class CascadesBlockInjectorOf final : public AbstractCascadesBlockInjector {
public:
    explicit CascadesBlockInjectorOf(const MechanicSettings &settings)
        : AbstractCascadesBlockInjector(settings, counter) {}

private:
    const AbstractCascadesGenerator *Generator() const override { return cascadesGenerator.In(*simulator); }

    MechanicLink<CascadesSource> cascadesGenerator;
};

using CascadesBlockInjector = CascadesBlockInjectorOf<CascadesGenerator, &TuningCooldowns::cascadeBlocks>;
using CascadesBlockInjectorV2 = CascadesBlockInjectorOf<CascadesGeneratorV2, &TuningCooldowns::cascadeBlocksV2>;

}
