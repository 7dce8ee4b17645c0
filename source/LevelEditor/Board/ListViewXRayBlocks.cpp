/*
 * Shows the elements that stand on a cell, each with its layer, picture and name. An entry works
 * out its own texts and picture from the kind of element it holds, and the row only displays them.
 * The copy toggle writes directly into the shared entry, whereas a click on the delete button is
 * just passed on through the list, which leaves the deletion to its listeners.
 */
#include "LevelEditor/Board/ListViewXRayBlocks.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"
#include "LevelEditor/Board/BoardEditingUtil.h"

namespace LevelEditor {

std::string XRayListElementInfo::LayerText() const {
    // On layer 2 a block gives "2" and a modifier "2M"; a negative layer gives "*" for either.
    return LayerNum < 0 ? "*" : std::to_string(LayerNum) + (IsModifier() ? "M" : "");
}

std::string XRayListElementInfo::ElementName() const {
    PexlarConfigBoardInspector *const config = PexlarConfigBoardInspector::Current();
    // The name from the inspector's configuration is preferred; without one the asset's own name
    // is used, and without a definition the name is empty.
    const auto nameOf = [](const BoardElementInfo *info, const MatchGame::NamedAsset *definition) {
        return info ? info->Name() : definition ? definition->Name() : "";
    };
    if (const auto *const block = GetElement<MatchGame::StoredBlock>()) {
        const MatchGame::BlockDefinition *const definition = block->blockDefinition.Get();
        return nameOf(config ? config->FindBlockDefInfo(definition) : nullptr, definition);
    }
    if (const auto *const modifier = GetElement<MatchGame::ModifierData>()) {
        const MatchGame::ModifierDefinition *const definition = modifier->modifierDefinition.Get();
        return nameOf(config ? config->FindModifierDefInfo(definition) : nullptr, definition);
    }
    // Reached if the element is neither a block nor a modifier.
    return "Tile";
}

// For a tile without a current configuration the image is left alone, so callers must clear it
// first if it may hold another picture.
void XRayListElementInfo::SetImage(Image &image) const {
    if (const auto *const block = GetElement<MatchGame::StoredBlock>())
        BoardEditingUtil::SetBoardElementImageSprite(image, *block);
    else if (const auto *const modifier = GetElement<MatchGame::ModifierData>())
        BoardEditingUtil::SetBoardElementImageSprite(image, {.modifiers = {*modifier}});
    else if (const PexlarConfigBoardInspector *const config = PexlarConfigBoardInspector::Current())
        image.SetSprite(config->tileEditSettings.iconOverride.Get());
}

void ListViewXRayBlockItemComponent::OnCreated() {
    // Passes no element: the button is only active on the selected row, so the selection tells
    // what to delete.
    DeleteButton->Clicked.Add({this, [this] { DeleteClicked.Raise(); }});
    EnableCopyToggle->ValueChanged.Add({this, &ListViewXRayBlockItemComponent::OnCopyEnableToggle});
}

// The entry is shared, so its other holders see the new setting without a signal.
void ListViewXRayBlockItemComponent::OnCopyEnableToggle(bool enable) {
    if (Item())
        Item()->EnableCopy = enable;
}

void ListViewXRayBlockItemComponent::SetData(const XRayListElement &entry) {
    const std::string name = entry ? entry->ElementName() : "";
    Host()->SetName(entry ? name : "DefaultItem (Clone)");
    NameText->SetText(name);
    LayerText->SetText(entry ? entry->LayerText() : "");
    // Set without notifying, since OnCopyEnableToggle would otherwise write to the item while it
    // is merely being shown.
    EnableCopyToggle->SetOnWithoutNotify(entry && entry->EnableCopy);
    // A modifier is copied with its block, so it has no toggle.
    EnableCopyToggle->Host()->SetActive(entry && !entry->IsModifier());
    // Clears the picture of the former entry, as SetImage doesn't set one in every case and isn't
    // called for an empty entry.
    Icon->SetSprite(nullptr);
    if (entry)
        entry->SetImage(*Icon);
}

void ListViewXRayBlockItemComponent::ShowState(const State &state) {
    ListViewItem::ShowState(state);
    // Follows the selection, so the button moves along when another row is selected.
    DeleteButton->Host()->SetActive(state.isSelected);
}

std::vector<RectTransform *> ListViewXRayBlockItemComponent::ObjectsToResize() const {
    // The icon is represented by its parent, so that the frame around it is resized rather than
    // the picture itself.
    return {LayerText->GetRectTransform(), Icon->GetRectTransform()->ParentRect(), NameText->GetRectTransform()};
}

void ListViewXRayBlockItemComponent::Describe(TypeDescription<ListViewXRayBlockItemComponent> type) {
    using Self = ListViewXRayBlockItemComponent;
    type.Base<DesktopRow>()
        .Fields<&Self::LayerText, &Self::Icon, &Self::NameText, &Self::DeleteButton, &Self::EnableCopyToggle>();
}
DESCRIBED_TYPE(ListViewXRayBlockItemComponent, "LevelEditor.ListViewXRayBlockItemComponent")

void ListViewXRayBlocks::AddCallback(ListViewXRayBlockItemComponent &row) {
    row.DeleteClicked.Add(Delegate(this, &ListViewXRayBlocks::OnDeleteClicked));
}
void ListViewXRayBlocks::RemoveCallback(ListViewXRayBlockItemComponent &row) {
    // Has to match the delegate from AddCallback, otherwise a click on the row would still reach
    // this list.
    row.DeleteClicked.Remove(Delegate(this, &ListViewXRayBlocks::OnDeleteClicked));
}
void ListViewXRayBlocks::Describe(TypeDescription<ListViewXRayBlocks> type) { type.Base<DesktopList>(); }
DESCRIBED_TYPE(ListViewXRayBlocks, "LevelEditor.ListViewXRayBlocks")

}
