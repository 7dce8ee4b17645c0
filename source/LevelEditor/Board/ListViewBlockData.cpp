/*
 * Edits the entries of a block factory in a list, with one row for each entry. SetData copies an
 * entry into the row's controls without notifying, so the Change methods answer the user's input
 * and not the display. They write into the entry and raise OnDataChanged with an index if the
 * value differs, and ListViewBlockData passes that on to its own listeners. The block rows share
 * one list of choices, which a combo box receives when it opens. Rows with weights also show
 * shares of a total, which PostDataChangeUpdate computes again when other entries have changed.
 */
#include "LevelEditor/Board/ListViewBlockData.h"

#include "Engine/UI/Desktop/ComboBox.h"
#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"
#include "LevelEditor/Board/BMFInspectorController.h"
#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Board/FactoryEntries.h"
#include "LevelEditor/Board/Weights.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Workbench/SharedValues.h"

namespace LevelEditor {

using MatchGame::BlockModelFactoryDefinition;
using ChosenItem = std::shared_ptr<Norvex::IconListItem>;

// --- Entries ---

GenericBlockDataContainer::GenericBlockDataContainer(Entry entry, Factory parentFactory,
                                                     Factory parentFactoryDefinition,
                                                     BMFInspectorController *bmfController)
    : blockDataObject(std::move(entry)), parentFactory(std::move(parentFactory)),
      parentFactoryDefinition(std::move(parentFactoryDefinition)), bmfController(bmfController) {}

// For an entry with a weight or an interval, the result is an aliasing shared_ptr: it points to
// the block inside the entry, but shares ownership of the whole entry. A caller can therefore keep
// and change the block without a copy. A plain block is returned as it is, and a factory reaches
// the last line, which gives null.
GenericBlockDataContainer::Block GenericBlockDataContainer::GetBlockData() const {
    if (const BlockWeight weighted = GetElement<BlockWeight>())
        return {weighted, &weighted->block};
    if (const BlockInterval interval = GetElement<BlockInterval>())
        return {interval, &interval->block};
    return GetElement<Block>();
}

// --- The controls of a row ---

std::vector<RectTransform *> BlockDataUI::ObjectsToResize() const {
    // The second object is the rectangle around the combo box, not the box itself.
    return {blockIcon->GetRectTransform(), blockDefinitionCombo->GetRectTransform()->ParentRect()};
}
std::vector<RectTransform *> BlockIntervalUI::ObjectsToResize() const {
    std::vector<RectTransform *> objects = BlockDataUI::ObjectsToResize();
    objects.insert(objects.end(), {minIntervalInput->GetRectTransform(), maxIntervalInput->GetRectTransform()});
    return objects;
}
std::vector<RectTransform *> BlockWeightUI::ObjectsToResize() const {
    std::vector<RectTransform *> objects = BlockDataUI::ObjectsToResize();
    objects.insert(objects.end(), {dynamicWeightInput->GetRectTransform(), weightInput->GetRectTransform()});
    return objects;
}

void BlockDataUI::Describe(TypeDescription<BlockDataUI> type) {
    type.Fields<&BlockDataUI::enabledToggle, &BlockDataUI::blockIcon, &BlockDataUI::blockDefinitionCombo>();
}
void BlockIntervalUI::Describe(TypeDescription<BlockIntervalUI> type) {
    type.Base<BlockDataUI>().Fields<&BlockIntervalUI::minIntervalInput, &BlockIntervalUI::maxIntervalInput>();
}
void BlockWeightUI::Describe(TypeDescription<BlockWeightUI> type) {
    type.Base<BlockDataUI>()
        .Fields<&BlockWeightUI::weightInput, &BlockWeightUI::weightPctText, &BlockWeightUI::dynamicWeightInput,
                &BlockWeightUI::dynamicWeightPctText>();
}

// --- The base of the rows ---

static constinit ProcessWide<std::shared_ptr<Norvex::IconList>> spawnableBlocks;

const std::shared_ptr<Norvex::IconList> &AbstractListViewBlockDataItem::BLOCK_DATA_SRC() {
    std::shared_ptr<Norvex::IconList> &list = spawnableBlocks.Get();
    // The configuration is looked up only while there is no list yet, so a null here means either
    // that the list exists or that no inspector is current. The second test of the list below
    // tells these cases apart, and makes an empty list for the latter.
    PexlarConfigBoardInspector *const config = list ? nullptr : PexlarConfigBoardInspector::Current();
    // The icons have the same size as in the palette, so most of them exist already.
    if (config)
        list = config->GetBoardElementList(ElementSettingFlags::Spawnable, false, true, true, Vector2(48, 48));
    else if (!list)
        list = std::make_shared<Norvex::IconList>();
    return list;
}
// The next call of BLOCK_DATA_SRC builds the list again. Combo boxes that already have items are
// not filled anew, as SetBlockDefDataSource passes over them.
void AbstractListViewBlockDataItem::ResetStatics() { spawnableBlocks.Get() = nullptr; }

void AbstractListViewBlockDataItem::SetBlockDefDataSource(Norvex::ComboBox *combo) {
    if (combo && combo->DataSource()->IsEmpty())
        combo->SetDataSource(BLOCK_DATA_SRC());
}

// The lookup goes by name and finds only what the combo box already lists. A block that isn't
// found, for example because the choices are still to be loaded, is shown by name through
// ShowOther.
void AbstractListViewBlockDataItem::ShowBlock(Norvex::ComboBox &combo, const MatchGame::BlockData *data) {
    const MatchGame::BlockDefinition *const definition = data ? data->blockDefinition.Get() : nullptr;
    const int known = definition ? combo.FindItem(definition->Name()) : -1;
    if (known >= 0)
        return combo.SetSelectedIndexWithoutNotify(known);
    PexlarConfigBoardInspector *const config = PexlarConfigBoardInspector::Current();
    // The name from the configuration is preferred, then the definition's own name. Without data
    // or without a definition, the text for an empty selection is shown.
    const BlockDefInfo *const info = config && definition ? config->FindBlockDefInfo(definition) : nullptr;
    combo.ShowOther(info         ? info->Name()
                    : definition ? definition->Name()
                                 : std::string(PexlarUtils::NULL_COMBO_SELECTION));
}

// The list holds pointers to the base type BoardElementInfo, so the cast sorts out elements that
// aren't blocks. These, and a missing choice, also return false and leave the data untouched.
bool AbstractListViewBlockDataItem::TakeBlockDef(MatchGame::BlockData &data, const Norvex::IconListItem *chosen) {
    const auto *const info =
        chosen ? dynamic_cast<const BlockDefInfo *>(chosen->DataAs<BoardElementInfo *>()) : nullptr;
    if (!info || !info->definition || info->definition == data.blockDefinition)
        return false;
    // Assigning a new BlockData resets each field that isn't named here to its default, so
    // settings of the former block can't stay behind. The new value is complete before it is
    // assigned, so reading data.enabled on the right still gives the old state.
    data = {.blockDefinition = info->definition, .enabled = data.enabled};
    return true;
}

// For the row at index 3, the default of -1 raises 3, while an explicit 5 raises 5. Dragging
// passes an explicit index, because the row's own one is still that of the old place.
void AbstractListViewBlockDataItem::InvokeDataChangedEvent(int32_t changedIdx) {
    OnDataChanged.Raise(changedIdx < 0 ? Index() : changedIdx);
}

// Only the data changes here. The row keeps its icon and object name until UpdateBlockView is
// called with force, or until the row has been in the cache and is shown again.
void AbstractListViewBlockDataItem::ChangeBlockDef(int32_t, const ChosenItem &item) {
    if (BlockDataItem() && TakeBlockDef(*BlockDataItem(), item.get()))
        InvokeDataChangedEvent();
}

// std::exchange stores the new value and returns the old one, so the event is raised only if the
// state really changed.
void AbstractListViewBlockDataItem::ChangeBlockEnabled(bool value) {
    if (BlockDataItem() && std::exchange(BlockDataItem()->enabled, value) != value)
        InvokeDataChangedEvent();
}

// The pictures of all choices take a while, so they are made only when the combo box opens.
void AbstractListViewBlockDataItem::Bind(BlockDataUI &ui) {
    // The choices must be there before the selection is set, since ShowBlock can select only a
    // listed block. The handler keeps a reference to the controls, so they must live as long as
    // the row; the rows pass their own member. Call this once for each row, as another call would
    // add the handlers a second time.
    ui.blockDefinitionCombo->Opening.Add({this, [this, &ui] {
                                              SetBlockDefDataSource(ui.blockDefinitionCombo.Get());
                                              SetCurrentBlock(*ui.blockDefinitionCombo);
                                          }});
    ui.blockDefinitionCombo->OnSelect.Add(
        Delegate<void(int, const ChosenItem &)>(this, &AbstractListViewBlockDataItem::ChangeBlockDef));
    // The toggle is optional: a row without one works, but can't switch its entry on or off.
    if (ui.enabledToggle)
        ui.enabledToggle->ValueChanged.Add(Delegate(this, &AbstractListViewBlockDataItem::ChangeBlockEnabled));
}

void AbstractListViewBlockDataItem::SetCurrentBlock(Norvex::ComboBox &combo) {
    ShowBlock(combo, BlockDataItem().get());
}

// The row's item must have a block, because the toggle's state is read from it without a test. The
// SetData methods check for a suitable entry before they call this.
void AbstractListViewBlockDataItem::ShowBlockData(BlockDataUI &ui) {
    SetCurrentBlock(*ui.blockDefinitionCombo);
    if (ui.enabledToggle)
        ui.enabledToggle->SetOnWithoutNotify(BlockDataItem()->enabled);
    // This calls the virtual overload with one argument. The row's override then passes its own
    // icon to the overload with two arguments, which does the work.
    UpdateBlockView(false);
}

// Draws the icon only if it is forced to or if the row is new or came back from the cache, so
// showing data again in the same row is cheap. Code that changes the block of a visible row
// therefore has to force the update. Without a block the mark stays set, and the next call tries
// again.
void AbstractListViewBlockDataItem::UpdateBlockView(Image &blockIcon, bool forceUpdate) {
    const GenericBlockDataContainer::Block data = BlockDataItem();
    if (!data || (!forceUpdate && !blockViewDirty))
        return;
    blockViewDirty = false;
    Host()->SetName(data->blockDefinition ? data->blockDefinition->Name() : "Entry");
    BoardEditingUtil::SetBoardElementImageSprite(blockIcon, *data);
}

void AbstractListViewBlockDataItem::Describe(TypeDescription<AbstractListViewBlockDataItem> type) {
    type.Base<DesktopRow>();
}
DESCRIBED_TYPE(AbstractListViewBlockDataItem, "LevelEditor.AbstractListViewBlockDataItem")

// --- Block rows ---

void ListViewBlockDataComponent::SetData(const BlockDataEntry &container) {
    // A container that holds a factory has no block, so the row is left as it was.
    if (container && container->GetBlockData())
        ShowBlockData(DataUI);
}
void ListViewBlockDataComponent::UpdateBlockView(bool forceUpdate) { UpdateBlockView(*DataUI.blockIcon, forceUpdate); }

void ListViewBlockDataComponent::Describe(TypeDescription<ListViewBlockDataComponent> type) {
    type.Base<AbstractListViewBlockDataItem>().Fields<&ListViewBlockDataComponent::DataUI>();
}
DESCRIBED_TYPE(ListViewBlockDataComponent, "LevelEditor.ListViewBlockDataComponent")

// --- Rows with weights ---

void ListViewBlockWeightComponent::OnCreated() {
    Bind(DataUI);
    DataUI.weightInput->EditEnded.Add(Delegate(this, &ListViewBlockWeightComponent::ChangeWeight));
    DataUI.dynamicWeightInput->EditEnded.Add(Delegate(this, &ListViewBlockWeightComponent::ChangeDynamicWeight));
    const PexlarConfigBoardInspector *const config = PexlarConfigBoardInspector::Current();
    // The setting only blocks input: the dynamic weight is still shown. Without a current
    // inspector the field can be edited.
    DataUI.dynamicWeightInput->SetInteractable(!config || !config->boardInspectorUiSettings.disableBMFDynamicWeights);
}

GenericBlockDataContainer::BlockWeight ListViewBlockWeightComponent::Entry() const {
    return Item() ? Item()->GetElement<GenericBlockDataContainer::BlockWeight>() : nullptr;
}

// The entry is read through Item and not from the argument, so the row's item must be set before
// this is called. An entry without a weight leaves the row unchanged.
void ListViewBlockWeightComponent::SetData(const BlockDataEntry &) {
    if (!Entry())
        return;
    ShowWeights();
    PostDataChangeUpdate();
    ShowBlockData(DataUI);
}

// Requires an entry, as do its callers. Both fields are written even if only one was edited.
void ListViewBlockWeightComponent::ShowWeights() {
    DataUI.weightInput->SetTextWithoutNotify(Weights::ToText(Entry()->weight));
    DataUI.dynamicWeightInput->SetTextWithoutNotify(Weights::ToText(Entry()->dynamicWeight));
}

// A share depends on all entries of the factory, so a change in one row can alter the percentages
// in the others. This can be called from outside at any time, and so checks the entry itself.
void ListViewBlockWeightComponent::PostDataChangeUpdate() {
    const GenericBlockDataContainer::BlockWeight entry = Entry();
    if (!entry)
        return;
    // The totals come from the inspector's working copy, which has the current weights, and not
    // from the edited factory. If there are none, -1 stands in for both sums.
    const Weights::Totals totals =
        Weights::TotalsOf(Item()->ParentFactory().Get()).value_or(Weights::Totals{.weight = -1, .dynamicWeight = -1});
    const auto show = [&](Label &label, int32_t weight, int64_t total) {
        const bool counts = entry->block.enabled;
        // The share is taken of the larger of the sum and maxWeight. With a weight of 30, a sum of
        // 120 and a maxWeight of 100, it is 30 of 120; with a maxWeight of 200, it is 30 of 200. A
        // disabled entry passes 0 as the whole, because it has no part in the sum.
        const int64_t whole = std::max<int64_t>(total, totals.maxWeight);
        label.SetText(Weights::PercentText(float(weight), counts ? float(whole) : 0));
    };
    show(*DataUI.weightPctText, entry->weight, totals.weight);
    show(*DataUI.dynamicWeightPctText, entry->dynamicWeight, totals.dynamicWeight);
}

void ListViewBlockWeightComponent::UpdateBlockView(bool forceUpdate) {
    UpdateBlockView(*DataUI.blockIcon, forceUpdate);
}

void ListViewBlockWeightComponent::Change(int32_t &weight, const std::string &text) {
    // An unchanged text keeps the exact weight, as the shown text may be rounded.
    const std::optional<int32_t> typed = text == Weights::ToText(weight) ? weight : Weights::Parse(text);
    // With a weight of 5 and a typed 8, the exchange stores 8 and returns 5, so the change is
    // reported. Typing 5 again stores the same value and reports nothing. Text that can't be
    // parsed leaves the weight alone.
    const bool isAnother = typed && std::exchange(weight, *typed) != *typed;
    // This runs in every case: rejected text is replaced by the current weight, and accepted text
    // by its usual form. It comes before the event, so listeners find the fields up to date.
    ShowWeights();
    if (isAnother)
        InvokeDataChangedEvent();
}
// Change gets a reference into the entry. The temporary pointer from Entry lives until the call
// returns, so the reference stays valid even if a listener gives the row another item meanwhile.
void ListViewBlockWeightComponent::ChangeWeight(const std::string &text) {
    if (Entry())
        Change(Entry()->weight, text);
}
void ListViewBlockWeightComponent::ChangeDynamicWeight(const std::string &text) {
    if (Entry())
        Change(Entry()->dynamicWeight, text);
}

void ListViewBlockWeightComponent::Describe(TypeDescription<ListViewBlockWeightComponent> type) {
    type.Base<AbstractListViewBlockDataItem>().Fields<&ListViewBlockWeightComponent::DataUI>();
}
DESCRIBED_TYPE(ListViewBlockWeightComponent, "LevelEditor.ListViewBlockWeightComponent")

// --- Rows with intervals ---

void ListViewBlockIntervalComponent::OnCreated() {
    Bind(DataUI);
    DataUI.minIntervalInput->EditEnded.Add(Delegate(this, &ListViewBlockIntervalComponent::ChangeMinInterval));
    DataUI.maxIntervalInput->EditEnded.Add(Delegate(this, &ListViewBlockIntervalComponent::ChangeMaxInterval));
}

GenericBlockDataContainer::BlockInterval ListViewBlockIntervalComponent::Entry() const {
    return Item() ? Item()->GetElement<GenericBlockDataContainer::BlockInterval>() : nullptr;
}

// As in the rows with weights, the entry comes from Item, which must be set first.
void ListViewBlockIntervalComponent::SetData(const BlockDataEntry &) {
    if (!Entry())
        return;
    ShowIntervals();
    ShowBlockData(DataUI);
}

void ListViewBlockIntervalComponent::ShowIntervals() {
    DataUI.minIntervalInput->SetTextWithoutNotify(std::to_string(Entry()->intervalMin));
    DataUI.maxIntervalInput->SetTextWithoutNotify(std::to_string(Entry()->intervalMax));
}

void ListViewBlockIntervalComponent::UpdateBlockView(bool forceUpdate) {
    UpdateBlockView(*DataUI.blockIcon, forceUpdate);
}

// Works like the change of a weight, but intervals are shown exactly, so the text needs no
// comparison with the shown one. If the interval is 10, then 12 is stored and reported, while text
// that isn't an integer brings the 10 back into the field.
void ListViewBlockIntervalComponent::Change(int32_t &interval, const std::string &text) {
    const std::optional<int32_t> typed = TryParse<int32_t>(text);
    const bool isAnother = typed && std::exchange(interval, *typed) != *typed;
    ShowIntervals();
    if (isAnother)
        InvokeDataChangedEvent();
}
void ListViewBlockIntervalComponent::ChangeMinInterval(const std::string &text) {
    if (Entry())
        Change(Entry()->intervalMin, text);
}
void ListViewBlockIntervalComponent::ChangeMaxInterval(const std::string &text) {
    if (Entry())
        Change(Entry()->intervalMax, text);
}

void ListViewBlockIntervalComponent::Describe(TypeDescription<ListViewBlockIntervalComponent> type) {
    type.Base<AbstractListViewBlockDataItem>().Fields<&ListViewBlockIntervalComponent::DataUI>();
}
DESCRIBED_TYPE(ListViewBlockIntervalComponent, "LevelEditor.ListViewBlockIntervalComponent")

// --- Factory rows ---

void ListViewBlockModelFactoryComponent::OnCreated() {
    // This row has no block controls, so it doesn't call Bind, and its combo box chooses a factory
    // instead of a block.
    bmfCombo->OnSelect.Add(
        Delegate<void(int, const ChosenItem &)>(this, &ListViewBlockModelFactoryComponent::ChangeBlockModelFactory));
}

void ListViewBlockModelFactoryComponent::SetData(const BlockDataEntry &container) {
    if (!container)
        return;
    // The choices have to be set first, as the search below looks through them. They are made anew
    // for each entry, because they depend on the edited factory and can't be shared like the list
    // of blocks.
    SetBMFDataSource();
    const auto factory = container->GetElement<GenericBlockDataContainer::Factory>();
    const std::string name = factory ? factory->Name() : std::string(PexlarUtils::NULL_COMBO_SELECTION);
    Host()->SetName(factory ? name : "Entry");
    // A factory that isn't offered is still shown by its name, and the entry keeps it. An entry
    // without a factory is looked up under the text for an empty selection.
    const int known = bmfCombo->FindItem(name);
    if (known >= 0)
        bmfCombo->SetSelectedIndexWithoutNotify(known);
    else
        bmfCombo->ShowOther(name);
}

void ListViewBlockModelFactoryComponent::SetBMFDataSource() {
    // The choices are based on the edited factory itself, not on the working copy: its name and
    // prefix decide what is offered.
    const BlockModelFactoryDefinition *const edited = Item()->ParentFactoryDefinition().Get();
    const PexlarConfig *const workbench = PexlarConfig::Instance();
    if (!edited)
        return;
    // The inspector decides which names are left out. Without one, only the edited factory is
    // excluded, so that it can't be chosen as an entry of itself.
    const BMFInspectorController *const inspector = Item()->BmfController();
    const auto available = BoardEditingUtil::GetAvailableSpawners<BoardEditingUtil::SpawnersByName>(
        edited, BoardEditingUtil::GetBoardPrefix(edited),
        inspector ? inspector->NamesNotOffered() : std::set<std::string>{edited->Name()});
    auto items = std::make_shared<Norvex::IconList>();
    for (const std::string &name : available.names) {
        const auto found = available.container.find(name);
        // A name that the container doesn't hold still becomes an item, with a null factory and no
        // type information.
        const GenericBlockDataContainer::Factory factory = found == available.container.end() ? nullptr : found->second;
        const AssetTypeInfo *const type =
            factory && workbench ? workbench->MainConfig()->GetAssetTypeInfo(factory.Get()) : nullptr;
        items->Add(FactoryEntries::Choice(name, type, factory));
    }
    bmfCombo->SetDataSource(std::move(items));
}

void ListViewBlockModelFactoryComponent::ChangeBlockModelFactory(int32_t, const ChosenItem &item) {
    const auto chosen = item->DataAs<GenericBlockDataContainer::Factory>();
    if (!Item() || chosen == Item()->GetElement<GenericBlockDataContainer::Factory>())
        return;
    // The block rows edit the data inside their entry, but here the container gets another entry
    // as a whole. The parent factory isn't touched, so a listener finds the new choice in the
    // container. Choosing the same factory again returns above without an event.
    Item()->SetBlockDataObject(chosen);
    InvokeDataChangedEvent();
}

void ListViewBlockModelFactoryComponent::Describe(TypeDescription<ListViewBlockModelFactoryComponent> type) {
    type.Base<AbstractListViewBlockDataItem>().Fields<&ListViewBlockModelFactoryComponent::bmfCombo>();
}
DESCRIBED_TYPE(ListViewBlockModelFactoryComponent, "LevelEditor.ListViewBlockModelFactoryComponent")

// --- The list ---

void ListViewBlockData::AddCallback(AbstractListViewBlockDataItem &row) {
    row.OnDataChanged.Add(Delegate(this, &ListViewBlockData::OnBlockDataChanged));
}
// The delegate must name the same object and method as in AddCallback, or the row would go on
// reporting to this list.
void ListViewBlockData::RemoveCallback(AbstractListViewBlockDataItem &row) {
    row.OnDataChanged.Remove(Delegate(this, &ListViewBlockData::OnBlockDataChanged));
}

void ListViewBlockData::Describe(TypeDescription<ListViewBlockData> type) { type.Base<DesktopList>(); }
DESCRIBED_TYPE(ListViewBlockData, "LevelEditor.ListViewBlockData")

void ListViewBlockDataDragSupport::Dropped(bool isSuccess, int dropIdx) {
    // The drop index counts positions while the row is still at its old place. Moving down leaves
    // a gap that shifts the target by one: a row from index 2 dropped at 5 ends up at 4. Moving up
    // shifts nothing: from 4 to 1 it is 1. A failed drop raises no event.
    auto *const row = GetComponent<AbstractListViewBlockDataItem>();
    if (isSuccess && row)
        row->InvokeDataChangedEvent(row->Index() < dropIdx ? dropIdx - 1 : dropIdx);
}

void ListViewBlockDataDragSupport::Describe(TypeDescription<ListViewBlockDataDragSupport> type) {
    type.Base<RowDragSupport>();
}
DESCRIBED_TYPE(ListViewBlockDataDragSupport, "LevelEditor.ListViewBlockDataDragSupport")

void ListViewBlockDataDropSupport::Describe(TypeDescription<ListViewBlockDataDropSupport> type) {
    type.Base<RowDropSupport>();
}
DESCRIBED_TYPE(ListViewBlockDataDropSupport, "LevelEditor.ListViewBlockDataDropSupport")

}
