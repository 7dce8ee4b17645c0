#pragma once

#include "Game/Player/StateComponent.h"

// The messages of the inbox service: those that the player has got, and notes of those that were sent.
namespace Tarrowby {

// A message as the service hands it over.
struct InboxV3Message {
    // The key in Data under which the sender puts an id of his own. If he doesn't hear that the message has arrived, he
    // sends it again with the same id.
    static constexpr std::string_view SENDING_ID = "SendingId";
    // The id under which the message's gift is paid. All copies of the message have the same.
    static std::string PresentId(std::string_view id, std::string_view sender, const Dictionary &data);

    std::string Id;
    std::string Sender;
    std::string Recipient;
    std::string DataType;
    Dictionary Data;
    int64_t CreatedAt = 0;
    int64_t UpdatedAt = 0;
    int64_t ExpiresAt = 0;
    bool IsRead = false;
    bool IsSettled = false;
};

class MessageV3Data : public Norvex::IStateWrapper {
public:
    using IStateWrapper::IStateWrapper;

    STORED_KEY(Id, "Id", std::string, "", WriteBack);
    // Account ids.
    STORED_KEY(Sender, "Sender", StoredText, "", WriteBack);
    STORED_KEY(Recipient, "Recipient", std::string, "", WriteBack);
    // The kind of message, such as "send_life_v3".
    STORED_KEY(DataType, "DataType", std::string, "", WriteBack);
    STORED_DICTIONARY(Data, "Data");
    STORED_KEY(CreatedAt, "CreatedAt", int64_t, 0, WriteBack);
    STORED_KEY(UpdatedAt, "UpdatedAt", int64_t, 0, WriteBack);
    STORED_KEY(ExpiresAt, "ExpiresAt", int64_t, 0, WriteBack);
    STORED_KEY(IsRead, "IsRead", bool, false, WriteBack);
    STORED_KEY(IsSettled, "IsSettled", bool, false, WriteBack);

    void LoadDataFromMessage(const InboxV3Message &message) const;
};

class InboxV3MessageBox : public Norvex::AbstractUntypedDictionaryWrapper {
public:
    using AbstractUntypedDictionaryWrapper::AbstractUntypedDictionaryWrapper;

    size_t Count() const { return dict.Count(); }
    bool ContainsMessageData(std::string_view id) const { return dict.Has(id); }
    // Empty for an id without a record. A record without an id gets its key as the id.
    std::optional<MessageV3Data> TryGetMessageData(const std::string &id) const;
    std::vector<MessageV3Data> GetAllMessageData() const { return MessagesWith({}); }

    void StoreMessage(const InboxV3Message &message) const;
    void StoreMessages(const std::vector<InboxV3Message> &messages) const;
    void MarkMessageAsRead(const std::string &id) const;
    void RemoveMessageData(std::string_view id) const { dict.Remove(id); }
    void Remove(std::string_view id) const { RemoveMessageData(id); }

    void DebugStoreFakeMessages(int32_t count) const;
    std::vector<MessageV3Data> DebugGetAllFakeMessageData() const { return MessagesWith(FAKE_MESSAGE); }
    void DebugDeleteAllFakeMessageData() const;

protected:
    MessageV3Data NewMessage(const std::string &id, const std::string &type) const;

private:
    static constexpr std::string_view FAKE_MESSAGE = "fakeMessage";

    std::vector<MessageV3Data> MessagesWith(std::string_view partOfKey) const;
};

// The messages that were sent. By these the inbox keeps the player from sending the same to the same friend too often.
class InboxV3SentMessageBox final : public InboxV3MessageBox {
public:
    using InboxV3MessageBox::InboxV3MessageBox;
    void StoreOutgoingMessage(const std::string &recipientId, const std::string &type) const;
};

// The inbox in the player's state. Ask for a box at each use instead of keeping it: after a change of the state, a kept
// box would still refer to the old tree.
class InboxV3Data final : public IUserComponent {
public:
    using MessageV3Data = Tarrowby::MessageV3Data;

    void Initialize() override { ReceivedMessages(), SentMessages(); }
    void UpdateStateDictionary(const Dictionary &state) override { Initialize(); }

    InboxV3MessageBox ReceivedMessages() const;
    InboxV3SentMessageBox SentMessages() const;
    // The messages that must not come back, by id. The service may still have them.
    Dictionary DeletedMessages() const;
    // Gifts that the service doesn't have yet, by an id of the game's own: {"Recipient", "Message"}.
    Dictionary GiftsToSend() const;
};

}
