#pragma once

#include "Game/Player/Records/Inbox.h"

#include "Foundation/Signal.h"

namespace Tarrowby {

// Sends, fetches and deletes players' messages in the game-services backend. The newer inbox uses
// Kelvane::InboxSdk::IInboxService instead.
class InboxService final : public Target {
public:
    using ResultCallback = Delegate<void(bool success)>;
    // Called with null after a failure.
    using ListCallback = Delegate<void(const List &messages)>;

    InboxService();

    // Fetches the messages. With clear, the backend then deletes them. With oldSocialIdInbox, messages that were sent
    // to that id come, too.
    void GetMessages(ListCallback callback, bool clear, const std::optional<std::string> &oldSocialIdInbox = {});
    void SendMessage(const std::string &id, const Message &message, ResultCallback callback = {});
    void SendMessage(const std::vector<std::string> &ids, const Message &message, ResultCallback callback = {});
    void DeleteMessage(const std::string &messageID, ResultCallback callback = {}) {
        DeleteMessages({messageID}, std::move(callback));
    }
    void DeleteMessages(const std::vector<std::string> &messageIDs, ResultCallback callback = {},
                        const std::optional<std::string> &oldSocialIdInbox = {});

    static void Describe(TypeDescription<InboxService> type);
};

}
