/*
 * Reads the inbox's raw dictionaries into typed messages and keeps the accepted ones in a map by
 * id. A listing goes from GetMessages through ProcessMessages, which builds each message, asks the
 * filter, and then either stores the message or deletes it. The callback gets the raw values of
 * the accepted messages, while the typed ones are found in the map. A filter affects only listings
 * that are processed after its registration.
 */
#include "GameServices/inboxV2/InboxV2.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/log/Logger.h"

namespace gs::inboxV2 {

// Leaves the field as it is if the value is missing or can't be converted.
template <typename T, typename Field>
static void ReadInto(Field &field, const Value &object, std::string_view key) {
    if (const std::optional<T> read = Lenient<T>(object.AsDictionary(), key))
        field = *read;
}

void MessageData::FromObject(const Value &object) {
    if (!object.IsDictionary())
        return;
    ReadInto<std::string>(subType, object, SUB_TYPE);
    ReadInto<int64_t>(quantity, object, QUANTITY);
    ReadInto<bool>(isFree, object, IS_FREE);
}

void Message::FromObject(const Value &object) {
    if (!object.IsDictionary())
        return;
    ReadInto<std::string>(id, object, ID);
    ReadInto<std::string>(type, object, TYPE);
    ReadInto<std::string>(fromId, object, FROM_ID);
    ReadInto<std::string>(subject, object, SUBJECT);
    ReadInto<int64_t>(timestamp, object, TIMESTAMP);
    // MessageData::FromObject leaves absent fields alone, so without this reset a reused Message
    // would keep the quantity of its earlier content.
    data = {};
    if (const Dictionary all = DictionaryAt(object.AsDictionary(), DATA))
        data.FromObject(GenericData = all);
}

std::shared_ptr<Message> DefaultInboxV2::CreateMessage(const Value &genericMessage) const {
    const auto message = std::make_shared<Message>();
    message->FromObject(genericMessage);
    return message;
}

void DefaultInboxV2::GetMessages(ListCallback callback, bool clear, const OptionalText &oldSocialIdInbox) {
    // The answer is processed even if there is no callback. The fetch in OnConstructed relies on
    // this: it passes none and still fills the map.
    const auto onListed = [this, callback](const List &results) {
        const List accepted = ProcessMessages(results);
        if (callback)
            callback(accepted);
    };
    inbox.List({this, onListed}, clear, 0, 0, oldSocialIdInbox);
}

List DefaultInboxV2::ProcessMessages(const List &results) {
    const log::DefaultLogger logger = LoggerFactory::GetLogger<DefaultInboxV2>();
    // Null means that the listing failed, and the map stays as it was. An empty list is a success
    // and gives an empty result.
    if (!results) {
        logger.Warn(INBOX_FAILED_TO_GET_MESSAGES);
        return nullptr;
    }
    const List accepted;
    for (const Value &raw : results) {
        const std::shared_ptr<Message> message = CreateMessage(raw);
        // Without an id, a message can neither be stored in the map nor deleted, so it is passed
        // over before the filter sees it.
        if (!message->id)
            continue;
        if (!messageFilter || messageFilter(*message)) {
            // A message that is listed again replaces the object stored under its id.
            messages[*message->id] = message;
            accepted.Add(raw);
        } else {
            logger.Error("Invalid Gift Deleted, Type = {0}", message->data.subType.value_or(""));
            // This also erases a copy that an earlier listing stored under the same id, for
            // example before the present filter was registered.
            DeleteMessage(*message->id);
        }
    }
    return accepted;
}

void DefaultInboxV2::DeleteMessages(const List &messageIDs, Callback callback, const OptionalText &oldSocialIdInbox) {
    // The local copies go at once, without waiting for the backend. If its deletion fails, they
    // come back only with a later listing.
    for (const Value &id : messageIDs)
        messages.erase(std::string(id.AsText()));
    inbox.Del(messageIDs, std::move(callback), oldSocialIdInbox);
}

void DefaultInboxV2::SendMessage(const Value &ids, const Message &message, Callback callback) {
    inbox.Send(ids, message.type, message.subject, message.GenericData, std::move(callback));
}

void DefaultInboxV2::Describe(TypeDescription<DefaultInboxV2> type) { type.Constructor<inbox::Inbox &>(); }
DESCRIBED_TYPE(DefaultInboxV2, "gs.inboxV2.DefaultInboxV2")

}
