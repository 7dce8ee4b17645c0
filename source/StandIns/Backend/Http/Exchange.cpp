/*
 * Builds answers and reads single values out of requests; a Refusal carries an answer as an
 * exception, so that code deep within a handler can end the request.
 */
#include "StandIns/Backend/Http/Exchange.h"

#include "Foundation/Json.h"

namespace StandIns {

std::string Request::Header(std::string_view name) const {
    const auto found = headers.find(std::string(name));
    return found == headers.end() ? std::string() : found->second;
}

// Tells a missing key, which gives nullopt, from one with an empty value.
std::optional<std::string> Request::Query(const std::string &key) const {
    const auto found = query.find(key);
    return found == query.end() ? std::nullopt : std::optional(found->second);
}

Dictionary Request::JsonBody() const {
    const Value tree = Json::Parse(body);
    if (!tree.IsDictionary())
        throw Refusal(400, "The body is no JSON object");
    return tree.AsDictionary();
}

Answer Answer::OfJson(const Value &tree, int status) {
    return {status, {{"Content-Type", "application/json"}}, Json::Stringify(tree)};
}

Answer Answer::OfBytes(std::string bytes, std::string contentType) {
    return {200, {{"Content-Type", std::move(contentType)}}, std::move(bytes)};
}

Refusal::Refusal(int status, const std::string &message)
    : Refusal(Answer::OfJson(Dictionary{{"message", message}}, status)) {}

// The base class is initialized before the member, so it reads the body before the answer is
// moved.
Refusal::Refusal(Answer answer) : Error(answer.body), answer(std::move(answer)) {}

}
