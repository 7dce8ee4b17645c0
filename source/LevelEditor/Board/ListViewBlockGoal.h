#pragma once

#include "Engine/UI/Desktop/ListViewCustom.h"
#include "LevelEditor/Board/BlockDetectorLists.h"

namespace Hostside {
class Image;
class TextField;
class Toggle;
}

namespace MatchGame {
class BlockGoal;
}

namespace Norvex {
class ComboBox;
}

namespace LevelEditor {

using BlockGoalItem = std::shared_ptr<MatchGame::BlockGoal>;

struct BlockGoalUI {
    Ref<Image> blockIcon;
    Ref<Norvex::ComboBox> blockDetectorCombo;
    Ref<TextField> quantityInput;
    Ref<Toggle> breakAllToggle;

    static void Describe(TypeDescription<BlockGoalUI> type);
};

// A row for one goal: what is collected, and how much of it. The row changes its goal in place, and raises
// OnDataChanged.
class ListViewBlockGoalComponent final : public Norvex::ListViewItem<BlockGoalItem> {
public:
    static const std::shared_ptr<Norvex::IconList> &BLOCK_DATA_PRIMARY_SRC() { return BlockDetectorLists::Get(true); }
    static const std::shared_ptr<Norvex::IconList> &BLOCK_DATA_SECONDARY_SRC() {
        return BlockDetectorLists::Get(false);
    }
    static MatchGame::BlockDetector *FindBlockDetector(std::string_view name, bool isPrimary) {
        return BlockDetectorLists::Find(name, isPrimary);
    }
    static void ResetStatics() { BlockDetectorLists::Reset(); }

    // Passes the row's index.
    Signal<ListViewBlockGoalComponent, int32_t> OnDataChanged;

    void SetData(const BlockGoalItem &goal) override;
    std::vector<RectTransform *> ObjectsToResize() const override;

    void ChangeBlockDetector(int index, const std::shared_ptr<Norvex::IconListItem> &chosen);
    void ChangeQuantity(const std::string &text);
    void ChangeBreakAll(bool collectsAll);
    // A negative index stands for this row.
    void InvokeDataChangedEvent(int32_t index = -1);

    // Fills the combo box only when it opens, since the pictures of the choices take a while.
    void SetBlockDetectorDataSource();
    // Shows the goal in the combo box, by its name if it isn't among the choices.
    void SetCurrentBlock(Norvex::ComboBox &combo);
    void UpdateBlockView();

    static void Describe(TypeDescription<ListViewBlockGoalComponent> type);

protected:
    void OnCreated() override;

private:
    BlockGoalUI DataUI;
};

// An ordered list of goals, such as those of a level.
class ListViewBlockGoal final : public Norvex::ListViewCustom<ListViewBlockGoalComponent, BlockGoalItem> {
public:
    // Raised when a goal has changed or moved.
    using BlockDataChangedEvent = Signal<ListViewBlockGoal, int32_t>;
    BlockDataChangedEvent OnDataChanged;

    static void Describe(TypeDescription<ListViewBlockGoal> type);

protected:
    void AddCallback(ListViewBlockGoalComponent &row) override;
    void RemoveCallback(ListViewBlockGoalComponent &row) override;

private:
    void OnRowChanged(int32_t index) { OnDataChanged.Raise(index); }
};

class ListViewBlockGoalDragSupport final
    : public Norvex::ListViewCustomDragSupport<ListViewBlockGoalComponent, BlockGoalItem> {
public:
    void Dropped(bool isSuccess, int dropIndex) override;

    static void Describe(TypeDescription<ListViewBlockGoalDragSupport> type);
};

class ListViewBlockGoalDropSupport final : public Norvex::RowDropSupport {
public:
    static void Describe(TypeDescription<ListViewBlockGoalDropSupport> type);
};

}
