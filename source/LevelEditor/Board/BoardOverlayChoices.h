#pragma once

#include "LevelEditor/Board/BoardEditorPart.h"

#include "Engine/UI/Desktop/FilteredListView.h"

namespace Hostside {
class Toggle;
}

namespace Norvex {
class PexlarConsoleLogger;
}

namespace LevelEditor {

class UserSettingsDefinitionBoardEditing;

// Lets the user choose the visible layers and overlays.
class BoardOverlayChoices final : public BoardEditorPart {
public:
    using HiddenLayerCallback = std::function<void(int32_t layer, bool isHidden)>;

    void Begin() override;

    bool IsHideLayer(int32_t layer) const;
    void DoHideLayers(const HiddenLayerCallback &callback = {});
    void FadeLayersAnew();
    // Shows or hides the layer with this number.
    void ToggleLayer(const std::string &text);
    // Applies the list's selection. If the user has clicked a row, index is that row, and the selection is saved, too;
    // otherwise index is -1.
    void OnOverlayHideLayerListUpdate(int32_t index, const std::string &item = {});
    void OnBoardElementOverlayUpdate(int32_t index, const std::string &item = {});
    void HideLayersFromSettings();
    void ActivateOverlaysFromSettings();
    void OnUserSettingsChanged(const UserSettingsDefinitionBoardEditing &before,
                               const UserSettingsDefinitionBoardEditing &now);
    // Applies all choices to a new board.
    void Redraw() {
        DoHideLayers();
        OnBoardElementOverlayUpdate(-1);
    }

    // Applies the state of blockRemapToggle to a new board.
    void ShowBlockRemap();
    // Replaces blocks by the stand-ins that the configuration lists, or brings the original blocks back.
    void OnToggleBlockRemap(bool enable);

    static void Describe(TypeDescription<BoardOverlayChoices> type);

private:
    int32_t LayerCount() const;

    // Selected layers are hidden. The index is the layer.
    Ref<Norvex::ListViewString> hideLayerListView;
    // Overlays that exclude each other. The first item is "<None>".
    Ref<Norvex::ListViewString> singleSelectOverlayListView;
    Ref<Norvex::ListViewString> multiSelectOverlayListView;
    // Lists what the hidden layers hold.
    Ref<Norvex::PexlarConsoleLogger> layerDescriptionConsole;
    // Replaces blocks by others, as blockRemapGroup of the configuration lists them. Hidden if that list is empty.
    Ref<Toggle> blockRemapToggle;
};

}
