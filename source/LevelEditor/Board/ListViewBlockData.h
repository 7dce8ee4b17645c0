#pragma once

#include "Engine/UI/Desktop/IconListItem.h"
#include "Engine/UI/Desktop/ListViewCustom.h"
#include "MatchGame/Board/BlockModelFactories.h"
#include "MatchGame/Board/RandomBlockModelFactory.h"

#include <variant>

namespace Hostside {
class Image;
class Label;
class TextField;
class Toggle;
}

namespace Norvex {
class ComboBox;
}

namespace LevelEditor {

class BMFInspectorController;

// One entry of a factory, as a list edits it: a block (alone, with a weight or with an interval), or another factory.
class GenericBlockDataContainer final {
public:
    using Block = std::shared_ptr<MatchGame::BlockData>;
    using BlockWeight = std::shared_ptr<MatchGame::RandomBlockModelFactory::BlockWeight>;
    using BlockInterval = std::shared_ptr<MatchGame::IntervalBlockModelFactory::BlockInterval>;
    using Factory = Ref<MatchGame::BlockModelFactoryDefinition>;
    using Entry = std::variant<Factory, Block, BlockWeight, BlockInterval>;

    GenericBlockDataContainer(Entry entry, Factory parentFactory, Factory parentFactoryDefinition,
                              BMFInspectorController *bmfController = nullptr);

    // The entry's block; null if the entry is a factory. The data lives as long as the entry.
    Block GetBlockData() const;
    // Null if the entry is of another type.
    template <typename T>
    T GetElement() const {
        const T *const found = std::get_if<T>(&blockDataObject);
        return found ? *found : T();
    }
    void SetBlockDataObject(Entry entry) { blockDataObject = std::move(entry); }
    const Entry &Object() const { return blockDataObject; }

    // The inspector's working copy of the edited factory, with all entries as they are now.
    const Factory &ParentFactory() const { return parentFactory; }
    // The edited factory itself, not the working copy.
    const Factory &ParentFactoryDefinition() const { return parentFactoryDefinition; }
    BMFInspectorController *BmfController() const { return bmfController.Get(); }

private:
    Entry blockDataObject;
    Factory parentFactory;
    Factory parentFactoryDefinition;
    Ref<BMFInspectorController> bmfController;
};
using BlockDataEntry = std::shared_ptr<GenericBlockDataContainer>;

struct BlockDataUI {
    Ref<Toggle> enabledToggle;
    Ref<Image> blockIcon;
    Ref<Norvex::ComboBox> blockDefinitionCombo;

    virtual ~BlockDataUI() = default;
    virtual std::vector<RectTransform *> ObjectsToResize() const;
    static void Describe(TypeDescription<BlockDataUI> type);
};
struct BlockIntervalUI final : BlockDataUI {
    Ref<TextField> minIntervalInput;
    Ref<TextField> maxIntervalInput;

    std::vector<RectTransform *> ObjectsToResize() const override;
    static void Describe(TypeDescription<BlockIntervalUI> type);
};
struct BlockWeightUI final : BlockDataUI {
    Ref<TextField> weightInput;
    Ref<Label> weightPctText;
    Ref<TextField> dynamicWeightInput;
    Ref<Label> dynamicWeightPctText;

    std::vector<RectTransform *> ObjectsToResize() const override;
    static void Describe(TypeDescription<BlockWeightUI> type);
};

// The base class of the rows. Each row changes its entry in place, and raises OnDataChanged. If the entry has a block
// that the combo box doesn't offer, the row keeps it, and shows its name.
class AbstractListViewBlockDataItem : public Norvex::ListViewItem<BlockDataEntry> {
public:
    // The blocks that spawners may create, by their groups. All rows share this list, which is created at its first
    // use. Each item's data is a BoardElementInfo *.
    static const std::shared_ptr<Norvex::IconList> &BLOCK_DATA_SRC();
    static void ResetStatics();
    // Fills the combo box with the choices, unless it already has items.
    static void SetBlockDefDataSource(Norvex::ComboBox *combo);
    // Selects the block in the combo box. If it isn't among the choices, only its name is shown.
    static void ShowBlock(Norvex::ComboBox &combo, const MatchGame::BlockData *data);
    // Gives the data the chosen block definition, and clears all that belonged to the former one. Returns false if the
    // definition was already chosen.
    static bool TakeBlockDef(MatchGame::BlockData &data, const Norvex::IconListItem *chosen);

    // Passes the row's index.
    Signal<AbstractListViewBlockDataItem, int32_t> OnDataChanged;

    GenericBlockDataContainer::Block BlockDataItem() const { return Item() ? Item()->GetBlockData() : nullptr; }
    void MovedToCache() override { blockViewDirty = true; }
    virtual void UpdateBlockView(bool forceUpdate) {}
    // Called when other entries have changed.
    virtual void PostDataChangeUpdate() {}
    // A negative index stands for this row.
    void InvokeDataChangedEvent(int32_t changedIdx = -1);

