/*
 * Lets the chat actions of a team be tried without a chat: they write what was asked of them into
 * their status and return a null request, so nothing is sent. Their input comes from an optional
 * field with a stored value beside it, but they differ in when that value is used.
 */
#include "Game/Teams/Widgets/ChatWidgets.h"

#include "Game/Configuration/ClubsConfig.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/UI/Text/TextWidgets.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

ServiceAction::Request ChatGetClubChannelAction::Run() {
    // An empty or absent field falls back to clubId: with clubId "c1", typing "c2" reports c2, and
    // clearing the field reports c1 again.
    const std::string typed = clubIdText ? clubIdText->Text() : "";
    SetStatus("Getting club channel : " + (typed.empty() ? clubId : typed));
    return nullptr;
}

void ChatRetrieveChannelMessagesAction::OnCreated() {
    ChatActionUIWidget::OnCreated();
    // The configured limit goes into the field too, so that QueryLimit, which reads the field,
    // starts out with the same number.
    queryLimit = Norvex::Services::Config()->Get<ClubsConfig>()->maxClubChatReceiveMessageCount;
    if (queryLimitText)
        queryLimitText->SetText(ToText(queryLimit));
}

int32_t ChatRetrieveChannelMessagesAction::QueryLimit() const {
    // An existing field is the sole source: cleared or holding "abc", it gives 0 and not
    // queryLimit.
    return queryLimitText ? TryParse<int32_t>(queryLimitText->Text()).value_or(0) : queryLimit;
}

ServiceAction::Request ChatRetrieveChannelMessagesAction::Run() {
    SetStatus("Retrieve club channel messages");
    return nullptr;
}

ServiceAction::Request ChatSendChannelMessageAction::Run() {
    // Message counts just when there is no field. An empty field means an empty message and ends
    // in the failure status.
    const std::string message = messageText ? messageText->Text() : Message;
    SetStatus("Send club channel message:" + message);
    if (message.empty())
        SetStatus("Send Message Failed - message is empty");
    return nullptr;
}

// A test control that does nothing, since the chat is off.
class IGetClubChannelHelper {};
class GetClubChannelHelper final : public Norvex::PopupWidget, public IGetClubChannelHelper {
public:
    static void Describe(TypeDescription<GetClubChannelHelper> type) { type.Base<Norvex::PopupWidget>(); }
};

void ChatUIWidgetBase::Describe(TypeDescription<ChatUIWidgetBase> type) { type.Base<StatusWidget>(); }
void ChatActionUIWidget::Describe(TypeDescription<ChatActionUIWidget> type) { type.Base<StartableWidget>(); }
void ChatGetClubChannelAction::Describe(TypeDescription<ChatGetClubChannelAction> type) {
    type.Base<ChatActionUIWidget>().Fields<&ChatGetClubChannelAction::clubIdText>();
}
void ChatRetrieveChannelMessagesAction::Describe(TypeDescription<ChatRetrieveChannelMessagesAction> type) {
    type.Base<ChatActionUIWidget>().Fields<&ChatRetrieveChannelMessagesAction::queryLimitText>();
}
void ChatSendChannelMessageAction::Describe(TypeDescription<ChatSendChannelMessageAction> type) {
    type.Base<ChatActionUIWidget>().Fields<&ChatSendChannelMessageAction::messageText>();
}
DESCRIBED_TYPE(GetClubChannelHelper, "Tarrowby.GetClubChannelHelper")
DESCRIBED_TYPE(ChatUIWidgetBase, "Tarrowby.ChatUIWidgetBase")
DESCRIBED_TYPE(ChatActionUIWidget, "Tarrowby.ChatActionUIWidget")
DESCRIBED_TYPE(ChatGetClubChannelAction, "Tarrowby.ChatGetClubChannelAction")
DESCRIBED_TYPE(ChatRetrieveChannelMessagesAction, "Tarrowby.ChatRetrieveChannelMessagesAction")
DESCRIBED_TYPE(ChatSendChannelMessageAction, "Tarrowby.ChatSendChannelMessageAction")

}
