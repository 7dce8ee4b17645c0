#pragma once

#include "MatchGame/Mechanics/Difficulty/Cascades/CascadePlanter.h"
#include "MatchGame/Mechanics/Difficulty/DifficultyInterfaces.h"
#include "MatchGame/Mechanics/Difficulty/LevelCooldown.h"
#include "MatchGame/Mechanics/MechanicLink.h"

namespace MatchGame {

struct CascadesGeneratorSettingsBase : MechanicSettings {
    Ref<MatchShapesDefinition> matchShapes;
    // Chooses other shapes for some boards.
    Ref<ShapeSetSelector> shapeSetSelector;
    static void Describe(TypeDescription<CascadesGeneratorSettingsBase> type);
};

struct CascadeHelp {
    const MatchShapesDefinition *shapes = nullptr;
    // Only where the server's difficulty decides about cascades.
    const LevelStartDTSTuningData *dtsTuningData = nullptr;
    const std::vector<int32_t> *desperateBuyCascades = nullptr;
    int32_t totalGoals = 1;
    // The moves left when help was last considered, and at the last step.
    int32_t processedMove = -1;
    int32_t lastMovesCount = 0;
    bool isDesperateBuy = false;
    size_t desperateBuyIndex = 0;
    bool cascadeAfterIGBs = false;
    bool doIgbCascade = false;

    bool didCascade = false;
    bool justCascaded = false;
    int32_t cascadedIndex = 0;
    int32_t activations = 0;
    int32_t inducedCascades = 0;
};

// Helps a player who is behind: some of the blocks that the refill brings get the colours with which they match by
// themselves. It stands directly after the refill, and at the start of the level. Its two kinds differ in how they tell
// that the player is behind; the server's difficulty and bought moves come before that in both.
class AbstractCascadesGenerator : public MechanicOf<CascadesGeneratorSettingsBase, CascadeHelp>,
                                  public Mechanic::IBoosterObserver {
public:
    static constexpr int32_t DEFAULT_MOVES_REMAINING = 1;
    static constexpr int32_t DEFAULT_MAX_CASCADING_PIECES = 4;

    // The blocks that a point brings along, one after another.
    struct Spawns {
        std::span<const SpawnData> spawnBlocks;
        int32_t maxSpawnBlocks = 0;
    };

    const MatchShapesDefinition *MatchShapes() const { return state.shapes; }
    bool UsingDTS() const { return state.dtsTuningData != nullptr; }
    // A block has been recoloured in this level.
    bool DidCascade() const { return state.didCascade; }
    // A point has activated in this step; the index is that of the last one.
    bool JustCascaded() const { return state.justCascaded; }
    int32_t CascadedIndex() const { return state.cascadedIndex; }
    int32_t CascadeGeneratorActivationNum() const { return state.activations; }
    // Cascades planted and matches spoilt.
    int32_t InducedCascadeNum() const { return state.inducedCascades; }

    // For the injectors: those of the point at CascadedIndex, and of all points that may activate.
    virtual Spawns CascadedSpawns() const = 0;
    virtual std::vector<Spawns> AllSpawns() const = 0;
    // None without a record of its kind.
    virtual std::optional<int32_t> SpawnBlockCooldown() const = 0;

    void OnBooster(Queue &queue, BoosterContext &context) override;
    // Any moves that are added count as bought, without this call.
    void OnDesperateBuy();

protected:
    AbstractCascadesGenerator(const CascadesGeneratorSettingsBase &settings, int32_t TuningCooldowns::*boosterCounter)
        : MechanicOf(settings), boosterCooldown(boosterCounter) {}

    CascadeHelp &Help() { return state; }
    const CascadeHelp &Help() const { return state; }
    const MatchShapesDefinition *SelectShapes(const Ref<MatchShapesDefinition> &shapes,
                                              const Ref<ShapeSetSelector> &selector) const;
    void StartLevel(const std::vector<int32_t> *desperateBuyCascades);
    void WatchMoves();
    bool IsGameOver() const { return simulator->GetBoolData(Simulator::DataKey::GameOver); }
    int32_t MovesPct() const;
    int32_t GoalsPct(int32_t goalsLeft) const;
    // How many cascades the server's difficulty or bought moves ask for in this move. None where the points decide.
    std::optional<int32_t> TakeDemandedCascades();
    int32_t ApplyPid() const;
    void CountInducedCascade();

    LevelCooldown boosterCooldown;
    CascadePlanter planter;

private:
    MechanicLink<IDifficultyController> perMoveDTS;
};

}
