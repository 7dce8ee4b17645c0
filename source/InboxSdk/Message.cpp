/*
 * Makes messages from the service's answers and renders them as text. CreateMessage flattens the
 * nested attributes and metadata of an answer into one Message, writing its private fields as a
 * friend. ToString passes each data entry through OneLineOf to keep line feeds in the values out
 * of the text.
 */
#include "InboxSdk/Message.h"

#include "Foundation/Conversion.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"

namespace Kelvane::InboxSdk {

// Null is handled first and gives an empty text. Lists and dictionaries become JSON, other values
// plain text. Line feeds are dropped, not replaced by spaces, so "a\nb" becomes "ab".
static std::string OneLineOf(const Value &value) {
    if (value.IsNull())
        return "";
    const bool isTree = value.IsList() || value.IsDictionary();
    return Replace(isTree ? Json::Stringify(value) : Convert<std::string>(value), "\n", "");
}

std::string Message::ToString() const {
    std::vector<std::string> entries;
    // The dictionary is null for a message without data, so an empty one takes its place in the
    // loop.
    for (const auto &[key, value] : data ? data : Dictionary())
        entries.push_back(std::string(key) + " –> " + OneLineOf(value));
    return Format("<InboxSdk.Message Id='{0}' read={1} settled={2} dataType='{3}' data=({4})>", id.value_or(""), isRead,
                  isSettled, dataType.value_or(""), Join(", ", entries));
}

// GetData comes here at run time when its type cannot be constructed from a Dictionary; such a
// call still compiles.
void Message::ThrowMissingConstructor(const Type &kind) {
    throw InvalidOperationError(Format("A constructor for type '{0}' was not found.", kind.Name()));
}

void Message::Describe(TypeDescription<Message> type) {
    type.Field<&Message::id>("id")
        .Field<&Message::sender>("sender")
        .Field<&Message::recipient>("recipient")
        .Field<&Message::isRead>("read")
        .Field<&Message::isSettled>("settled")
        .Field<&Message::dataType>("dataType")
        .Field<&Message::data>("data")
        .Field<&Message::createdAt>("createdAt")
        .Field<&Message::updatedAt>("updatedAt")
        .Field<&Message::expiresAt>("expiresAt");
}

MessagePtr MessageFactory::CreateMessage(const MessageResponse &response) {
    const auto message = std::make_shared<Message>();
    message->id = response.Id;
    message->sender = response.Attributes.Sender;
    message->recipient = response.Attributes.Recipient;
    message->isRead = response.Attributes.IsRead;
    message->isSettled = response.Attributes.IsSettled;
    message->dataType = response.Attributes.DataType;
    message->data = response.Attributes.Data;
    message->createdAt = response.Metadata.CreatedAt;
    message->updatedAt = response.Metadata.UpdatedAt;
    message->expiresAt = response.Metadata.ExpiresAt;
    return message;
}

}
