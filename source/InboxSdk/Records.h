/*
 * Defines the bodies of requests and answers as plain records that describe their own JSON.
 * CreateMessage turns typed content into a dictionary, and JsonPayload puts outgoing bodies, as
 * well as the list of received messages, under "data". A single received message is a
 * MessageResponse without that wrapper. Refusals are read into ServiceErrors, which InboxException
 * carries to the caller.
 */
#pragma once

#include "CommonSdk/Utils/JsonExtensions.h"

#include <optional>

// What goes over the wire to and from the inbox service.
namespace Kelvane::InboxSdk {

using OptionalText = std::optional<std::string>;

// The content of one kind of message. Subclasses describe the fields that are sent. To read received messages, they
// also need a constructor that takes a Dictionary.
class IMessageContent {
public:
    virtual ~IMessageContent() = default;
    // The name of the kind, sent as "dataType" beside the content.
    virtual std::string Type() const = 0;
};

template <std::derived_from<IMessageContent> T>
struct CreateMessage {
    T Data;
    // Sent as "ttl", even when it is zero.
    int64_t LifespanInSeconds = 0;

    std::string DataType() const { return Data.Type(); }
    // The content is written by the description of T and nested under "data". A lifespan of 3600
    // thus gives "dataType", "ttl" 3600 and "data" side by side, and JsonPayload later wraps all
    // three in an outer "data".
    Dictionary ToDictionary() const {
        const Value content = CommonSdk::Detail::WriteRecord(FieldType::Of<T>(), &Data, {});
        return {{"dataType", DataType()}, {"ttl", LifespanInSeconds}, {"data", content}};
    }
};

// Neither flag is optional, so an update states both. To change one, pass the current value of the
// other, or it goes out as false.
struct UpdateMessageAttributes {
    bool IsRead = false;
    bool IsSettled = false;
    static void Describe(TypeDescription<UpdateMessageAttributes> type);
};

struct UpdateMessageData {
    OptionalText Id;
    std::string Type = "Message";
    UpdateMessageAttributes Attributes;
    static void Describe(TypeDescription<UpdateMessageData> type);
};

template <typename T>
struct JsonPayload {
    T Data;
    // The word template is needed because the type of the description depends on T.
    static void Describe(TypeDescription<JsonPayload> type) { type.template Field<&JsonPayload::Data>("data"); }
};
using CreateMessagePayload = JsonPayload<Dictionary>;
using UpdateMessagePayload = JsonPayload<UpdateMessageData>;
using DeleteMessagesPayload = JsonPayload<std::vector<std::string>>;

struct MessageAttributes {
    OptionalText Sender;
    OptionalText Recipient;
    bool IsRead = false;
    bool IsSettled = false;
    OptionalText DataType;
    // Null until an answer fills it, so test it before iterating, as Message::ToString does.
    Dictionary Data = nullptr;
    static void Describe(TypeDescription<MessageAttributes> type);
};

// The times of a message, in Unix milliseconds.
struct MessageMetadata {
    int64_t CreatedAt = 0;
    int64_t UpdatedAt = 0;
    int64_t ExpiresAt = 0;
    static void Describe(TypeDescription<MessageMetadata> type);
};

struct MessageResponse {
    OptionalText Id;
    OptionalText Type;
    MessageAttributes Attributes;
    MessageMetadata Metadata;
    static void Describe(TypeDescription<MessageResponse> type);
};
using GetMessagesResponse = JsonPayload<std::vector<MessageResponse>>;

struct ServiceError {
    OptionalText Id;
    Dictionary Links = nullptr;
    int32_t Status = 0;
    OptionalText Detail;
    OptionalText Code;

    std::string ToString() const;
    static void Describe(TypeDescription<ServiceError> type);
};

struct ServiceErrors {
    std::vector<ServiceError> Errors;

    bool HasServiceError() const { return !Errors.empty(); }
    static void Describe(TypeDescription<ServiceErrors> type);
};

// The service has refused a request.
class InboxException final : public Error {
public:
    // Leaves the error list empty, so HasServiceError() tells this form from the one below.
    explicit InboxException(std::string message) : Error(std::move(message)) {}
    explicit InboxException(InboxSdk::ServiceErrors errors)
        : Error("InboxSdk encountered a service exception"), errors(std::move(errors)) {}
    // Does not parse the body: the whole text becomes the message of the exception.
    static InboxException CreateFromJson(std::string_view rawBody) { return InboxException(std::string(rawBody)); }

    // Empty if the answer named no errors.
    const InboxSdk::ServiceErrors &ServiceErrors() const { return errors; }

private:
    // The type needs its namespace here, because inside this class the plain name means the
    // accessor.
    InboxSdk::ServiceErrors errors;
};

}
