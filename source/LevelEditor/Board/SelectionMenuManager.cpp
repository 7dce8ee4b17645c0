/*
 * Runs the tool bar that sets the board editor's mode, the layer to remove from, and the copy and
 * paste buttons. Choices of a mode, by the user or by code, go through SetMode, which matches the
 * layer chooser, the shortcuts and the buttons to it. The copy and paste work itself is done by
 * the delegates from AddEventListeners, which must be set before a button or shortcut is used.
 */
#include "LevelEditor/Board/SelectionMenuManager.h"

#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Foundation/Describe.h"
#include "LevelEditor/Workbench/PexlarHotKeyManager.h"

namespace LevelEditor {

static constexpr std::string_view copyPasteContext = PexlarHotKeyMappingDefinition::CONTEXT_COPYPASTE;

void SelectionMenuManager::OnCreated() {
    std::vector<Item> modes;
    // The order must match ESelectMode, since the selected index is cast to it. modeIcons is read
    // by the same index, and a mode beyond its end gets no icon.
    for (const char *const name : {"Place", "Remove", "XRay", "Play"}) {
        Sprite *const icon = modes.size() < modeIcons.size() ? modeIcons[modes.size()].Get() : nullptr;
        modes.push_back(std::make_shared<Norvex::IconListItem>(name, icon));
        modes.back()->iconColor = Norvex::DesktopStyle::Current().colors.dimText;
    }
    // Changes only the shown text; the item's name stays "XRay". This must come before the list is
    // moved away below.
    modes[size_t(ESelectMode::XRay)]->localizedName = "Inspect";
    selectionModeCombo->SetDataSource(std::make_shared<Norvex::IconList>(std::move(modes)));
    // The first nine texts equal their index, but "Tile" is 9 and "Spawner" is 10, so these two
    // are told apart by text rather than as depths.
    layerSelectCombo->SetTexts({"0", "1", "2", "3", "4", "5", "6", "7", "8", "Tile", "Spawner"});
    SetCopyPasteState(CopyPasteState::Disabled);
}

void SelectionMenuManager::OnStart() {
    hotKeyManager = PexlarUtils::GetHotKeyManager(GetTransform());
    if (!hotKeyManager)
        return;
    // The action is found by its name, so this text must match the method that Describe lists.
    hotKeyManager->RegisterContextAction(copyPasteContext, {{.funcName = "DoCopyPasteShortCut"}, this});
    // SetMode can't switch the shortcuts while hotKeyManager is null, so a mode chosen before now
    // is caught up with here.
    if (SelectMode() == ESelectMode::XRay)
        hotKeyManager->ActivateContext(copyPasteContext);
}

void SelectionMenuManager::OnDestroyed() {
    if (hotKeyManager)
        hotKeyManager->UnRegisterContextAction(copyPasteContext,
                                               PexlarUtils::GetHotKeyManager(GetTransform()) == hotKeyManager.Get());
}

void SelectionMenuManager::AddEventListeners(const ModeListener &modeChanged, const LayerListener &layerChanged,
                                             Delegate<bool()> copy, Delegate<bool()> paste, Action cancelPaste) {
    selectionModeCombo->OnSelect.Add(modeChanged);
    // Brings the user's own choice to SetMode too, so that the bar follows it.
    selectionModeCombo->OnSelect.Add({this, &SelectionMenuManager::UpdateCopyPasteState});
    // The lambda holds its own copy of layerChanged, because the parameter is only a reference
    // that may end with this call.
    layerSelectCombo->OnSelect.Add(
        {this, [layerChanged](int index, const Item &item) { layerChanged(index, item->name); }});
    copyAction = std::move(copy);
    pasteAction = std::move(paste);
    cancelPasteAction = std::move(cancelPaste);
}

void SelectionMenuManager::RemoveEventListeners() {
    // This also removes the bar's own listener, so a choice by the user no longer reaches SetMode
    // until AddEventListeners is called again.
    selectionModeCombo->OnSelect.Clear();
    layerSelectCombo->OnSelect.Clear();
}

// --- Modes ---

void SelectionMenuManager::SetMode(ESelectMode mode) {
    selectionModeCombo->SetSelectedIndex(int(mode));
    // A listener may have chosen another mode.
    if (SelectMode() != mode)
        return;
    const bool isXRay = mode == ESelectMode::XRay;
    layerSelectCombo->Host()->SetActive(mode == ESelectMode::Remove);
    if (hotKeyManager && isXRay)
        hotKeyManager->ActivateContext(copyPasteContext);
    else if (hotKeyManager)
        hotKeyManager->DeactivateContext(copyPasteContext);
    // Entering XRay starts at CopyEnabled, so pasting needs a new copy first.
    SetCopyPasteState(isXRay ? CopyPasteState::CopyEnabled : CopyPasteState::Disabled);
}

void SelectionMenuManager::ChangeSelectionIcon(ESelectMode mode, Sprite *icon, const Color &color, float rotZ) {
    const Item item = selectionModeCombo->SelectedItem();
    if (!item || SelectMode() != mode)
        return;
    // The item is shared with the list, so the change lasts when another mode is chosen later.
    item->icon = icon;
    item->iconColor = color;
    item->rotZ = rotZ;
    // Selecting nothing first makes the second call a real change of index, though the mode ends
    // up the same. Neither call notifies, so listeners don't see the moment without a mode.
    selectionModeCombo->SetSelectedIndexWithoutNotify(-1);
    selectionModeCombo->SetSelectedIndexWithoutNotify(int(mode));
}

// --- Copying ---

void SelectionMenuManager::SetCopyPasteState(CopyPasteState state) {
    copyAndPasteState = state;
    // Disabled hides the copy button's whole parent, not just the button. The paste and cancel
    // buttons need PasteEnabled.
    copyButton->GetTransform()->Parent()->Host()->SetActive(state != CopyPasteState::Disabled);
    pasteButton->Host()->SetActive(state == CopyPasteState::PasteEnabled);
    cancelPasteButton->Host()->SetActive(state == CopyPasteState::PasteEnabled);
}

void SelectionMenuManager::OnCopyButtonClicked() {
    // If nothing was copied, the state stays as it was, so an earlier copy can still be pasted.
    if (copyAction())
        SetCopyPasteState(CopyPasteState::PasteEnabled);
}

void SelectionMenuManager::OnCancelPasteButtonClicked() {
    // Cancelling returns to CopyEnabled rather than Disabled, since the cells are still being
    // inspected.
    cancelPasteAction();
    SetCopyPasteState(CopyPasteState::CopyEnabled);
}

// Shortcuts take the same path as the buttons. Pasting doesn't change the state here, so the same
// copy can be pasted repeatedly until it is cancelled. Other parameters do nothing.
void SelectionMenuManager::DoCopyPasteShortCut(const std::string &parameter) {
    if (parameter == "copy")
        OnCopyButtonClicked();
    else if (parameter == "paste")
        OnPasteButtonClicked();
    else if (parameter == "cancel")
        OnCancelPasteButtonClicked();
}

void SelectionMenuManager::Describe(TypeDescription<SelectionMenuManager> type) {
    using Self = SelectionMenuManager;
    type.Base<Component>()
        .Fields<&Self::selectionModeCombo, &Self::modeIcons, &Self::layerSelectCombo, &Self::copyButton,
                &Self::pasteButton, &Self::cancelPasteButton>()
        .Methods<&Self::OnCopyButtonClicked, &Self::OnPasteButtonClicked, &Self::OnCancelPasteButtonClicked,
                 &Self::DoCopyPasteShortCut>();
}
DESCRIBED_TYPE(SelectionMenuManager, "LevelEditor.SelectionMenuManager")

}
