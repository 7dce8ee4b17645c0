#pragma once

#include "Foundation/Signal.h"
#include "GameServices/chat/ChatMessage.h"

#include <vector>

namespace gs::chat {

enum class ChatError : int32_t {
    NONE,
    ERROR,
    HTTP_ERROR,
    IO_ERROR,
    SECURITY_ERROR,
    BAD_JSON,
    INTERNAL_ERROR,
    BAD_REQUEST,
    BAD_SESSION,
    UNKNOWN_SESSION,
    BAD_CLAN_OR_USER
};

// Either an error, or messages as the server sent them, neither sorted nor filtered.
struct ChatEventArgs {
    std::vector<ChatMessage> Messages;
    int32_t LastMessage = -1;
    std::string Error;
    ChatError ErrorCode = ChatError::NONE;
};

// Chat in one room at a time. What could not be sent is kept on the device, and goes out with a later poll.
class ChatManager {
public:
    virtual ~ChatManager() = default;

    // Joins the room and asks for the messages after lastMessage. Returns false if a session is already open. The new
    // session begins with the server's answer.
    virtual bool Connect(const std::string &topic, int32_t lastMessage) = 0;
    virtual bool IsConnected() const = 0;
    virtual void Disconnect() = 0;

    // The highest message number received so far.
    virtual int32_t LastMessage() const = 0;
    // The user's rights, as the server last sent them.
    virtual int64_t MutedUntil() const = 0;
    virtual int32_t TrustLevel() const = 0;

    // Makes a message from the user to the room, without sending it.
    virtual std::optional<ChatMessage> CreateMessage(ChatMessageType tag, const OptionalText &body,
                                                     const OptionalText &userTag = {},
                                                     const Value &userData = {}) const = 0;
    // Send and RequestGift throw an APIError before the first Connect.
    virtual void Send(const ChatMessage &message) = 0;
    virtual void RequestGift(const std::string &itemId, const std::string &requestId) = 0;
    // The messages arrive through Received.
    virtual void GetMessages(int32_t start, int32_t count) = 0;
    virtual void ReportMessage(const ChatMessage &message, std::string_view reason) = 0;

    Signal<ChatManager, const ChatEventArgs &> Received;
    // Raised when the server's filter has refused a message.
    Signal<ChatManager> Rejected;
    Signal<ChatManager> Disconnected;
    Signal<ChatManager, const ChatEventArgs &> Error;

protected:
    template <typename... Args>
    static void Raise(const Signal<ChatManager, Args...> &event, std::type_identity_t<Args>... args) {
        event.Raise(args...);
    }
};

}
