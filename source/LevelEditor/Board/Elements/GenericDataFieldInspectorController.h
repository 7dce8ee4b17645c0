#pragma once

#include "LevelEditor/Board/AbstractBoardElementInspectorController.h"
#include "LevelEditor/Board/BoardElementInfo.h"
#include "LevelEditor/Fields/ListViewGenericData.h"
#include "MatchGame/Effects/GoalTargetRules.h"
#include "MatchGame/Mechanics/MechanicConfigs.h"
#include "MatchGame/Mechanics/Movers/RotateBreaker.h"

#include <set>

namespace LevelEditor {

// Edits the data fields of a block: integers that mechanics read. An index into one of the level's lists is chosen by
// name.
//
// It also shows fields that the block lacks, if the configuration lists them for this kind of block. The block gets
// such a field when the user changes its value.
class GenericDataFieldInspectorController final : public AbstractBoardElementInspectorController {
public:
    using DataField = MatchGame::BlockDataField;
    using Key = DataField::Key;
    using DataFields = std::vector<DataField>;

    void Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                    AbstractInspectorController *parentInspector = nullptr) override;

    // Returns the fields to edit in place of the block's own; null if they are gone.
    std::function<DataFields *()> DataFieldsOverride;

    static void Describe(TypeDescription<GenericDataFieldInspectorController> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    using Fields = std::vector<ListViewGenericData::Field>;

    DataFields *DataFieldsToUse() const;
    const BlockDefInfo *Info() const;
    // The board's first own configuration of type T, or else the first shared one; null if there is none. Shows
    // severalMessage if the board has several of its own.
    template <typename T>
    Ref<T> FindConfig(std::string_view severalMessage) const;

    void CreateDataField(const DataField &field, Fields &fields, AbstractInspectorController *parentInspector);
    void AddSequences(const DataField &field, const std::string &label, Fields &fields);
    void AddGoalContainers(const DataField &field, const std::string &label, Fields &fields);
    void ShowNotification(std::string_view message, Key key);
    // Tells the user that the field has no choices, as the configuration with them is missing.
    void ShowMissing(const DataField &field, std::string_view config, std::string_view name);

    void OnListDataChanged();
    // The field's value for this text. If there is none, tells the user and returns nullopt.
    std::optional<int32_t> ValueOf(Key key, const std::string &text) const;

    Ref<ListViewGenericData> genericBlockDataListView;

    Ref<MatchGame::FactoriesConfigDefinition> factoriesConfig;
    Ref<MatchGame::RotateBreakerConfigDefinition> rotateBreakerConfig;
    Ref<MatchGame::GoalContainerConfigDefinition> goalContainerConfig;
    Ref<MatchGame::AbstractsConfig> abstractsConfig;
    // The fields for which the user has been notified already, so that this happens only once.
    std::set<Key> suppressNotifications;
};

}
