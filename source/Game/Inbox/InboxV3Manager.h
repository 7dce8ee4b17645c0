#pragma once

#include "Game/Inbox/IInboxManager.h"
#include "Game/Inbox/InboxMessageModel.h"
#include "Game/Inbox/InboxSorting.h"

#include "InboxSdk/IInboxService.h"

#include <set>

namespace gs {
class Client;
}
namespace Kelvane::CommonSdk {
class ICommonInjector;
}
namespace Norvex {
class EventService;
}

namespace Tarrowby {

class BaseUser;

// --- What players send each other ---

struct SendLifeMessageContent final : Kelvane::InboxSdk::IMessageContent {
    std::string Type() const override { return "send_life_v3"; }
    static void Describe(TypeDescription<SendLifeMessageContent> type);
};
struct RequestLifeMessageContent final : Kelvane::InboxSdk::IMessageContent {
    std::string Type() const override { return "request_life_v3"; }
    static void Describe(TypeDescription<RequestLifeMessageContent> type);
};
// A gift to a team mate.
struct TeamsOfferMessageContent final : Kelvane::InboxSdk::IMessageContent {
    TeamsOfferMessageContent() = default;
    TeamsOfferMessageContent(std::string rewardKey, int32_t quantity)
        : RewardKey(std::move(rewardKey)), Quantity(quantity) {}
    // Ignores fields of a wrong type.
    explicit TeamsOfferMessageContent(const Dictionary &data);

    std::string Type() const override { return "team_reward"; }
    static void Describe(TypeDescription<TeamsOfferMessageContent> type);

    std::string RewardKey;
    int32_t Quantity = 0;
};

// The current inbox, with lives, requests for them, and the gifts of team mates. Its messages are also kept in the
// player's state. An accepted message is remembered until the service has deleted it too, so that no fetch brings it
// back.
class InboxV3Manager : public IInboxV3Manager, public Target {
public:
    using Callback = IInboxManager::Callback;

    // The largest number of messages that are shown. Gifts of team mates count, but are always shown.
    static constexpr size_t MESSAGE_CAP = 100;
    // In seconds.
    static constexpr int64_t GIFT_MESSAGE_LIFE_SPAN = 2592000;

    struct Config {
        std::vector<Ref<AbstractInboxMessageModel>> templates;
        std::vector<Ref<AbstractInboxV3SortingStrategy>> strategies;
    };

    InboxV3Manager(gs::Client &client, Norvex::EventService &events, BaseUser &user,
                   Kelvane::CommonSdk::ICommonInjector &commonInjector, const Config &config);

    void GetLocalMessages() override;
    void GetRemoteMessages() override;
    // The messages to be shown, in order.
    const std::vector<MessageV3Data> &Messages() const { return messages; }
    int32_t InboxSize() const override;
    int32_t UnreadMessageCount() const override;
    bool HasMessage(std::string_view id) const override { return data.ReceivedMessages().ContainsMessageData(id); }

    // The model for messages of this type, or null.
    AbstractInboxMessageModel *GetInboxMessageModel(const MessageV3Data &record) const;
    AbstractInboxMessageModel *GetInboxMessageModel(std::string_view type) const;
    // Converts a message to the older form, which message models and the inbox's rows take. Throws if a team's gift
    // lacks its RewardKey or Quantity.
    static Message ConvertMessageV3DataToMessageV1(const MessageV3Data &record);
    static Message ConvertMessageV3ToMessageV1(const Kelvane::InboxSdk::Message &message);

    // Runs the action. The messages that it deletes are deleted together when it has ended; then the player's state is
    // saved.
    void ProcessMessages(const Action &processAction);
    void StartProcessingMessages() { isProcessingMessages = true; }
    void EndProcessingMessages();
    // Marks the messages as read on this device alone: the service isn't told.
    void SetMessagesAsRead(const std::vector<std::string> &readMessages);
    // Doesn't call back for an unknown message.
    void DeleteMessage(const std::string &id, const Callback &callback = {});
    void DeleteMessage(const MessageV3Data &record, const Callback &callback = {});

