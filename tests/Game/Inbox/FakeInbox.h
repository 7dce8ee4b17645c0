/*
 * An inbox held wholly in memory for tests of code that reads one. A test fills the messages and
 * the models directly, and the lookups and the size are worked out from these two fields on each
 * call. Sending, deleting, fetching and marking as read change nothing, and the permission checks
 * agree to whatever they are asked.
 */
#pragma once

#include "Game/Inbox/InboxRules.h"

namespace Tarrowby {

// An inbox of the older kind, whose messages the test sets. It processes none of them.
struct FakeInbox : Target, IInboxManager {
    // Only the type of the message decides which model it gets, so this goes through the lookup by
    // type.
    AbstractInboxMessageModel *GetInboxMessageModel(const Message &message) const override {
        return GetInboxMessageModel(message.type);
    }
    AbstractInboxMessageModel *GetInboxMessageModel(std::string_view type) const override {
        return FindInboxMessageModel(models, type);
    }
    const std::vector<Message> &Messages() const override { return messages; }
    // The action runs at once and on the caller's stack. An exception from it reaches the caller,
    // and IsProcessingMessages stays false even while it runs.
    void ProcessMessages(const Action &processAction) override { processAction(); }
    void SetMessagesAsRead(const std::vector<Message> &) override {}
    void DeleteMessage(const Message &, Callback) override {}
    void GetLocalMessages() override {}
    void GetRemoteMessages() override {}
    void SendMessages(const std::string &, const std::vector<std::string> &) override {}
    void AddPopupConfig(std::shared_ptr<Norvex::PopupConfig>) override {}
    bool HasPopupInQueue(int32_t) const override { return false; }
    bool CanSendMessageType(const std::string &, const std::string &, int64_t &) const override { return true; }
    bool CheckTimestampThreshold(int64_t) const override { return true; }
    int32_t InboxSize() const override { return int32_t(messages.size()); }
    // This stays 0 even when there are messages, so InboxSize is the count that follows the list.
    int32_t UnreadMessageCount() const override { return 0; }
    bool HasMessage(std::string_view id) const override {
        return std::ranges::find(messages, id, &Message::id) != messages.end();
    }
    bool IsProcessingMessages() const override { return false; }

    std::vector<Message> messages;
    InboxMessageModels models;
};

}
