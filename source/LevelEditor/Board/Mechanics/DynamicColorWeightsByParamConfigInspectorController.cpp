#include "LevelEditor/Board/Mechanics/DynamicColorWeightsByParamConfigInspectorController.h"

#include "LevelEditor/Workbench/Sequences.h"

namespace LevelEditor {

using Self = DynamicColorWeightsByParamConfigInspectorController;
using ParamType = MatchGame::DynamicColorWeightsByParamConfigDefinition::ParamType;
static constexpr std::string_view colorWeightTooltips = "MechConfigDCWByParam";

void Self::OnCreated() {
    RecordListInspectorController::OnCreated();
    miscDataList->OnDataChanged.Add({this, &Self::OnMiscDataChanged});
    List &view = *mainListView;
    view.CreateItemInstDelegate = [] { return ElementOf({}); };
    view.InitializeItemListViewDelegate = [this](const Element &element, ListViewGenericData &fields) {
        InitializeParamDataListView(RecordIn(element), fields);
    };
    view.ItemDataChanged = [this](const Element &element, ListViewGenericData &fields, int index) {
        if (index >= 0)
            OnItemDataChanged(RecordIn(element), fields);
    };
}

void Self::SetDataSource() {
    RecordListInspectorController::SetDataSource();
    ConfigFields fields(boardInspectorConfig.Get(), colorWeightTooltips);
    fields.Add(FIELD_ENABLED, assetCopy->enabled);
    fields.AddChoice(FIELD_PARAM_TYPE, std::string(NameOf(assetCopy->type)),
                     Norvex::ChoicesOf(Norvex::NamesOf(EnumType::Of<ParamType>())));
    fields.Show(*miscDataList);
}

void Self::OnMiscDataChanged() {
    TakeOver(*miscDataList, FIELD_ENABLED, assetCopy->enabled);
    if (const std::string *const type = ValueIn<std::string>(*miscDataList, FIELD_PARAM_TYPE))
        assetCopy->type = PexlarUtils::ToEnum<ParamType>(*type);
    OnDataChanged();
}

void Self::InitializeParamDataListView(const Record &record, ListViewGenericData &fields) const {
    ConfigFields rows(boardInspectorConfig.Get(), colorWeightTooltips);
    rows.Add(FIELD_PARAM, record.param);
    rows.Add(FIELD_COLOR_WEIGHTS, record, {.PreferredHeight = 200});
    rows.Show(fields);
}

void Self::OnItemDataChanged(Record &record, const ListViewGenericData &fields) {
    bool hasChanged = TakeOver(fields, FIELD_PARAM, record.param);
    const Record *const edited = ValueIn<Record>(fields, FIELD_COLOR_WEIGHTS);
    if (edited && edited->colorWeights != record.colorWeights) {
        record.colorWeights = edited->colorWeights;
        hasChanged = true;
    }
    if (hasChanged)
        OnDataChanged();
}

void Self::Describe(TypeDescription<Self> type) {
    type.Base<AbstractInspectorController>().Fields<&Self::mainListView, &Self::miscDataList>();
}
DESCRIBED_TYPE(DynamicColorWeightsByParamConfigInspectorController,
               "LevelEditor.DynamicColorWeightsByParamConfigInspectorController")

}
