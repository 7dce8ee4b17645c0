/*
 * Implements the ChatManager interface without any chat: requests are dropped without an error or
 * a callback, and queries give fixed values.
 */
#include "Foundation/Describe.h"
#include "GameServices/chat/ChatManager.h"

namespace gs::chat {

class NullChatManager final : public ChatManager {
public:
    bool Connect(const std::string &, int32_t) override { return false; }
    bool IsConnected() const override { return false; }
    void Disconnect() override {}
    // The same value that lastMessage has in DefaultChatManager before any message has come.
    int32_t LastMessage() const override { return -1; }
    int64_t MutedUntil() const override { return 0; }
    int32_t TrustLevel() const override { return 0; }
    // Gives no message at all, so a caller must test the result before passing one to Send.
    std::optional<ChatMessage> CreateMessage(ChatMessageType, const OptionalText &, const OptionalText &,
                                             const Value &) const override {
        return std::nullopt;
    }
    void Send(const ChatMessage &) override {}
    void RequestGift(const std::string &, const std::string &) override {}
    void GetMessages(int32_t, int32_t) override {}
    void ReportMessage(const ChatMessage &, std::string_view) override {}

    static void Describe(TypeDescription<NullChatManager> type) { type.Constructor<>(); }
};
DESCRIBED_TYPE(NullChatManager, "gs.chat.NullChatManager")

}
