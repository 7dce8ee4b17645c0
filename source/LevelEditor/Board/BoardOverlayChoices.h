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

// What the user wants to see of the board, and over it.
class BoardOverlayChoices final : public BoardEditorPart {
public:
    using HiddenLayerCallback = std::function<void(int32_t layer, bool isHidden)>;

    void Begin() override;

    bool IsHideLayer(int32_t layer) const;
    void DoHideLayers(const HiddenLayerCallback &callback = {});
    void FadeLayersAnew();
    // Its number.
    void ToggleLayer(const std::string &text);
    // An index is that of a row which the user has clicked, and what he has chosen is remembered.
    void OnOverlayHideLayerListUpdate(int32_t index, const std::string &item = {});
    void OnBoardElementOverlayUpdate(int32_t index, const std::string &item = {});
    void HideLayersFromSettings();
    void ActivateOverlaysFromSettings();
    void OnUserSettingsChanged(const UserSettingsDefinitionBoardEditing &before,
                               const UserSettingsDefinitionBoardEditing &now);
    // All of them anew, as the board is another one.
    void Redraw() {
        DoHideLayers();
        OnBoardElementOverlayUpdate(-1);
    }

    // The board has been made anew.
    void ShowBlockRemap();
    // Kinds of blocks that stand in for others, from now on.
    void OnToggleBlockRemap(bool enable);

    static void Describe(TypeDescription<BoardOverlayChoices> type);

private:
    int32_t LayerCount() const;

    // What is selected here is hidden. The index is the layer.
    Ref<Norvex::ListViewString> hideLayerListView;
    // "<None>" stands first.
    Ref<Norvex::ListViewString> singleSelectOverlayListView;
    Ref<Norvex::ListViewString> multiSelectOverlayListView;
    // Tells what the hidden layers hold.
    Ref<Norvex::PexlarConsoleLogger> layerDescriptionConsole;
    // Only seen where some kinds are to be replaced.
    Ref<Toggle> blockRemapToggle;
};

}
