#pragma once

#include "StandIns/Backend/Frame.h"

// What the requests and answers of the clubs service have in common.
namespace StandIns::ClubDocuments {

// Returns the request's body as data. Refuses one that is too long or too deep to be kept and handed to other players.
Value BodyOf(const Request &request);
// The attributes of the resource in the body.
Dictionary AttributesOf(const Request &request);
// Returns the dictionary, or a new one for null.
Dictionary OrEmpty(const Value &dictionary);

// Returns an answer with this data and a link to it. The path is relative to the clubs service, such as "requests".
Answer AnswerOf(const Frame &frame, std::string_view path, const Value &data, int status = 200);
std::string LinkTo(const Frame &frame, std::string_view path);

struct Page {
    // If offset is null, the page begins with the first entry. If limit is null, it has up to ten.
    Page(const Value &offset, const Value &limit);
    List Of(const std::vector<Dictionary> &all) const;

    size_t offset;
    size_t limit;
};

}
