/*
 * Passes fetches, sendings and deletions on to the inbox of the game-services client, which is
 * looked up anew for each request. Results come back through the callers' delegates; no messages
 * are kept here.
 */
#include "Game/Inbox/InboxService.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "GameServices/inbox/Inbox.h"

namespace Tarrowby {

using namespace Norvex;

static gs::inbox::Inbox &BackendsInbox() { return Services::Client()->Inbox(); }

static List ListOf(const std::vector<std::string> &texts) {
    const List list;
    for (const std::string &text : texts)
        list.Add(text);
    return list;
}

// Starts a first fetch without a receiver. As clear is false, the backend keeps the messages for
// later fetches.
InboxService::InboxService() { GetMessages({}, false); }

void InboxService::GetMessages(ListCallback callback, bool clear, const std::optional<std::string> &oldSocialIdInbox) {
    // A null list is logged but still handed on, so receivers have to check for it before they
    // read the messages.
    const auto answer = [callback = std::move(callback)](const List &messages) {
        if (!messages) {
            Services::GetLogger<InboxService>().Warn("Player inbox failed to get messages");
        }
        callback(messages);
    };
    BackendsInbox().List(answer, clear, 0, 0, oldSocialIdInbox);
}

void InboxService::SendMessage(const std::string &id, const Message &message, ResultCallback callback) {
    BackendsInbox().Send(id, message.type, message.subject, message.GenericData, std::move(callback));
}
void InboxService::SendMessage(const std::vector<std::string> &ids, const Message &message, ResultCallback callback) {
    BackendsInbox().Send(ListOf(ids), message.type, message.subject, message.GenericData, std::move(callback));
}
// oldSocialIdInbox has to name the same older id as the fetch that brought these messages, if it
// was given one.
void InboxService::DeleteMessages(const std::vector<std::string> &messageIDs, ResultCallback callback,
                                  const std::optional<std::string> &oldSocialIdInbox) {
    BackendsInbox().Del(ListOf(messageIDs), std::move(callback), oldSocialIdInbox);
}

void InboxService::Describe(TypeDescription<InboxService> type) { type.Constructor<>(); }
DESCRIBED_TYPE(InboxService, "Tarrowby.InboxService")

}
