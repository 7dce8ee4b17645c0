/*
 * Declares the inspector that edits a record list of possible blocks, with one tab for the block
 * and two for goals. The click handlers for the two goal tabs forward to shared methods, which get
 * a GoalPage to tell them what to work on.
 */
#pragma once

#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Board/BoardPalette.h"
#include "LevelEditor/Board/Mechanics/RecordListInspectorController.h"

namespace LevelEditor {

class ListViewBlockGoal;

// Edits what a placeholder may become when levels are generated: a list of blocks, each with the goals that come with
// it.
class AbstractsBlockDefinitionInspector final
    : public RecordListInspectorController<MatchGame::AbstractsBlockerDefinition,
                                           &MatchGame::AbstractsBlockerDefinition::possibleBlockInfo> {
public:
    // OnTabSelect casts the tab's index to this type, so the order here has to be that of the tabs
    // in the view.
    enum class TabData : int32_t { Block, AddGoal, RequiredGoal };
    using BlockManagementSettings = BoardPalette::BlockManagementSettings;

    // The placeholder takes the entry's index: index 2 gives "Possible Block Info_2".
    static constexpr std::string_view ENTRY_NAME = "Possible Block Info_{0}";
    static constexpr std::string_view FIELD_DIMENSION = "Dimension";

    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override;

    void OnTabSelect(int32_t tab);
    void OnAddGoalToAddClicked() { AddGoal(addGoals); }
    void OnDeleteGoalToAddClicked() { DeleteGoal(addGoals); }
    void OnAddRequiredGoalClicked() { AddGoal(requiredGoals); }
    void OnDeleteRequiredGoalClicked() { DeleteGoal(requiredGoals); }

    static void Describe(TypeDescription<AbstractsBlockDefinitionInspector> type);

protected:
    void OnCreated() override;
    void SetDataSource() override;

private:
    using Self = AbstractsBlockDefinitionInspector;
    // A tab page with goals: its list, and the goals that it shows.
    struct GoalPage {
        // Member pointers, not references, so one constant pair serves every inspector. They are
        // applied to this and to the selected record.
        Ref<ListViewBlockGoal> Self::*list;
        std::vector<MatchGame::BlockGoal> Record::*goals;
    };
    static const GoalPage addGoals;
    static const GoalPage requiredGoals;

    // Null until an entry is shown and again after SetDataSource, so callers have to check it. The
    // pointer doesn't own the record.
    Record *Selected() const { return abstractsBlockInfoToEdit.get(); }
    void ShowBlockChoices();
    Sprite *GetBlockIcon(const Record &entry) const;

    void SetBlockDataSource();
    void OnBlockDefinitionChanged(int index);
    void OnModifierDefinitionChanged(int index);
    void OnModifierDeselected(int index);
    void ShowModifierLooks();
    void OnBlockDataUpdate(GridCellInfo &cell, BlockDataUpdateEvent::DirectEditModeState state);
    void SyncBlockDataSourceToAsset();

    void ShowGoals(const GoalPage &page);
    void AddGoal(const GoalPage &page);
    void DeleteGoal(const GoalPage &page);
    void SyncGoals(const GoalPage &page);

    Ref<ListViewGenericData> miscDataList;
    Ref<Norvex::DesktopTabs> tabs;
    BlockManagementSettings blockMgrSettings;
    Ref<ListViewBlockGoal> addBlockGoalListView;
    Ref<ListViewBlockGoal> requiredBlockGoalListView;

    // Shared with the element in the list, so writing to it changes the listed record.
    std::shared_ptr<Record> abstractsBlockInfoToEdit;
    // True while SetBlockDataSource runs. The selection handlers and OnBlockDataUpdate read it to
    // keep the display of an entry from changing its data.
    bool settingBlockDataSource = false;
    // Holds the working copy of the block that the pickers and variant inspectors share.
    // SyncBlockDataSourceToAsset copies it to the record.
    GridCellInfo objPickerCellInfo;
};

}
