/*
 * Feeds a color weights configuration into two field lists and takes the edits back. Edits to the
 * enabled switch and the parameter type go straight into assetCopy, while edits to a record first
 * change the list's own copy, which SyncDataSourceToModel of the base class copies over. Both
 * paths end in OnDataChanged.
 */
#include "LevelEditor/Board/Mechanics/DynamicColorWeightsByParamConfigInspectorController.h"

#include "LevelEditor/Workbench/Sequences.h"

namespace LevelEditor {

using ColorWeightsInspector = DynamicColorWeightsByParamConfigInspectorController;
using ParamType = MatchGame::DynamicColorWeightsByParamConfigDefinition::ParamType;
static constexpr std::string_view colorWeightTooltips = "MechConfigDCWByParam";

void ColorWeightsInspector::OnCreated() {
    RecordListInspectorController::OnCreated();
    miscDataList->OnDataChanged.Add({this, &ColorWeightsInspector::OnMiscDataChanged});
    List &view = *mainListView;
    // The {} becomes a default Record, so an added entry starts with that type's default values.
    view.CreateItemInstDelegate = [] { return ElementOf({}); };
    ListedRecords::Edit(view, *this, &ColorWeightsInspector::InitializeParamDataListView,
                        &ColorWeightsInspector::OnItemDataChanged);
}

void ColorWeightsInspector::SetDataSource() {
    RecordListInspectorController::SetDataSource();
    ConfigFields fields(boardInspectorConfig.Get(), colorWeightTooltips);
    fields.Add(FIELD_ENABLED, assetCopy->enabled);
    // The enum travels as its name: NameOf writes it here, and OnMiscDataChanged turns the chosen
    // name back with ToEnum.
    fields.AddChoice(FIELD_PARAM_TYPE, std::string(NameOf(assetCopy->type)),
                     Norvex::ChoicesOf(Norvex::NamesOf(EnumType::Of<ParamType>())));
    fields.Show(*miscDataList);
}

void ColorWeightsInspector::OnMiscDataChanged() {
    TakeOver(*miscDataList, FIELD_ENABLED, assetCopy->enabled);
    // Without a string under this label the type stays as it was.
    if (const std::string *const type = ValueIn<std::string>(*miscDataList, FIELD_PARAM_TYPE))
        assetCopy->type = PexlarUtils::ToEnum<ParamType>(*type);
    OnDataChanged();
}

void ColorWeightsInspector::InitializeParamDataListView(const Record &record, ListViewGenericData &fields) const {
    ConfigFields rows(boardInspectorConfig.Get(), colorWeightTooltips);
    rows.Add(FIELD_PARAM, record.param);
    // The field gets the whole record, so OnItemDataChanged must read a Record back, not just the
    // weights.
    rows.Add(FIELD_COLOR_WEIGHTS, record, {.PreferredHeight = 200});
    rows.Show(fields);
}

void ColorWeightsInspector::OnItemDataChanged(Record &record, const ListViewGenericData &fields) {
    bool hasChanged = TakeOver(fields, FIELD_PARAM, record.param);
    const Record *const edited = ValueIn<Record>(fields, FIELD_COLOR_WEIGHTS);
    // Only the weights are taken from the edited record, as its param may be older than the one
    // taken over above.
    if (edited && edited->colorWeights != record.colorWeights) {
        record.colorWeights = edited->colorWeights;
        hasChanged = true;
    }
    if (hasChanged)
        OnDataChanged();
}

void ColorWeightsInspector::Describe(TypeDescription<ColorWeightsInspector> type) {
    type.Base<AbstractInspectorController>()
        .Fields<&ColorWeightsInspector::mainListView, &ColorWeightsInspector::miscDataList>();
}
DESCRIBED_TYPE(DynamicColorWeightsByParamConfigInspectorController,
               "LevelEditor.DynamicColorWeightsByParamConfigInspectorController")

}