    // Sends the message once, and not again after a failure. To limit how often, ask CanSendMessageDataType before.
    template <std::derived_from<Kelvane::InboxSdk::IMessageContent> T>
    auto SendMessage(const T &messageContent, const std::string &recipientId) {
        const Kelvane::InboxSdk::CreateMessage<T> request{messageContent, GIFT_MESSAGE_LIFE_SPAN};
        NoteOutgoing(messageContent.Type(), recipientId);
        return Send({request.ToDictionary()}, recipientId);
    }
    // Sends each message until the service has taken or refused it, also after a restart.
    template <std::derived_from<Kelvane::InboxSdk::IMessageContent> T>
    void SendMessages(const T &messageContent, const std::vector<std::string> &recipientIDs) {
        SendSurely(Kelvane::InboxSdk::CreateMessage<T>{messageContent, GIFT_MESSAGE_LIFE_SPAN}.ToDictionary(),
                   recipientIDs);
    }
    void SendGifts(const TeamsOfferMessageContent &gift, const std::vector<std::string> &recipientIDs) {
        SendMessages(gift, recipientIDs);
    }
    // Whether the last message of dataType is long enough ago for the friend to get another one.
    bool CanSendMessageDataType(std::string_view dataType, std::string_view friendId) const;
    // Whether another message may be sent after one that was sent at timestamp, in Unix milliseconds.
    bool CheckTimestampThreshold(int64_t timestamp) const;

    void DebugPurgeAllSentMessages();
    void DebugAddFakeMessages(int32_t numMessages);
    void DebugPurgeFakeMessages();

    static void Describe(TypeDescription<InboxV3Manager> type);

protected:
    virtual void BatchDeleteMessages();

private:
    using Bucket = std::map<std::string, MessageV3Data, std::less<>>;

    void PlaceMessageInBucket(const MessageV3Data &record);
    void RemoveFromList(std::string_view id);
    void OnMessagesReceived(const std::vector<Kelvane::InboxSdk::MessagePtr> &received, int64_t fetch);
    void ShowLocalMessages();
    void PruneAndSortMessages();
    void PurgeSentMessages();

    void DeleteRemotely(const std::vector<std::string> &ids, const std::vector<Callback> &callbacks);
    void OnDeleted(const std::string &id, bool hasSucceeded);
    void InvokeCallbacks(const std::vector<Callback> &callbacks, bool success);

    // Remembers that a message was sent, which starts the friend's cooldown.
    void NoteOutgoing(const std::string &type, const std::string &recipientId);
    void SendSurely(const Dictionary &request, const std::vector<std::string> &recipientIDs);
    Kelvane::CommonSdk::FuturePtr<Kelvane::InboxSdk::MessagePtr>
    Send(const Kelvane::InboxSdk::CreateMessagePayload &request, const std::string &recipientId);
    void SendWaitingGifts();
    void OnGiftSent(const std::string &id, bool isSettled);
    void OnMessageCreated(const Kelvane::InboxSdk::MessagePtr &message);

    Norvex::EventService &events;
    BaseUser &user;
    Kelvane::CommonSdk::ICommonInjector &commonInjector;
    InboxV3Data &data;
    const std::vector<Ref<AbstractInboxV3SortingStrategy>> sortingStrategies;
    const InboxMessageModels models;

    // By type, then by id.
    std::map<std::string, Bucket, std::less<>> localMessageBuckets;
    std::vector<MessageV3Data> messages;
    std::set<std::string, std::less<>> readMessageIds;

    std::vector<MessageV3Data> messagesToBePurged;
    std::vector<Callback> deletionCallbacks;
    bool isProcessingMessages = false;

    // Fetches are numbered in the order of their start. An answer is ignored if a later fetch was answered before it.
    int64_t lastFetch = 0;
    int64_t lastAnsweredFetch = 0;
    std::set<std::string, std::less<>> deletionsUnderWay;
    std::set<std::string, std::less<>> giftsUnderWay;
    // For each deleted message, the number of the last fetch that began before the service agreed to the deletion.
    // Later fetches won't bring the message back.
    std::map<std::string, int64_t, std::less<>> agreedDeletions;
};

}
