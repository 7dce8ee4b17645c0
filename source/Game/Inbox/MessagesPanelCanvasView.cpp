/*
 * Keeps a page of rows in step with the messages of IInboxManager and lets the player tick and
 * accept several at once. An InboxUpdateEvent refreshes the counters and calls PlaceRows, which
 * reuses rows by message id, makes missing ones in batches over several frames, and removes the
 * rest. Rows report back through OnMessageAction, which is what fills selectedMessageBoxes.
 * isInited tells whether the rows are complete; while it is false, ShowView places them again.
 */
#include "Game/Inbox/MessagesPanelCanvasView.h"

#include "Game/Events/SocialEvents.h"
#include "Game/UI/Controls/ButtonStateController.h"
#include "Game/UI/Controls/ToggleableButton.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/LayoutGroup.h"
#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;

static IInboxManager &ShownInbox() { return *ServiceRef<IInboxManager>(); }

void MessagesPanelCanvasView::OnCreated() {
    SocialPanelCanvasView::OnCreated();
    Services::Event()->AddEventHandler<InboxUpdateEvent>(this, &MessagesPanelCanvasView::OnInboxUpdated);
    if (Platform::IsWeb)
        scrollRect->SetScrollSensitivity(25);
    // Run once by hand, because an update from before the subscription would otherwise go
    // unnoticed.
    OnInboxUpdated();
}

void MessagesPanelCanvasView::OnInboxUpdated() {
    const size_t count = ShownInbox().Messages().size();
    notificationIcon->SetActive(count > 0);
    notificationIconText->SetText(ToText(count));
    emptyMessagesText->Host()->SetActive(count == 0);
    // Makes the rows again, as the messages of a slow backend may come when the page is already shown.
    isInited = false;
    PlaceRows();
}

void MessagesPanelCanvasView::ShowView() {
    SocialPanelCanvasView::ShowView();
    // The matching set of buttons must be active before ShowSelection runs, since that looks at
    // portraitButtons to choose which set to update.
    const bool isUpright = ServiceRef<IScreenManager>()->CurrentScreenOrientation() == ScreenOrientation::Portrait;
    portraitButtons->SetActive(isUpright);
    landscapeButtons->SetActive(!isUpright);
    ShowSelection();
    if (!isInited)
        PlaceRows();
}

void MessagesPanelCanvasView::HideView() {
    SocialPanelCanvasView::HideView();
    DeselectAllMessages();
}

// Null if the template lacks the button.
template <typename T>
static T *ButtonNamed(std::string_view name, const Transform &buttons) {
    const Transform *button = buttons.Find(name);
    return button ? button->GetComponent<T>() : nullptr;
}

void MessagesPanelCanvasView::ShowSelection() const {
    const Transform &buttons = *(portraitButtons->IsActiveSelf() ? portraitButtons : landscapeButtons)->GetTransform();
    const size_t count = selectedMessageBoxes.size();
    if (auto *accept = ButtonNamed<ButtonStateController>("Common_Ui_Button_Accept", buttons))
        accept->SetInteractable(count > 0);
    // Compares with the rows that exist, not with the messages. With 3 rows, the box is on at 3
    // ticks and off at 2; with no rows it stays off, although both counts are 0.
    if (auto *all = ButtonNamed<ToggleCheckBox>("All", buttons))
        all->SetToggleState(count > 0 && count == inboxMessagesMap.size(), false);
}

// --- The rows ---

void MessagesPanelCanvasView::PlaceRows() {
    // Leaves isInited false, also when the page is hidden between two batches, so that the next
    // ShowView carries on.
    if (!IsShowing())
        return;
    // Rows are moved from previous to the new map as their messages turn up. Whatever is left in
    // previous afterwards has no message any more. Reused rows keep their ticks, as
    // selectedMessageBoxes isn't touched for them.
    Rows previous = std::exchange(inboxMessagesMap, {});
    int position = 0;
    int32_t rowsMade = 0;
    for (const Message &message : ShownInbox().Messages()) {
        Ref<SocialPanelMessageBox> row;
        if (const auto known = previous.find(message.id); known != previous.end()) {
            row = known->second;
            previous.erase(known);
        } else {
            AbstractInboxMessageModel *model = ShownInbox().GetInboxMessageModel(message);
            // Goes on with the loop when the batch is full, instead of ending it. Otherwise
            // existing rows further down would stay in previous and be removed. Messages without a
            // model get no row.
            if (!model || rowsMade == SocialPanelMessageBox::RowsPerFrame)
                continue;
            ++rowsMade;
            row = Instantiate(model->Template(), scrollRect->Content())->GetComponent<SocialPanelMessageBox>();
            row->Initialize(*model, message, Delegate(this, &MessagesPanelCanvasView::OnMessageAction));
        }
        inboxMessagesMap.emplace(message.id, row);
        // Counts placed rows alone, so skipped messages leave no gaps. A row made in a later batch
        // is moved up to its place among the older ones.
        row->GetTransform()->SetSiblingIndex(position++);
    }
    // Doesn't lay out after each removal, as LayOut follows once for all of them.
    for (const auto &[id, row] : previous)
        RemoveRow(row, false);
    ShowSelection();
    LayOut();
    // A full batch may have left messages over, so another pass follows. If RowsPerFrame were 4,
    // 10 new messages would take batches of 4, 4 and 2, while 8 would take 4, 4 and a last pass
    // that makes none.
    isInited = rowsMade < SocialPanelMessageBox::RowsPerFrame;
    if (!isInited)
        Services::Async()->OnNextFrame(Delegate(this, &MessagesPanelCanvasView::PlaceRows));
}

