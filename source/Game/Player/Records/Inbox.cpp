/*
 * Keeps the player's messages both as dictionaries in the saved state, under their ids, and as
 * cached objects. ReadMessages builds the cache from the state; later changes are written to the
 * state first and then to the cache, so that both agree. An error in a stored message is logged
 * and the message kept, whereas one in a message from the server reaches the caller before
 * anything is written.
 */
#include "Game/Player/Records/Inbox.h"

#include "Engine/Services/Logging/CaughtExceptionLogger.h"

namespace Tarrowby {

using namespace Norvex;

void MessageData::FromObject(const Value &from) {
    ConfigReader(from).Read("subType", subType, As::ConvertedText).Read("quantity", quantity).Read("isFree", isFree);
}

std::optional<std::string> Message::TryGetID(const Value &from) {
    const Value *id = ConfigReader(from).Find("id");
    return id && !id->IsNull() ? TryConvert<std::string>(*id) : std::nullopt;
}

void Message::FromObject(const Value &from) {
    ConfigReader(from)
        .Read("id", id, As::ConvertedText)
        .Read("type", type, As::ConvertedText)
        .Read("fromId", fromId, As::ConvertedText)
        .Read("subject", subject, As::ConvertedText)
        .Read("timestamp", timestamp)
        .Read("isRead", isRead);
    if (!from.IsDictionary())
        return;
    // Any dictionary yields a fresh `data`, even if it has no content of its own. GenericData, in
    // contrast, keeps its former value in that case.
    data.emplace();
    const Value *content = from.AsDictionary().Find("data");
    if (!content || !content->IsDictionary())
        return;
    GenericData = content->AsDictionary();
    data->FromObject(*content);
}

Dictionary Message::ToObject(const Dictionary &target) const {
    // Given a target, writes into it and leaves its other keys alone.
    const Dictionary object = target ? target : Dictionary();
    object.Set("id", id);
    object.Set("type", type);
    object.Set("fromId", fromId);
    object.Set("subject", subject);
    object.Set("timestamp", timestamp);
    // The copy keeps the written dictionary independent of later changes to GenericData.
    object.Set("data", Value(GenericData).Clone());
    object.Set("isRead", isRead);
    return object;
}

// Reads a stored message. After an error, the message keeps the fields that were read before.
static void ReadStoredMessage(const Value &stored, Message &message) {
    try {
        message.FromObject(stored);
    } catch (const Error &) {
        CaughtExceptionLogger::Error<Inbox>();
    }
}

void Inbox::ReadMessages() {
    cachedMessages.clear();
    for (const std::string &key : StoredKeysOf(dict)) {
        // An entry without a usable id is deleted from the state, as nothing could address it.
        if (!Message::TryGetID(dict[key])) {
            dict.Remove(key);
            continue;
        }
        Message message;
        ReadStoredMessage(dict[key], message);
        Cache(message);
    }
}

void Inbox::AddMessageFromServer(const Value &object) {
    const std::optional<std::string> id = Message::TryGetID(object);
    if (!id)
        return;
    const auto known = std::ranges::find(cachedMessages, *id, &Message::id);
    Message message = known != cachedMessages.end() ? *known : Message();
    // The stored fields go over the cached ones, and the server's are read last, so they win.
    if (HasMessage(*id))
        ReadStoredMessage(dict[*id], message);
    message.FromObject(object);
    message.ToObject(GetSubDictionary(*id, true));
    Cache(message);
}

void Inbox::UpdateMessage(const Message &message) {
    // An update can't bring back a message that was removed.
    if (!HasMessage(message.id))
        return;
    message.ToObject(GetSubDictionary(message.id, true));
    Cache(message);
}

void Inbox::Remove(const std::string &id) {
    dict.Remove(id);
    if (const auto known = std::ranges::find(cachedMessages, id, &Message::id); known != cachedMessages.end())
        cachedMessages.erase(known);
}

void Inbox::Cache(const Message &message) {
    // Replacing in place keeps one entry for each id and leaves the order unchanged.
    if (const auto known = std::ranges::find(cachedMessages, message.id, &Message::id); known != cachedMessages.end())
        *known = message;
    else
        cachedMessages.push_back(message);
}

}
