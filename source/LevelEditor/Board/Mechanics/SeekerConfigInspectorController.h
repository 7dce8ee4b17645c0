/*
 * Declares an inspector for a list of prioritised blocks, which overrides Initialize because its
 * choice of blocks can only be built from the configuration passed there.
 */
#pragma once

#include "LevelEditor/Board/Mechanics/RecordListInspectorController.h"
#include "MatchGame/Effects/GoalTargetRules.h"

namespace LevelEditor {

// Edits which blocks seekers fly to first. Each has a priority, and a range of moves in which this priority applies.
class SeekerConfigInspectorController final
    : public RecordListInspectorController<MatchGame::SeekerConfigDefinition,
                                           &MatchGame::SeekerConfigDefinition::priorityData> {
public:
    // Each name serves both to add a row and to find its value again, so the two uses must stay
    // equal.
    static constexpr std::string_view FIELD_BLOCK_DEFINITION = "Block Def";
    static constexpr std::string_view FIELD_PRIORITY = "Priority";
    static constexpr std::string_view FIELD_TURNSTART = "TurnStart";
    static constexpr std::string_view FIELD_TURNEND = "TurnEnd";
    static constexpr std::string_view FIELD_CAP = "Cap";

    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override;

    static void Describe(TypeDescription<SeekerConfigInspectorController> type);

protected:
    void OnCreated() override;

private:
    void InitializePriorityDataListView(const Record &record, ListViewGenericData &fields) const;
    void OnItemDataChanged(Record &record, const ListViewGenericData &fields);

    // Empty until Initialize has run. Callbacks of the list capture the controller and reach the
    // choices through it.
    std::optional<BlockDefinitionChoices> blockDefList;
};

}
