/*
 * Keeps the stored messages of the newer inbox in step with its service, and sends new ones. The
 * answer to a fetch is merged into InboxV3Data, grouped into buckets by type and cut down to the
 * list in messages; InboxUpdateEvent then tells the listeners. A deletion takes effect in the
 * stored data first and stays noted in DeletedMessages until a later fetch confirms it. Gifts wait
 * in GiftsToSend until the service has taken or refused them. Fetches are numbered, so that an
 * outdated answer can be told from a current one.
 */
#include "Game/Inbox/InboxV3Manager.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Inbox/InboxMessageTypes.h"
#include "Game/Inbox/InboxRules.h"
#include "Game/Player/User.h"
#include "Game/Profile/PlayerProfileUtil.h"

#include "CommonSdk/Executor/FutureCollector.h"
#include "CommonSdk/Injection/CommonInjector.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/EventService.h"
#include "Engine/State/ClientStore.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/Client.h"
#include "InboxSdk/InboxService.h"

#include <ranges>

namespace Tarrowby {

using namespace Norvex;
namespace Sdk = Kelvane::InboxSdk;

static TypedLogger &V3Logger() { return Services::GetLogger<InboxV3Manager>(); }
static std::shared_ptr<Sdk::IInboxService> InboxClient() { return Sdk::InboxService::Service(); }

// Missing texts become empty and missing data an empty dictionary, so that later steps can read
// the record without checking for absent fields. OnMessageCreated relies on this when it tests for
// an empty id.
static InboxV3Message RecordOf(const Sdk::Message &message) {
    return {message.Id().value_or(""),
            message.Sender().value_or(""),
            message.Recipient().value_or(""),
            message.DataType().value_or(""),
            message.Data() ? message.Data() : Dictionary(),
            message.CreatedAt(),
            message.UpdatedAt(),
            message.ExpiresAt(),
            message.IsRead(),
            message.IsSettled()};
}

// Tolerates missing keys and values of the wrong kind, which leave the member at its default. A
// number that does not fit into int32_t gives a Quantity of 0.
TeamsOfferMessageContent::TeamsOfferMessageContent(const Dictionary &data) {
    const Value *key = data ? data.Find("RewardKey") : nullptr;
    const Value *quantity = data ? data.Find("Quantity") : nullptr;
    if (key && key->IsText())
        RewardKey = key->AsText();
    if (quantity && quantity->IsNumber())
        Quantity = TryConvert<int32_t>(*quantity).value_or(0);
}

// The user must already have an InboxV3Data component, because it is dereferenced here. If two
// templates claim one type, the first wins and a warning is logged.
InboxV3Manager::InboxV3Manager(gs::Client &client, EventService &events, BaseUser &user,
                               Kelvane::CommonSdk::ICommonInjector &commonInjector, const Config &config)
    : events(events), user(user), commonInjector(commonInjector), data(*user.GetComponent<InboxV3Data>()),
      sortingStrategies(config.strategies),
      models(MapInboxMessageModels(config.templates, V3Logger(), LogLevel::Warn)) {
    client.OnSocialConnect.Add(Delegate(this, &InboxV3Manager::GetRemoteMessages));
    // The new state may be another player's, or from another device, so its messages are shown at once, without waiting
    // for the service.
    events.AddEventHandler<FinishUserStateChangeEvent>(this, &InboxV3Manager::ShowLocalMessages);
}

// --- Models ---

AbstractInboxMessageModel *InboxV3Manager::GetInboxMessageModel(const MessageV3Data &record) const {
    return GetInboxMessageModel(record.DataType());
}
AbstractInboxMessageModel *InboxV3Manager::GetInboxMessageModel(std::string_view type) const {
    return FindInboxMessageModel(models, type);
}

static Message ConvertRecord(const InboxV3Message &record) {
    Message message;
    message.id = record.Id;
    message.type = record.DataType;
    message.fromId = record.Sender;
    message.timestamp = record.CreatedAt;
    message.isRead = record.IsRead;
    message.GenericData = record.Data;
    // The data is created for each type, not just for team rewards, so that readers of the
    // converted message find it present.
    message.data.emplace();
    // Only team rewards carry a reward in their data. GetAnalyticGiftId later reads the key back
    // from subType.
    if (record.DataType == WendalInboxMessageType::TEAM_REWARD) {
        message.data->subType = Convert<std::string>(record.Data["RewardKey"]);
        message.data->quantity = Convert<int32_t>(record.Data["Quantity"]);
    }
    return message;
}
Message InboxV3Manager::ConvertMessageV3DataToMessageV1(const MessageV3Data &record) {
    return ConvertRecord({.Id = record.Id(),
                          .Sender = record.Sender().value_or(""),
                          .DataType = record.DataType(),
                          .Data = record.Data(),
                          .CreatedAt = record.CreatedAt(),
                          .IsRead = record.IsRead()});
}
Message InboxV3Manager::ConvertMessageV3ToMessageV1(const Sdk::Message &message) {
    return ConvertRecord(RecordOf(message));
}

// --- The messages ---

void InboxV3Manager::PlaceMessageInBucket(const MessageV3Data &record) {
    // The message is removed for good, on the service too, and not just hidden. A type without a
    // model therefore loses its messages.
    const auto refuse = [&](std::string_view reason) {
        V3Logger().Error("Deleting message {0} from InboxV3: {1}", record.Id(), reason);
        DeleteMessage(record);
    };
    // Converting the data or validating it may throw on malformed content. Such a message is
    // refused like an invalid one, so that it cannot stop the others from being loaded.
    try {
        const AbstractInboxMessageModel *model = GetInboxMessageModel(record);
        if (!model || !model->ValidateMessage(ConvertMessageV3DataToMessageV1(record)))
            return refuse("model missing or invalid message");
        localMessageBuckets[record.DataType()].insert_or_assign(record.Id(), record);
    } catch (const std::exception &error) {
        refuse(error.what());
    }
}

void InboxV3Manager::GetLocalMessages() {
    // The buckets are rebuilt from the stored records each time, so messages that have left the
    // stored data since the last call drop out of them.
    localMessageBuckets.clear();
    for (const MessageV3Data &record : data.ReceivedMessages().GetAllMessageData()) {
        if (record.IsRead())
            readMessageIds.insert(record.Id());
        PlaceMessageInBucket(record);
    }
}

void InboxV3Manager::GetRemoteMessages() {
    const std::string playerId = PlayerProfileUtil::LocalPlayerId();
    // Without a player id there is no inbox to ask for, so just the stored messages are shown.
    if (playerId.empty())
        return ShowLocalMessages();
    SendWaitingGifts();
    // The number is taken when the request starts, not when it is answered. If fetch 5 is answered
    // before fetch 4, the answer to 4 is dropped, as it could bring back an older state.
    const auto onReceived = [this, playerId, fetch = ++lastFetch](const std::vector<Sdk::MessagePtr> &received) {
        // Ignores the answer if the player has changed, or if a later fetch was answered first.
        if (playerId == PlayerProfileUtil::LocalPlayerId() && fetch > lastAnsweredFetch)
            OnMessagesReceived(received, fetch);
    };
    InboxClient()->GetAll()->Then(Delegate<void(const std::vector<Sdk::MessagePtr> &)>(this, onReceived));
}

void InboxV3Manager::OnMessagesReceived(const std::vector<Sdk::MessagePtr> &received, int64_t fetch) {
    lastAnsweredFetch = fetch;
    // The stored number is that of the last fetch begun when the service confirmed the deletion.
    // With 3 stored, the answer to fetch 3 may still list the message, but fetch 4 began
    // afterwards and should not.
    const auto isAgreed = [&](const std::string &id) {
        const auto agreed = agreedDeletions.find(id);
        return agreed != agreedDeletions.end() && agreed->second >= fetch;
    };
    const Dictionary deleted = data.DeletedMessages();
    // The first message that brings each gift: ids of messages by ids of gifts.
    std::map<std::string, std::string> firstCopies;
    // The stored messages are entered before the received ones, so that a copy which is already
    // here counts as the first and a new copy gives way to it.
    for (const MessageV3Data &record : data.ReceivedMessages().GetAllMessageData())
        firstCopies.emplace(InboxV3Message::PresentId(record.Id(), record.Sender().value_or(""), record.Data()),
                            record.Id());
    std::set<std::string, std::less<>> receivedIds;
    std::vector<std::string> toDeleteAgain;
    for (const Sdk::MessagePtr &message : received) {
        const std::string id = message->Id().value_or(""),
                          present = InboxV3Message::PresentId(id, message->Sender().value_or(""), message->Data());
        receivedIds.insert(id);
        // Deletes a message with the same gift as an earlier one, which is still here or was accepted.
        const auto [first, isNew] = firstCopies.emplace(present, id);
        // Say m1 is stored with gift g. If m2 arrives with g, emplace fails and finds m1, so m2 is
        // deleted; m1 itself finds its own id and stays. If m1 is gone, m2 counts as new, and
        // HasPaid tells whether g was already accepted. A present equal to the message's id skips
        // that check.
        if (isNew ? present != id && PaidOnce::HasPaid(PaidOnce::PRESENT, present) : first->second != id)
            deleted.Set(id, true);
        // A message marked as deleted is not stored again. The service is asked once more to
        // delete it, unless a request is still running or the deletion was confirmed after this
        // fetch began.
        if (!deleted.Has(id))
            data.ReceivedMessages().StoreMessage(RecordOf(*message));
        else if (!deletionsUnderWay.contains(id) && !isAgreed(id))
            toDeleteAgain.push_back(id);
    }
    for (const std::string &id : StoredKeysOf(deleted)) {
        if (receivedIds.contains(id))
            continue;
        // A mark is dropped only when a fetch begun after the confirmation lacks the message.
        // Where no confirmation is known, the absence is noted under the current fetch number, and
        // a later fetch has to lack the message too.
        if (const auto [agreed, isNew] = agreedDeletions.emplace(id, lastFetch); !isNew && agreed->second < fetch) {
            agreedDeletions.erase(agreed);
            deleted.Remove(id);
        }
    }
    if (!toDeleteAgain.empty())
        DeleteRemotely(toDeleteAgain, {});
    if (!received.empty())
        user.ApplyChanges();
    ShowLocalMessages();
}

// Rebuilds the buckets and the list from the stored data, without asking for new messages.
// EndProcessingMessages then leads to an InboxUpdateEvent, even if nothing was deleted.
void InboxV3Manager::ShowLocalMessages() {
    GetLocalMessages();
    ProcessMessages(Delegate(this, &InboxV3Manager::PruneAndSortMessages));
}

void InboxV3Manager::PruneAndSortMessages() {
    const auto append = [this](std::string_view type, std::vector<MessageV3Data> &list) {
        if (const auto bucket = localMessageBuckets.find(type); bucket != localMessageBuckets.end())
            std::ranges::copy(std::views::values(bucket->second), std::back_inserter(list));
    };
    messages.clear();
    // Team rewards come first and are never cut. Life messages fill the places that are left: if
    // the cap were 10, with 4 rewards, the first 6 in sorted order would stay and the rest would
    // be deleted. Other types remain in their buckets but do not enter the list.
    append(WendalInboxMessageType::TEAM_REWARD, messages);
    std::vector<MessageV3Data> cappedMessageList;
    append(WendalInboxMessageType::SEND_LIFE_V3, cappedMessageList);
    append(WendalInboxMessageType::REQUEST_LIFE_V3, cappedMessageList);
    // This sorting decides which life messages survive the cap, so it has to come before the loop.
    // The one after the loop merges them with the rewards.
    SortMessages(cappedMessageList, sortingStrategies);
    for (const MessageV3Data &record : cappedMessageList) {
        if (messages.size() < MESSAGE_CAP)
            messages.push_back(record);
        else
            DeleteMessage(record);
    }
    SortMessages(messages, sortingStrategies);
    PurgeSentMessages();
}

void InboxV3Manager::PurgeSentMessages() {
    const InboxV3SentMessageBox sent = data.SentMessages();
    for (const MessageV3Data &record : sent.GetAllMessageData()) {
        // Records within the cooldown must stay, because CanSendMessageDataType reads them. Once
        // it is over, a record no longer affects that answer.
        if (CheckTimestampThreshold(record.CreatedAt()))
            sent.RemoveMessageData(record.Id());
    }
}

// Counts the stored messages, which can be more than the list shows; UnreadMessageCount goes by
// the list.
int32_t InboxV3Manager::InboxSize() const { return int32_t(data.ReceivedMessages().Count()); }

int32_t InboxV3Manager::UnreadMessageCount() const {
    return int32_t(std::ranges::count_if(
        messages, [&](const MessageV3Data &record) { return !readMessageIds.contains(record.Id()); }));
}

void InboxV3Manager::SetMessagesAsRead(const std::vector<std::string> &readMessages) {
    bool isAnyNew = false;
    for (const std::string &id : readMessages) {
        // Ids that are already known as read are skipped, so the player's data changes only for
        // new ones. The event goes out in either case.
        if (!readMessageIds.insert(id).second)
            continue;
        isAnyNew = true;
        data.ReceivedMessages().MarkMessageAsRead(id);
    }
    if (isAnyNew)
        user.ApplyChanges();
    events.Dispatch<InboxUpdateEvent>();
}

// --- Processing ---

void InboxV3Manager::ProcessMessages(const Action &processAction) {
    // While isProcessingMessages is set, DeleteMessage just queues. The deletions that
    // processAction asks for thus go out as one batch, with one write of the player's state.
    StartProcessingMessages();
    processAction();
    EndProcessingMessages();
}

void InboxV3Manager::EndProcessingMessages() {
    // Reset before the batch runs, because callbacks may run inside it. A deletion that one of
    // them asks for then starts its own batch instead of waiting in the queue.
    isProcessingMessages = false;
    BatchDeleteMessages();
    user.ApplyChanges();
}

void InboxV3Manager::DeleteMessage(const std::string &id, const Callback &callback) {
    // For an id that is not stored, nothing happens, and the callback is not called either.
    if (const std::optional<MessageV3Data> record = data.ReceivedMessages().TryGetMessageData(id))
        DeleteMessage(*record, callback);
}

void InboxV3Manager::DeleteMessage(const MessageV3Data &record, const Callback &callback) {
    if (callback)
        deletionCallbacks.push_back(callback);
    messagesToBePurged.push_back(record);
    if (!isProcessingMessages)
        BatchDeleteMessages();
}

void InboxV3Manager::RemoveFromList(std::string_view id) {
    if (const auto shown = std::ranges::find(messages, id, &MessageV3Data::Id); shown != messages.end())
        messages.erase(shown);
}

void InboxV3Manager::BatchDeleteMessages() {
    const InboxV3MessageBox received = data.ReceivedMessages();
    std::vector<std::string> remoteMessagesToBeDeleted;
    // Takes the queue away before working on it, so that a nested call cannot handle the same
    // records twice.
    for (const MessageV3Data &record : std::exchange(messagesToBePurged, {})) {
        const std::string id = record.Id();
        // A record that was queued twice, or is no longer stored, fails this test and is not sent
        // to the service again. It is still taken off the shown list.
        if (received.ContainsMessageData(id)) {
            localMessageBuckets[record.DataType()].erase(id);
            received.RemoveMessageData(id);
            data.DeletedMessages().Set(id, true);
            remoteMessagesToBeDeleted.push_back(id);
        }
        RemoveFromList(id);
    }
    const std::vector<Callback> callbacks = std::exchange(deletionCallbacks, {});
    // With nothing to ask the service for, the callbacks succeed at once. Otherwise they and the
    // event wait for the outcome of DeleteRemotely.
    if (remoteMessagesToBeDeleted.empty())
        return InvokeCallbacks(callbacks, true);
    DeleteRemotely(remoteMessagesToBeDeleted, callbacks);
}

// By now the messages are gone from the stored data, so a failed write still reports true.
// Callbacks get false if a request to the service fails. In both cases the mark in DeletedMessages
// remains and leads to another try.
void InboxV3Manager::DeleteRemotely(const std::vector<std::string> &ids, const std::vector<Callback> &callbacks) {
    // The servers may only forget a message once its reward is on the disk. If writing fails, the deletion is tried
    // again after the next fetch.
    if (!WritePlayerState())
        return InvokeCallbacks(callbacks, true);
    using Outcome = Kelvane::CommonSdk::FutureCollectorValue<std::string>;
    Kelvane::CommonSdk::FutureCollector<std::string> deletions(*commonInjector.Executor().Value());
    // Entered before the requests start, so that OnDeleted finds the ids however soon it runs, and
    // a fetch answered in the meantime does not request the same deletions again.
    deletionsUnderWay.insert(ids.begin(), ids.end());
    for (const std::string &id : ids) {
        const auto deletion = InboxClient()->Delete(id);
        // The handler holds its own future weakly, since a strong pointer would make the future
        // keep itself alive. If the future is already gone, the deletion counts as failed and is
        // tried again later.
        deletion->Finally({this, [this, id, done = std::weak_ptr(deletion)] {
                               const auto outcome = done.lock();
                               OnDeleted(id, outcome && !outcome->Exception());
                           }});
        deletions.Add(deletion);
    }
    const auto all = deletions.Build();
    all->Then(Delegate<void(const Outcome &)>(
        this, [this, callbacks](const Outcome &) { InvokeCallbacks(callbacks, true); }));
    all->Catch({this, [this, callbacks](const std::exception_ptr &) { InvokeCallbacks(callbacks, false); }});
}

void InboxV3Manager::OnDeleted(const std::string &id, bool hasSucceeded) {
    deletionsUnderWay.erase(id);
    // Noting lastFetch lets OnMessagesReceived disregard answers to fetches that began before this
    // confirmation.
    if (hasSucceeded)
        agreedDeletions.insert_or_assign(id, lastFetch);
}

void InboxV3Manager::InvokeCallbacks(const std::vector<Callback> &callbacks, bool success) {
    for (const Callback &callback : callbacks)
        callback(success);
    // Sent even without callbacks, since this is also how a rebuilt list is announced.
    events.Dispatch<InboxUpdateEvent>();
}

// --- Sending ---

void InboxV3Manager::NoteOutgoing(const std::string &type, const std::string &recipientId) {
    if (type.empty())
        return;
    // Noted before the service answers, so that the cooldown can already take this sending into
    // account.
    data.SentMessages().StoreOutgoingMessage(recipientId, type);
    user.ApplyChanges();
}

Sdk::FuturePtr<Sdk::MessagePtr> InboxV3Manager::Send(const Sdk::CreateMessagePayload &request,
                                                     const std::string &recipientId) {
    const auto created = InboxClient()->Create(recipientId, request);
    // Successful sendings, plain ones and gifts alike, are recorded through OnMessageCreated. The
    // caller may add its own handlers to the returned future.
    created->Then(Delegate<void(const Sdk::MessagePtr &)>(this, &InboxV3Manager::OnMessageCreated));
    return created;
}

void InboxV3Manager::SendSurely(const Dictionary &request, const std::vector<std::string> &recipientIDs) {
    for (const std::string &recipientId : recipientIDs) {
        NoteOutgoing(Convert<std::string>(request["dataType"]), recipientId);
        const std::string id = ToText(Uuid::Random());
        // Each recipient needs a copy of the request, as the id is written into its data. The id
        // is stored along with the message, so a repeated sending carries the same one and the
        // receiver can recognise the copy.
        const Dictionary message = Value(request).Clone().AsDictionary();
        message["data"].AsDictionary().Set(InboxV3Message::SENDING_ID, id);
        data.GiftsToSend().Set(id, Dictionary{{"Recipient", recipientId}, {"Message", message}});
    }
    // The gifts are stored before the first try, so a sending that fails leaves them there for the
    // next one.
    user.ApplyChanges();
    SendWaitingGifts();
}

// Whether the service has refused the request itself, so that sending it again would be in vain.
static bool IsRefusal(const std::exception_ptr &error) {
    const auto stays = [](const Sdk::ServiceError &reason) {
        // Integer division picks out the 4xx codes: 404 / 100 is 4, a refusal, while 503 / 100 is
        // 5 and may pass later. 408 (timeout) and 429 (too many requests) are temporary as well.
        return reason.Status / 100 == 4 && reason.Status != 408 && reason.Status != 429;
    };
    try {
        std::rethrow_exception(error);
    } catch (const Sdk::InboxException &refusal) {
        return std::ranges::any_of(refusal.ServiceErrors().Errors, stays);
    } catch (...) {
        // Other errors, such as a lost connection, say nothing against the request, so the gift is
        // kept for another try.
        return false;
    }
}

// Returns the request that sends this gift. An earlier version of the game stored gifts for team mates without a
// request, so it is made here.
static Dictionary RequestOf(const Dictionary &waiting) {
    const Dictionary request = DictionaryAt(waiting, "Message");
    return request ? request
                   : Sdk::CreateMessage<TeamsOfferMessageContent>{TeamsOfferMessageContent(waiting),
                                                                  InboxV3Manager::GIFT_MESSAGE_LIFE_SPAN}
                         .ToDictionary();
}

void InboxV3Manager::SendWaitingGifts() {
    const Dictionary gifts = data.GiftsToSend();
    for (const std::string &id : StoredKeysOf(gifts)) {
        const Dictionary gift = gifts[id].AsDictionary();
        // A gift whose earlier sending is still unanswered is skipped, since this runs at each
        // fetch and after each SendSurely.
        if (!giftsUnderWay.insert(id).second)
            continue;
        const Delegate<void(const Sdk::MessagePtr &)> onTaken(
            this, [this, id](const Sdk::MessagePtr &) { OnGiftSent(id, true); });
        const auto sent = Send({RequestOf(gift)}, Convert<std::string>(gift["Recipient"]));
        sent->Then(onTaken);
        // A refused gift counts as settled and is removed like a delivered one; otherwise it would
        // be sent in vain each time.
        sent->Catch({this, [this, id](const std::exception_ptr &error) { OnGiftSent(id, IsRefusal(error)); }});
    }
}

// A gift that did not arrive stays stored, and is sent again at the next visit to the map.
void InboxV3Manager::OnGiftSent(const std::string &id, bool isSettled) {
    // Erased in both cases, as a failed gift could not be sent again while its id is still listed
    // here.
    giftsUnderWay.erase(id);
    if (!isSettled)
        return;
    data.GiftsToSend().Remove(id);
    user.ApplyChanges();
}

static std::string GetAnalyticGiftId(const Message &message) {
    if (message.type == WendalInboxMessageType::TEAM_REWARD)
        return message.data->subType;
    const bool isAboutLives =
        message.type == WendalInboxMessageType::SEND_LIFE_V3 || message.type == WendalInboxMessageType::REQUEST_LIFE_V3;
    return std::string(isAboutLives ? Store::Currencies::HEARTS : "");
}

void InboxV3Manager::OnMessageCreated(const Sdk::MessagePtr &message) {
    // Without an id and a type, the message can be neither stored under its id nor matched by the
    // cooldown check, so it is not recorded or reported.
    if (!message || message->Id().value_or("").empty() || message->DataType().value_or("").empty())
        return;
    data.SentMessages().StoreMessage(RecordOf(*message));
    user.ApplyChanges();
    SocialEventSent event;
    event.Message = std::make_shared<Message>(ConvertMessageV3ToMessageV1(*message));
    event.FriendIds = {message->Recipient().value_or("")};
    event.Sender = PlayerProfileUtil::LocalPlayerId();
    event.GiftId = GetAnalyticGiftId(*event.Message);
    events.Dispatch(event);
}

bool InboxV3Manager::CheckTimestampThreshold(int64_t timestamp) const { return IsOverSendCooldown(timestamp); }

bool InboxV3Manager::CanSendMessageDataType(std::string_view dataType, std::string_view friendId) const {
    if (dataType.empty() || friendId.empty())
        return false;
    // The latest sending counts: with records at 1000 and 5000, the cooldown runs from 5000. If
    // there is none, the player may send.
    std::optional<int64_t> last;
    for (const MessageV3Data &record : data.SentMessages().GetAllMessageData()) {
        if (record.DataType() == dataType && record.Recipient() == friendId)
            last = std::max(last.value_or(record.CreatedAt()), record.CreatedAt());
    }
    return !last || CheckTimestampThreshold(*last);
}

// --- For developers ---

void InboxV3Manager::DebugPurgeAllSentMessages() {
    const InboxV3SentMessageBox sent = data.SentMessages();
    for (const MessageV3Data &record : sent.GetAllMessageData())
        sent.RemoveMessageData(record.Id());
    user.ApplyChanges();
}

void InboxV3Manager::DebugAddFakeMessages(int32_t numMessages) {
    // Earlier fakes go first, so numMessages is the total afterwards and not an addition. The list
    // takes up the new ones when it is next rebuilt.
    DebugPurgeFakeMessages();
    data.ReceivedMessages().DebugStoreFakeMessages(numMessages);
}

void InboxV3Manager::DebugPurgeFakeMessages() {
    // The records are read before they are deleted below, since their ids and types are needed to
    // find them in the buckets and the list. No deletion is noted or sent to the service.
    for (const MessageV3Data &record : data.ReceivedMessages().DebugGetAllFakeMessageData()) {
        localMessageBuckets[record.DataType()].erase(record.Id());
        std::erase_if(messages, [&](const MessageV3Data &other) { return other.Id() == record.Id(); });
    }
    data.ReceivedMessages().DebugDeleteAllFakeMessageData();
}

class InboxV3ManagerInstaller final : public AbstractServiceInstaller<InboxV3Manager> {
public:
    static void Describe(TypeDescription<InboxV3ManagerInstaller> type) {
        using Self = InboxV3ManagerInstaller;
        type.Base<AbstractServiceInstaller>().Fields<&Self::inboxMessageTemplates, &Self::inboxSortingStrategies>();
    }

private:
    void BindDependencies() override { Services().Bind<IInboxV3Manager, InboxV3Manager>(); }
    // Hands the designers' templates and strategies to the manager, whose constructor receives
    // them as its Config.
    void SetConfigurationObject() override {
        *Services().GetServiceConfigurationObject<InboxV3Manager, InboxV3Manager::Config>() = {inboxMessageTemplates,
                                                                                               inboxSortingStrategies};
    }

