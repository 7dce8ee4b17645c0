#pragma once

#include "MatchGame/Levels/BlockGoal.h"

namespace MatchGame {

// The base of the assets that configure something of a level other than its boards, such as a mechanic.
class ConfigDefinition : public NamedAsset {
public:
    static void Describe(TypeDescription<ConfigDefinition> type);
};

// The base of the assets that configure a mechanic for one board. The board's TryGetDefinitionOfType finds them.
class AbstractMechanicsConfigDefinition : public ConfigDefinition {
public:
    static void Describe(TypeDescription<AbstractMechanicsConfigDefinition> type);
};

// A block that can take an abstract blocker's place, with the goals that it adds to the level.
struct AbstractsBlockInfo {
    BlockData blockData;
    int32_t variantIndex = 0;
    std::vector<BlockGoal> goalsToAdd;
    std::vector<BlockGoal> requiredGoalsReal;
    // The id of the abstract blocker that this block can replace. Only set while levels are generated.
    int32_t abdOwnerId = 0;

    std::string ToString() const { return blockData.ToString(); }
    static void Describe(TypeDescription<AbstractsBlockInfo> type);
};

// A place in a level that different blockers can take.
class AbstractsBlockerDefinition : public ConfigDefinition {
public:
    // The search text for these assets in the editor.
    static constexpr std::string_view EDITOR_SEARCH_ABD = "t:AbstractsBlockerDefinition";

    std::string description;
    std::vector<AbstractsBlockInfo> possibleBlockInfo;
    bool dimension = false;

    // Copies the name and the possible forms, and nothing else.
    void Copy(const AbstractsBlockerDefinition &toClone);
    static void Describe(TypeDescription<AbstractsBlockerDefinition> type);
};

// The settings by which levels are generated from one with placeholders, the abstract blockers. Real blocks take their
// places.
class AbstractsConfig : public ConfigDefinition {
public:
    enum class Mirror : int32_t { Horizontal, Vertical };
    static constexpr int32_t DEGREES_90 = 90;
    static constexpr int32_t DEGREES_180 = 180;
    static constexpr int32_t DEGREES_270 = 270;

    bool generatePartialCombos = false;
    bool mirrorVertically = false;
    bool mirrorHorizontally = false;
    bool rotate90 = false;
    bool rotate180 = false;
    bool rotate270 = false;
    bool applyLiquid = false;
    std::vector<Ref<AbstractsBlockerDefinition>> abstractsBlockerDefinitions;

    // Returns null for an index outside the list.
    Ref<AbstractsBlockerDefinition> GetAbstractsBlockerDefinition(int32_t index) const;
    static void Describe(TypeDescription<AbstractsConfig> type);
};

}
