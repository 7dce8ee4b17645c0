#pragma once

#include "GameServices/di/Service.h"
#include "GameServices/inbox/Inbox.h"

#include <map>

// The backend's inbox with typed messages.
namespace gs::inboxV2 {

class IFromObject {
public:
    virtual ~IFromObject() = default;
    // Sets only the fields that the value has. A value that is not a dictionary changes nothing.
    virtual void FromObject(const Value &object) = 0;
};

struct MessageData : IFromObject {
    static constexpr std::string_view SUB_TYPE = "subType", QUANTITY = "quantity", IS_FREE = "isFree";

    void FromObject(const Value &object) override;

    OptionalText subType;
    int64_t quantity = 0;
    bool isFree = false;
};

struct Message : IFromObject {
    static constexpr std::string_view ID = "id", TYPE = "type", FROM_ID = "fromId", SUBJECT = "subject",
                                      TIMESTAMP = "timestamp", DATA = "data";

    void FromObject(const Value &object) override;

    OptionalText id;
    OptionalText type;
    OptionalText fromId;
    OptionalText subject;
    int64_t timestamp = 0;
    MessageData data;
    // All of the message's data, also what `data` has no field for. Only this is sent.
    Dictionary GenericData;
};

class InboxV2 {
public:
    using MessageMap = std::map<std::string, std::shared_ptr<Message>, std::less<>>;
    using Callback = inbox::Inbox::Callback;
    using ListCallback = inbox::Inbox::ListCallback;
    using Filter = Delegate<bool(const Message &message)>;

    virtual ~InboxV2() = default;

    // All messages that were ever listed and not deleted since, by their ids.
    virtual const MessageMap &Messages() const = 0;
    // Gets the messages that the filter of RegisterMessageFilter accepts, each as a dictionary. The callback may be
    // null.
    virtual void GetMessages(ListCallback callback, bool clear = false, const OptionalText &oldSocialIdInbox = {}) = 0;
    virtual void DeleteMessages(const List &messageIDs, Callback callback = {},
                                const OptionalText &oldSocialIdInbox = {}) = 0;
    void DeleteMessage(std::string_view messageID, Callback callback = {}, const OptionalText &oldSocialIdInbox = {}) {
        DeleteMessages({messageID}, std::move(callback), oldSocialIdInbox);
    }
    // Sends the message to one id, or to a list of ids.
    virtual void SendMessage(const Value &ids, const Message &message, Callback callback = {}) = 0;
    // Messages that the filter refuses are deleted, on the backend, too.
    virtual void RegisterMessageFilter(Filter filter) = 0;
};

// Fetches the inbox's messages as soon as it is created.
class DefaultInboxV2 : public di::Service, public InboxV2 {
public:
    static constexpr std::string_view INBOX_FAILED_TO_GET_MESSAGES = "Player inbox failed to get messages";

    explicit DefaultInboxV2(inbox::Inbox &inbox) : inbox(inbox) {}
    void OnConstructed() override { GetMessages({}, false, {}); }

    const MessageMap &Messages() const override { return messages; }
    void GetMessages(ListCallback callback, bool clear, const OptionalText &oldSocialIdInbox) override;
    void DeleteMessages(const List &messageIDs, Callback callback, const OptionalText &oldSocialIdInbox) override;
    void SendMessage(const Value &ids, const Message &message, Callback callback) override;
    void RegisterMessageFilter(Filter filter) override { messageFilter = std::move(filter); }

    static void Describe(TypeDescription<DefaultInboxV2> type);

protected:
    virtual std::shared_ptr<Message> CreateMessage(const Value &genericMessage) const;

private:
    List ProcessMessages(const List &results);

    inbox::Inbox &inbox;
    MessageMap messages;
    Filter messageFilter;
};

}
