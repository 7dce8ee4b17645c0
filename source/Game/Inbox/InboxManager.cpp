/*
 * Moves messages from the backend into the player's state, builds the sorted list to be shown from
 * it, and sends and deletes messages in batches. A fetched list goes through OnMessagesReceived
 * and TakeOver into the state; ShowLocalMessages then rebuilds the two buckets and the list from
 * there. Work asked for during ProcessMessages waits in queues, and EndProcessingMessages then
 * sends, deletes, saves and shows popups, in this order.
 */
#include "Game/Inbox/InboxManager.h"

#include "Game/Accounts/PlayerInfoHelper.h"
#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Inbox/InboxRules.h"
#include "Game/Player/User.h"
#include "Game/Profile/PlayerProfileUtil.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "Hostside/Device/AppName.h"

namespace Tarrowby {

using namespace Norvex;

static TypedLogger &OwnLogger() { return Services::GetLogger<InboxManager>(); }

InboxManager::InboxManager(gs::Client &client, InboxService &inboxService, EventService &events, BaseUser &user,
                           IPopupService &popups, const Config &config)
    : inboxService(inboxService), events(events), user(user), popups(popups), inbox(*user.GetComponent<Inbox>()),
      sortingStrategies(config.sortingStrategies),
      models(MapInboxMessageModels(config.templates, OwnLogger(), LogLevel::Error)) {
    client.OnSocialConnect.Add(Delegate(this, &InboxManager::GetRemoteMessages));
    // Shows the messages of the new state, as it may be another player's, or from another device. Doesn't wait for the
    // service.
    events.AddEventHandler<FinishUserStateChangeEvent>(this, &InboxManager::ShowLocalMessages);
}

AbstractInboxMessageModel *InboxManager::GetInboxMessageModel(const Message &message) const {
    if (!InboxUtilities::FromAdmin(&message))
        return GetInboxMessageModel(message.type);
    // An administrators' message without data has no sub-type to go by. It gets no model, so
    // PlaceMessageInBucket refuses it.
    return message.data ? GetInboxMessageModel(message.data->subType) : nullptr;
}
AbstractInboxMessageModel *InboxManager::GetInboxMessageModel(std::string_view type) const {
    return FindInboxMessageModel(models, type);
}

// --- The messages ---

void InboxManager::PlaceMessageInBucket(const Message &message) {
    // Only queues the deletion, so that the inbox isn't changed while GetLocalMessages loops over
    // its messages.
    const auto refuse = [&](std::string_view reason) {
        OwnLogger().Warn("Deleting message {0} from Inbox: {1}", message.id, reason);
        DeleteMessage(message, {});
    };
    // A model that throws a standard exception costs only the message at hand; the loop in
    // GetLocalMessages goes on with the next.
    try {
        const AbstractInboxMessageModel *model = GetInboxMessageModel(message);
        if (!model || !model->ValidateMessage(message))
            return refuse("Missing model or invalid message");
        (InboxUtilities::FromAdmin(&message) ? adminBucket : requestsBucket).push_back(message);
    } catch (const std::exception &error) {
        refuse(error.what());
    }
}

void InboxManager::GetLocalMessages() {
    adminBucket.clear();
    requestsBucket.clear();
    for (const Message &message : inbox.GetMessages()) {
        // Unlike the buckets, this set isn't cleared, so a message once known as read stays read
        // for as long as the manager lives.
        if (message.isRead)
            readMessageIds.insert(message.id);
        PlaceMessageInBucket(message);
    }
    BatchDeleteMessages();
}

void InboxManager::GetRemoteMessages() {
    const auto onReceived = [this, fetch = ++lastFetch](const List &received) { OnMessagesReceived(received, fetch); };
    inboxService.GetMessages({this, onReceived}, false, PlayerInfoHelper::GetLegacySocialIdFromPlayerInfo());
}

void InboxManager::OnMessagesReceived(const List &received, int64_t fetch) {
    // If fetch 2 is answered with a list before fetch 1, lastAnsweredFetch is 2, and the answer to
    // 1 is dropped because 1 < 2.
    if (fetch < lastAnsweredFetch)
        return;
    // Without a list the number stays as it was, so an earlier fetch still under way can deliver
    // its own. The stored messages are shown all the same.
    if (received) {
        lastAnsweredFetch = fetch;
        TakeOver(received);
    }
    ShowLocalMessages();
}

void InboxManager::ShowLocalMessages() {
    // PruneAndSortMessages appends to the list, so it must be empty first. It runs inside
    // ProcessMessages so that the requests it drops are deleted, and the state saved, as soon as
    // it ends.
    messages.clear();
    GetLocalMessages();
    ProcessMessages(Delegate(this, &InboxManager::PruneAndSortMessages));
}

// Stores each new message, notes its id and, after the save, asks the service to delete it. Should
// the service list it again, the noted id keeps it from being added a second time, even if the
// player has removed it by then.
void InboxManager::TakeOver(const List &received) {
    const Dictionary takenOver =
        UntypedDictionaryHelper::GetSubDictionary(Services::Client()->State(), "inboxTakenOver", true);
    std::vector<std::string> ids;
    for (const Value &message : received) {
        try {
            const std::optional<std::string> id = Message::TryGetID(message);
            if (!id)
                continue;
            ids.push_back(*id);
            if (!takenOver.Has(*id))
                inbox.AddMessageFromServer(message);
            takenOver.Set(*id, true);
        } catch (const Error &) {
            CaughtExceptionLogger::Error<InboxManager>();
        }
    }
    // A noted id that the service no longer lists isn't needed any more. With a and b noted and a
    // list of b and c, b is skipped, c is added and noted, and a is dropped here.
    for (const std::string &id : StoredKeysOf(takenOver)) {
        if (std::ranges::find(ids, id) == ids.end())
            takenOver.Remove(id);
    }
    user.ApplyChanges();
    if (!ids.empty())
        inboxService.DeleteMessages(ids, {}, PlayerInfoHelper::GetLegacySocialIdFromPlayerInfo());
}

void InboxManager::PruneAndSortMessages() {
    messages.insert(messages.end(), adminBucket.begin(), adminBucket.end());
    // Sorted before the requests join, so that no strategy can move a request ahead of an
    // administrators' message.
    SortMessages(messages, sortingStrategies);
    std::vector<Message> requests = requestsBucket;
    SortMessages(requests, sortingStrategies);
    // The administrators' messages aren't limited themselves but use up the requests' room: with
    // 30 of them and 80 requests, the first 70 requests are shown and the last 10 deleted.
    for (const Message &request : requests) {
        if (messages.size() < MAX_REQUESTS)
            messages.push_back(request);
        else
            DeleteMessage(request, {});
    }
}

void InboxManager::SetMessagesAsRead(const std::vector<Message> &readMessages) {
    bool isAnyNew = false;
    for (Message message : readMessages) {
        // The insertion fails for an id already known as read. A call with nothing but such
        // messages saves nothing, though the event is still sent.
        if (!readMessageIds.insert(message.id).second)
            continue;
        isAnyNew = true;
        message.isRead = true;
        inbox.UpdateMessage(message);
        // The list holds its own copies, so the flag must be set there as well as in the state.
        if (const auto shown = std::ranges::find(messages, message.id, &Message::id); shown != messages.end())
            shown->isRead = true;
    }
    if (isAnyNew)
        user.ApplyChanges();
    events.Dispatch<InboxUpdateEvent>();
}

int32_t InboxManager::UnreadMessageCount() const {
    // Counts among the shown messages only, whereas InboxSize counts the whole stored inbox.
    return int32_t(
        std::ranges::count_if(messages, [&](const Message &message) { return !readMessageIds.contains(message.id); }));
}

// --- Processing ---

void InboxManager::ProcessMessages(const Action &processAction) {
    StartProcessingMessages();
    try {
        processAction();
    } catch (...) {
        // Goes on after an error, since messages that were accepted before it must still be deleted.
        CaughtExceptionLogger::Error<InboxManager>();
    }
    EndProcessingMessages();
}

void InboxManager::EndProcessingMessages() {
    // Cleared first, so that messages sent by a deletion callback go out at once instead of
    // waiting for the next processing.
    isProcessingMessages = false;
    SendOutgoingMessages();
    BatchDeleteMessages();
    user.ApplyChanges();
    ShowQueuedPopups();
}

void InboxManager::DeleteMessage(const Message &message, Callback callback) {
    if (callback)
        deletionCallbacks.push_back(std::move(callback));
    messagesToBePurged.push_back(message);
}

void InboxManager::BatchDeleteMessages() {
    std::vector<std::string> remoteIds;
    for (const Message &message : std::exchange(messagesToBePurged, {})) {
        const auto isMessage = [&](const Message &other) { return other.id == message.id; };
        // A message in the player's state is removed there and from the buckets. For any other,
        // the service is asked.
        if (inbox.HasMessage(message.id)) {
            std::erase_if(adminBucket, isMessage);
            std::erase_if(requestsBucket, isMessage);
            inbox.Remove(message.id);
        } else {
            remoteIds.push_back(message.id);
        }
        if (const auto shown = std::ranges::find_if(messages, isMessage); shown != messages.end())
            messages.erase(shown);
    }
    // Taken out of the member first, as a callback may call DeleteMessage and add to it. All
    // callbacks of a batch get the same result, that of the service's deletion if there is one.
    const std::vector<Callback> callbacks = std::exchange(deletionCallbacks, {});
    // With nothing for the service to do, even after an empty batch, success is reported at once
    // and the update event is sent.
    if (remoteIds.empty())
        return InvokeCallbacks(callbacks, true);
    inboxService.DeleteMessages(remoteIds,
                                {this, [this, callbacks](bool success) { InvokeCallbacks(callbacks, success); }});
}

void InboxManager::InvokeCallbacks(const std::vector<Callback> &callbacks, bool success) {
    for (const Callback &callback : callbacks)
        callback(success);
    events.Dispatch<InboxUpdateEvent>();
}

// --- Sending ---

void InboxManager::SendMessages(const std::string &type, const std::vector<std::string> &friendIDs) {
    if (friendIDs.empty())
        return;
    // Friends of one type gather in one entry: during processing, a call for A and another for B
    // lead to a single message to both.
    std::vector<std::string> &ids = outgoingMessages[type];
    ids.insert(ids.end(), friendIDs.begin(), friendIDs.end());
    if (!isProcessingMessages)
        SendOutgoingMessages();
}

void InboxManager::SendOutgoingMessages() {
    // Without a profile id, the queue is kept as it is, and a later call can still send it.
    if (outgoingMessages.empty() || PlayerProfileUtil::StoredProfile()->Id.empty())
        return;
    try {
        SendNextMessages();
    } catch (...) {
        CaughtExceptionLogger::Error<InboxManager>();
    }
}

void InboxManager::SendNextMessages() {
    const std::string sender = PlayerProfileUtil::StoredProfile()->DisplayName;
    // The queue is emptied before the first call, so messages queued during the loop go into a
    // fresh one and don't disturb the walk.
    for (const auto &[messageType, friendIds] : std::exchange(outgoingMessages, {})) {
        // Shared, because the answer's handler and the event it sends need the message after this
        // method has ended.
        const auto message = std::make_shared<Message>();
        message->type = messageType;
        message->subject = "0";
        message->GenericData = {{"type", messageType}, {"sender", sender}, {"request_id", int32_t(0)}};
        if (AppName::Current() == "Tarrowby Surge")
            message->GenericData.Set("subject", std::string(REQUEST_BODY) + messageType);

        const auto onAnswer = [this, message, sender, ids = friendIds](bool) {
            // The cooldown that CanSendMessageType checks counts from the answer, not from the
            // call. The times are held in memory only.
            for (const std::string &id : ids)
                sentMessages[message->type][id] = DateTimeUtil::GetUnixTimeInMilliseconds();
            SocialEventSent event;
            event.Message = message;
            event.FriendIds = ids;
            event.Sender = sender;
            event.GiftId = Store::Currencies::HEARTS;
            events.Dispatch(event);
        };
        inboxService.SendMessage(friendIds, *message, {this, onAnswer});
    }
    // Doesn't wait for the service's answers, each of which sends a SocialEventSent of its own.
    events.Dispatch<InboxMessagesSentEvent>();
}

bool InboxManager::CheckTimestampThreshold(int64_t timestamp) const { return IsOverSendCooldown(timestamp); }

bool InboxManager::CanSendMessageType(const std::string &type, const std::string &friendID, int64_t &timestamp) const {
    timestamp = 0;
    const auto ofType = sentMessages.find(type);
    if (ofType == sentMessages.end() || !ofType->second.contains(friendID))
        return true;
    // The caller gets the stored time whether or not the cooldown is over.
    timestamp = ofType->second.at(friendID);
    return CheckTimestampThreshold(timestamp);
}

// --- Popups ---

void InboxManager::AddPopupConfig(std::shared_ptr<PopupConfig> popupConfig) {
    popupQueue.push_back(std::move(popupConfig));
}
bool InboxManager::HasPopupInQueue(int32_t canvasType) const {
    return std::ranges::any_of(popupQueue, [&](const auto &config) { return config->type == canvasType; });
}
void InboxManager::ShowQueuedPopups() {
    // The queue is emptied before the first popup is displayed, so HasPopupInQueue no longer finds
    // these, and a popup added meanwhile waits for the next processing.
    for (const std::shared_ptr<PopupConfig> &config : std::exchange(popupQueue, {}))
        popups.DisplayImmediate(config);
}

// Passes the templates and sorting strategies from its own fields to InboxManager by way of the
// Config that the manager's constructor takes. It also binds the InboxService that this
// constructor needs.
class InboxManagerInstaller final : public AbstractServiceInstaller<IInboxManager, InboxManager> {
public:
    static void Describe(TypeDescription<InboxManagerInstaller> type) {
        type.Base<AbstractServiceInstaller>()
            .Fields<&InboxManagerInstaller::inboxMessageTemplates, &InboxManagerInstaller::inboxSortingStrategies>();
    }

private:
    void BindDependencies() override { Services().Bind<InboxService>(); }
    void SetConfigurationObject() override {
        *Services().GetServiceConfigurationObject<IInboxManager, InboxManager::Config>() = {inboxMessageTemplates,
                                                                                            inboxSortingStrategies};
    }

    std::vector<Ref<AbstractInboxMessageModel>> inboxMessageTemplates;
    std::vector<Ref<AbstractInboxSortingStrategy>> inboxSortingStrategies;
};

void InboxManager::Describe(TypeDescription<InboxManager> type) {
    // These types repeat the constructor's parameters in their order, so a change there has to be
    // made here too.
    type.Interface<IInboxManager>()
        .Constructor<gs::Client &, InboxService &, EventService &, BaseUser &, IPopupService &, const Config &>()
        .Mark(ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(InboxManager, "Tarrowby.InboxManager")
DESCRIBED_TYPE(InboxManagerInstaller, "Tarrowby.InboxManagerInstaller")

}
