#pragma once

#include "Engine/UI/Desktop/GenericAbstractDataEditor.h"
#include "LevelEditor/Board/AbstractBoardElementInspectorController.h"
#include "LevelEditor/Board/ListViewDynamicBlockWeightData.h"

namespace Norvex {
class ComboBox;
struct IconListItem;
}

namespace LevelEditor {

class BlockDataVariantInspectorController;
class PexlarConfigBoardInspector;

// Edits a field that holds a MatchGame::BlockData. The field's option HostsideAsset is the asset that contains the
// block, such as a mechanic's configuration.
class GenericDataBlockDataEditor final : public Norvex::GenericAbstractDataEditor {
public:
    void Initialize(const std::shared_ptr<Norvex::AbstractGenericDataField> &data, Action dataChangedEvent) override;

    void SetBlockDefDataSource();
    // Selects the field's block in the combo box, or shows just its name if the box doesn't list it.
    void SetCurrentComboBlock();
    void ChangeBlockDef(int32_t listIdx, const std::shared_ptr<Norvex::IconListItem> &desc);
    void OnBlockDataUpdate(GridCellInfo &gridCellInfo, BlockDataUpdateEvent::DirectEditModeState editModeState);

    static void Describe(TypeDescription<GenericDataBlockDataEditor> type);

protected:
    void OnCreated() override;

private:
    using BlockField = Norvex::GenericDataField<MatchGame::BlockData>;

    void ShowVariants();

    Ref<Norvex::ComboBox> blockDefinitionCombo;
    Ref<BlockDataVariantInspectorController> blockDataVariantInspector;
    GridCellInfo selectionInfo;
    Ref<PexlarConfigBoardInspector> boardInspectorConfig;
    // Set while the inspector is being set up.
    bool disableBlockDataUpdate = false;
    std::shared_ptr<BlockField> typedDataField;
};

// Edits the weights in a field of DynamicColorWeightsByParamConfigDefinition::ParamData, with a row for each colour.
class GenericDataDynamicColorWeightsEditor final : public Norvex::GenericAbstractDataEditor {
public:
    void Initialize(const std::shared_ptr<Norvex::AbstractGenericDataField> &data, Action dataChangedEvent) override;

    void InitializeColorWeights();
    void OnBlockDataChanged(int32_t index, int32_t weight);

    static void Describe(TypeDescription<GenericDataDynamicColorWeightsEditor> type);

protected:
    void OnCreated() override;

private:
    using ParamData = MatchGame::DynamicColorWeightsByParamConfigDefinition::ParamData;

    Ref<ListViewDynamicBlockWeightData> listView;
    std::shared_ptr<Norvex::GenericDataField<ParamData>> typedDataField;
};

}
