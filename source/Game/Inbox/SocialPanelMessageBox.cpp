/*
 * Fills one row with a message and accepts that message when asked. Initialize takes the icon and
 * amount from the model, then shows either the administrators' texts or a sender, whose profile
 * may arrive later through playerFuture. Accept hands the message to the model through PaidOnce
 * and reports to the row's owner by way of the action handler, which may then remove the row.
 */
#include "Game/Inbox/SocialPanelMessageBox.h"

#include "Game/Inbox/InboxMessageTypes.h"
#include "Game/Player/Records/InboxV3Data.h"
#include "Game/Profile/PlayerIconComponent.h"
#include "Game/Profile/PlayerProfileUtil.h"
#include "Game/UI/Controls/ToggleableButton.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void SocialPanelMessageBox::Initialize(AbstractInboxMessageModel &newModel, const Tarrowby::Message &newMessage,
                                       ActionHandler actionHandler) {
    // Detaches the row from an earlier message first. Otherwise a late profile could put the
    // former sender's name and picture on the new message.
    CleanupForDestroy();
    model = &newModel;
    message = newMessage;
    onMessageBoxAction = std::move(actionHandler);
    iconImage->SetSprite(model->IconSprite());
    if (amountText)
        amountText->SetText(model->Amount(message));
    if (InboxUtilities::FromAdmin(&message))
        return ShowAdministrators();
    // Shows the text for an unnamed friend until ShowSender has a name, and for good if there is
    // no future to wait for.
    SetBodyText("");
    playerFuture = ServiceRef<WendalPlayerProfileWrapper>()->TryGetPlayer(message.fromId);
    if (playerFuture)
        playerFuture->AddListener(Delegate(this, &SocialPanelMessageBox::ShowSender));
}

void SocialPanelMessageBox::ShowAdministrators() {
    playerIcon->ImagePart()->SetupWithSprite(adminProfilePicture.Get());
    playerIcon->FramePart()->SetVisible(false);
    const bool isAboutStreak = message.data && message.data->subType == WendalInboxMessageType::DAILY_REWARD_SET_STREAK;
    bodyText->SetText(Services::Translation()->Translate(isAboutStreak ? "inbox_message_daily_reward_set_streak"
                                                                       : "inbox_message_from_admin"));
}

void SocialPanelMessageBox::ShowSender(const PlayerPtr &player) {
    playerIcon->SetupWithPlayer(player);
    // Without a player, the text for an unnamed friend from Initialize stays.
    if (!player)
        return;
    const std::string &name = player->DisplayName;
    // A name that is empty, or that IsForeignName reports for this label, is replaced by one made
    // from the player's id.
    const bool isReadable = !name.empty() && !LabelTextUtility::IsForeignName(bodyText, name);
    SetBodyText(isReadable ? name : PlayerProfileUtil::GetFallbackUIDisplayName(player->Id));
}

// An empty name stands for an unknown sender. The older and the V3 types of a life message share
// their texts. For a type that isn't listed here, the label keeps the text it had.
void SocialPanelMessageBox::SetBodyText(const std::string &senderName) {
    using Type = WendalInboxMessageType;
    const ServiceRef<ITranslationService> words = Services::Translation();
    const std::string sender = senderName.empty() ? words->Translate("inbox_message_generic_friend") : senderName;
    const auto say = [&](std::string_view key) { bodyText->SetText(words->Translate(key, sender)); };
    if (message.type == Type::LIFE || message.type == Type::SEND_LIFE_V3)
        say("inbox_message_life_from_friend");
    else if (message.type == Type::REQUEST_LIFE || message.type == Type::REQUEST_LIFE_V3)
        say("inbox_message_request_life_from_friend");
    else if (message.type == Type::TEAM_REWARD)
        bodyText->SetText(words->Translate("inbox_message_from_teammate", sender,
                                           message.data ? message.data->subType : std::string()));
}

void SocialPanelMessageBox::Accept() {
    // Looks in both inboxes, as the row doesn't know which of them its message came from.
    const bool isThere =
        ServiceRef<IInboxManager>()->HasMessage(message.id) || ServiceRef<IInboxV3Manager>()->HasMessage(message.id);
    // A message that is in neither inbox counts as taken: nothing is paid, but the row is still
    // reported as deleted.
    bool isTaken = !isThere;
    if (isThere)
        PaidOnce::Pay(PaidOnce::PRESENT, InboxV3Message::PresentId(message.id, message.fromId, message.GenericData),
                      [&] { isTaken = model->OnAccept(message, {}); });
    if (isTaken)
        Tell(ActionType::Deleted);
}

bool SocialPanelMessageBox::IsTicked() const { return toggleButton->IsToggled(); }
// MessagesPanelCanvasView::SelectAllMessages empties its selection before calling this, and counts
// on the tick being reported back as a Selected action.
void SocialPanelMessageBox::EnableCheckMark() { toggleButton->SetToggleState(true, true); }
void SocialPanelMessageBox::DisableCheckMark() { toggleButton->SetToggleState(false, true); }

// Can be called repeatedly: Initialize runs it before the row has a future, and the owner runs it
// again before destroying the row. Without it, the future would keep a listener that points to a
// destroyed row.
void SocialPanelMessageBox::CleanupForDestroy() {
    if (playerFuture)
        playerFuture->ClearAllListenersWithTarget(this);
    playerFuture = nullptr;
    if (playerIcon)
        playerIcon->CleanupListeners();
}

void SocialPanelMessageBox::Describe(TypeDescription<SocialPanelMessageBox> type) {
    type.Base<Component>()
        .Fields<&SocialPanelMessageBox::playerIcon, &SocialPanelMessageBox::toggleButton,
                &SocialPanelMessageBox::iconImage, &SocialPanelMessageBox::amountText,
                &SocialPanelMessageBox::adminProfilePicture, &SocialPanelMessageBox::bodyText>()
        .Methods<&SocialPanelMessageBox::Accept, &SocialPanelMessageBox::SelectThisMessage,
                 &SocialPanelMessageBox::DeselectThisMessage>();
}
DESCRIBED_TYPE(SocialPanelMessageBox, "Tarrowby.SocialPanelMessageBox")

}
