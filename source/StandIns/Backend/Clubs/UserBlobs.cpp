/*
 * Keeps one resource of texts for each player and returns those of several players at once. Put
 * lets callers write only their own, while Get takes the ids of whichever players are wanted.
 */
#include "StandIns/Backend/Clubs/UserBlobs.h"

#include "StandIns/Backend/Accounts/Accounts.h"
#include "StandIns/Backend/Clubs/ClubDocuments.h"
#include "StandIns/Backend/Clubs/ClubRefusal.h"

namespace StandIns {

using namespace ClubDocuments;

UserBlobs::UserBlobs(Frame &frame) : Service(frame) {
    database.Define("CREATE TABLE IF NOT EXISTS userBlobs(player TEXT PRIMARY KEY, resource JSON)");
    frame.OnPath("PUT", "/clubs/v1/users/{id}/data", [this](const Request &request) { return Put(request); });
    frame.OnPath("GET", "/clubs/v1/users/data", [this](const Request &request) { return Get(request); });
}

Answer UserBlobs::Put(const Request &request) {
    const std::string player = frame.Get<Accounts>().Caller(request);
    RefuseIf(request.arguments.at("id") != player, ClubRules::NotOwned, "That is another player");
    const Dictionary texts = AttributesOf(request);
    // Checks all values before the write, so one wrong value leaves the stored blob as it was.
    for (const auto &[key, value] : texts)
        RefuseIf(!value.IsText(), ClubRules::BadRequest, "A blob holds only texts");
    const Dictionary blob{{"id", player}, {"type", "userBlob"}, {"attributes", texts}};
    // Replaces the blob whole: texts that are not sent again are gone.
    database.Run("REPLACE INTO userBlobs VALUES(?, ?)", {player, blob});
    return AnswerOf(frame, "users/" + player + "/data", blob);
}

Answer UserBlobs::Get(const Request &request) {
    frame.Get<Accounts>().Caller(request);
    const List blobs;
    // Blobs come in the order of the ids asked for. Without the parameter, the answer is an empty
    // list.
    for (const std::string &player : SplitNonEmpty(request.Query("userIds").value_or(""), ","))
        if (const Value blob = database.Cell("SELECT resource FROM userBlobs WHERE player = ?", {player});
            !blob.IsNull())
            blobs.Add(blob);
    return AnswerOf(frame, "users/data", blobs);
}

BACKEND_SERVICE(UserBlobs)

}
