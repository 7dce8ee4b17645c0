/*
 * Holds chat messages and players' published texts, each with one shape for sending and one for
 * receiving. What is sent is wrapped in an IJsonApiData that fixes the resource type, and then in
 * an IJsonApi that puts it under "data".
 */
#pragma once

#include "ClubsSdk/Documents/Club.h"
#include "ClubsSdk/Documents/JsonApi.h"

// The messages of a club's chat, and the data that players publish about themselves.
namespace Kelvane::ClubsSdk {

enum class ChatMessageType : int32_t { Admin, Chat };

struct ChatMessage {
    std::string Id;
    std::string UserId;
    // Starts as Admin, the enumerator with the value 0, so set it explicitly when making a message
    // of a player.
    ChatMessageType Type{};
    std::string Text;
    int64_t Timestamp = 0;
    Dictionary Data = nullptr;

    static void Describe(TypeDescription<ChatMessage> type);
};

struct ChatCreateRequestAttributes {
    std::string Text;
    Dictionary Data = nullptr;

    static void Describe(TypeDescription<ChatCreateRequestAttributes> type);
};

// The type is fixed at "createMessage". No id is given, and OmitNull leaves it out.
struct ChatCreateRequestData : IJsonApiData<ChatCreateRequestAttributes> {
    explicit ChatCreateRequestData(ChatCreateRequestAttributes attributes)
        : IJsonApiData{"createMessage", std::nullopt, std::move(attributes)} {}
    static void Describe(TypeDescription<ChatCreateRequestData> type) { type.Base<IJsonApiData>(); }
};

using ChatCreateRequest = IJsonApi<ChatCreateRequestData>;

struct UserDataBlob {
    // The player's id.
    std::string Id;
    std::string Type;
    TextMap Data;

    static void Describe(TypeDescription<UserDataBlob> type);
};

// The map itself is the attributes, so {"mood": "happy"} is sent as "attributes": {"mood":
// "happy"} with no level between. It carries no player id.
struct UserDataRequestPut : IJsonApiData<TextMap> {
    explicit UserDataRequestPut(TextMap data) : IJsonApiData{"userBlob", std::nullopt, std::move(data)} {}
    static void Describe(TypeDescription<UserDataRequestPut> type) { type.Base<IJsonApiData>(); }
};

using UserDataRequestPutApi = IJsonApi<UserDataRequestPut>;
using UpdateUserDataBlobResponse = LinkedDocument<UserDataBlob>;
using GetUsersDataBlobResponse = LinkedDocument<std::vector<UserDataBlob>>;

}
