#pragma once

#include "CommonSdk/Executor/Future.h"
#include "CommonSdk/Utils/SharedSignal.h"
#include "InboxSdk/Message.h"

namespace Kelvane::InboxSdk {

using CommonSdk::FuturePtr;
class InboxService;

// The inbox of the player who is logged in. Messages can also be sent to other players. A refusal is an InboxException.
class IInboxService {
public:
    virtual ~IInboxService() = default;

    // Raised by Create, Update and Delete, before their futures complete. If a handler throws, the future fails.
    CommonSdk::SharedSignal<InboxService, const MessagePtr &> OnMessageCreated;
    CommonSdk::SharedSignal<InboxService, const std::string &> OnMessageUpdated;
    CommonSdk::SharedSignal<InboxService, const std::string &> OnMessageDeleted;

    virtual FuturePtr<std::vector<MessagePtr>> GetAll() = 0;
    virtual FuturePtr<MessagePtr> Get(const std::string &messageId) = 0;

    template <typename T>
    FuturePtr<MessagePtr> Create(const std::string &recipientPlayerId, const CreateMessage<T> &newMessage) {
        return Create(recipientPlayerId, CreateMessagePayload{newMessage.ToDictionary()});
    }
    virtual FuturePtr<MessagePtr> Create(const std::string &recipientPlayerId, const CreateMessagePayload &payload) = 0;

    // The results are the ids of the messages.
    virtual FuturePtr<std::string> Update(const std::string &messageId, const UpdateMessageAttributes &attributes) = 0;
    virtual FuturePtr<std::string> Delete(const std::string &messageId) = 0;
    virtual FuturePtr<std::vector<std::string>> Delete(const std::vector<std::string> &messagesIds) = 0;

    // The message gets the flags only after the service has accepted them.
    FuturePtr<std::string> Update(const MessagePtr &message, bool isRead, bool isSettled);
    FuturePtr<std::string> Update(const MessagePtr &message) {
        return Update(message, message->IsRead(), message->IsSettled());
    }
    FuturePtr<std::string> Delete(const MessagePtr &message) { return Delete(message->Id().value_or("")); }
};

}
