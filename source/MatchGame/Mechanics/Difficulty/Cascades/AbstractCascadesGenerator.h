#pragma once

#include "MatchGame/Mechanics/Difficulty/Cascades/CascadePlanter.h"
#include "MatchGame/Mechanics/Difficulty/DifficultyInterfaces.h"
#include "MatchGame/Mechanics/Difficulty/LevelCooldown.h"
#include "MatchGame/Mechanics/MechanicLink.h"

namespace MatchGame {

struct CascadesGeneratorSettingsBase : MechanicSettings {
    Ref<MatchShapesDefinition> matchShapes;
    // Replaces matchShapes if the board's modifiers or the configuration ask for other shapes.
    Ref<ShapeSetSelector> shapeSetSelector;
    static void Describe(TypeDescription<CascadesGeneratorSettingsBase> type);
};

struct CascadeHelp {
    const MatchShapesDefinition *shapes = nullptr;
    // Only set if the server's difficulty decides about cascades.
    const LevelStartDTSTuningData *dtsTuningData = nullptr;
    const std::vector<int32_t> *desperateBuyCascades = nullptr;
    int32_t totalGoals = 1;
    // How many moves were left when help was last considered, and when this mechanic last ran.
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

// Helps a player who is behind: gives some of the refill's blocks colours with which they match by themselves. Must
// come directly after the refill, and also be among the mechanics for the start of the level. The derived classes
// decide who is behind, unless the server's difficulty or bought moves already set the number of cascades.
class AbstractCascadesGenerator : public MechanicOf<CascadesGeneratorSettingsBase, CascadeHelp>,
                                  public Mechanic::IBoosterObserver {
public:
    static constexpr int32_t DEFAULT_MOVES_REMAINING = 1;
    static constexpr int32_t DEFAULT_MAX_CASCADING_PIECES = 4;

    // The blocks that spawn one after another once an activation point has been triggered.
    struct Spawns {
        std::span<const SpawnData> spawnBlocks;
        int32_t maxSpawnBlocks = 0;
    };

    const MatchShapesDefinition *MatchShapes() const { return state.shapes; }
    bool UsingDTS() const { return state.dtsTuningData != nullptr; }
    // Whether a block has been recoloured in this level.
    bool DidCascade() const { return state.didCascade; }
    // Whether this refill has triggered an activation point, and the index of the last one triggered. The level's
    // tuning lists these points: each tells when this generator is to step in.
    bool JustCascaded() const { return state.justCascaded; }
    int32_t CascadedIndex() const { return state.cascadedIndex; }
    int32_t CascadeGeneratorActivationNum() const { return state.activations; }
    // How many cascades were caused, plus how many matches were prevented.
    int32_t InducedCascadeNum() const { return state.inducedCascades; }

    // Returns the blocks to spawn for the entry of the level's tuning at CascadedIndex. AllSpawns returns those for all
    // entries, so that CascadesBlockInjector can prepare them.
    virtual Spawns CascadedSpawns() const = 0;
    virtual std::vector<Spawns> AllSpawns() const = 0;
    // Returns nullopt if the level has no tuning for this generator.
    virtual std::optional<int32_t> SpawnBlockCooldown() const = 0;

    void OnBooster(Queue &queue, BoosterContext &context) override;
    // Called when the player has bought moves. Moves that the level gains in other ways are noticed without this call.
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
    // Returns how many cascades to cause in this move, by the server's difficulty or, once the player has bought moves,
    // by desperateBuyCascades. Returns nullopt if neither applies.
    std::optional<int32_t> TakeDemandedCascades();
    int32_t ApplyPid() const;
    void CountInducedCascade();

    LevelCooldown boosterCooldown;
    CascadePlanter planter;

private:
    MechanicLink<IDifficultyController> perMoveDTS;
};

}
