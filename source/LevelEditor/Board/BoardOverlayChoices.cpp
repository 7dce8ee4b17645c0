#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Board/UserSettingsDefinitionBoardEditing.h"

#include <algorithm>

// What the user wants to see over the board.
namespace LevelEditor {

void BoardInspectorController::ShowOverlayChoices() {
    const std::vector<std::string> &enabled =
        UserSettingsDefinitionBoardEditing::Instance().boardInspectorSettings.enabledOverlays;
    std::vector<std::shared_ptr<Norvex::IconListItem>> items;
    std::vector<int> chosen;
    for (BoardInspectorOverlaySettings::OverlayEntry &entry : boardInspectorConfig->overlaySettings.overlayEntries) {
        if (!entry.enabled)
            continue;
        if (std::ranges::count(enabled, entry.displayName))
            chosen.push_back(int(items.size()));
        items.push_back(std::make_shared<Norvex::IconListItem>(entry.displayName, nullptr, &entry));
    }
    overlayList->SetDataSource(std::make_shared<Norvex::IconList>(std::move(items)));
    overlayList->SelectionChanged.Add({this, &BoardInspectorController::OnOverlaysChosen});
    overlayList->SetSelectedIndices(chosen);
    OnOverlaysChosen();
}

void BoardInspectorController::OnOverlaysChosen() {
    UserSettingsDefinitionBoardEditing &user = UserSettingsDefinitionBoardEditing::Instance();
    std::vector<std::string> &enabled = user.boardInspectorSettings.enabledOverlays;
    const std::vector<std::string> before = std::exchange(enabled, {});
    boardInspectorConfig->overlaySettings.ResetOverlayVisibilty();
    for (const int index : overlayList->SelectedIndices()) {
        auto &entry = *(*overlayList->DataSource())[index]->DataAs<BoardInspectorOverlaySettings::OverlayEntry *>();
        entry.enableOverlay = true;
        enabled.push_back(entry.displayName);
    }
    if (enabled != before)
        user.SaveSettings();
    RedrawOverlays();
}

void BoardInspectorController::RedrawOverlays() {
    if (!boardController)
        return;
    boardViewer->BoardOverlayMgr()->RedrawBoardElementOverlays({.boardModel = &boardController->Board(),
                                                                .hideLayerDelegate = [](int32_t) { return false; },
                                                                .boardStateDef = BoardState()});
}

}
