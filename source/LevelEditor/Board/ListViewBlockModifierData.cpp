/*
 * Lets the user give a block's modifier another definition through a combo box in its row. The
 * choices come from the board inspector configuration, are cached on first use and are shared by
 * the rows until ResetStatics drops them. A choice goes from the combo box to ChangeModifierDef,
 * which edits the shared modifier in place and raises the row's signal; the list then raises its
 * own with the same modifier.
 */
#include "LevelEditor/Board/ListViewBlockModifierData.h"

#include "Engine/UI/Desktop/ComboBox.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "LevelEditor/Board/BoardEditingUtil.h"

#include <algorithm>

namespace LevelEditor {

static constinit ProcessWide<std::shared_ptr<Norvex::IconList>> spawnableModifiers;

const std::shared_ptr<Norvex::IconList> &ListViewBlockModifierDataComponent::MODIFIER_DATA_SRC() {
    // A reference to the cached pointer itself, so that the assignments below fill the cache for
    // later calls. The configuration is looked up only while nothing is cached.
    std::shared_ptr<Norvex::IconList> &list = spawnableModifiers.Get();
    PexlarConfigBoardInspector *const config = list ? nullptr : PexlarConfigBoardInspector::Current();
    if (config)
        list = config->GetBoardElementList(ElementSettingFlags::Spawnable, true, true, false, Vector2(48, 48));
    else if (!list)
        list = std::make_shared<Norvex::IconList>();
    return list;
}

// The next call of MODIFIER_DATA_SRC builds the list anew. A combo box that already has choices
// isn't given the new list, since SetModifierDefDataSource skips it.
void ListViewBlockModifierDataComponent::ResetStatics() { spawnableModifiers.Get() = nullptr; }

void ListViewBlockModifierDataComponent::OnCreated() {
    modifierDefinitionCombo->OnSelect.Add(Delegate<void(int, const std::shared_ptr<Norvex::IconListItem> &)>(
        this, &ListViewBlockModifierDataComponent::ChangeModifierDef));
}

void ListViewBlockModifierDataComponent::SetData(const ModifierItem &modifier) {
    if (!modifier)
        return;
    // Must come before FindItem below, which can only find the name once the choices are in place.
    SetModifierDefDataSource();
    const std::string name = modifier->modifierDefinition ? modifier->modifierDefinition->Name() : "???";
    Host()->SetName(name);
    const int known = modifierDefinitionCombo->FindItem(name);
    if (known >= 0)
        modifierDefinitionCombo->SetSelectedIndexWithoutNotify(known);
    else
        modifierDefinitionCombo->ShowOther(name);
}

void ListViewBlockModifierDataComponent::SetModifierDefDataSource() {
    if (modifierDefinitionCombo->DataSource()->IsEmpty())
        modifierDefinitionCombo->SetDataSource(MODIFIER_DATA_SRC());
}

// Whether the modifier has a stage with exactly these hit points.
static bool HasStage(const MatchGame::ModifierDefinition &modifier, int32_t hp) {
    const MatchGame::VariantDefinition *const variant = modifier.Variant();
    int32_t total = 0;
    // The hit points of the stages add up as the search goes on: stages of 1, 2 and 3 give the
    // totals 1, 3 and 6, so 3 is found but 2 and 4 are not. A modifier without a variant has no
    // stage.
    return variant && std::ranges::any_of(variant->data, [&](const auto &stage) { return (total += stage.hp) == hp; });
}

void ListViewBlockModifierDataComponent::ChangeModifierDef(int32_t, const std::shared_ptr<Norvex::IconListItem> &item) {
    // Null if the chosen entry carries no data or describes something other than a modifier; such
    // a choice is ignored, as is choosing the present definition again.
    const auto *const info = dynamic_cast<const ModifierDefInfo *>(item->DataAs<BoardElementInfo *>());
    if (!Item() || !info || info->definition == Item()->modifierDefinition)
        return;
    Item()->modifierDefinition = info->definition;
    // Hit points that match a stage of the new definition too are kept. With totals of 1, 3 and 6,
    // a modifier with 3 keeps them, while one with 4 gets those of a newly created modifier.
    if (!HasStage(*info->definition, Item()->hp))
        Item()->hp = BoardEditingUtil::CreateBlockModifierData(*info->definition, 0, -1).hp;
    // Raised last, so that listeners find the definition and the hit points already matching.
    OnDataChanged.Raise(Item());
}

void ListViewBlockModifierDataComponent::Describe(TypeDescription<ListViewBlockModifierDataComponent> type) {
    type.Base<DesktopRow>().Fields<&ListViewBlockModifierDataComponent::modifierDefinitionCombo>();
}
DESCRIBED_TYPE(ListViewBlockModifierDataComponent, "LevelEditor.ListViewBlockModifierDataComponent")

void ListViewBlockModifierData::AddCallback(ListViewBlockModifierDataComponent &row) {
    row.OnDataChanged.Add(Delegate(this, &ListViewBlockModifierData::OnModifierDataChanged));
}
void ListViewBlockModifierData::RemoveCallback(ListViewBlockModifierDataComponent &row) {
    // Needs the same object and method as in AddCallback, so that it matches the delegate added
    // there.
    row.OnDataChanged.Remove(Delegate(this, &ListViewBlockModifierData::OnModifierDataChanged));
}
void ListViewBlockModifierData::Describe(TypeDescription<ListViewBlockModifierData> type) { type.Base<DesktopList>(); }
DESCRIBED_TYPE(ListViewBlockModifierData, "LevelEditor.ListViewBlockModifierData")

}
