/*
 * Stores and reads the data blobs of users, and sends and lists the chat messages of a club. Each
 * operation waits for the player through AsPlayer, even where the id itself isn't used. Blobs live
 * below the clubs service's address, while chat goes to chatEndpoint, a separate service. Except
 * for the blob update, failures are logged at debug level through Whispering.
 */
#include "ClubsSdk/ClubsService.h"

#include "CommonSdk/Http/UriBuilderExtensions.h"
#include "Foundation/Text.h"

namespace Kelvane::ClubsSdk {

static constexpr auto blobsIn = [](const auto &answer, const CommonSdk::HttpHeaders &) { return answer.Data; };
// The chat's answer is the list of messages itself, without a document around it.
static constexpr auto messagesIn = [](const auto &answer, const CommonSdk::HttpHeaders &) { return answer; };

FuturePtr<UserDataBlob> ClubsService::UpdateUserDataBlob(const TextMap &data) {
    const auto complaint = [=, this](const std::exception_ptr &error, const std::optional<std::string> &playerId) {
        // For player p1 and the error "timeout" the text ends in "with player id p1: timeout",
        // then the data as JSON. Without an id that part is empty and the error follows directly.
        LogFailure(error, Format("Unable to set the user data blob {0}{1} {2}",
                                 playerId ? "with player id " + *playerId + ": " : "", MessageOf(error),
                                 CommonSdk::ToJson(data)));
    };
    return AsPlayer(complaint, [=, this](Text playerId) {
        const UserDataRequestPutApi body{UserDataRequestPut(data)};
        return Exchange<UpdateUserDataBlobResponse>(
            Builder<UserDataRequestPutApi>::Put(Address({"users", playerId, "data"})).Body(body), 200, blobsIn);
    });
}

FuturePtr<std::vector<UserDataBlob>> ClubsService::GetUsersDataBlob(const std::vector<std::string> &userIds) {
    return AsPlayer(Whispering("Unable to get users data blob: "), [=, this](Text) {
        UriBuilder address(Address({"users", "data"}));
        // The ids a and b travel as one userIds parameter with the value a,b, not as a repeated
        // parameter.
        CommonSdk::AddQueryParam(address, "userIds", Foundation::Join(",", userIds));
        return Exchange<GetUsersDataBlobResponse>(Builder<>::Get(address.Uri()), 200, blobsIn);
    });
}

FuturePtr<ChatMessage> ClubsService::SendChatMessage(Text clubId, Text message, const Dictionary &data) {
    const ChatCreateRequest body{
        ChatCreateRequestData(ChatCreateRequestAttributes{message, data ? data : Dictionary()})};
    // Built before the request, from the body, so the text shows the data that is really sent,
    // including the empty default.
    const std::string failure = Format("Unable to send new chat message {0}. Data: {1}: ", message,
                                       CommonSdk::ToJson(body.Data.Attributes.Data));
    return AsPlayer(Whispering(failure), [=, this](Text) {
        return Exchange<ChatMessage>(Builder<ChatCreateRequest>::Post(ChatAddress(clubId)).Body(body), 201, messagesIn);
    });
}

FuturePtr<std::vector<ChatMessage>> ClubsService::GetChatMessages(Text clubId, Text lastMessageId) {
    return AsPlayer(Whispering("Unable to get messages: "), [=, this](Text) {
        UriBuilder address(ChatAddress(clubId));
        // An empty id means no starting point, so the parameter is left out instead of being sent
        // empty.
        if (!lastMessageId.empty())
            CommonSdk::AddQueryParam(address, "lastMessageId", lastMessageId);
        return Exchange<std::vector<ChatMessage>>(Builder<>::Get(address.Uri()), 200, messagesIn);
    });
}

Uri ClubsService::ChatAddress(Text clubId) const {
    return AddressBelow(chatEndpoint, {"chats", "clubs", clubId, "messages"});
}

}
