#pragma once

#include "Game/Player/Records/Inbox.h"

#include "Foundation/Signal.h"

namespace Tarrowby {

// The way to the inbox of the game-services backend, as the player's older messages use it.
class InboxService final : public Target {
public:
    using ResultCallback = Delegate<void(bool success)>;
    // With none after a failure.
    using ListCallback = Delegate<void(const List &messages)>;

    InboxService();

    // With clear, the backend forgets what it has told. With an old social id, what was sent to that one is meant too.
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
