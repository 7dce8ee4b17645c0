/*
 * Takes batches of events and sessions and reports of purchases over HTTP, and writes them to
 * three tables that the reading methods return as rows. AnalyticsForms turns the bodies into
 * records or fields first. Repeats are dropped by the tables themselves: each has a UNIQUE rule,
 * and INSERT OR IGNORE skips a row that would break it, so a client can send the same thing again
 * and gets the same answer.
 */
#include "StandIns/Backend/Analytics/AnalyticsCollector.h"

#include "Foundation/Json.h"
#include "StandIns/Backend/Analytics/AnalyticsForms.h"

namespace StandIns {

static constexpr int keptEvents = 10'000;

// Returns null if the field is missing or empty. If purchases had an empty text as their id, the database would keep
// only the first.
static Value FilledField(const Dictionary &fields, std::string_view key) {
    // AsText() fits here because AnalyticsForms::Fields() stores texts only.
    const Value *field = fields.Find(key);
    return field && !field->AsText().empty() ? *field : Value();
}

AnalyticsCollector::AnalyticsCollector(Frame &frame) : Service(frame) {
    // SQLite treats nulls as different from each other in a UNIQUE rule. Purchases without a
    // transaction id are therefore all kept, while the start of a session, whose "ended" is an
    // empty text and not null, is stored once.
    database.Define("CREATE TABLE IF NOT EXISTS analyticsEvents(user TEXT, session TEXT, number INTEGER, id TEXT,"
                    " data JSON, UNIQUE(user, session, number));"
                    "CREATE TABLE IF NOT EXISTS analyticsSessions(user TEXT, session TEXT, ended TEXT, data JSON,"
                    " UNIQUE(user, session, ended));"
                    "CREATE TABLE IF NOT EXISTS analyticsPurchases(transactionId TEXT UNIQUE, product TEXT,"
                    " data JSON)");
    frame.OnPath("POST", "/quorvant_tracking/process_queue.php",
                 [this](const Request &request) { return TakeBatch(request); });
    for (const char *path :
         {"/android_microtransactions/record_transaction.php", "/microtransactions_no_udid/record_transaction.php"})
        frame.OnPath("POST", path, [this](const Request &request) { return TakePurchase(request); });
}

Answer AnalyticsCollector::TakeBatch(const Request &request) {
    const std::optional<std::string> user = request.Query("user_cd");
    if (!user)
        throw Refusal(400, "The request has no \"user_cd\"");
    // The whole body is read before the first row is written, so a malformed entry throws without
    // leaving half a batch behind.
    for (const AnalyticsRecord &record : AnalyticsForms::Records(request.body)) {
        if (record.number)
            database.Run("INSERT OR IGNORE INTO analyticsEvents VALUES(?, ?, ?, ?, ?)",
                         {*user, record.session, *record.number, record.name, record.data});
        else
            database.Run("INSERT OR IGNORE INTO analyticsSessions VALUES(?, ?, ?, ?)",
                         {*user, record.session, record.name, record.data});
    }
    // Row ids grow with each new event, so this cuts off the oldest by arrival: if the highest is
    // 10,007, those up to 7 go. In an empty table the maximum is null, the comparison is never
    // true and nothing is deleted.
    database.Run("DELETE FROM analyticsEvents WHERE rowid <= (SELECT max(rowid) FROM analyticsEvents) - ?",
                 {keptEvents});
    return Answer::OfStatus(200);
}

Answer AnalyticsCollector::TakePurchase(const Request &request) {
    const Dictionary fields = AnalyticsForms::Fields(request.body);
    const Value product = FilledField(fields, "app_store_id");
    if (product.IsNull())
        throw Refusal(400, "It names no product");
    database.Run("INSERT OR IGNORE INTO analyticsPurchases VALUES(?, ?, ?)",
                 {FilledField(fields, "store_transaction_id"), product, fields});
    // The result is JSON within JSON, so "result" holds a text such as
    // {"product":{"app_store_id":"coins"}} and not a dictionary.
    const Dictionary confirmed{{"product", Dictionary{{"app_store_id", product}}}};
    return Answer::OfJson(Dictionary{{"result", Json::Stringify(confirmed)}});
}

std::vector<Dictionary> AnalyticsCollector::Events() {
    // Sorted by session and number rather than by arrival, so an event that came late still stands
    // in its place.
    return database.Rows("SELECT user, session, number, id, data FROM analyticsEvents ORDER BY session, number");
}

std::vector<Dictionary> AnalyticsCollector::Sessions() {
    return database.Rows("SELECT user, session, ended, data FROM analyticsSessions ORDER BY rowid");
}

std::vector<Dictionary> AnalyticsCollector::Purchases() {
    return database.Rows("SELECT transactionId, product, data FROM analyticsPurchases ORDER BY rowid");
}

BACKEND_SERVICE(AnalyticsCollector)

}