    void ChangeBlockDef(int32_t listIdx, const std::shared_ptr<Norvex::IconListItem> &item);
    void ChangeBlockEnabled(bool value);

    static void Describe(TypeDescription<AbstractListViewBlockDataItem> type);

protected:
    void SetCurrentBlock(Norvex::ComboBox &combo);
    void Bind(BlockDataUI &ui);
    void ShowBlockData(BlockDataUI &ui);
    void UpdateBlockView(Image &blockIcon, bool forceUpdate);

private:
    bool blockViewDirty = true;
};

class ListViewBlockDataComponent final : public AbstractListViewBlockDataItem {
public:
    void SetData(const BlockDataEntry &container) override;
    void UpdateBlockView(bool forceUpdate) override;
    std::vector<RectTransform *> ObjectsToResize() const override { return DataUI.ObjectsToResize(); }

    static void Describe(TypeDescription<ListViewBlockDataComponent> type);

protected:
    void OnCreated() override { Bind(DataUI); }

private:
    using AbstractListViewBlockDataItem::UpdateBlockView;

    BlockDataUI DataUI;
};

// A row with a block's weight and dynamic weight, each also as a share of the total of all enabled entries.
class ListViewBlockWeightComponent final : public AbstractListViewBlockDataItem {
public:
    void SetData(const BlockDataEntry &container) override;
    void UpdateBlockView(bool forceUpdate) override;
    void PostDataChangeUpdate() override;
    std::vector<RectTransform *> ObjectsToResize() const override { return DataUI.ObjectsToResize(); }

    void ChangeWeight(const std::string &text);
    void ChangeDynamicWeight(const std::string &text);

    static void Describe(TypeDescription<ListViewBlockWeightComponent> type);

protected:
    void OnCreated() override;

private:
    using AbstractListViewBlockDataItem::UpdateBlockView;
    GenericBlockDataContainer::BlockWeight Entry() const;
    void Change(int32_t &weight, const std::string &text);
    void ShowWeights();

    BlockWeightUI DataUI;
};

class ListViewBlockIntervalComponent final : public AbstractListViewBlockDataItem {
public:
    void SetData(const BlockDataEntry &container) override;
    void UpdateBlockView(bool forceUpdate) override;
    std::vector<RectTransform *> ObjectsToResize() const override { return DataUI.ObjectsToResize(); }

    void ChangeMinInterval(const std::string &text);
    void ChangeMaxInterval(const std::string &text);

    static void Describe(TypeDescription<ListViewBlockIntervalComponent> type);

protected:
    void OnCreated() override;

private:
    using AbstractListViewBlockDataItem::UpdateBlockView;
    GenericBlockDataContainer::BlockInterval Entry() const;
    void Change(int32_t &interval, const std::string &text);
    void ShowIntervals();

    BlockIntervalUI DataUI;
};

// In a block factory's list, a row that holds another factory instead of a block: one of the same level, or one that
// all levels share.
class ListViewBlockModelFactoryComponent final : public AbstractListViewBlockDataItem {
public:
    void SetData(const BlockDataEntry &container) override;

    void SetBMFDataSource();
    void ChangeBlockModelFactory(int32_t listIdx, const std::shared_ptr<Norvex::IconListItem> &item);

    static void Describe(TypeDescription<ListViewBlockModelFactoryComponent> type);

protected:
    void OnCreated() override;

private:
    Ref<Norvex::ComboBox> bmfCombo;
};

// Lists the entries of a block factory, in their order: blocks and other factories.
class ListViewBlockData final : public Norvex::ListViewCustom<AbstractListViewBlockDataItem, BlockDataEntry> {
public:
    // Raised when an entry has changed or moved.
    using BlockDataChangedEvent = Signal<ListViewBlockData, int32_t>;
    BlockDataChangedEvent OnDataChanged;

    static void Describe(TypeDescription<ListViewBlockData> type);

protected:
    void AddCallback(AbstractListViewBlockDataItem &row) override;
    void RemoveCallback(AbstractListViewBlockDataItem &row) override;

private:
    void OnBlockDataChanged(int32_t index) { OnDataChanged.Raise(index); }
};

class ListViewBlockDataDragSupport final
    : public Norvex::ListViewCustomDragSupport<AbstractListViewBlockDataItem, BlockDataEntry> {
public:
    void Dropped(bool isSuccess, int dropIdx) override;

    static void Describe(TypeDescription<ListViewBlockDataDragSupport> type);
};

class ListViewBlockDataDropSupport final : public Norvex::RowDropSupport {
public:
    static void Describe(TypeDescription<ListViewBlockDataDropSupport> type);
};

}
