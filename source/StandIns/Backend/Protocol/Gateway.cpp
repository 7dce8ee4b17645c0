/*
 * Receives the game's POST requests and passes each to the handler that a service has registered
 * under its name. Two of these names lead on to further tables: "aOp" runs a single operation,
 * "sbs" answers the parts of a start. After the handler, Receive lets the out-of-band handlers add
 * their data to the same answer.
 */
#include "StandIns/Backend/Protocol/Gateway.h"

#include "StandIns/Backend/Protocol/Players.h"
#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

// The name is copied into the table and not moved, because the error message still needs it.
static void AddOnce(auto &handlers, std::string name, Gateway::Handler handler) {
    if (!handlers.emplace(name, std::move(handler)).second)
        throw DuplicateKeyError("Two services answer " + name);
}

Gateway::Gateway(Frame &frame) : Service(frame) {
    frame.OnPath("POST", "/gs/{game}/{name}", std::bind_front(&Gateway::Receive, this));
    OnRequest("nop", [](const Call &) { return Dictionary{{"s", true}}; });
    OnRequest("aOp", std::bind_front(&Gateway::RunOperation, this));
    OnRequest("sbs", std::bind_front(&Gateway::Bootstrap, this));
    OnOutOfBand("ts", [&frame](const Call &) { return Dictionary{{"ts", frame.Now().UnixMilliseconds()}}; });
}

void Gateway::OnRequest(std::string name, Handler handler) { AddOnce(requests, std::move(name), std::move(handler)); }

void Gateway::OnOperation(std::string name, Handler handler) {
    AddOnce(operations, std::move(name), std::move(handler));
}

void Gateway::OnBootstrap(std::string key, Handler handler) {
    AddOnce(bootstrapParts, std::move(key), std::move(handler));
}

void Gateway::OnOutOfBand(std::string key, Handler handler) { AddOnce(outOfBand, std::move(key), std::move(handler)); }

Answer Gateway::Receive(const Request &request) {
    const std::string &name = request.arguments.at("name");
    const auto handler = requests.find(name);
    if (handler == requests.end()) {
        frame.ReportUnknown("request " + name);
        throw Refusal(404, "There is no such request");
    }
    const Call call{frame.Get<Players>().Identify(request), request.JsonBody()};
    const Dictionary result = handler->second(call);
    // Comes after the handler, so what the handler changed can go out with this answer. In turn,
    // the handler doesn't yet see what the client sent out of band with this request. The handler
    // must return a dictionary, as "_" is added to it.
    result.Set("_", ExchangeOutOfBand(call));
    Answer answer = Answer::OfJson(result);
    answer.headers["x-gs-clientid"] = call.player;
    return answer;
}

Dictionary Gateway::ExchangeOutOfBand(const Call &call) {
    const Dictionary received = ValueAt(call.parameters, "_").AsDictionary();
    const Dictionary sent;
    // Calls every handler, even if the client sent nothing under its key; call.parameters is then
    // null, and handlers have to check for that. One that returns null is left out of the answer.
    for (const auto &[key, handler] : outOfBand) {
        if (const Dictionary data = handler({call.player, ValueAt(received, key).AsDictionary()}))
            sent.Set(key, data);
    }
    return sent;
}

Dictionary Gateway::RunOperation(const Call &call) {
    const std::string name = RequiredText(call.parameters, "n");
    const auto handler = operations.find(name);
    if (handler == operations.end()) {
        frame.ReportUnknown("operation " + name);
        return {{"s", false}, {"m", "There is no operation " + name}};
    }
    const Dictionary parameters = ValueAt(call.parameters, "p").AsDictionary();
    Dictionary result;
    try {
        // An exception skips Commit, so an operation that is refused halfway doesn't commit what
        // it wrote.
        Database::Transaction transaction(database);
        result = handler->second({call.player, parameters ? parameters : Dictionary()});
        transaction.Commit();
    } catch (const OperationRefusal &refusal) {
        // A refusal counts as the operation's result: "s" stays true, and the client finds the
        // error where the answer would be. Other exceptions pass through.
        result = {{"error", refusal.code}, {"message", refusal.Message()}};
    }
    return {{"s", true}, {"r", Dictionary{{"r", result}}}};
}

// Answers each part of the request under the part's own key. If there is no part "s", the answer's "s" is true, for
// success.
Dictionary Gateway::Bootstrap(const Call &call) {
    const Dictionary answer{{"s", true}};
    // Only parts that the client sent are answered. "_" isn't reported as unknown, since Receive
    // deals with it afterwards.
    for (const auto &[key, part] : call.parameters) {
        if (const auto handler = bootstrapParts.find(key); handler != bootstrapParts.end())
            answer.Set(key, handler->second({call.player, part.AsDictionary()}));
        else if (key != "_")
            frame.ReportUnknown("part of a start " + std::string(key));
    }
    return answer;
}

BACKEND_SERVICE(Gateway)

}
