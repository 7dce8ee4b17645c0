/*
 * Answers lookups of users from a map shared by the whole process, and asks the network only about
 * those not in it. GetUser sends one query through Services::Facebook(), whereas GetUsers packs
 * all unknown ids into a batch and gives it to the library directly. Users who were read
 * successfully are added to the map, where later calls of either method find them.
 */
#include "Engine/Social/FacebookUserHelper.h"

#include "CommonSdk/Utils/JsonExtensions.h"
#include "Engine/Services/Configuration/ConfigReader.h"
#include "Engine/Services/Services.h"
#include "Engine/Social/FacebookRecords.h"
#include "Engine/Social/FacebookSdk.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Uri.h"

namespace Norvex {

namespace {

constinit ProcessWide<FacebookUserHelper::UsersById> knownUsers;

// For the id "42" and no fields this gives "/42?fields=id, first_name, name, picture". The id is
// escaped so that it can't change the path or the query.
std::string RequestForUser(const std::string &id, std::string_view fields) {
    return Format(FacebookUserHelper::OBJECT_REQUEST_FORMAT, Uri::EscapeDataString(id),
                  fields.empty() ? FacebookUserHelper::DEFAULT_FIELDS : fields);
}

// Text that is not JSON, or is no list, counts as an answer without parts. GetUsers then still
// passes on the users it already knew.
List PartsOfBatch(std::string_view rawAnswer) {
    try {
        const Value answer = Json::Parse(rawAnswer);
        return answer.IsList() ? answer.AsList() : List();
    } catch (const FormatError &) {
        return {};
    }
}

// Reads one user from an answer about several. Returns null if this part of the answer is an error.
FacebookUserPtr UserInPart(const Value &part) {
    const ConfigReader reader(part);
    const Value *code = reader.Find(FacebookUserHelper::CODE);
    const Value *body = reader.Find(FacebookUserHelper::BODY);
    // Each part has its own status code, so one failed user doesn't spoil the others. The body is
    // JSON held as text inside the JSON answer, hence the second parse below.
    if (!code || *code != Value(FacebookUserHelper::HTTP_CODE_200) || !body || !body->IsText())
        return nullptr;
    try {
        return std::make_shared<FacebookUser>(Kelvane::CommonSdk::FromJson<FacebookUser>(body->AsText()));
    } catch (const FormatError &) {
        return nullptr;
    }
}

}

FacebookUserHelper::UsersById &FacebookUserHelper::Users() { return knownUsers.Get(); }

// Users are found by id alone: for a known user, `fields` has no effect and the stored data is
// returned.
void FacebookUserHelper::GetUser(const std::string &id, std::string_view fields,
                                 Delegate<void(const FacebookUserPtr &)> callback) {
    if (id.empty())
        return callback(nullptr);
    if (const auto known = Users().find(id); known != Users().end())
        return callback(known->second);
    Services::Facebook()->CallAPI(RequestForUser(id, fields), HTTPMethod::GET, [=](const Dictionary &answer) {
        // After a failed query the callback still gets this object rather than null, with whatever
        // FromObject could read. If two queries for one id overlap, the map keeps the first user
        // stored, as emplace doesn't overwrite.
        const auto user = std::make_shared<FacebookUser>();
        user->FromObject(answer);
        // A failure is not stored. Otherwise this user would stay empty until the program ends.
        if (answer && !answer.Has("error"))
            Users().emplace(id, user);
        callback(user);
    });
}

void FacebookUserHelper::GetUsers(const std::vector<std::string> &ids, std::string_view fields,
                                  Delegate<void(const UsersById &)> callback) {
    UsersById found;
    const List batch;
    for (const std::string &id : ids) {
        if (const auto known = Users().find(id); known != Users().end())
            found.insert(*known);
        else
            batch.Add(Dictionary{{METHOD, GET}, {RELATIVE_URL, RequestForUser(id, fields)}});
    }
    // With nothing left to ask, or no library to ask, the callback runs at once with the known
    // users. For an empty list of ids that is an empty map.
    if (batch.IsEmpty() || !FB::Sdk())
        return callback(found);
    // The JSON has to be escaped as a whole to fit into one query parameter. The ids inside were
    // already escaped once, for their own relative URLs.
    const std::string query = Format(BATCH_REQUEST_FORMAT, Uri::EscapeDataString(Json::Stringify(batch)));
    FB::Sdk()->API(query, HTTPMethod::POST, [found, callback](const FacebookResult &result) {
        UsersById all = found;
        for (const Value &part : PartsOfBatch(result.RawResult)) {
            if (const FacebookUserPtr user = UserInPart(part)) {
                // Stored under the id in the answer, not the one requested. An unknown id listed
                // twice is requested twice, but ends up as one entry.
                Users().emplace(user->ID(), user);
                all.emplace(user->ID(), user);
            }
        }
        callback(all);
    });
}

}
