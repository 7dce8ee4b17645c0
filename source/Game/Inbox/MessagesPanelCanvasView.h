#pragma once

#include "Game/Inbox/SocialPanelMessageBox.h"
#include "Game/Map/Panel/SocialPanel.h"

#include "Hostside/Frames/Routine.h"

namespace Hostside {
class LayoutGroup;
class ScrollView;
}

namespace Tarrowby {

class ButtonStateController;

// The page of the map's panel with the messages of the older inbox. Its rows are made when it is shown, and follow the
// inbox from then on.
class MessagesPanelCanvasView final : public SocialPanelCanvasView {
public:
    void ShowView() override;
    void HideView() override;

    void SelectAllMessages();
    void DeselectAllMessages();
    void AcceptSelectedMessageBoxes();

    static void Describe(TypeDescription<MessagesPanelCanvasView> type);

protected:
    void OnCreated() override;

private:
    using Rows = std::map<std::string, Ref<SocialPanelMessageBox>, std::less<>>;

    void OnInboxUpdated();
    // Makes a few rows in each frame.
    void PlaceRows();
    void RemoveRow(const Ref<SocialPanelMessageBox> &row, bool layOut);
    void OnMessageAction(SocialPanelMessageBox &row, SocialPanelMessageBox::ActionType action);
    void ShowSelection() const;
    // Lays out the rows once they have their sizes.
    void LayOut();
    Routine LayoutRoutine();

    Ref<ScrollView> scrollRect;
    // Each has a child "Common_Ui_Button_Accept", and a check box "All".
    Ref<SceneObject> portraitButtons;
    Ref<SceneObject> landscapeButtons;
    // Shown while there are messages.
    Ref<SceneObject> notificationIcon;
    Ref<Label> notificationIconText;
    Ref<Label> emptyMessagesText;

    Rows inboxMessagesMap;
    Rows selectedMessageBoxes;
    bool isInited = false;
    Vector2 sectionContainersSizeDelta;
    Routine layout;
};

}
