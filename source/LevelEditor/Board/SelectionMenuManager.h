#pragma once

#include "Engine/UI/Desktop/ComboBox.h"

namespace LevelEditor {

class PexlarHotKeyManager;

// The board editor's tool bar. It chooses what a click on the board does, and the layer from which it removes. While
// cells are inspected, it offers copy and paste. Its listeners do the work.
class SelectionMenuManager final : public Component {
public:
    // The items of the mode chooser, in their order.
    enum class ESelectMode : int32_t { Place = 0, Remove = 1, XRay = 2, Play = 3, Invalid = -1 };
    enum class CopyPasteState : int32_t { Disabled = 0, CopyEnabled = 1, PasteEnabled = 2 };

    using Item = std::shared_ptr<Norvex::IconListItem>;
    using ModeListener = Delegate<void(int index, const Item &item)>;
    using LayerListener = Delegate<void(int32_t index, const std::string &text)>;

    // copyAction and pasteAction return whether they have copied or pasted anything.
    void AddEventListeners(const ModeListener &modeChanged, const LayerListener &layerChanged,
                           Delegate<bool()> copyAction, Delegate<bool()> pasteAction, Action cancelPasteAction);
    void RemoveEventListeners();

    // Sets the mode as if the user had chosen it.
    void SetMode(ESelectMode mode);
    ESelectMode SelectMode() const { return ESelectMode(selectionModeCombo->SelectedIndex()); }
    // The text is "Tile", "Spawner", or the depth of a layer.
    void SetLayer(std::string_view text) { layerSelectCombo->SetSelectedIndex(layerSelectCombo->FindItem(text)); }
    // Changes the icon of the mode if this mode is selected now; otherwise does nothing.
    void ChangeSelectionIcon(ESelectMode mode, Sprite *icon, const Color &color = Color::White, float rotZ = 0);
    void ChangeSelectionIcon(ESelectMode mode, const Image &image, float rotZ = 0) {
        ChangeSelectionIcon(mode, image.Sprite(), image.Color(), rotZ);
    }

    CopyPasteState CopyAndPasteState() const { return copyAndPasteState; }
    void SetCopyPasteState(CopyPasteState state);
    void OnCopyButtonClicked();
    void OnPasteButtonClicked() { pasteAction(); }
    void OnCancelPasteButtonClicked();
    // The parameter is "copy", "paste" or "cancel".
    void DoCopyPasteShortCut(const std::string &parameter);

    static void Describe(TypeDescription<SelectionMenuManager> type);

protected:
    void OnCreated() override;
    void OnStart() override;
    void OnDestroyed() override;

private:
    void UpdateCopyPasteState(int index, const Item &item) { SetMode(ESelectMode(index)); }

    Ref<Norvex::ComboBox> selectionModeCombo;
    // In the order of the modes.
    std::vector<Ref<Sprite>> modeIcons;
    // Only seen in the Remove mode.
    Ref<Norvex::ComboBox> layerSelectCombo;
    Ref<Button> copyButton;
    Ref<Button> pasteButton;
    Ref<Button> cancelPasteButton;

    CopyPasteState copyAndPasteState = CopyPasteState::Disabled;
    Delegate<bool()> copyAction;
    Delegate<bool()> pasteAction;
    Action cancelPasteAction;
    Ref<PexlarHotKeyManager> hotKeyManager;
};

}