// The caller's Ref must not be an element of inboxMessagesMap or selectedMessageBoxes, because the
// entries are erased here before row is used for the last time.
void MessagesPanelCanvasView::RemoveRow(const Ref<SocialPanelMessageBox> &row, bool layOut) {
    if (!row)
        return;
    inboxMessagesMap.erase(row->Message().id);
    selectedMessageBoxes.erase(row->Message().id);
    row->Host()->SetActive(false);
    row->CleanupForDestroy();
    Destroy(row->Host());
    if (layOut)
        LayOut();
}

void MessagesPanelCanvasView::LayOut() {
    // Ends a wait that is still running, so after several batches in a row the content is measured
    // once, two frames after the last of them.
    layout.Stop();
    layout = StartRoutine(LayoutRoutine());
}

Routine MessagesPanelCanvasView::LayoutRoutine() {
    co_await NextFrame();
    co_await NextFrame();
    using enum RectTransform::Axis;
    const auto group = scrollRect->Content()->GetComponent<LayoutGroup>();
    sectionContainersSizeDelta = {group->Length(Horizontal).preferred, group->Length(Vertical).preferred};
    scrollRect->Content()->SetSizeDelta(sectionContainersSizeDelta);
}

// --- Choosing and accepting ---

void MessagesPanelCanvasView::OnMessageAction(SocialPanelMessageBox &row, SocialPanelMessageBox::ActionType action) {
    using enum SocialPanelMessageBox::ActionType;
    if (action == Selected)
        selectedMessageBoxes[row.Message().id] = &row;
    else if (action == Deselected)
        selectedMessageBoxes.erase(row.Message().id);
    else
        RemoveRow(&row, true);
    ShowSelection();
}

// Ticking one row may change the lists, so the loops use copies.
void MessagesPanelCanvasView::SelectAllMessages() {
    // The ticked rows put themselves back through OnMessageAction, so EnableCheckMark has to lead
    // to a Selected action.
    selectedMessageBoxes.clear();
    for (const auto &[id, row] : Rows(inboxMessagesMap))
        row->EnableCheckMark();
    ShowSelection();
}

void MessagesPanelCanvasView::DeselectAllMessages() {
    for (const auto &[id, row] : Rows(inboxMessagesMap)) {
        if (row->IsTicked())
            row->DisableCheckMark();
    }
    selectedMessageBoxes.clear();
    ShowSelection();
}

void MessagesPanelCanvasView::AcceptSelectedMessageBoxes() {
    ShownInbox().ProcessMessages({this, [this] {
                                      // An accepted row reports Deleted, and RemoveRow then erases
                                      // it from selectedMessageBoxes. The copy keeps the loop
                                      // valid and holds a Ref to the row while its Accept is still
                                      // running.
                                      for (const auto &[id, row] : Rows(selectedMessageBoxes)) {
                                          if (row)
                                              row->Accept();
                                      }
                                      // Unticks the rows that are left because their message
                                      // wasn't taken.
                                      DeselectAllMessages();
                                  }});
    InboxUtilities::ShowPresents();
}

void MessagesPanelCanvasView::Describe(TypeDescription<MessagesPanelCanvasView> type) {
    using Self = MessagesPanelCanvasView;
    type.Base<SocialPanelCanvasView>()
        .Fields<&Self::scrollRect, &Self::portraitButtons, &Self::landscapeButtons, &Self::notificationIcon,
                &Self::notificationIconText, &Self::emptyMessagesText>()
        .Methods<&Self::SelectAllMessages, &Self::DeselectAllMessages, &Self::AcceptSelectedMessageBoxes>();
}
DESCRIBED_TYPE(MessagesPanelCanvasView, "Tarrowby.MessagesPanelCanvasView")

}