    std::vector<Ref<AbstractInboxMessageModel>> inboxMessageTemplates;
    std::vector<Ref<AbstractInboxV3SortingStrategy>> inboxSortingStrategies;
};

void SendLifeMessageContent::Describe(TypeDescription<SendLifeMessageContent>) {}
void RequestLifeMessageContent::Describe(TypeDescription<RequestLifeMessageContent>) {}
void TeamsOfferMessageContent::Describe(TypeDescription<TeamsOfferMessageContent> type) {
    // These names must match the keys that ConvertRecord and the constructor from a Dictionary
    // read; otherwise a sent reward would arrive without its key or quantity.
    type.Field<&TeamsOfferMessageContent::RewardKey>("RewardKey")
        .Field<&TeamsOfferMessageContent::Quantity>("Quantity");
}
void InboxV3Manager::Describe(TypeDescription<InboxV3Manager> type) {
    // The types listed for the constructor must stay in step with its real parameters, in the same
    // order.
    type.Interface<IInboxV3Manager>()
        .Constructor<gs::Client &, EventService &, BaseUser &, Kelvane::CommonSdk::ICommonInjector &, const Config &>()
        .Mark(ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(InboxV3Manager, "Tarrowby.InboxV3Manager")
DESCRIBED_TYPE(InboxV3ManagerInstaller, "Tarrowby.InboxV3ManagerInstaller")

}
