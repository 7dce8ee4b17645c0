/*
 * Reads and writes the inbox's messages as records in the player's state, each under its id as the
 * key. The boxes hold no messages of their own: InboxV3Data makes one over the client's current
 * state at each call, and the MessageV3Data it returns writes through to the same record. Received
 * messages arrive through StoreMessage, while notes of sent ones are made by StoreOutgoingMessage,
 * in a box of their own.
 */
#include "Game/Player/Records/InboxV3Data.h"

#include "Game/Accounts/IPlayerInfo.h"

#include "Engine/Services/Services.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Format.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "GameServices/Client.h"

namespace Tarrowby {

using namespace Norvex;

// For sender "a7" and sending id "x1" this gives "a7/x1", whichever id the copy itself has. The
// sender is part of it because two senders may choose the same sending id. Without a sending id,
// the message's own id has to do.
std::string InboxV3Message::PresentId(std::string_view id, std::string_view sender, const Dictionary &data) {
    const auto sendingId = Lenient<std::string>(data, SENDING_ID);
    return sendingId ? Format("{0}/{1}", sender, *sendingId) : std::string(id);
}

// It can be const because the setters write to the stored record, not to this object. The read and
// settled marks are taken from the message too, and replace those that the record had.
void MessageV3Data::LoadDataFromMessage(const InboxV3Message &message) const {
    SetData(message.Data);
    SetId(message.Id);
    SetRecipient(message.Recipient);
    SetSender(message.Sender);
    SetCreatedAt(message.CreatedAt);
    SetDataType(message.DataType);
    SetExpiresAt(message.ExpiresAt);
    SetIsRead(message.IsRead);
    SetIsSettled(message.IsSettled);
    SetUpdatedAt(message.UpdatedAt);
}

// The key is looked up first because the constructor below is also the one with which NewMessage
// begins a record.
std::optional<MessageV3Data> InboxV3MessageBox::TryGetMessageData(const std::string &id) const {
    if (!ContainsMessageData(id))
        return std::nullopt;
    const MessageV3Data message(dict, id);
    if (message.Id().empty())
        message.SetId(id);
    return message;
}

// An empty part is found in every key, which is how GetAllMessageData gets all records. The keys
// come from the box itself, so the lookup has a record to return for each.
std::vector<MessageV3Data> InboxV3MessageBox::MessagesWith(std::string_view partOfKey) const {
    std::vector<MessageV3Data> messages;
    for (const std::string &key : StoredKeysOf(dict)) {
        if (key.find(partOfKey) != key.npos)
            messages.push_back(*TryGetMessageData(key));
    }
    return messages;
}

void InboxV3MessageBox::StoreMessage(const InboxV3Message &message) const {
    MessageV3Data(dict, message.Id).LoadDataFromMessage(message);
}

void InboxV3MessageBox::StoreMessages(const std::vector<InboxV3Message> &messages) const {
    for (const InboxV3Message &message : messages)
        StoreMessage(message);
}

void InboxV3MessageBox::MarkMessageAsRead(const std::string &id) const {
    if (const std::optional<MessageV3Data> message = TryGetMessageData(id))
        message->SetIsRead(true);
}

MessageV3Data InboxV3MessageBox::NewMessage(const std::string &id, const std::string &type) const {
    const MessageV3Data message(dict, id);
    message.SetId(id);
    message.SetDataType(type);
    return message;
}

// A count of 3 gives the keys "fakeMessage0" to "fakeMessage2". Numbering starts at 0 in each
// call, so a second call uses the same keys again.
void InboxV3MessageBox::DebugStoreFakeMessages(int32_t count) const {
    for (int32_t i = 0; i < count; i++)
        NewMessage(Format("{0}{1}", FAKE_MESSAGE, i), "send_life_v3");
}

void InboxV3MessageBox::DebugDeleteAllFakeMessageData() const {
    for (const std::string &key : StoredKeysOf(dict)) {
        if (Contains(key, FAKE_MESSAGE))
            Remove(key);
    }
}

// Stores the message under a key with the current millisecond, or with the next one that is free.
void InboxV3SentMessageBox::StoreOutgoingMessage(const std::string &recipientId, const std::string &type) const {
    const int64_t now = DateTimeUtil::GetUnixTimeInMilliseconds();
    int64_t number = now;
    // If "outgoing1000" and "outgoing1001" are taken at millisecond 1000, the key becomes
    // "outgoing1002". Without this, two messages sent within a millisecond would share one record.
    while (ContainsMessageData(Format("outgoing{0}", number)))
        number++;
    const MessageV3Data message = NewMessage(Format("outgoing{0}", number), type);
    const ServiceRef<IPlayerInfo> account;
    // Without an account service the note is still stored, but with no sender.
    message.SetSender(account ? StoredText(account->PlayerId()) : std::nullopt);
    message.SetRecipient(recipientId);
    // This is the real time of sending, even where the number in the key had to move on.
    message.SetCreatedAt(now);
}

InboxV3MessageBox InboxV3Data::ReceivedMessages() const {
    return InboxV3MessageBox(Services::Client()->State(), "inboxV3");
}

InboxV3SentMessageBox InboxV3Data::SentMessages() const {
    return InboxV3SentMessageBox(Services::Client()->State(), "inboxV3SentMessages");
}

Dictionary InboxV3Data::DeletedMessages() const {
    return UntypedDictionaryHelper::GetSubDictionary(Services::Client()->State(), "inboxV3Deleted", true);
}

Dictionary InboxV3Data::GiftsToSend() const {
    return UntypedDictionaryHelper::GetSubDictionary(Services::Client()->State(), "inboxV3GiftsToSend", true);
}

}
