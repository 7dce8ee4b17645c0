/*
 * Answers GET /save_pushes.php by storing four query parameters as one JSON row, which Records()
 * later gives back in order of arrival.
 */
#include "StandIns/Backend/Protocol/OpenedPushes.h"

namespace StandIns {

static constexpr int keptPushes = 10'000;

OpenedPushes::OpenedPushes(Frame &frame) : Service(frame) {
    database.Define("CREATE TABLE IF NOT EXISTS openedPushes(push JSON)");
    frame.OnPath("GET", "/save_pushes.php", [this](const Request &request) {
        const Dictionary push;
        // A parameter that the request lacks is stored as "", so a record has all four keys.
        for (const std::string_view key : {"pushid", "appid", "event_cd", "uid"})
            push.Set(key, request.Query(std::string(key)).value_or(""));
        database.Run("INSERT INTO openedPushes VALUES(?)", {push});
        // Keeps the newest rows by number: once row 10,001 is in, row 1 goes.
        database.Run("DELETE FROM openedPushes WHERE rowid <= (SELECT max(rowid) FROM openedPushes) - ?", {keptPushes});
        return Answer::OfStatus(200);
    });
}

List OpenedPushes::Records() { return database.Column("SELECT push FROM openedPushes ORDER BY rowid"); }

BACKEND_SERVICE(OpenedPushes)

}
