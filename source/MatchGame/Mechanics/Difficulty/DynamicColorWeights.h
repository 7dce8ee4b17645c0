#pragma once

#include "MatchGame/Board/RandomBlockModelFactory.h"
#include "MatchGame/Mechanics/Difficulty/DifficultyInterfaces.h"
#include "MatchGame/Mechanics/MechanicConfigs.h"
#include "MatchGame/Mechanics/MechanicLink.h"
#include "MatchGame/Simulator/MechanicTuningData.h"

namespace MatchGame {

struct DynamicColorWeightsSettings : MechanicSettings {
    // A goal whose count is left out when the player's progress is measured. With useMechanicProgressIndex, the
    // progress of the mechanic counts instead.
    struct BreakGoalOverride {
        Ref<BlockDetector> blockDetector;
        Ref<MechanicDefinition> mechanic;
        bool useMechanicProgressIndex = false;
        static void Describe(TypeDescription<BreakGoalOverride> type);
    };

    // Colours from this index on keep their weights.
    int32_t maxColors = 0;
    std::vector<BreakGoalOverride> breakGoalOverrides;
    static void Describe(TypeDescription<DynamicColorWeightsSettings> type);
};

struct DynamicColorWeightsState {
    const LevelStartDTSTuningData *dtsTuningData = nullptr;
    const DynamicColorWeightsTuningData *tuningData = nullptr;
    // Null if the level has no table, or doesn't use it.
    const DynamicColorWeightsByParamConfigDefinition *dcwByParamConfig = nullptr;
    int32_t currentDCWByParamIndex = -1;
    int32_t totalGoals = 0;
    // The weights that were last set, by colour.
    std::span<const int32_t> baseColorWeights;
    int32_t dynamicRatio = 0;
    bool usingDTS = false;
    bool usingPlayerRatio = false;
};

// Sets how often each colour appears, by the server's difficulty or the level's own table for the moves made or the
// goals collected. Without either, each colour's weight moves towards its dynamicWeight, by a percentage that depends
// on the player. Must be among the mechanics for the level's start and among those for the turn.
class DynamicColorWeights final : public MechanicOf<DynamicColorWeightsSettings, DynamicColorWeightsState> {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override;
    void Finalize(Queue &queue) override;
    bool Apply(Queue &queue) override;
    std::string TuningDetails() const override;

private:
    using ParamType = DynamicColorWeightsByParamConfigDefinition::ParamType;
    // `remaining` is how much the goals still need. Those in breakGoalOverrides are left out: their mechanics tell how
    // far the player has got, which is `extra`.
    struct GoalProgress {
        int32_t remaining = 0;
        int32_t extra = 0;
    };

    // Null if the board's colours aren't drawn by weight.
    RandomBlockModelFactory *ColorFactory() const;
    GoalProgress MeasureGoals() const;
    // Returns -1 if no row applies.
    int32_t ChooseParamRow() const;
    // Set the colour weights by the level's own table, and by the server's difficulty. Both return whether they have
    // changed any.
    bool ApplyDCWByParam();
    bool ApplyDTS();
    void UpdateColorWeights(std::span<const int32_t> weights);
    int32_t BaseWeightOf(const RandomBlockModelFactory::Entry &entry) const;
    void ReinitializeColorFactory() { ColorFactory()->Reinitialize(state.dynamicRatio); }

    MechanicLink<IDifficultyController> perMoveDTS;
};

}
