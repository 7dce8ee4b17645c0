#pragma once

#include "StandIns/Backend/Frame.h"

// What the requests and answers of the clubs service have in common.
namespace StandIns::ClubDocuments {

// Refuses a body that is too long or too deep to be kept and handed to other players.
Value BodyOf(const Request &request);
// The attributes of the resource in the body.
Dictionary AttributesOf(const Request &request);
// Returns the dictionary, or a new one for null.
Dictionary OrEmpty(const Value &dictionary);

// Returns an answer with this data, and with a link to this path below the service's own.
Answer AnswerOf(const Frame &frame, std::string_view path, const Value &data, int status = 200);
std::string LinkTo(const Frame &frame, std::string_view path);

struct Page {
    // Null stands for the first page of ten.
    Page(const Value &offset, const Value &limit);
    List Of(const std::vector<Dictionary> &all) const;

    size_t offset;
    size_t limit;
};

}
