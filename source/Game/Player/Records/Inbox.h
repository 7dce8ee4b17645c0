#pragma once

#include "Game/Player/StateComponent.h"

#include "Engine/Services/Configuration/ConfigRoot.h"

// The messages of the game-services backend's own inbox. The newer inbox service has its messages in InboxV3Data.h.
namespace Tarrowby {

// What the game reads of a message's data.
struct MessageData {
    // The kind of a gift.
    std::string subType;
    int32_t quantity = 0;
    bool isFree = false;

    void FromObject(const Value &from);
};

struct Message : Norvex::IFromObject {
    std::string id;
    std::string type;
    // The sender's id; "admin" for the game itself.
    std::string fromId;
    std::string subject;
    int64_t timestamp = 0;
    bool isRead = false;
    Dictionary GenericData;
    // Empty until FromObject has been called.
    std::optional<MessageData> data;

    // The message's id; empty if the value is no message.
    static std::optional<std::string> TryGetID(const Value &from);
    // Reads the fields that are there. The others stay as they were.
    void FromObject(const Value &from) override;
    // Writes the message's fields into the target, whose other keys stay.
    Dictionary ToObject(const Dictionary &target = nullptr) const;
};

// Keeps the messages and their read marks over a restart.
class Inbox final : public StateComponent {
public:
    Inbox() : StateComponent("inbox") { ReadMessages(); }
    void UpdateStateDictionary(const Dictionary &state) override { ReadMessages(); }

    size_t Count() const { return dict.Count(); }
    bool HasMessage(std::string_view id) const { return dict.Has(id); }
    const std::vector<Message> &GetMessages() const { return cachedMessages; }
    // Adds the message, or updates it with the fields that the server has sent.
    void AddMessageFromServer(const Value &object);
    // Stores the changed message, unless it has been removed.
    void UpdateMessage(const Message &message);
    void Remove(const std::string &id);

private:
    // Reads the messages from the player's state, and drops entries that are no messages.
    void ReadMessages();
    void Cache(const Message &message);

    std::vector<Message> cachedMessages;
};

}
