#pragma once

#include "GameServices/chat/ChatManager.h"
#include "GameServices/di/Service.h"
#include "GameServices/persist/Persistence.h"
#include "GameServices/state/StateManager.h"
#include "GameServices/util/ExponentialBackOff.h"

namespace gs::backend {
class Backend;
}
namespace gs::configurationv2 {
class ConfigurationV2;
}
namespace gs::display {
class DisplayManager;
}
namespace gs::environment {
class Environment;
}
namespace gs::net {
class Network;
class NetworkResponse;
}

namespace gs::chat {

// Speaks to the chat server over HTTP, with long polls. Each answer says whether to poll again.
class DefaultChatManager final : public di::Service, public ChatManager, public persist::Persistable {
public:
    enum class Command : int32_t { UNDEFINED, CONNECT, DISCONNECT, SEND, GET, POLL, BATCH_SEND, REPORT };
    // In milliseconds.
    static constexpr int32_t LONG_POLL_IDLE_TIMEOUT = 90000;

    // Throws an APIError if env.StartupInfo() has no game id.
    DefaultChatManager(environment::Environment &env, configurationv2::ConfigurationV2 &configuration,
                       system::SystemServices &sys, net::Network &net, display::DisplayManager &displayMgr,
                       persist::Persistence &persistence, backend::Backend &backend, state::StateManager &stateMgr);
    void OnConstructed() override;

    bool Connect(const std::string &topic, int32_t last) override;
    bool IsConnected() const override { return sessionId.has_value(); }
    void Disconnect() override;
    int32_t LastMessage() const override { return lastMessage; }
    int64_t MutedUntil() const override { return mutedUntil; }
    int32_t TrustLevel() const override { return trustLevel; }
    bool DisplayNameOk() const { return displayNameOk; }
    std::optional<ChatMessage> CreateMessage(ChatMessageType tag, const OptionalText &body, const OptionalText &userTag,
                                             const Value &userData) const override;
    void Send(const ChatMessage &message) override;
    void RequestGift(const std::string &itemId, const std::string &requestId) override;
    void GetMessages(int32_t start, int32_t count) override;
    void ReportMessage(const ChatMessage &message, std::string_view reason) override;

    uint32_t PersistableVersion() const override { return 1; }
    // Messages that had no answer when the app ended count as failed.
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) override;
    Dictionary Persist(const std::string &key) override;

    static void Describe(TypeDescription<DefaultChatManager> type);

private:
    // What a request contained, for handling its answer.
    struct Sent {
        Command command;
        std::string topic;
        List messages;
        OptionalText session;
    };

    std::string Url() const;
    void sendHTTPRequest(Command command, const Dictionary &fields = Dictionary());
    void SendPending(const List &messages);
    void poll();
    void OnResponse(const Sent &sent, const net::NetworkResponse &response);
    void TakeAnswer(const Sent &sent, const Dictionary &answer);
    void Fail(const Sent &sent, std::string text, ChatError code);
    // Removes the request's messages from the pending ones, and adds them to the given list unless it is null.
    void Settle(const Sent &sent, const List &to);
    void CancelRetry();
    void EndSession();
    void onStateChange(const state::StateEventArgs &change);

    configurationv2::ConfigurationV2 &configuration;
    system::SystemServices &sys;
    net::Network &net;
    display::DisplayManager &displayMgr;
    persist::Persistence &persistence;
    backend::Backend &backend;
    state::StateManager &stateMgr;
    const OptionalText startupUrl;
    const std::string gameId;
    std::shared_ptr<persist::PersistenceHandle> handle;

    OptionalText userId;
    OptionalText connectedTopic;
    OptionalText sessionId;
    int32_t lastMessage = -1;
    int64_t mutedUntil = 0;
    int32_t trustLevel = 0;
    bool displayNameOk = false;
    // Lists of messages by topic: those that are not acknowledged yet, and those that are to be sent again.
    Dictionary pendingMessages;
    Dictionary failedMessages;
    Action cancelRetryTimer;
    util::ExponentialBackOff backOff{sys};
};

}
