#include "StandIns/Backend/Social/SocialRequests.h"

#include "StandIns/Backend/Protocol/Trees.h"

#include <set>

namespace StandIns {

Refusal SocialRefusal(int status, std::string_view detail) {
    return Refusal(Answer::OfJson(
        Dictionary{{"title", "Refused"}, {"detail", detail}, {"statusCode", status}, {"subtype", 1}}, status));
}

Dictionary BoundedBody(const Request &request) {
    if (request.body.size() > 64 * 1024)
        throw SocialRefusal(413, "The request is too large");
    return request.JsonBody();
}

std::vector<std::string> IdsInBody(const Request &request) {
    std::vector<std::string> ids;
    std::set<std::string> seen;
    for (const Value &id : ValueAt(BoundedBody(request), "ids").AsList())
        if (seen.emplace(id.AsText()).second)
            ids.emplace_back(id.AsText());
    return ids;
}

}
