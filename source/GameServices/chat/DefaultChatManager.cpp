/*
 * Runs a chat session over HTTP requests: Connect asks for a session, the answer's header supplies
 * its id, and answers that ask for it start the next poll. Requests go out through sendHTTPRequest
 * and come back to OnResponse, which passes them to TakeAnswer or Fail. A message waits in
 * pendingMessages until its request is answered; Settle then drops it or moves it to
 * failedMessages, from where poll sends it again. Both tables are sorted by topic and persisted,
 * so unsent messages survive a restart. Connect must come first, as it sets the topic and the user
 * that the later steps use.
 */
#include "GameServices/chat/DefaultChatManager.h"

#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "Foundation/Time.h"
#include "GameServices/backend/Backend.h"
#include "GameServices/configurationv2/ConfigurationV2.h"
#include "GameServices/data/Data.h"
#include "GameServices/display/DisplayManager.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/log/Logger.h"
#include "GameServices/net/Network.h"
#include "GameServices/system/SystemServices.h"
#include "Hostside/Web/ServerRoot.h"

namespace gs::chat {

namespace {

constexpr std::string_view SESSION_HEADER = "x-gs-sessionid";

struct ChatRoute {
    std::string_view path;
    int32_t timeout = 5000;
};
// The paths and time-outs, in the order of the commands.
constexpr int32_t LONG = DefaultChatManager::LONG_POLL_IDLE_TIMEOUT;
// The command's number is both the index here and the "t" of the request, so a route can't be
// moved without changing its command. The rows without a path, 0 and 6, hold the places of numbers
// that have no route.
constexpr ChatRoute CHAT_ROUTES[] = {{}, {"connect"}, {"disconnect"}, {"send", LONG}, {"get", LONG}, {"poll", LONG},
                                     {}, {"report"}};

log::DefaultLogger ChatLog() { return LoggerFactory::GetLogger<DefaultChatManager>(); }

// The "chat" section goes before the top level of the descriptor. If neither has a gameId, the
// constructor throws and there is no chat manager.
std::string ChatGameId(const Dictionary &descriptor) {
    for (const Dictionary &section : {DictionaryAt(descriptor, "chat"), descriptor})
        if (const OptionalText id = Lenient<std::string>(section, "gameId"))
            return *id;
    throw APIError("Missing gameId in API descriptor");
}

// Returns the list that stands in the table itself, so adding to it or removing from it changes
// the queue. A topic without a list gets an empty one.
List MessagesOf(const Dictionary &byTopic, std::string_view topic) {
    if (!ValueAt(byTopic, topic).IsList())
        byTopic.Set(topic, List());
    return byTopic[topic].AsList();
}

std::string LoggableHeaders(const net::NetworkResponse &response) {
    // Masks the id in a clone, because OnResponse still reads the real one from the response after
    // logging.
    const Dictionary headers = response.Headers() ? data::Data::Clone(response.Headers()) : Dictionary();
    if (headers.Has(SESSION_HEADER))
        headers.Set(SESSION_HEADER, "***");
    return Json::Stringify(headers);
}

}

DefaultChatManager::DefaultChatManager(environment::Environment &env, configurationv2::ConfigurationV2 &configuration,
                                       system::SystemServices &sys, net::Network &net,
                                       display::DisplayManager &displayMgr, persist::Persistence &persistence,
                                       backend::Backend &backend, state::StateManager &stateMgr)
    : configuration(configuration), sys(sys), net(net), displayMgr(displayMgr), persistence(persistence),
      backend(backend), stateMgr(stateMgr),
      startupUrl(Lenient<std::string>(DictionaryAt(env.StartupInfo(), "chat"), "url")),
      gameId(ChatGameId(env.StartupInfo())) {}

void DefaultChatManager::OnConstructed() {
    handle = persistence.Register(*this);
    ChatLog().Debug("Chat URL: {0}", Url());
}

// Asked anew for each request, so a changed configuration takes effect with the next one. The
// configuration goes before the startup descriptor, an empty address counts as none, and the
// server's own address is the last resort.
std::string DefaultChatManager::Url() const {
    for (const OptionalText &url : {Lenient<std::string>(DictionaryAt(configuration.Gs(), "chat"), "url"), startupUrl})
        if (url && !url->empty())
            return *url;
    return ServerRoot::Address() + "/chat/";
}

// --- The session ---

bool DefaultChatManager::Connect(const std::string &topic, int32_t last) {
    if (sessionId)
        return false;
    userId = stateMgr.SocialId() ? stateMgr.SocialId() : backend.ClientId();
    // Connect can run many times, and EndSession isn't sure to come in between, so the handler is
    // added only if it isn't there yet.
    AddOnce(stateMgr.OnChange, {this, &DefaultChatManager::onStateChange});
    // The topic must be set before the request, which records it for its answer.
    connectedTopic = topic;
    lastMessage = last;
    sendHTTPRequest(Command::CONNECT, {{"d", topic}, {"l", last}, {"n", ToValue(displayMgr.DisplayName())}});
    return true;
}

void DefaultChatManager::Disconnect() {
    if (!sessionId)
        return;
    // Must go out before EndSession clears the id that the request's header carries. Its answer
    // then finds another session or none, and OnResponse ignores it.
    sendHTTPRequest(Command::DISCONNECT);
    EndSession();
}

// Ends the session on this side without telling the server. The topic stays, so Send doesn't throw
// afterwards. The event comes last: the id is already gone, so a handler can call Connect at once.
void DefaultChatManager::EndSession() {
    stateMgr.OnChange.Remove(Delegate(this, &DefaultChatManager::onStateChange));
    CancelRetry();
    sessionId.reset();
    backOff.Reset();
    Raise(Disconnected);
}

void DefaultChatManager::onStateChange(const state::StateEventArgs &change) {
    const OptionalText id = change.IsSocialConnected ? stateMgr.SocialId() : backend.ClientId();
    // Another user mustn't go on in this session. Disconnect runs while userId still holds the old
    // id, so the request names the user who opened the session.
    if (id != userId)
        Disconnect();
    userId = id;
}

// --- Messages ---

std::optional<ChatMessage> DefaultChatManager::CreateMessage(ChatMessageType tag, const OptionalText &body,
                                                             const OptionalText &userTag, const Value &userData) const {
    // The room is built from the game and the topic: "abc" and "clan7" give "abc.clan7". Before
    // the first Connect the topic part and the sender are empty.
    return ChatMessage{.Timestamp = ServersTime::Now().UnixMilliseconds(),
                       .Tag = tag,
                       .Source = userId,
                       .Name = displayMgr.DisplayName(),
                       .Dest = gameId + "." + connectedTopic.value_or(""),
                       .Body = body,
                       .UserTag = userTag,
                       .UserData = userData};
}

void DefaultChatManager::Send(const ChatMessage &message) {
    // SendPending reads the topic without a check of its own, so it has to be known here.
    if (!connectedTopic)
        throw APIError("Connect must come before Send");
    SendPending({message.asJSONValue()});
}

void DefaultChatManager::RequestGift(const std::string &itemId, const std::string &requestId) {
    ChatMessage message = *CreateMessage(ChatMessageType::GIFT_REQUEST, "", {}, {});
    message.Item = itemId;
    message.Request = requestId;
    Send(message);
}

void DefaultChatManager::GetMessages(int32_t start, int32_t count) {
    sendHTTPRequest(Command::GET, {{"i", start}, {"c", count}});
}

void DefaultChatManager::ReportMessage(const ChatMessage &message, std::string_view reason) {
    sendHTTPRequest(Command::REPORT, {{"m", List{message.asJSONValue()}}, {"r", reason}});
}

// Stores the messages as pending before the request goes out. If the program ends before the
// answer, Recover finds them and queues them for another try.
void DefaultChatManager::SendPending(const List &messages) {
    for (const Value &message : messages)
        MessagesOf(pendingMessages, *connectedTopic).Add(message);
    handle->Persist();
    sendHTTPRequest(Command::SEND, {{"m", messages}});
}

void DefaultChatManager::poll() {
    sendHTTPRequest(Command::POLL);
    const List failed = MessagesOf(failedMessages, connectedTopic.value_or(""));
    if (failed.IsEmpty())
        return;
    // Puts a new list into the table rather than emptying the old one, because failed is that old
    // list and its messages are still to be sent.
    failedMessages.Set(*connectedTopic, List());
    SendPending(failed);
}

// Ends the waiting of a request's messages. Each is removed from the pending list once, so an
// equal message of another request stays there. Then it goes to the list "to", or nowhere if that
// is null because the server has it. A poll carries no messages, so for it this changes nothing.
void DefaultChatManager::Settle(const Sent &sent, const List &to) {
    const List pending = MessagesOf(pendingMessages, sent.topic);
    for (const Value &message : sent.messages) {
        const auto found = std::ranges::find(pending.Items(), message.AsDictionary(), &data::Data::As);
        if (found != pending.Items().end())
            pending.RemoveAt(found - pending.Items().begin());
        if (to)
            to.Add(message);
    }
    handle->Persist();
}

// --- Requests ---

void DefaultChatManager::CancelRetry() {
    // Clears the member before the call, so a second CancelRetry does nothing.
    if (const Action cancel = std::exchange(cancelRetryTimer, {}))
        cancel();
}

// Any new request cancels a waiting retry, so a delayed poll doesn't run on top of it.
void DefaultChatManager::sendHTTPRequest(Command command, const Dictionary &fields) {
    CancelRetry();
    const Dictionary body{{"t", int32_t(command)}};
    for (const auto &[key, value] : fields)
        body.Set(key, value);
    ChatLog().Debug("sendHTTPRequest({0})", Json::Stringify(body));

    const Dictionary headers{{"X-GS-GameId", gameId}};
    if (userId)
        headers.Set("X-GS-UserId", *userId);
    if (sessionId)
        headers.Set("X-GS-SessionId", *sessionId);
    // Records what the request was about, since the topic and the session can change before the
    // answer arrives.
    const Sent sent{command, connectedTopic.value_or(""), command == Command::SEND ? fields["m"].AsList() : List(),
                    sessionId};
    const ChatRoute &route = CHAT_ROUTES[size_t(command)];
    // Trimming the address avoids a double slash: "/chat/" and "send" give "/chat/send".
    net.Load(net::NetworkRequest(
        {.url = Join("/", {TrimEnd(Url(), "/"), route.path}),
         .method = net::NetworkRequestMethod::Post,
         .headers = headers,
         .contentType = std::string(net::NetworkRequest::ContentTypeJson),
         .timeout = route.timeout,
         .body = body,
         .callback = {this, [this, sent](const net::NetworkResponse &response) { OnResponse(sent, response); }},
         .compressBody = false}));
}

void DefaultChatManager::OnResponse(const Sent &sent, const net::NetworkResponse &response) {
    // The answer belongs to an earlier session: it must neither bring that one back nor end the current one.
    if (sent.session && sent.session != sessionId) {
        // Only status 200 proves that the server took the messages. Otherwise they go to the
        // failed ones of their own topic, not of the current one, and wait for a poll there.
        const bool hasArrived = response.Result == net::NetworkResult::Success && response.Status == 200;
        if (sent.command == Command::SEND)
            Settle(sent, hasArrived ? nullptr : MessagesOf(failedMessages, sent.topic));
        return;
    }
    if (response.Result != net::NetworkResult::Success) {
        static constexpr std::string_view RESULTS[] = {"Success", "Timeout", "ConnectFailure", "Unknown"};
        const std::string text =
            Format("Connection error: {0} - {1}", RESULTS[size_t(response.Result)], response.ErrorMessage.value_or(""));
        ChatLog().Info("{0}", text);
        return Fail(sent, text, ChatError::ERROR);
    }
    ChatLog().Debug("responseHeaders: {0}", LoggableHeaders(response));
    // Taken whatever the status is, and before TakeAnswer and Fail, which both ask whether there
    // is a session. If the id changes, requests still under way with the old id count as belonging
    // to an earlier session.
    if (const OptionalText given = response.Header(SESSION_HEADER))
        sessionId = given;

    const Dictionary answer = data::Data::As(response.GetJSONBody());
    if (response.Status == 200 && answer)
        return TakeAnswer(sent, answer);
    if (response.Status == 200) {
        ChatLog().Info("Bad response JSON from chat server: {0}", response.GetStringBody());
        return Fail(sent, "Bad response JSON from chat server", ChatError::BAD_JSON);
    }
    ChatLog().Info("Chat server error: {0} - {1}", response.Status, response.GetStringBody());
    // The server's own code goes before the one derived from the status. A 403 with "c" 9 becomes
    // UNKNOWN_SESSION, a 403 without "c" HTTP_ERROR, and a status below 1 ERROR.
    const auto told = ChatError(Lenient<int32_t>(answer, "c").value_or(0));
    const ChatError usual = response.Status < 1 ? ChatError::ERROR : ChatError::HTTP_ERROR;
    Fail(sent, Format("{0} - {1}", response.Status, Lenient<std::string>(answer, "e").value_or("Unknown")),
         told == ChatError::NONE ? usual : told);
}

void DefaultChatManager::TakeAnswer(const Sent &sent, const Dictionary &answer) {
    // A value that the answer lacks keeps what an earlier answer said.
    trustLevel = Lenient<int32_t>(answer, "a").value_or(trustLevel);
    mutedUntil = Lenient<int64_t>(answer, "b").value_or(mutedUntil);
    displayNameOk = Lenient<bool>(answer, "n").value_or(displayNameOk);
    // The messages are done with even if the filter refused them, which "f" tells below; a refused
    // message isn't sent again.
    if (sent.command == Command::SEND)
        Settle(sent, nullptr);
    if (Lenient<bool>(answer, "f").value_or(false))
        Raise(Rejected);

    // Without a listener the messages are skipped and lastMessage stays, so it doesn't count
    // messages that nobody got.
    if (const Value messages = ValueAt(answer, "m"); messages.IsList() && !Received.IsEmpty()) {
        const std::optional<int32_t> last = Lenient<int32_t>(answer, "l");
        ChatEventArgs args{.LastMessage = last.value_or(0)};
        for (const Value &message : messages.AsList())
            if (message.IsDictionary())
                args.Messages.push_back(ChatMessage::From(message.AsDictionary()));
        Raise(Received, args);
        // GetMessages can bring older messages, so the number only grows: at 120, an answer with
        // 80 leaves it at 120.
        lastMessage = std::max(lastMessage, last.value_or(lastMessage));
    }
    // This keeps the polling going: an answer with neither value starts no further poll. The
    // handlers called above may have ended the session or the manager, so both are checked again.
    if (const OptionalText next = Lenient<std::string>(answer, "r");
        IsAlive() && sessionId && (next == "c" || next == "x")) {
        backOff.Reset();
        poll();
    }
}

// Without a session the error is only reported, so a failed Connect isn't repeated; the caller has
// to try again. The event comes last, when the session and the queues are already up to date.
void DefaultChatManager::Fail(const Sent &sent, std::string text, ChatError code) {
    if (sessionId) {
        // The server doesn't know the session, so it gets no disconnect request. For the two codes
        // below it does.
        if (code == ChatError::UNKNOWN_SESSION)
            EndSession();
        else if (code == ChatError::BAD_JSON || code == ChatError::BAD_CLAN_OR_USER)
            Disconnect();
        else if (sent.command == Command::POLL || sent.command == Command::SEND) {
            // A failed poll or send is followed by a delayed poll, which also takes the failed
            // messages along. The old timer is cancelled first, so that one at most is waiting.
            Settle(sent, MessagesOf(failedMessages, sent.topic));
            CancelRetry();
            cancelRetryTimer = sys.DelayedExecution(backOff.NextBackOff(), Delegate(this, &DefaultChatManager::poll));
        }
    }
    Raise(Error, {.Error = std::move(text), .ErrorCode = code});
}

// --- Storing ---

void DefaultChatManager::Recover(const std::string &key, uint32_t storedVersion, const Dictionary &stored) {
    // How a pending message of the last run ended is unknown, so it is treated as failed. Nothing
    // is sent here; the messages wait until a poll in their topic.
    failedMessages = Dictionary();
    for (const std::string_view name : {"failedMessages", "pendingMessages"}) {
        const Dictionary byTopic = DictionaryAt(stored, name);
        for (const auto &[topic, messages] : byTopic ? byTopic : Dictionary())
            for (const Value &message : messages.AsList())
                MessagesOf(failedMessages, topic).Add(message.AsDictionary());
    }
}

Dictionary DefaultChatManager::Persist(const std::string &key) {
    return {{"pendingMessages", pendingMessages}, {"failedMessages", failedMessages}};
}

void DefaultChatManager::Describe(TypeDescription<DefaultChatManager> type) {
    type.Constructor<environment::Environment &, configurationv2::ConfigurationV2 &, system::SystemServices &,
                     net::Network &, display::DisplayManager &, persist::Persistence &, backend::Backend &,
                     state::StateManager &>();
}
DESCRIBED_TYPE(DefaultChatManager, "gs.chat.DefaultChatManager")

}
