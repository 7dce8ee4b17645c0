#pragma once

#include "MatchGame/Board/BlockModelFactory.h"
#include "MatchGame/Levels/AbstractsConfig.h"

// Assets with which a level configures mechanics that many boards have in common.
namespace MatchGame {

// Despite its name, this holds the gameplay modifiers that a level offers (see GameplayModifiers.h).
class AlternateShapeSetConfigDefinition : public AbstractMechanicsConfigDefinition {
public:
    bool seekerCombineEnabled = false;
    bool tappableBreakersEnabled = false;
    bool enhanceRainbows = false;
    static void Describe(TypeDescription<AlternateShapeSetConfigDefinition> type);
};

// Colour weights that change with the moves made, or with the goals collected.
class DynamicColorWeightsByParamConfigDefinition : public AbstractMechanicsConfigDefinition {
public:
    enum class ParamType : int32_t { MoveCount, GoalCount };
    struct ParamData {
        // After how many moves, or how many collected goals, these weights apply.
        int32_t param = 0;
        // Indexed by colour.
        std::vector<int32_t> colorWeights = std::vector<int32_t>(6);
        static void Describe(TypeDescription<ParamData> type);
    };
    // The weight of one colour, as the editor shows it.
    struct ParamDataField {
        static constexpr int32_t DEFAULT_WEIGHT = 10000;
        int32_t colorWeight = DEFAULT_WEIGHT;
        float colorPercent = 0;
    };

    bool enabled = false;
    ParamType type = ParamType::MoveCount;
    std::vector<ParamData> dynamicColorData;
    static void Describe(TypeDescription<DynamicColorWeightsByParamConfigDefinition> type);
};

// Further block factories, which a block names by its data field FactoryId.
class FactoriesConfigDefinition : public AbstractMechanicsConfigDefinition {
public:
    std::vector<Ref<BlockModelFactoryDefinition>> factories;
    static void Describe(TypeDescription<FactoriesConfigDefinition> type);
};

}
