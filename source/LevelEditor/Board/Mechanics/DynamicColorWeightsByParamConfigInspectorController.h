/*
 * Declares an inspector with two lists: the record list inherited from the base class, and a
 * second one for the switch and the parameter type, of which the configuration has just one each.
 */
#pragma once

#include "LevelEditor/Board/Mechanics/RecordListInspectorController.h"

namespace LevelEditor {

// Edits how often each colour comes, depending on the moves made or the goals collected.
class DynamicColorWeightsByParamConfigInspectorController final
    : public RecordListInspectorController<MatchGame::DynamicColorWeightsByParamConfigDefinition,
                                           &MatchGame::DynamicColorWeightsByParamConfigDefinition::dynamicColorData> {
public:
    // Fields are added under these labels and read back by them, so both sides must use the same
    // constant.
    static constexpr std::string_view FIELD_ENABLED = "Enabled";
    static constexpr std::string_view FIELD_PARAM_TYPE = "Param Type";
    static constexpr std::string_view FIELD_PARAM = "Param";
    static constexpr std::string_view FIELD_COLOR_WEIGHTS = "Color Weights";

    static void Describe(TypeDescription<DynamicColorWeightsByParamConfigInspectorController> type);

protected:
    void OnCreated() override;
    void SetDataSource() override;

private:
    // Only fills the rows; changes to the record are made in OnItemDataChanged.
    void InitializeParamDataListView(const Record &record, ListViewGenericData &fields) const;
    void OnItemDataChanged(Record &record, const ListViewGenericData &fields);
    void OnMiscDataChanged();

    // The fields that concern all records.
    Ref<ListViewGenericData> miscDataList;
};

}
