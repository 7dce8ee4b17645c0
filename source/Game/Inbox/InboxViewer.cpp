/*
 * Shows the messages of IInboxManager as rows, lets the player accept them, and loads row
 * templates by key. InboxViewer makes its rows once, at the start, and passes ShowCount to them as
 * the callback that refreshes the counter. A row picks its processors by message type, and
 * isOpened carries their result back to Accept, which then deletes the message from both
 * InboxService and IInboxManager. InboxMessageFactory works apart from the viewer, which copies
 * its own template.
 */
#include "Game/Inbox/InboxViewer.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/Inbox/IInboxManager.h"
#include "Game/Inbox/InboxService.h"
#include "Game/Rewards/RewardSources.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

// --- A row ---

void InboxMessage::Initialize(const Message &incomingMessage, Action acceptCallback) {
    message = incomingMessage;
    onAccept = std::move(acceptCallback);
    messageText->SetText(message.subject);
    // Drops the processors of an earlier call, so that the row can be given another message.
    processors.clear();
    processors[std::string(ADMIN_GIFT)] = {Action(this, &InboxMessage::ProcessAdminGift)};
}

bool InboxMessage::Accept() {
    // The message has left the inbox in the meantime, so nothing is paid. The row still goes away
    // and counts as accepted, which lets AcceptAll drop it.
    if (!ServiceRef<IInboxManager>()->HasMessage(message.id)) {
        onAccept();
        Destroy(Host());
        return true;
    }
    if (const auto ofType = processors.find(message.type); ofType != processors.end()) {
        for (const Action &process : ofType->second) {
            // Asked again before each processor, so the first one that opens the message keeps the
            // later ones from running.
            if (!isOpened)
                process();
        }
    }
    // No processor took the message, for example because its type is unknown here. Nothing is
    // deleted, and the row stays.
    if (!isOpened)
        return false;
    // Captures a copy of onAccept, because the row is destroyed below and the answer may come
    // later. The callback ignores the result, so the count is also refreshed after a failed
    // deletion.
    ServiceRef<InboxService>()->DeleteMessage(message.id, [callback = onAccept](bool) { callback(); });
    // Also deletes the message from the older inbox. Otherwise the player could accept it again in another list.
    const ServiceRef<IInboxManager> inbox;
    inbox->ProcessMessages([&] { inbox->DeleteMessage(message); });
    Destroy(Host());
    return true;
}

void InboxMessage::ProcessAdminGift() {
    const MessageData gift = message.data.value_or(MessageData());
    // Returning before isOpened is set makes Accept leave the row and the message alone, so a gift
    // of another currency isn't lost.
    if (message.type != ADMIN_GIFT ||
        (gift.subType != Store::Currencies::COINS && gift.subType != Store::Currencies::HEARTS))
        return;
    PaidOnce::Pay(PaidOnce::PRESENT, message.id, [&] {
        ServiceRef<IRewardService>()->Apply(gift.subType, gift.quantity, &RewardSources::Get().Inbox);
    });
    isOpened = true;
    RewardReceivedEvent event;
    event.Amount = gift.quantity;
    event.ItemID = gift.subType;
    Services::Event()->Dispatch(event);
}

// --- The list ---

void InboxViewer::OnStart() {
    const std::vector<Message> &messages = ServiceRef<IInboxManager>()->Messages();
    // A negative maxMessages is raised to 0 before the cast, as it would otherwise become a huge
    // size_t and let all messages through. With 30 messages, a maximum of 20 gives 20 rows, and -1
    // gives none.
    for (size_t i = 0; i < std::min(messages.size(), size_t(std::max(maxMessages, 0))); ++i) {
        const Ref<InboxMessage> row = Instantiate(inboxMessageTemplate, inboxMessageParentTransform.Get());
        row->Initialize(messages[i], Action(this, &InboxViewer::ShowCount));
        rows[messages[i].id] = row;
    }
    ShowCount();
}

