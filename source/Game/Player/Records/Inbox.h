#pragma once

#include "Game/Player/StateComponent.h"

#include "Engine/Services/Configuration/ConfigRoot.h"

// The messages of the game-services backend's own inbox, the older of the two.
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
    // "admin" for the game itself.
    std::string fromId;
    std::string subject;
    int64_t timestamp = 0;
    bool isRead = false;
    Dictionary GenericData;
    // None until it has been read.
    std::optional<MessageData> data;

    // None for what is no message.
    static std::optional<std::string> TryGetID(const Value &from);
    // What is missing stays as it was.
    void FromObject(const Value &from) override;
    // Other keys of the target stay.
    Dictionary ToObject(const Dictionary &target = nullptr) const;
};

// They are kept so that they are there at the start, and with their read marks.
class Inbox final : public StateComponent {
public:
    Inbox() : StateComponent("inbox") { ReadMessages(); }
    void UpdateStateDictionary(const Dictionary &state) override { ReadMessages(); }

    size_t Count() const { return dict.Count(); }
    bool HasMessage(std::string_view id) const { return dict.Has(id); }
    const std::vector<Message> &GetMessages() const { return cachedMessages; }
    // What the server says holds; what it doesn't say, such as a read mark, stays.
    void AddMessageFromServer(const Value &object);
    // Only one that is there.
    void UpdateMessage(const Message &message);
    void Remove(const std::string &id);

private:
    // Drops the entries that are no messages.
    void ReadMessages();
    void Cache(const Message &message);

    std::vector<Message> cachedMessages;
};

}
