#pragma once

#include "InboxSdk/Records.h"

namespace Kelvane::InboxSdk {

// One message of an inbox. Only its two flags can be changed; IInboxService::Update sends them.
class Message {
public:
    const OptionalText &Id() const { return id; }
    // The ids of players.
    const OptionalText &Sender() const { return sender; }
    const OptionalText &Recipient() const { return recipient; }

    bool IsRead() const { return isRead; }
    void SetIsRead(bool value) { isRead = value; }
    bool IsSettled() const { return isSettled; }
    void SetIsSettled(bool value) { isSettled = value; }

    // The name of the message's kind, and the fields of that kind. Both may be missing.
    const OptionalText &DataType() const { return dataType; }
    const Dictionary &Data() const { return data; }
    template <std::derived_from<IMessageContent> T>
    T GetData() const {
        if constexpr (std::constructible_from<T, const Dictionary &>)
            return T(data);
        else
            ThrowMissingConstructor(Type::Of<T>());
    }

    // In Unix milliseconds.
    int64_t CreatedAt() const { return createdAt; }
    int64_t UpdatedAt() const { return updatedAt; }
    int64_t ExpiresAt() const { return expiresAt; }

    std::string ToString() const;
    static void Describe(TypeDescription<Message> type);

private:
    friend struct MessageFactory;

    [[noreturn]] static void ThrowMissingConstructor(const Type &kind);

    OptionalText id, sender, recipient;
    bool isRead = false;
    bool isSettled = false;
    OptionalText dataType;
    Dictionary data = nullptr;
    int64_t createdAt = 0, updatedAt = 0, expiresAt = 0;
};
using MessagePtr = std::shared_ptr<Message>;

struct MessageFactory {
    static MessagePtr CreateMessage(const MessageResponse &response);
};

}
