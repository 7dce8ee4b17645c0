#pragma once

#include "Game/Inbox/SocialPanelMessageBox.h"
#include "Game/Profile/IProfilePanels.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/ComponentBinder.h"

#include <set>

namespace Hostside {
class Material;
class ScrollView;
}

namespace Tarrowby {

class ButtonStateController;
class InboxV3Manager;
class MessageV3Data;

// The panel of the profile page with the messages of both inboxes, those of the older one first. The player ticks
// messages and accepts them together. Rows stay from one showing to the next, as long as their messages do.
class InboxPanelComponent final : public Norvex::AbstractBindableComponent, public IInboxPanelComponent {
public:
    void Bind() override;
    void Unbind() override { DeselectAllMessages(); }

    // Marks all messages as read.
    void OnPanelDisplayed() override;

    void SelectAllMessages();
    void DeselectAllMessages() override;
    void AcceptSelectedMessageBoxes();

    static void Describe(TypeDescription<InboxPanelComponent> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    using Rows = std::map<std::string, Ref<SocialPanelMessageBox>, std::less<>>;

    void OnInboxUpdated();
    void UpdateUnreadMessagesIndicator();
    void BindInboxV1Messages();
    void BindInboxV3Messages();
    // Whether another row may be made in this frame. The other rows follow in the next frames.
    bool MayMakeRow() const { return rowsMade < SocialPanelMessageBox::RowsPerFrame; }
    void BindMessages();
    void GoOnBinding();
    SocialPanelMessageBox *CreateInboxV3MessageBox(const MessageV3Data &record);
    SocialPanelMessageBox *CreateRow(AbstractInboxMessageModel &model, const Message &message);
    void RefreshInbox();
    void OnMessageAction(SocialPanelMessageBox &row, SocialPanelMessageBox::ActionType action);
    void ApplyAction(SocialPanelMessageBox &row, SocialPanelMessageBox::ActionType action);
    void RemoveRow(const std::string &id);

    Ref<ScrollView> scrollRect;
    Ref<Label> totalMessagesCount;
    Ref<Material> greenTextMat;
    Ref<Sprite> greenPipSprite;
    Ref<Material> redTextMat;
    Ref<Sprite> redPipSprite;
    Ref<Image> pipImage;
    Ref<SceneObject> totalMessagesCountPipObject;
    Ref<SceneObject> emptyMessagesText;
    Ref<ToggleCheckBox> selectAllCheckBox;
    Ref<ButtonStateController> acceptMessageButtonStateController;

    Rows inboxMessages;
    // The ids of the rows from the newer one of the two inboxes.
    std::set<std::string, std::less<>> inboxV3MessageIDs;
    Rows selectedMessages;
    std::set<std::string, std::less<>> validMessageIDs;
    // Whether the rows match the messages of both inboxes.
    bool inboxInitialized = false;
    int32_t rowsMade = 0;
    bool goesOnInNextFrame = false;
    Norvex::BusHandlers handlers;
};

}
