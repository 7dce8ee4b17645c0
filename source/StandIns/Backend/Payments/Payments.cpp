#include "StandIns/Backend/Payments/Payments.h"

#include "Foundation/Bytes.h"
#include "Foundation/Conversion.h"
#include "StandIns/Backend/Accounts/Accounts.h"

namespace StandIns {

static ByteView BytesOfText(std::string_view text) {
    return {reinterpret_cast<const uint8_t *>(text.data()), text.size()};
}

Payments::Payments(Frame &frame) : Service(frame) {
    database.Define("CREATE TABLE IF NOT EXISTS webPurchases(id TEXT PRIMARY KEY, player TEXT, checkout TEXT,"
                    " record JSON)");
    const std::string purchases = "/payments/v1/players/{player}/purchases";
    frame.OnPath("POST", purchases, [this](const Request &request) { return Open(request); });
    frame.OnPath("GET", purchases, [this](const Request &request) { return List(request); });
    frame.OnPath("GET", purchases + "/{id}", [this](const Request &request) {
        return Answer::OfJson(Dictionary{{"data", Record(Owner(request), request.arguments.at("id"))}});
    });
    frame.OnPath("POST", purchases + "/{id}/consume", [this](const Request &request) { return Consume(request); });
    frame.OnPath("POST", "/checkout/{checkout}/complete", [this](const Request &request) { return Complete(request); });
}

int32_t Payments::Paid() const {
    return Convert<int32_t>(database.Cell("SELECT count(*) FROM webPurchases WHERE record ->> 'completed'"));
}

int32_t Payments::Unconsumed() const {
    return Convert<int32_t>(
        database.Cell("SELECT count(*) FROM webPurchases WHERE record ->> 'completed' AND NOT record ->> 'consumed'"));
}

std::string Payments::Owner(const Request &request) {
    const std::string player = frame.Get<Accounts>().Caller(request);
    if (player != request.arguments.at("player"))
        throw Refusal(403, "These are another player's purchases");
    return player;
}

Answer Payments::Open(const Request &request) {
    const std::string player = Owner(request);
    const std::string token =
        ToHex(HmacSha256(BytesOfText("publisher"), BytesOfText(frame.Get<Accounts>().SharedSecret())));
    if (request.Header("x-publisher-token") != token)
        throw Refusal(401, "Unknown publisher");
    const Dictionary record = request.JsonBody();
    const int64_t now = frame.Now().UnixMilliseconds();
    record.Set("id", frame.NewId());
    record.Set("completed", false);
    record.Set("consumed", false);
    record.Set("appChargePurchaseId", frame.NewId());
    record.Set("appChargeOrderId", "");
    record.Set("createdAt", now);
    record.Set("updatedAt", now);
    record.Set("completedAt", 0);
    database.Run("INSERT INTO webPurchases VALUES(?, ?, ?, ?)",
                 {record["id"], player, record["appChargePurchaseId"], record});
    const std::string address = frame.Address() + "/checkout/" + std::string(record["appChargePurchaseId"].AsText());
    return Answer::OfJson(
        Dictionary{{"data", record}, {"checkoutSessionToken", frame.NewId()}, {"parsedUrl", address}});
}

Answer Payments::List(const Request &request) {
    Foundation::List open;
    for (const Value &record :
         database.Column("SELECT record FROM webPurchases WHERE player = ? ORDER BY rowid", {Owner(request)})) {
        const Dictionary purchase = record.AsDictionary();
        if (purchase["completed"] == Value(true) && purchase["consumed"] == Value(false))
            open.Add(purchase);
    }
    return Answer::OfJson(Dictionary{{"data", open}});
}

Answer Payments::Consume(const Request &request) {
    const Dictionary record = Record(Owner(request), request.arguments.at("id"));
    if (record["completed"] == Value(false))
        throw Refusal(409, "It has not been paid");
    record.Set("consumed", true);
    Keep(record);
    return Answer::OfJson(Dictionary{{"data", record}});
}

Answer Payments::Complete(const Request &request) {
    const Value found =
        database.Cell("SELECT record FROM webPurchases WHERE checkout = ?", {request.arguments.at("checkout")});
    if (found.IsNull())
        throw Refusal(404, "There is no such checkout");
    const Dictionary record = found.AsDictionary();
    if (record["completed"] == Value(false)) {
        record.Set("completed", true);
        record.Set("appChargeOrderId", frame.NewId());
        record.Set("completedAt", frame.Now().UnixMilliseconds());
        Keep(record);
    }
    return Answer::OfJson(Dictionary{{"orderId", record["appChargeOrderId"]}, {"purchaseId", record["id"]}});
}

Dictionary Payments::Record(const std::string &player, const std::string &id) {
    const Value record = database.Cell("SELECT record FROM webPurchases WHERE id = ? AND player = ?", {id, player});
    if (record.IsNull())
        throw Refusal(404, "There is no such purchase");
    return record.AsDictionary();
}

void Payments::Keep(const Dictionary &record) {
    record.Set("updatedAt", frame.Now().UnixMilliseconds());
    database.Run("UPDATE webPurchases SET record = ? WHERE id = ?", {record, record["id"]});
}

BACKEND_SERVICE(Payments)

}