void InboxViewer::ShowCount() const {
    const auto count = int32_t(ServiceRef<IInboxManager>()->Messages().size());
    // Counts the messages in the inbox, not the rows. With a maximum of 20, 7 messages show as "7
    // / 20" and 25 as "20 / 20".
    maxMessageDisplayText->SetText(Format("{0} / {1}", std::min(maxMessages, count), maxMessages));
}

void InboxViewer::AcceptAll() {
    // Rows whose Accept returns false stay in the map for another try. Accept and its callback
    // must not change rows, since erase_if is walking through it.
    std::erase_if(rows, [](const auto &entry) { return !entry.second || entry.second->Accept(); });
}

// --- The factory ---

InboxMessage::InboxMessageDefinition *InboxMessageFactory::FindDefinition(std::string_view key) {
    // The first definition with the key wins. The result points into the vector, and rows and
    // pending loads keep it, so the vector must not be resized while they are in use.
    const auto found = std::ranges::find(inboxMessageDefinitions, key, &InboxMessageDefinition::key);
    return found == inboxMessageDefinitions.end() ? nullptr : &*found;
}

void InboxMessageFactory::GetTemplate(const std::string &key, TemplateCallback callback) {
    InboxMessageDefinition *definition = FindDefinition(key);
    // An unknown key, or a template that is already loaded, is answered at once, before
    // GetTemplate returns. Otherwise the answer comes from the load, so callers must cope with
    // both.
    if (!definition || definition->Template)
        return callback(definition ? definition->Template : nullptr);
    Services::Asset()
        ->Load<InboxMessage>(definition->templateWeakReference)
        ->WithValue({this, [definition, callback](const Ref<InboxMessage> &row) {
                         // Kept for later calls, which then need no load. If row is null, Template
                         // stays null and the next call loads again.
                         definition->Template = row;
                         callback(row);
                     }});
}

void InboxMessageFactory::Instantiate(const std::string &key, TemplateCallback callback, Transform *parent) {
    // Holds its own copies of key, callback and parent, since it may run after Instantiate has
    // returned. The row it gets is the shared template, so it is copied, and the definition is set
    // on the copy.
    const auto copy = [this, key, callback, parent = Ref(parent)](const Ref<InboxMessage> &row) {
        const Ref<InboxMessage> instance = row ? Hostside::Instantiate(row, parent.Get()) : nullptr;
        if (instance)
            instance->SetDefinition(FindDefinition(key));
        callback(instance);
    };
    GetTemplate(key, {this, copy});
}

void InboxMessage::InboxMessageDefinition::Describe(TypeDescription<InboxMessageDefinition> type) {
    // Template isn't among the described fields, as GetTemplate fills it while the game runs.
    type.Fields<&InboxMessageDefinition::key, &InboxMessageDefinition::templateWeakReference>();
}
void InboxMessage::Describe(TypeDescription<InboxMessage> type) {
    type.Base<Component>().Fields<&InboxMessage::messageText>().Methods<&InboxMessage::AcceptViaUI>();
}
void InboxViewer::Describe(TypeDescription<InboxViewer> type) {
    type.Base<Component>()
        .Fields<&InboxViewer::inboxMessageTemplate, &InboxViewer::inboxMessageParentTransform,
                &InboxViewer::maxMessages, &InboxViewer::maxMessageDisplayText>()
        .Methods<&InboxViewer::AcceptAll>();
}
void InboxMessageFactory::Describe(TypeDescription<InboxMessageFactory> type) {
    type.Base<DataAsset>().Interface<IInboxMessageFactory>().Fields<&InboxMessageFactory::inboxMessageDefinitions>();
}
DESCRIBED_TYPE(InboxMessage, "Tarrowby.InboxMessage")
DESCRIBED_TYPE(InboxViewer, "Tarrowby.InboxViewer")
DESCRIBED_TYPE(InboxMessageFactory, "Tarrowby.InboxMessageFactory")

}
