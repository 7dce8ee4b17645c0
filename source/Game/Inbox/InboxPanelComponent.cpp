/*
 * Keeps one row for each message of two inboxes and lets the player tick and accept them. An
 * update marks the list as stale, and Bind then has BindMessages collect the valid IDs, reuse or
 * make rows, and drop the rest through RefreshInbox. Only a limited number of rows is made in one
 * frame; GoOnBinding continues in the next. Rows report back to OnMessageAction, which keeps
 * selectedMessages in step. Both inboxes share inboxMessages, while inboxV3MessageIDs remembers
 * which IDs belong to the newer one.
 */
#include "Game/Inbox/InboxPanelComponent.h"

#include "Game/Events/SocialEvents.h"
#include "Game/Inbox/InboxV3Manager.h"
#include "Game/UI/Controls/ButtonStateController.h"
#include "Game/UI/Controls/ToggleableButton.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Scene/Instantiate.h"

#include <ranges>

namespace Tarrowby {

using namespace Norvex;
using RowAction = SocialPanelMessageBox::ActionType;

static IInboxManager &OlderInbox() { return *ServiceRef<IInboxManager>(); }
static InboxV3Manager &CurrentInbox() { return *ServiceRef<InboxV3Manager>(); }

void InboxPanelComponent::OnCreated() {
    AbstractBindableComponent::OnCreated();
    if (Platform::IsWeb)
        scrollRect->SetScrollSensitivity(25);
    handlers.Add<InboxUpdateEvent>(this, &InboxPanelComponent::OnInboxUpdated);
}

void InboxPanelComponent::OnDestroyed() {
    // Unsubscribes before the base class tears down, so that no update reaches a panel that is
    // being destroyed.
    handlers.Remove();
    AbstractBindableComponent::OnDestroyed();
}

// --- The rows ---

void InboxPanelComponent::Bind() {
    UpdateUnreadMessagesIndicator();
    DeselectAllMessages();
    // If the list is up to date, the rows stay and only the indicator and the selection are reset.
    if (!inboxInitialized)
        BindMessages();
}

void InboxPanelComponent::BindMessages() {
    validMessageIDs.clear();
    // The count of new rows starts anew, unless an earlier call in this frame has reached the limit.
    if (!goesOnInNextFrame)
        rowsMade = 0;
    BindInboxV1Messages();
    BindInboxV3Messages();
    RefreshInbox();
    // No room for another row means that some may be missing. If the last row needed just used up
    // the limit, one more pass runs and finds nothing to make.
    inboxInitialized = MayMakeRow();
    // The exchange sets the flag and schedules only if it was unset, so several calls in one frame
    // lead to a single continuation.
    if (!inboxInitialized && !std::exchange(goesOnInNextFrame, true))
        Services::Async()->OnNextFrame(Delegate(this, &InboxPanelComponent::GoOnBinding));
}

void InboxPanelComponent::GoOnBinding() {
    // Cleared first, so that BindMessages starts a new count and can schedule a further pass. If
    // the panel is hidden by now, inboxInitialized stays false and the next Bind finishes the
    // work.
    goesOnInNextFrame = false;
    if (!inboxInitialized && Host()->IsActiveInHierarchy())
        BindMessages();
}

void InboxPanelComponent::OnInboxUpdated() {
    inboxInitialized = false;
    if (Host()->IsActiveInHierarchy())
        return Bind();
    // A hidden panel builds nothing. Its rows are switched off, and the next binding switches on
    // those whose messages still exist.
    for (const auto &[id, row] : inboxMessages)
        row->Host()->SetActive(false);
}

SocialPanelMessageBox *InboxPanelComponent::CreateRow(AbstractInboxMessageModel &model, const Message &message) {
    // Counts the rows of both inboxes, so they share one limit for each frame.
    ++rowsMade;
    const auto row = Instantiate(model.Template(), scrollRect->Content())->GetComponent<SocialPanelMessageBox>();
    row->Initialize(model, message, Delegate(this, &InboxPanelComponent::OnMessageAction));
    return row;
}

void InboxPanelComponent::BindInboxV1Messages() {
    int position = 0;
    for (const Message &message : OlderInbox().Messages()) {
        // Counts every message, including those without a model. If the second of three has none,
        // the third still asks for index 2.
        const int index = position++;
        AbstractInboxMessageModel *model = nullptr;
        auto row = inboxMessages.find(message.id);
        if (row != inboxMessages.end())
            row->second->Host()->SetActive(true);
        else if (!(model = OlderInbox().GetInboxMessageModel(message)))
            continue;
        else if (MayMakeRow())
            row = inboxMessages.emplace(message.id, CreateRow(*model, message)).first;
        // Reached even if the limit held the row back, so OnPanelDisplayed can mark the message as
        // read. A message without a model has already been skipped.
        validMessageIDs.insert(message.id);
        if (row != inboxMessages.end())
            row->second->GetTransform()->SetSiblingIndex(index);
    }
}

void InboxPanelComponent::BindInboxV3Messages() {
    for (const MessageV3Data &record : CurrentInbox().Messages()) {
        const std::string id = record.Id();
        if (const auto row = inboxMessages.find(id); row != inboxMessages.end()) {
            row->second->Host()->SetActive(true);
        } else if (MayMakeRow()) {
            SocialPanelMessageBox *created = CreateInboxV3MessageBox(record);
            if (!created)
                continue;
            inboxMessages.emplace(id, created);
        }
        // The ID is noted even while its row waits for a later frame. Whether a model exists is
        // found out only when the row is made.
        inboxV3MessageIDs.insert(id);
        validMessageIDs.insert(id);
    }
}

// Converts the record to the older message form, so that rows and models handle both inboxes
// alike. Returns null if no model serves it, and the caller then leaves the message out.
SocialPanelMessageBox *InboxPanelComponent::CreateInboxV3MessageBox(const MessageV3Data &record) {
    if (AbstractInboxMessageModel *model = CurrentInbox().GetInboxMessageModel(record))
        return CreateRow(*model, InboxV3Manager::ConvertMessageV3DataToMessageV1(record));
    Services::GetLogger<InboxPanelComponent>().Error(
        "InboxPanelComponent CreateInboxMessageV3 could not get model for converted message with data {0}:{1}:{2} ",
        record.Id(), record.DataType(), Json::Stringify(record.Data()));
    return nullptr;
}

void InboxPanelComponent::RemoveRow(const std::string &id) {
    if (const auto row = inboxMessages.find(id); row != inboxMessages.end() && row->second) {
        row->second->CleanupForDestroy();
        Destroy(row->second->Host());
    }
    // The ID must not refer to the key inside either container, because the first erase would
    // destroy it before the second uses it. Callers pass copies.
    inboxMessages.erase(id);
    inboxV3MessageIDs.erase(id);
}

void InboxPanelComponent::RefreshInbox() {
    // Collected first, because RemoveRow changes the map that is being searched.
    std::vector<std::string> gone;
    std::ranges::copy_if(std::views::keys(inboxMessages), std::back_inserter(gone),
                         [&](const std::string &id) { return !validMessageIDs.contains(id); });
    std::ranges::for_each(gone, [&](const std::string &id) { RemoveRow(id); });
    // RemoveRow was called only for IDs with rows. This also drops IDs noted while their row was
    // waiting, if their message has gone since.
    std::erase_if(inboxV3MessageIDs, [&](const std::string &id) { return !validMessageIDs.contains(id); });
    emptyMessagesText->SetActive(inboxMessages.empty());
    UpdateUnreadMessagesIndicator();
    // Comes after the removal and empties selectedMessages, so that it keeps no pointers to
    // destroyed rows.
    DeselectAllMessages();
}

void InboxPanelComponent::UpdateUnreadMessagesIndicator() {
    // Counts the rows made so far, so the number can grow over several frames. The colour depends
    // only on the unread messages of the older inbox.
    totalMessagesCount->SetText(ToText(inboxMessages.size()));
    const bool isAllRead = OlderInbox().UnreadMessageCount() < 1;
    pipImage->SetSprite((isAllRead ? greenPipSprite : redPipSprite).Get());
    totalMessagesCount->SetSharedMaterial((isAllRead ? greenTextMat : redTextMat).Get());
    totalMessagesCountPipObject->SetActive(!inboxMessages.empty());
}

void InboxPanelComponent::OnPanelDisplayed() {
    // The older inbox's messages, also those whose rows are still to be made.
    std::vector<Message> older;
    std::ranges::copy_if(OlderInbox().Messages(), std::back_inserter(older),
                         [&](const Message &message) { return validMessageIDs.contains(message.id); });
    CurrentInbox().SetMessagesAsRead({inboxV3MessageIDs.begin(), inboxV3MessageIDs.end()});
    OlderInbox().SetMessagesAsRead(older);
}

// --- Choosing and accepting ---

// Ticking one row changes the selection, and accepting one may rebuild the list, so the loops use copies.
void InboxPanelComponent::SelectAllMessages() {
    if (inboxMessages.empty())
        return selectAllCheckBox->SetToggleState(false, false);
    for (const auto &[id, row] : Rows(inboxMessages)) {
        // Rows already selected are passed over, so only the missing ones get their check mark.
        if (!selectedMessages.contains(id))
            row->EnableCheckMark();
    }
    acceptMessageButtonStateController->SetInteractable(true);
}

void InboxPanelComponent::DeselectAllMessages() {
    for (const auto &[id, row] : Rows(inboxMessages)) {
        if (row->IsTicked())
            row->DisableCheckMark();
    }
    // Clears what the rows did not take out themselves, for OnMessageAction ignores their reports
    // while messages are being processed.
    selectedMessages.clear();
    acceptMessageButtonStateController->SetInteractable(false);
}

void InboxPanelComponent::AcceptSelectedMessageBoxes() {
    OlderInbox().ProcessMessages({this, [this] {
                                      for (const auto &[id, row] : Rows(selectedMessages)) {
                                          if (row)
                                              row->Accept();
                                      }
                                      selectedMessages.clear();
                                      acceptMessageButtonStateController->SetInteractable(true);
                                  }});
    InboxUtilities::ShowPresents();
}

void InboxPanelComponent::OnMessageAction(SocialPanelMessageBox &row, RowAction action) {
    const auto known = inboxMessages.find(row.Message().id);
    // Acts only on the row now listed under this ID, so a late report from a replaced or removed
    // row changes nothing. The controls below are updated in either case.
    if (known != inboxMessages.end() && known->second == &row && !OlderInbox().IsProcessingMessages())
        ApplyAction(row, action);
    // The box is ticked when the sizes agree: 3 of 3 selected ticks it, 2 of 3 does not.
    selectAllCheckBox->SetToggleState(selectedMessages.size() == inboxMessages.size(), false);
    acceptMessageButtonStateController->SetInteractable(!selectedMessages.empty());
}

void InboxPanelComponent::ApplyAction(SocialPanelMessageBox &row, RowAction action) {
    // A copy, since RemoveRow destroys the row whose message holds the ID.
    const std::string id = row.Message().id;
    if (action == RowAction::Selected) {
        selectedMessages[id] = &row;
        return;
    }
    // Every action but Selected ends the selection. Only Deleted also removes the row.
    selectedMessages.erase(id);
    if (action == RowAction::Deleted)
        RemoveRow(id);
}

void InboxPanelComponent::Describe(TypeDescription<InboxPanelComponent> type) {
    using Self = InboxPanelComponent;
    type.Base<AbstractBindableComponent>()
        .Interface<IInboxPanelComponent>()
        .Fields<&Self::scrollRect, &Self::totalMessagesCount, &Self::greenTextMat, &Self::greenPipSprite,
                &Self::redTextMat, &Self::redPipSprite, &Self::pipImage, &Self::totalMessagesCountPipObject,
                &Self::emptyMessagesText, &Self::selectAllCheckBox, &Self::acceptMessageButtonStateController>()
        .Methods<&Self::SelectAllMessages, &Self::DeselectAllMessages, &Self::AcceptSelectedMessageBoxes>();
}
DESCRIBED_TYPE(InboxPanelComponent, "Tarrowby.InboxPanelComponent")

}
