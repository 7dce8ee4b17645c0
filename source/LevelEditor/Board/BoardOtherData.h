#pragma once

#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Board/BoardEditorPart.h"

namespace Hostside {
class Label;
class Toggle;
}

namespace LevelEditor {

class AbstractInspectorController;
class ListViewGenericData;

// Edits what belongs to the whole level: where its colours come from, and its own fields.
class BoardOtherData final : public BoardEditorPart {
public:
    static constexpr std::string_view FIELD_SPAWNER_FACTORY = "Default Color Factory";

    void Begin() override;
    void SetOtherDataListViewDataSource();
    void OnOtherDataChanged();
    void RefreshRuntimeColorPanel(const MatchGame::BoardStateDefinition &state);
    void OnRCWEnableToggle(bool active);

    void ShowLevelFields();
    // The inspector for the level's own fields; null if the workbench has no inspector for plain assets.
    AbstractInspectorController *LevelInspector() const { return levelInspector.Get(); }

    static void Describe(TypeDescription<BoardOtherData> type);

private:
    Ref<ListViewGenericData> otherDataListView;
    Ref<Label> colorRatioInfoText;
    Ref<Label> colorPrioritiesText;
    Ref<Toggle> rcwEnabledToggle;
    // Parent of the inspector for the level's own fields.
    Ref<Transform> levelFields;
    Ref<AbstractInspectorController> levelInspector;
    // The spawners that the level's colours can come from.
    BoardEditingUtil::SpawnersByName availableSpawners;
};

}
