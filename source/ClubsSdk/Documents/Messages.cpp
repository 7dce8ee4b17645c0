/*
 * Names the kinds of chat message and binds messages and players' published data to their JSON
 * keys, some of which differ from the members' names.
 */
#include "ClubsSdk/Documents/Messages.h"

namespace Kelvane::ClubsSdk {

DESCRIBED_ENUM(ChatMessageType, "Kelvane.ClubsSdk.ChatMessageType", {"Admin", ChatMessageType::Admin},
               {"Chat", ChatMessageType::Chat})

void ChatMessage::Describe(TypeDescription<ChatMessage> type) {
    // UserId is bound to the short key "uid"; the other keys match their members.
    type.Field<&ChatMessage::Id>("id")
        .Field<&ChatMessage::UserId>("uid")
        .Field<&ChatMessage::Type>("type")
        .Field<&ChatMessage::Text>("text")
        .Field<&ChatMessage::Timestamp>("timestamp")
        .Field<&ChatMessage::Data>("data");
}

void ChatCreateRequestAttributes::Describe(TypeDescription<ChatCreateRequestAttributes> type) {
    type.Field<&ChatCreateRequestAttributes::Text>("text").Field<&ChatCreateRequestAttributes::Data>("data");
}

void UserDataBlob::Describe(TypeDescription<UserDataBlob> type) {
    // Data is bound to "attributes", the key under which UserDataRequestPut sends the same map.
    type.Field<&UserDataBlob::Id>("id").Field<&UserDataBlob::Type>("type").Field<&UserDataBlob::Data>("attributes");
}

}
