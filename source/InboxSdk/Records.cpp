/*
 * Ties the fields of the wire records to their JSON names. Each record describes only its own
 * level, and nested records such as the attributes bring their own description. The names must
 * match those of the service, whatever the C++ fields are called.
 */
#include "InboxSdk/Records.h"

#include "Foundation/Format.h"

namespace Kelvane::InboxSdk {

void UpdateMessageAttributes::Describe(TypeDescription<UpdateMessageAttributes> type) {
    type.Field<&UpdateMessageAttributes::IsRead>("read").Field<&UpdateMessageAttributes::IsSettled>("settled");
}

// With JsonPayload around it, marking message m7 as read sends "data" with id "m7", type "Message"
// and attributes in which "read" is true and "settled" is false.
void UpdateMessageData::Describe(TypeDescription<UpdateMessageData> type) {
    type.Field<&UpdateMessageData::Id>("id")
        .Field<&UpdateMessageData::Type>("type")
        .Field<&UpdateMessageData::Attributes>("attributes");
}

void MessageAttributes::Describe(TypeDescription<MessageAttributes> type) {
    type.Field<&MessageAttributes::Sender>("sender")
        .Field<&MessageAttributes::Recipient>("recipient")
        .Field<&MessageAttributes::IsRead>("read")
        .Field<&MessageAttributes::IsSettled>("settled")
        .Field<&MessageAttributes::DataType>("dataType")
        .Field<&MessageAttributes::Data>("data");
}

void MessageMetadata::Describe(TypeDescription<MessageMetadata> type) {
    type.Field<&MessageMetadata::CreatedAt>("createdAt")
        .Field<&MessageMetadata::UpdatedAt>("updatedAt")
        .Field<&MessageMetadata::ExpiresAt>("expiresAt");
}

// The metadata is called "meta" on the wire, unlike its field.
void MessageResponse::Describe(TypeDescription<MessageResponse> type) {
    type.Field<&MessageResponse::Id>("id")
        .Field<&MessageResponse::Type>("type")
        .Field<&MessageResponse::Attributes>("attributes")
        .Field<&MessageResponse::Metadata>("meta");
}

// A missing code or detail leaves its place blank. Id and Links do not appear in the text.
std::string ServiceError::ToString() const {
    return Format("<InboxSdk.ServiceError HTTP Status={0} SDK Code={1}: {2}>", Status, Code.value_or(""),
                  Detail.value_or(""));
}

void ServiceError::Describe(TypeDescription<ServiceError> type) {
    type.Field<&ServiceError::Id>("id")
        .Field<&ServiceError::Links>("links")
        .Field<&ServiceError::Status>("status")
        .Field<&ServiceError::Detail>("detail")
        .Field<&ServiceError::Code>("code");
}

// RefusalIn reads the body of a refusal through this name, and falls back on the raw body if the
// list is empty.
void ServiceErrors::Describe(TypeDescription<ServiceErrors> type) { type.Field<&ServiceErrors::Errors>("errors"); }

}
