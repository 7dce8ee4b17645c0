/*
 * Edits a spawner factory's maximum weight and fallback factory through a list of generic data
 * fields, and shows what share of the weight its entries leave over. Initialize builds the fields
 * and keeps the choices on offer. Changes to the list arrive in OnDataChanged, which writes them
 * straight into the model, refreshes the percentages and then calls the owner's callback.
 * OnDataChanged uses both the model and the callback, so Initialize must have set them before.
 */
#include "LevelEditor/Board/SpawnerBMFAuxDataEditor.h"

#include "Hostside/Text/Label.h"
#include "LevelEditor/Board/BMFInspectorController.h"
#include "LevelEditor/Board/Weights.h"
#include "LevelEditor/Workbench/SharedValues.h"

namespace LevelEditor {

void SpawnerBMFAuxDataEditor::OnCreated() {
    listViewGenericData->OnDataChanged.Add({this, &SpawnerBMFAuxDataEditor::OnDataChanged});
}

void SpawnerBMFAuxDataEditor::Initialize(BMFInspectorController *parentInspector,
                                         const MatchGame::BlockModelFactoryDefinition &definition, Spawner *model,
                                         Action changed) {
    bmfAsset = model;
    dirtyAction = std::move(changed);
    if (!model)
        return;
    BoardEditingUtil::Fields fields;
    const auto &[maxWeight, fallback] =
        std::tie(model->prototype.maxWeight, model->prototype.fallbackFactoryDefinition);
    constexpr std::string_view tooltipSection = "TileDataField";
    const PexlarConfigBoardInspector *const config = PexlarConfigBoardInspector::Current();
    fields.push_back(std::make_shared<Norvex::GenericDataField<int32_t>>(
        maxWeight, std::string(FIELD_MAX_WEIGHT),
        Norvex::GenericDataFieldOptions{
            .Editable = false,
            .ToolTip = config ? config->GetTooltip(tooltipSection, FIELD_MAX_WEIGHT).value_or("") : ""}));
    // The returned choices are kept, because OnDataChanged gets just the text of the chosen one
    // and has to find the factory for it.
    availableSpawners = BoardEditingUtil::AddSpawnerGenericDataField<BoardEditingUtil::SpawnersByName>(
        &definition, fields, fallback ? fallback->Name() : "",
        {.label = std::string(FIELD_SPAWNER_FACTORY),
         .tooltipSection = std::string(tooltipSection),
         .dialogParent = GetTransform(),
         .parentInspector = parentInspector,
         .prefix = BoardEditingUtil::GetBoardPrefix(&definition),
         .blackList = parentInspector->NamesNotOffered()});
    listViewGenericData->SetDataSource(std::make_shared<ListViewGenericData::Items>(std::move(fields)));
    UpdateWeightPctText();
}

// With a maxWeight of 200 and a total of 150, rest is 50 and PercentText gets 50 of 200, a
// quarter. If the total reaches or exceeds maxWeight, it gets 0 as the whole instead. Without
// totals the labels keep their text.
void SpawnerBMFAuxDataEditor::UpdateWeightPctText() {
    const std::optional<Weights::Totals> totals = Weights::TotalsOf(bmfAsset.Get());
    if (!totals)
        return;
    const auto show = [&](Label &label, int64_t total) {
        const int64_t rest = totals->maxWeight - total;
        label.SetText(Weights::PercentText(float(rest), rest > 0 ? float(totals->maxWeight) : 0, 1));
    };
    show(*weightPctText, totals->weight);
    show(*dynamicWeightPctText, totals->dynamicWeight);
}

void SpawnerBMFAuxDataEditor::OnDataChanged() {
    // A field is recognised by its value type and label together. Both must match what Initialize
    // has created, or the edit is passed over silently.
    for (const auto &field : *listViewGenericData->DataSource()) {
        const auto *const text = dynamic_cast<const Norvex::GenericDataField<std::string> *>(field.get());
        const auto *const number = dynamic_cast<const Norvex::GenericDataField<int32_t> *>(field.get());
        if (number && field->Label() == FIELD_MAX_WEIGHT)
            bmfAsset->prototype.maxWeight = number->Value;
        if (!text || field->Label() != FIELD_SPAWNER_FACTORY)
            continue;
        // The fallback factory changes only if the text is one of the choices.
        const auto chosen = availableSpawners.find(text->Value);
        if (chosen != availableSpawners.end())
            bmfAsset->prototype.fallbackFactoryDefinition = chosen->second;
        else if (text->Value == PexlarUtils::NULL_COMBO_SELECTION)
            bmfAsset->prototype.fallbackFactoryDefinition = nullptr;
    }
    // Follows the loop, since the percentages depend on the maxWeight just written. The callback
    // runs last and so finds the model finished.
    UpdateWeightPctText();
    dirtyAction();
}

void SpawnerBMFAuxDataEditor::Describe(TypeDescription<SpawnerBMFAuxDataEditor> type) {
    using Self = SpawnerBMFAuxDataEditor;
    type.Base<Component>().Fields<&Self::listViewGenericData, &Self::weightPctText, &Self::dynamicWeightPctText>();
}
DESCRIBED_TYPE(SpawnerBMFAuxDataEditor, "LevelEditor.SpawnerBMFAuxDataEditor")

}
