#pragma once

#include "Game/Inbox/InboxMessageModel.h"
#include "Game/Profile/WendalPlayerProfileWrapper.h"

#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class PlayerIconComponent;
class ToggleCheckBox;

// The row of one message, with who sent it and a box to tick.
class SocialPanelMessageBox : public Component {
public:
    enum class ActionType : int32_t { Selected, Deselected, Deleted };
    // Making more rows at once would make the game falter.
    static constexpr int32_t RowsPerFrame = 4;

    using ActionHandler = Delegate<void(SocialPanelMessageBox &row, ActionType action)>;

    // actionHandler is called when the row is ticked or unticked, and when it is no longer needed.
    virtual void Initialize(AbstractInboxMessageModel &model, const Message &message, ActionHandler actionHandler);
    // Has the model accept the message, and then tells the handler that the row is no longer needed.
    virtual void Accept();
    const Tarrowby::Message &Message() const { return message; }

    // Called by the check box.
    void SelectThisMessage() { Tell(ActionType::Selected); }
    void DeselectThisMessage() { Tell(ActionType::Deselected); }

    bool IsTicked() const;
    // These have the same effect as a tap on the check box.
    void EnableCheckMark();
    void DisableCheckMark();
    // Stops waiting for the sender's profile.
    void CleanupForDestroy();

    static void Describe(TypeDescription<SocialPanelMessageBox> type);

protected:
    void OnDestroyed() override { CleanupForDestroy(); }

private:
    void Tell(ActionType action) { onMessageBoxAction(*this, action); }
    void ShowAdministrators();
    void ShowSender(const PlayerPtr &player);
    void SetBodyText(const std::string &senderName);

    Ref<PlayerIconComponent> playerIcon;
    Ref<ToggleCheckBox> toggleButton;
    Ref<Image> iconImage;
    Ref<Label> amountText;
    Ref<Sprite> adminProfilePicture;
    Ref<Label> bodyText;

    Ref<AbstractInboxMessageModel> model;
    Tarrowby::Message message;
    ActionHandler onMessageBoxAction;
    WendalPlayerProfileWrapper::ProfileFuture playerFuture;
};

}
