/*
 * Fills the lists of layers and overlays, and carries what is selected in them to the board view,
 * the overlay entries and the user settings. The selection in the lists is the state that all the
 * methods read; the settings are only a saved copy, read back when the part begins. A change of
 * layers passes through OnOverlayHideLayerListUpdate, which goes on to
 * OnBoardElementOverlayUpdate, because the overlays depend on which layers are hidden. Block
 * remapping stands apart: it follows its own toggle and changes the board model instead of the
 * view.
 */
#include "LevelEditor/Board/BoardOverlayChoices.h"

#include "Engine/UI/Desktop/PexlarConsoleLogger.h"
#include "Foundation/Format.h"
#include "Foundation/Numbers.h"
#include "Hostside/Canvas/Toggle.h"
#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Board/UserSettingsDefinitionBoardEditing.h"
#include "LevelEditor/Workbench/PexlarHotKeyManager.h"
#include "LevelEditor/Workbench/SharedValues.h"

#include <algorithm>

namespace LevelEditor {

using OverlayEntry = BoardInspectorOverlaySettings::OverlayEntry;
using Norvex::ListViewString;
using Texts = std::vector<std::string>;

// The rows are found again by this text, so the list has to be filled with the same format that
// ToggleLayer and HideLayersFromSettings search for.
static std::string LayerName(int32_t layer) { return "Layer" + std::to_string(layer); }

// Returns a reference to the shared settings, so changes take effect in memory at once; the
// callers still have to call SaveSettings.
static UserSettingsDefinitionBoardEditing::BoardInspectorSettings &UserSettings() {
    return UserSettingsDefinitionBoardEditing::Instance().boardInspectorSettings;
}

// Makes sure that the list has the item if `is` is true, and lacks it otherwise.
template <typename T>
static void SetListed(std::vector<T> &list, const T &item, bool is) {
    // Calling this twice with the same arguments changes nothing more: an item that is present is
    // not added again, and removing erases all its copies.
    if (!is)
        std::erase(list, item);
    else if (!std::ranges::count(list, item))
        list.push_back(item);
}

// The lists must have their items before the saved choices are restored, since these are looked up
// among the rows. Layers come last: their update draws the overlays once more, now with the hidden
// layers known.
void BoardOverlayChoices::Begin() {
    boardInspectorConfig->overlaySettings.ResetOverlayVisibilty();
    UserSettingsDefinitionBoardEditing::OnAppliedSettings().Add({this, &BoardOverlayChoices::OnUserSettingsChanged});
    Texts layers, single{std::string(PexlarUtils::NULL_COMBO_SELECTION)}, several;
    // The maximum depth is included: if it is 3, the rows are Layer0 to Layer3. Starting at 0
    // without gaps makes the row index equal to the layer, on which IsHideLayer relies.
    for (int32_t layer = 0; layer <= boardInspectorConfig->MaxBoardDepth(); layer++)
        layers.push_back(LayerName(layer));
    // Entries that are not enabled get no row in either list, and the later updates pass over
    // them.
    for (const OverlayEntry &entry : boardInspectorConfig->overlaySettings.overlayEntries) {
        if (entry.enabled)
            (entry.mutex ? single : several).push_back(entry.displayName);
    }
    // The list holds the entry for no selection from the start, so it offers a real choice only
    // from the second item on.
    singleSelectOverlayListView->Host()->SetActive(single.size() > 1);
    // Selecting and deselecting share one handler, because the handlers read the whole selection
    // again instead of tracking single changes.
    const auto fill = [](ListViewString &list, Texts texts, const auto &handler) {
        list.SetDataSource(std::make_shared<ListViewString::Items>(std::move(texts)));
        list.Selected.Add(handler);
        list.Deselected.Add(handler);
    };
    fill(*hideLayerListView, std::move(layers),
         Delegate<void(int)>(this, [this](int index) { OnOverlayHideLayerListUpdate(index); }));
    const Delegate<void(int)> onOverlay(this, [this](int index) { OnBoardElementOverlayUpdate(index); });
    fill(*singleSelectOverlayListView, std::move(single), onOverlay);
    fill(*multiSelectOverlayListView, std::move(several), onOverlay);
    ActivateOverlaysFromSettings();
    HideLayersFromSettings();
    // The hot key manager is optional; without it the layers can still be chosen in the list.
    if (PexlarHotKeyManager *const keys = inspector->hotKeyManager.Get()) {
        constexpr std::string_view context = PexlarHotKeyMappingDefinition::CONTEXT_TOGGLELAYER;
        keys->RegisterContextAction(context, {{.funcName = "ToggleLayer"}, this});
        keys->ActivateContext(context);
    }
}

// --- Layers ---

bool BoardOverlayChoices::IsHideLayer(int32_t layer) const { return hideLayerListView->IsSelected(layer); }

// Without a board the count is 0, so the loops over layers do nothing.
int32_t BoardOverlayChoices::LayerCount() const {
    const MatchGame::BoardController *const board = inspector->editorBoardController();
    return board ? board->Board().Size().z : 0;
}

// Reads the list's selection and applies it to each layer of the board. The callback hears of all
// these layers even during a game, when the view itself is left alone.
void BoardOverlayChoices::DoHideLayers(const HiddenLayerCallback &callback) {
    const float alpha = UserSettingsDefinitionBoardEditing::Instance().hideLayerAlpha;
    const auto show = [&](int32_t layer, bool isHidden) {
        // The layer at the default depth is switched off entirely when hidden, while the others
        // only fade to the alpha from the settings.
        if (layer == boardInspectorConfig->DefaultDepth())
            inspector->Viewer().SetBoardLayerEnabled(layer, !isHidden);
        else
            inspector->Viewer().SetBoardLayerTransparency(layer, isHidden ? alpha : 1);
    };
    for (int32_t layer = 0; layer < LayerCount(); layer++) {
        const bool isHidden = IsHideLayer(layer);
        // During a game the board looks as it does for players, with all its layers.
        if (!inspector->playableBoardController())
            show(layer, isHidden);
        if (callback)
            callback(layer, isHidden);
    }
}

// The text is the layer's number: "2" toggles the row Layer2. A number without a row is ignored.
void BoardOverlayChoices::ToggleLayer(const std::string &text) {
    ListViewString &list = *hideLayerListView;
    const int index = list.DataSource()->IndexOf(LayerName(Parse<int32_t>(text)));
    if (index < 0)
        return;
    if (list.IsSelected(index))
        list.Deselect(index);
    else
        list.Select(index);
    // The -1 makes this call apply the selection without saving anything itself.
    OnOverlayHideLayerListUpdate(-1);
}

// Does three things in one pass over the layers: updates the view, collects the names of the
// blocks and modifiers that belong to hidden layers, and, after a click, records the hidden layers
// in the settings.
void BoardOverlayChoices::OnOverlayHideLayerListUpdate(int32_t index, const std::string &) {
    const bool isByUser = index >= 0;
    Norvex::PexlarConsoleLogger *const console = layerDescriptionConsole.Get();
    Texts blockers, modifiers;
    const auto describe = [](Texts &texts, const auto &infos, int32_t layer) {
        for (const auto &info : infos) {
            // Entries without a definition are skipped, as both the layer and the name are asked
            // of entries that have one.
            if (info.definition && info.LayerIndex() == layer)
                texts.push_back(Format("{0} ({1})", info.definition->Name(), info.DebugListPos));
        }
    };
    // Only layers of the current board are recorded. If the board has 3 layers and the settings
    // also list layer 5, a click leaves that 5 in place for a deeper board.
    DoHideLayers([&](int32_t layer, bool isHidden) {
        if (isHidden) {
            describe(blockers, boardInspectorConfig->blockDefinitions, layer);
            describe(modifiers, boardInspectorConfig->modifierDefinitions, layer);
        }
        if (isByUser)
            SetListed(UserSettings().hideLayers, layer, isHidden);
    });
    // The overlays ask IsHideLayer while they are drawn, so they must follow the layers. The index
    // is passed on to keep the difference between a click and a mere refresh.
    OnBoardElementOverlayUpdate(index);
    const auto write = [&](std::string_view title, Texts &texts) {
        std::ranges::sort(texts);
        // The title becomes the parent line of its group, and is left out if the group is empty.
        const auto line = texts.empty() ? nullptr : console->NewLine(std::string(title));
        for (std::string &text : texts)
            console->NewLine(std::move(text), line);
    };
    if (console) {
        console->Clear();
        // The console is shown only while there is something to list.
        console->Host()->SetActive(!blockers.empty() || !modifiers.empty());
        write("Blockers", blockers);
        write("Modifiers", modifiers);
    }
    if (isByUser)
        UserSettingsDefinitionBoardEditing::Instance().SaveSettings();
}

// Saved layers that have no row are skipped but stay in the settings. The final update gets -1, so
// it does not rewrite the list that has just been read.
void BoardOverlayChoices::HideLayersFromSettings() {
    ListViewString &list = *hideLayerListView;
    for (const int32_t layer : UserSettings().hideLayers) {
        if (const int index = list.DataSource()->IndexOf(LayerName(layer)); index >= 0)
            list.Select(index, false, false);
    }
    OnOverlayHideLayerListUpdate(-1);
}

void BoardOverlayChoices::OnUserSettingsChanged(const UserSettingsDefinitionBoardEditing &before,
                                                const UserSettingsDefinitionBoardEditing &now) {
    // Only a new alpha needs work here. During a game the layers stay as they are for players.
    if (before.hideLayerAlpha != now.hideLayerAlpha && !inspector->playableBoardController())
        FadeLayersAnew();
}

// Makes all layers opaque before it fades the hidden ones again.
void BoardOverlayChoices::FadeLayersAnew() {
    for (int32_t layer = 0; layer < LayerCount(); layer++)
        inspector->Viewer().SetBoardLayerTransparency(layer, 1);
    DoHideLayers();
}

// --- Overlays ---

void BoardOverlayChoices::OnBoardElementOverlayUpdate(int32_t index, const std::string &) {
    // One handler serves both lists, so the index cannot tell which list was clicked; it only
    // shows that the user did it. Each entry is therefore compared with its own list.
    const bool isByUser = index >= 0;
    for (OverlayEntry &entry : boardInspectorConfig->overlaySettings.overlayEntries) {
        const ListViewString &list = entry.mutex ? *singleSelectOverlayListView : *multiSelectOverlayListView;
        const int place = list.DataSource()->IndexOf(entry.displayName);
        // An entry without a row keeps its state, and its saved choice is not touched.
        if (place < 0)
            continue;
        entry.enableOverlay = list.IsSelected(place);
        if (isByUser)
            SetListed(UserSettings().enabledOverlays, entry.displayName, entry.enableOverlay);
    }
    if (isByUser)
        UserSettingsDefinitionBoardEditing::Instance().SaveSettings();
    // The choices are stored even without a board; only the drawing needs one.
    if (const auto *const board = inspector->editorBoardController())
        inspector->Viewer().BoardOverlayMgr()->RedrawBoardElementOverlays(
            {.boardModel = &board->Board(),
             .hideLayerDelegate = [this](int32_t layer) { return IsHideLayer(layer); },
             .boardStateDef = inspector->BoardState()});
}

void BoardOverlayChoices::ActivateOverlaysFromSettings() {
    Texts &enabled = UserSettings().enabledOverlays;
    // Runs backwards because names that match no row are erased on the way. With three names and
    // the middle one unknown, i goes 2, 1, 0, and erasing at 1 does not move the name at 0.
    for (size_t i = enabled.size(); i-- > 0;) {
        ListViewString &single = *singleSelectOverlayListView;
        ListViewString &several = *multiSelectOverlayListView;
        if (const int alone = single.DataSource()->IndexOf(enabled[i]); alone >= 0)
            single.Select(alone, false);
        else if (const int beside = several.DataSource()->IndexOf(enabled[i]); beside >= 0)
            several.Select(beside, false, false);
        else
            enabled.erase(enabled.begin() + std::ptrdiff_t(i));
    }
    OnBoardElementOverlayUpdate(-1);
}

// --- Block remapping ---

void BoardOverlayChoices::ShowBlockRemap() {
    // A new board starts without remappings, so there is something to do only if the toggle is on.
    blockRemapToggle->Host()->SetActive(!boardInspectorConfig->blockRemapGroup.list.empty());
    if (blockRemapToggle->IsOn())
        OnToggleBlockRemap(true);
}

void BoardOverlayChoices::OnToggleBlockRemap(bool enable) {
    for (const MatchGame::BlockRemap &remap : boardInspectorConfig->blockRemapGroup.list) {
        // The board is reached through the editor only after HasBoard has confirmed it, and pairs
        // that lack a block are skipped since both are dereferenced below.
        if (!inspector->HasBoard() || !remap.IsComplete())
            continue;
        MatchGame::BoardModel &board = inspector->Editor().Board();
        if (enable)
            board.AddBlockDefinitionRemapping(*remap.origBlock, *remap.newBlock);
        else
            board.RemoveBlockDefinitionRemapping(*remap.origBlock, *remap.newBlock);
    }
}

void BoardOverlayChoices::Describe(TypeDescription<BoardOverlayChoices> type) {
    using Self = BoardOverlayChoices;
    // Begin gives the hot key manager ToggleLayer by name, so the name there and the method listed
    // here have to agree.
    type.Base<Component>()
        .Fields<&Self::hideLayerListView, &Self::singleSelectOverlayListView, &Self::multiSelectOverlayListView,
                &Self::layerDescriptionConsole, &Self::blockRemapToggle>()
        .Methods<&Self::ToggleLayer, &Self::OnToggleBlockRemap>();
}
DESCRIBED_TYPE(BoardOverlayChoices, "LevelEditor.BoardOverlayChoices")

}
