#pragma once

#include "Game/Inbox/IInboxManager.h"
#include "Game/Inbox/InboxMessageModel.h"
#include "Game/Inbox/InboxService.h"
#include "Game/Inbox/InboxSorting.h"

namespace gs {
class Client;
}
namespace Norvex {
class EventService;
class IPopupService;
}

namespace Tarrowby {

class BaseUser;

// The first version of the inbox; the current one is InboxV3Manager. Moves the backend's messages into the player's
// state. They are deleted from the backend only after the state is saved, so that none gets lost. Until then their ids
// are kept, so that none comes twice.
class InboxManager final : public IInboxManager, public Target {
public:
    static constexpr size_t MAX_REQUESTS = 100;
    static constexpr std::string_view REQUEST_BODY = "request_body_";

    struct Config {
        std::vector<Ref<AbstractInboxMessageModel>> templates;
        std::vector<Ref<AbstractInboxSortingStrategy>> sortingStrategies;
    };

    InboxManager(gs::Client &client, InboxService &inboxService, Norvex::EventService &events, BaseUser &user,
                 Norvex::IPopupService &popups, const Config &config);

    AbstractInboxMessageModel *GetInboxMessageModel(const Message &message) const override;
    AbstractInboxMessageModel *GetInboxMessageModel(std::string_view type) const override;
    // The administrators' messages come first.
    const std::vector<Message> &Messages() const override { return messages; }

    void StartProcessingMessages() { isProcessingMessages = true; }
    void ProcessMessages(const Action &processAction) override;
    void SetMessagesAsRead(const std::vector<Message> &readMessages) override;
    void DeleteMessage(const Message &message, Callback callback) override;

    void GetLocalMessages() override;
    void GetRemoteMessages() override;

    void SendMessages(const std::string &type, const std::vector<std::string> &friendIDs) override;
    void AddPopupConfig(std::shared_ptr<Norvex::PopupConfig> popupConfig) override;
    bool HasPopupInQueue(int32_t canvasType) const override;
    bool CanSendMessageType(const std::string &type, const std::string &friendID, int64_t &timestamp) const override;
    bool CheckTimestampThreshold(int64_t timestamp) const override;
    int32_t InboxSize() const override { return int32_t(inbox.Count()); }
    int32_t UnreadMessageCount() const override;
    bool HasMessage(std::string_view id) const override { return inbox.HasMessage(id); }
    bool IsProcessingMessages() const override { return isProcessingMessages; }

    static void Describe(TypeDescription<InboxManager> type);

private:
    using Bucket = std::vector<Message>;

    void PlaceMessageInBucket(const Message &message);
    void OnMessagesReceived(const List &received, int64_t fetch);
    void TakeOver(const List &received);
    void ShowLocalMessages();
    void PruneAndSortMessages();
    void EndProcessingMessages();
    void BatchDeleteMessages();
    void InvokeCallbacks(const std::vector<Callback> &callbacks, bool success);
    void SendOutgoingMessages();
    void SendNextMessages();
    void ShowQueuedPopups();

    InboxService &inboxService;
    Norvex::EventService &events;
    BaseUser &user;
    Norvex::IPopupService &popups;
    Inbox &inbox;
    const std::vector<Ref<AbstractInboxSortingStrategy>> sortingStrategies;
    InboxMessageModels models;

    Bucket adminBucket;
    Bucket requestsBucket;
    std::vector<Message> messages;
    std::set<std::string, std::less<>> readMessageIds;
    // Fetches are numbered in the order of their start. A list that comes late is ignored.
    int64_t lastFetch = 0;
    int64_t lastAnsweredFetch = 0;

    std::vector<Message> messagesToBePurged;
    std::vector<Callback> deletionCallbacks;
    // The recipients, by type of message.
    std::map<std::string, std::vector<std::string>> outgoingMessages;
    // When each friend was last sent a message of a type, in Unix milliseconds.
    std::map<std::string, std::map<std::string, int64_t>> sentMessages;
    std::vector<std::shared_ptr<Norvex::PopupConfig>> popupQueue;
    bool isProcessingMessages = false;
};

}
