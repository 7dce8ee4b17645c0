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
    // So many may be made at once without the game faltering.
    static constexpr int32_t RowsPerFrame = 4;

    using ActionHandler = Delegate<void(SocialPanelMessageBox &row, ActionType action)>;

    // The rows call back with what happens to them.
    virtual void Initialize(AbstractInboxMessageModel &model, const Message &message, ActionHandler actionHandler);
    // Has the model perform what the message is for. Tells that the row is done with, if so.
    virtual void Accept();
    const Tarrowby::Message &Message() const { return message; }

    // For the check box.
    void SelectThisMessage() { Tell(ActionType::Selected); }
    void DeselectThisMessage() { Tell(ActionType::Deselected); }

    bool IsTicked() const;
    // Both are told like a tap.
    void EnableCheckMark();
    void DisableCheckMark();
    // It no longer waits for the sender's profile.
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
