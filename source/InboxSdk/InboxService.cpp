/*
 * Turns each call on the inbox into one HTTP request and a future of its result. The public
 * methods supply two functions, one that builds the request and one that makes the result.
 * Exchange adds the common header and time-out, sends the request, and throws an InboxException
 * for an unsuccessful answer before the second function can run. Signals are raised inside that
 * second function, so handlers hear only of changes that the service has accepted.
 */
#include "InboxSdk/InboxService.h"

#include "CommonSdk/Utils/BuildInfo.h"

namespace Kelvane::InboxSdk {

using CommonSdk::HttpRequestBuilder;

static const CommonSdk::RegisteredBuildInfo<KelvaneBuildInfo> buildInfo;

// Exactly one millisecond is kept, while zero and negative spans become 30 seconds.
TimeSpan InboxSettings::Timeout() const {
    return timeout < TimeSpan::FromMilliseconds(1) ? TimeSpan::FromSeconds(30) : timeout;
}

std::shared_ptr<IInboxService> InboxInjector::CreateService() {
    // The lambda holds the auth service rather than a player id, so a service that outlives a
    // change of player asks again at each request.
    return std::make_shared<InboxService>(Parts(), ServiceSettings()->Timeout(), [auth = AuthService.Value()] {
        const AuthSdk::PlayerInfoPtr player = auth->PlayerInfo();
        if (!player)
            throw CommonSdk::HttpServiceUnauthorizedException();
        return player->PlayerId();
    });
}

// The lambda copies the shared pointer, which keeps the message alive until the answer arrives.
// OnMessageUpdated is raised by the inner Update, so its handlers still find the old flags on this
// message, and the flags stay old if a handler throws. A message without an id passes "", which
// InboxOf refuses.
FuturePtr<std::string> IInboxService::Update(const MessagePtr &message, bool isRead, bool isSettled) {
    return Update(message->Id().value_or(""), {isRead, isSettled})->Then([=](const std::string &id) {
        message->SetIsRead(isRead);
        message->SetIsSettled(isSettled);
        return id;
    });
}

// Spans above INT32_MAX milliseconds, about 24.8 days, are capped first, because converting a
// double that is out of range to int32_t is undefined.
InboxService::InboxService(SocialFrameSdk::ClientParts parts, TimeSpan timeout,
                           std::function<std::string()> currentPlayerId)
    : SocialClient(std::move(parts), "Kelvane.InboxSdk.InboxService"),
      timeoutMilliseconds(int32_t(std::min<double>(timeout.TotalMilliseconds(), INT32_MAX))),
      currentPlayerId(std::move(currentPlayerId)) {}

// A missing lastStep does not equal "", so it passes the check and addresses the whole inbox, as
// GetAll and Create need.
Uri InboxService::InboxOf(const std::string &playerId, const OptionalText &lastStep) const {
    // Without an id, the call would go to the whole inbox.
    if (lastStep == "")
        throw ArgumentMissingError("messageId");
    return Address({"players", playerId, "messages", lastStep});
}

// An answer that lists errors gives an exception carrying them. Otherwise the raw body becomes the
// exception's message.
static InboxException RefusalIn(std::string_view body) {
    auto errors = CommonSdk::FromJson<ServiceErrors>(body);
    return errors.HasServiceError() ? InboxException(std::move(errors)) : InboxException::CreateFromJson(body);
}

template <typename Res, typename MakeBuilder, typename Map>
auto InboxService::Exchange(MakeBuilder makeBuilder, Map map) {
    // Captures by reference, so it is valid only while Exchange runs. The continuation runs on the
    // answer and therefore has its own copy of map.
    const auto makeRequest = [&] {
        return makeBuilder().Header("Accept", "application/vnd.api+json").Timeout(timeoutMilliseconds).Build();
    };
    return SendAtOnce<Res>(makeRequest)->Then(WhileAlive([map](const auto &response) {
        if (!response->IsSuccess())
            throw RefusalIn(RawText(*response));
        // A map without parameters, as in Update and Delete, never touches the body, so those
        // calls do not depend on the answer having one.
        if constexpr (std::invocable<const Map &>)
            return map();
        else
            return map(*response->Body());
    }));
}

FuturePtr<std::vector<MessagePtr>> InboxService::GetAll() {
    const auto request = [&] { return HttpRequestBuilder<>::Get(OwnInbox()); };
    return Exchange<GetMessagesResponse>(request, [](const GetMessagesResponse &response) {
        std::vector<MessagePtr> messages;
        std::ranges::transform(response.Data, std::back_inserter(messages), MessageFactory::CreateMessage);
        return messages;
    });
}

FuturePtr<MessagePtr> InboxService::Get(const std::string &messageId) {
    const auto request = [&] { return HttpRequestBuilder<>::Get(OwnInbox(messageId)); };
    return Exchange<MessageResponse>(request, &MessageFactory::CreateMessage);
}

FuturePtr<MessagePtr> InboxService::Create(const std::string &recipientPlayerId, const CreateMessagePayload &payload) {
    const auto request = [&] {
        return HttpRequestBuilder<CreateMessagePayload>::Post(InboxOf(recipientPlayerId)).Body(payload);
    };
    // The message is made from the answer, not from the payload, so it has the id and times that
    // the service gave. Handlers and the caller share the same object.
    return Exchange<MessageResponse>(request, [this](const MessageResponse &response) {
        const MessagePtr message = MessageFactory::CreateMessage(response);
        OnMessageCreated.Raise(message);
        return message;
    });
}

FuturePtr<std::string> InboxService::Update(const std::string &messageId, const UpdateMessageAttributes &attributes) {
    const UpdateMessagePayload payload{{.Id = messageId, .Attributes = attributes}};
    const auto request = [&] {
        return HttpRequestBuilder<UpdateMessagePayload>::Patch(OwnInbox(messageId)).Body(payload);
    };
    return Exchange<std::optional<Dictionary>>(request, [this, messageId] {
        OnMessageUpdated.Raise(messageId);
        return messageId;
    });
}

FuturePtr<std::string> InboxService::Delete(const std::string &messageId) {
    const auto request = [&] { return HttpRequestBuilder<>::Delete(OwnInbox(messageId)); };
    return Exchange<std::optional<Dictionary>>(request, [this, messageId] {
        OnMessageDeleted.Raise(messageId);
        return messageId;
    });
}

FuturePtr<std::vector<std::string>> InboxService::Delete(const std::vector<std::string> &messagesIds) {
    const DeleteMessagesPayload payload{messagesIds};
    const auto request = [&] {
        return HttpRequestBuilder<DeleteMessagesPayload>::Post(OwnInbox("batchDelete")).Body(payload);
    };
    // Handlers hear of the ids from last to first, but the result keeps the given order: for a, b,
    // c they get c, b, a. If one throws, the ids before it are not announced, although the service
    // has already accepted the request.
    return Exchange<std::optional<std::vector<std::string>>>(request, [this, messagesIds] {
        for (auto id = messagesIds.rbegin(); id != messagesIds.rend(); ++id)
            OnMessageDeleted.Raise(*id);
        return messagesIds;
    });
}

}
