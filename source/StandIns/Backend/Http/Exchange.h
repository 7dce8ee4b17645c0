#pragma once

#include "Foundation/Text.h"
#include "Foundation/Value.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace StandIns {

using Headers = std::map<std::string, std::string, LessIgnoringCase>;

// One part of a "multipart/form-data" body.
struct FormPart {
    std::string name;
    // Empty for a part that is no file.
    std::string fileName;
    std::string content;
};

// One HTTP request as it has reached the backend.
struct Request {
    std::string method;
    // The path as it was sent, with its escapes.
    std::string path;
    std::multimap<std::string, std::string> query;
    Headers headers;
    std::string body;
    // The parts of a "multipart/form-data" request, whose `body` is empty.
    std::vector<FormPart> form;
    // The value of each placeholder in the route's pattern, such as {id}, unescaped.
    std::map<std::string, std::string> arguments;

    // Empty if there is no such header.
    std::string Header(std::string_view name) const;
    std::optional<std::string> Query(const std::string &key) const;
    // Throws if the body is no JSON object.
    Dictionary JsonBody() const;
};

struct Answer {
    static Answer OfJson(const Value &tree, int status = 200);
    static Answer OfBytes(std::string bytes, std::string contentType);
    static Answer OfStatus(int status) { return {.status = status}; }

    int status = 200;
    Headers headers;
    std::string body;
};

// Ends a request with this answer, and undoes all that the request has changed.
class Refusal : public Error {
public:
    // The answer has the body {"message": message}.
    Refusal(int status, const std::string &message);
    explicit Refusal(Answer answer);

    Answer answer;
};

}
