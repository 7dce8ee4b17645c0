/*
 * Keeps requests for gifts in a table, one row for each with its club and the whole resource as
 * JSON, and serves them under /clubs/v1/requests. Reading goes through SeenBy, which first works
 * out from the clock what the made-up members have asked and given by now, and stores it. Search,
 * Ask and Required start from its result, and Give, Redeem and Own get their request from
 * Required, so they work on the current state. Changes are made in place in the gift's
 * dictionaries; Changed then writes the resource back.
 */
#include "StandIns/Backend/Clubs/GiftRequests.h"

#include "StandIns/Backend/Accounts/Accounts.h"
#include "StandIns/Backend/Clubs/ClubDocuments.h"
#include "StandIns/Backend/Clubs/ClubRefusal.h"
#include "StandIns/Backend/Clubs/Clubs.h"
#include "StandIns/Backend/Clubs/MadeUpMembers.h"
#include "StandIns/Backend/Protocol/Trees.h"

#include "Foundation/Conversion.h"
#include "Foundation/Format.h"

namespace StandIns {

using namespace ClubDocuments;

// Assigning through the result changes the gift itself, although it is passed as const. AddGift,
// Redeem and Changed rely on this.
static Value &MetaOf(const Dictionary &gift, std::string_view key) { return gift["meta"].AsDictionary()[key]; }
static Value &AttributeOf(const Dictionary &gift, std::string_view key) {
    return gift["attributes"].AsDictionary()[key];
}

// The time comes from the caller, so that a made-up member's request can be dated back to the
// start of its period. "giftedAmount" must stay the sum of the amounts in "giftResponses"; AddGift
// changes both together.
static Dictionary NewRequest(const std::string &id, const std::string &player, int64_t now,
                             const Dictionary &attributes) {
    return {
        {"type", "request"},
        {"id", id},
        {"meta",
         Dictionary{{"createdBy", player}, {"createdAt", now}, {"updatedBy", player}, {"updatedAt", now}, {"Etag", 1}}},
        {"attributes", Dictionary{{"requestType", RequiredText(attributes, "requestType")},
                                  {"requestAmount", Convert<int32_t>(attributes["requestAmount"])},
                                  {"requestData", OrEmpty(ValueAt(attributes, "requestData"))},
                                  {"metadata", OrEmpty(ValueAt(attributes, "metadata"))},
                                  {"state", "active"},
                                  {"giftedAmount", 0},
                                  {"giftResponses", List()}}}};
}

// Changes the gift in memory only; the caller stores it with Changed.
static void AddGift(const Dictionary &gift, const std::string &giver, int32_t amount, int64_t now) {
    const int32_t given = Convert<int32_t>(AttributeOf(gift, "giftedAmount")) + amount;
    AttributeOf(gift, "giftResponses")
        .AsList()
        .Add(Dictionary{{"giftedBy", giver}, {"giftedAmount", amount}, {"giftedAt", now}});
    AttributeOf(gift, "giftedAmount") = given;
    // Only an exact match completes a request, so callers must not add more than is missing: with
    // 5 asked for and 3 given, 2 more complete it. Give refuses larger amounts, and LetThemGive
    // adds one at a time while the state is "active".
    if (given == Convert<int32_t>(AttributeOf(gift, "requestAmount")))
        AttributeOf(gift, "state") = "completed";
}

GiftRequests::GiftRequests(Frame &frame) : Service(frame) {
    // The resource does not name its club, so the club has a column of its own, by which SeenBy
    // selects.
    database.Define("CREATE TABLE IF NOT EXISTS giftRequests(id TEXT PRIMARY KEY, club TEXT, resource JSON)");
    // The handlers keep copies of these two lambdas, because they run after the constructor has
    // returned.
    const auto caller = [&frame](const Request &request) { return frame.Get<Accounts>().Caller(request); };
    const auto answer = [&frame](const Dictionary &gift, int status = 200) {
        return AnswerOf(frame, "requests/" + RequiredText(gift, "id"), gift, status);
    };
    frame.OnPath("GET", "/clubs/v1/requests",
                 [=, this](const Request &request) { return Search(caller(request), request); });
    frame.OnPath("POST", "/clubs/v1/requests", [=, this](const Request &request) {
        // A statement of its own, so that the caller is determined before the body is read; the
        // order in which function arguments are evaluated is not fixed.
        const std::string player = caller(request);
        return answer(Ask(player, AttributesOf(request)), 201);
    });
    frame.OnPath("GET", "/clubs/v1/requests/{id}", [=, this](const Request &request) {
        return answer(Required(caller(request), request.arguments.at("id")));
    });
    frame.OnPath("PATCH", "/clubs/v1/requests/{id}",
                 [=, this](const Request &request) { return answer(Patch(caller(request), request)); });
    frame.OnPath("DELETE", "/clubs/v1/requests/{id}", [=, this](const Request &request) {
        // Own throws before the deletion runs if the request is another's or is not seen. The
        // state does not matter here, and a deleted request no longer keeps its asker from asking
        // again.
        database.Run("DELETE FROM giftRequests WHERE id = ?", {Own(caller(request), request.arguments.at("id"))["id"]});
        return Answer::OfStatus(204);
    });
}

std::vector<Dictionary> GiftRequests::SeenBy(const std::string &player) {
    Clubs &clubs = frame.Get<Clubs>();
    const std::string team = clubs.RequiredTeamOf(player);
    const std::vector<std::string> madeUp = frame.Get<MadeUpMembers>().In(clubs.MembersOf(team));
    // Must come before the query, so that requests renewed just now are among the results.
    LetThemAsk(team, madeUp);
    std::vector<Dictionary> gifts;
    // A row keeps the club in which the request was made. Comparing the asker's present team as
    // well hides the requests of members who have left, though their rows remain.
    for (const Value &gift : database.Column("SELECT resource FROM giftRequests WHERE club = ? ORDER BY rowid", {team}))
        if (clubs.TeamOf(MetaOf(gift.AsDictionary(), "createdBy").AsText()) == team)
            gifts.push_back(gift.AsDictionary());
    // Adds the gifts that are due to the same dictionaries that are returned, so the result needs
    // no second query.
    for (const Dictionary &gift : gifts)
        LetThemGive(gift, madeUp);
    return gifts;
}

// Two made-up members have a request, which is renewed every four hours.
void GiftRequests::LetThemAsk(const std::string &team, const std::vector<std::string> &madeUp) {
    constexpr int64_t lifetime = 4 * 3'600'000;
    const int64_t start = frame.FirstStart().UnixMilliseconds();
    // Rounds down to whole periods since the first start: nine hours after it, two periods of four
    // hours have passed, so the request dates from hour eight. The value stays the same throughout
    // a period, and so does the id made from it.
    const int64_t askedAt = start + (frame.Now().UnixMilliseconds() - start) / lifetime * lifetime;
    // Takes the last two of the list, or all if there are fewer. Without the check, the unsigned
    // subtraction would wrap around for a size below two.
    for (size_t i = madeUp.size() < 2 ? 0 : madeUp.size() - 2; i < madeUp.size(); ++i) {
        const std::string id = Format("{0}.{1}.{2}", team, madeUp[i], askedAt);
        if (database.Row("SELECT id FROM giftRequests WHERE id = ?", {id}))
            continue;
        // No row has this period's id, so what the member asked in an earlier period goes,
        // together with the gifts it got.
        database.Run("DELETE FROM giftRequests WHERE id LIKE ?", {Format("{0}.{1}.%", team, madeUp[i])});
        // Uses the same metadata as the game's own requests.
        const Dictionary metadata{{"resourceClass", "Consumable"}, {"resourceUsageType", "Immediate"}};
        const Dictionary gift = NewRequest(id, madeUp[i], askedAt,
                                           {{"requestType", "Hearts"}, {"requestAmount", 5}, {"metadata", metadata}});
        database.Run("INSERT INTO giftRequests VALUES(?, ?, ?)", {id, team, gift});
    }
}

// Answers the request of a real player bit by bit: each minute, the next made-up member gives one item.
void GiftRequests::LetThemGive(const Dictionary &gift, const std::vector<std::string> &madeUp) {
    constexpr int64_t pause = 60'000;
    const std::string asker(MetaOf(gift, "createdBy").AsText());
    // Requests of made-up members are left for real players to answer, and completed or redeemed
    // ones get nothing more.
    if (madeUp.empty() || AttributeOf(gift, "state") != "active" || frame.Get<MadeUpMembers>().Find(asker))
        return;
    const List responses = AttributeOf(gift, "giftResponses").AsList();
    const int64_t askedAt = Convert<int64_t>(MetaOf(gift, "createdAt"));
    // Whole minutes since the asking: after 210 seconds, three gifts are due.
    const int64_t due = (frame.Now().UnixMilliseconds() - askedAt) / pause;
    // Counts only the gifts of made-up members, so that a real player's gift does not slow them
    // down.
    int64_t given = std::ranges::count_if(responses.Items(), [&](const Value &response) {
        return std::ranges::count(madeUp, response.AsDictionary()["giftedBy"].AsText()) > 0;
    });
    const int64_t before = given;
    // Catches up on each missed minute, and dates every gift as if it had come on time. With one
    // given and three due, the members at index 1 and 2 give, dated two and three minutes after
    // the asking; a shorter list starts over. It ends early once the request is completed.
    for (; given < due && AttributeOf(gift, "state") == "active"; ++given)
        AddGift(gift, madeUp[size_t(given) % madeUp.size()], 1, askedAt + (given + 1) * pause);
    // Stores only if something was added, so that merely looking does not raise the Etag. The last
    // giver is at given - 1, as the loop has already counted on.
    if (given > before)
        Changed(gift, madeUp[size_t(given - 1) % madeUp.size()]);
}

Dictionary GiftRequests::Ask(const std::string &player, const Dictionary &attributes) {
    // A completed request still blocks a new one until it is redeemed or deleted. SeenBy also
    // refuses a player without a team, so TeamOf has one to return below.
    for (const Dictionary &gift : SeenBy(player))
        RefuseIf(MetaOf(gift, "createdBy") == player && AttributeOf(gift, "state") != "redeemed",
                 ClubRules::GiftRequestOpen, "The player has an open request already");
    const int32_t amount = Convert<int32_t>(attributes["requestAmount"]);
    RefuseIf(amount < 1, ClubRules::BadRequest, "Nothing is asked for");

    const int64_t now = frame.Now().UnixMilliseconds();
    const Dictionary gift = NewRequest(frame.NewId(), player, now, attributes);
    database.Run("INSERT INTO giftRequests VALUES(?, ?, ?)", {gift["id"], frame.Get<Clubs>().TeamOf(player), gift});
    return gift;
}

Dictionary GiftRequests::Give(const std::string &player, std::string_view id, int32_t amount) {
    // Required lets the made-up members give first, so the missing amount already takes their
    // gifts into account.
    const Dictionary gift = Required(player, id);
    const int32_t given = Convert<int32_t>(AttributeOf(gift, "giftedAmount"));
    const int32_t missing = Convert<int32_t>(AttributeOf(gift, "requestAmount")) - given;
    RefuseIf(MetaOf(gift, "createdBy") == player, ClubRules::GivesToSelf, "The request is the player's own");
    RefuseIf(AttributeOf(gift, "state") != "active", ClubRules::GiftRequestCompleted, "The request is over");
    RefuseIf(amount < 1, ClubRules::BadRequest, "Nothing is given");
    // With 5 asked for and 3 given, 2 are missing, so 3 are refused rather than cut down to 2.
    RefuseIf(amount > missing, ClubRules::GivesTooMuch, "That is more than is missing");

    AddGift(gift, player, amount, frame.Now().UnixMilliseconds());
    return Changed(gift, player);
}

Dictionary GiftRequests::Redeem(const std::string &player, std::string_view id) {
    const Dictionary gift = Own(player, id);
    RefuseIf(AttributeOf(gift, "state") == "redeemed", ClubRules::GiftRequestCompleted, "The request is over");
    RefuseIf(Convert<int32_t>(AttributeOf(gift, "giftedAmount")) == 0, ClubRules::BadRequest, "Nothing was given yet");
    // Ends the request even if it was still active: Give and LetThemGive add only to active ones.
    AttributeOf(gift, "state") = "redeemed";
    return Changed(gift, player);
}

Answer GiftRequests::Search(const std::string &player, const Request &request) {
    // An empty parameter counts as an absent one: both become null, which differs() lets match
    // anything.
    const auto given = [&](const std::string &key) {
        const std::string text = request.Query(key).value_or("");
        return text.empty() ? Value() : Value(text);
    };
    const auto differs = [](const Value &wanted, const Value &value) { return !wanted.IsNull() && wanted != value; };
    const int64_t after = Convert<std::optional<int64_t>>(given("createdAfter")).value_or(0);

    std::vector<Dictionary> found = SeenBy(player);
    // A request must pass every filter that is given. "createdAfter" is exclusive, so one created
    // at exactly that time is dropped.
    std::erase_if(found, [&](const Dictionary &gift) {
        return differs(given("state"), AttributeOf(gift, "state")) ||
               differs(given("requestType"), AttributeOf(gift, "requestType")) ||
               differs(given("createdBy"), MetaOf(gift, "createdBy")) ||
               Convert<int64_t>(MetaOf(gift, "createdAt")) <= after;
    });
    // The page is cut after filtering, so the offset counts matching requests only.
    return AnswerOf(frame, "requests", Page(given("offset"), given("limit")).Of(found));
}

Dictionary GiftRequests::Patch(const std::string &player, const Request &request) {
    const List operations = BodyOf(request).AsList();
    RefuseIf(!operations || operations.Count() != 1, ClubRules::BadRequest, "A request takes one operation at a time");
    const Dictionary operation = OrEmpty(operations[0]);
    const std::string &id = request.arguments.at("id");
    const bool adds = operation["operation"] == "Add";
    // Only the amount is taken from the operation; the giver is the caller, and the time comes
    // from the clock.
    if (adds && operation["path"] == "giftResponses")
        return Give(player, id, Convert<int32_t>(OrEmpty(operation["value"])["giftedAmount"]));
    RefuseIf(!adds || operation["path"] != "state" || operation["value"] != "redeemed", ClubRules::BadRequest,
             "There is no such operation");
    return Redeem(player, id);
}

// Searches what the player sees instead of the table, so a request in another club is reported as
// not found.
Dictionary GiftRequests::Required(const std::string &player, std::string_view id) {
    for (const Dictionary &gift : SeenBy(player))
        if (gift["id"] == id)
            return gift;
    throw ClubRefusal(ClubRules::GiftRequestNotFound, "There is no such request");
}

Dictionary GiftRequests::Own(const std::string &player, std::string_view id) {
    const Dictionary gift = Required(player, id);
    RefuseIf(MetaOf(gift, "createdBy") != player, ClubRules::InsufficientPermission, "The request is another's");
    return gift;
}

// Expects the gift to be changed already, and writes it whole. Raising the Etag here gives each
// stored change a new one.
Dictionary GiftRequests::Changed(const Dictionary &gift, const std::string &player) {
    MetaOf(gift, "updatedBy") = player;
    MetaOf(gift, "updatedAt") = frame.Now().UnixMilliseconds();
    MetaOf(gift, "Etag") = Convert<int64_t>(MetaOf(gift, "Etag")) + 1;
    database.Run("UPDATE giftRequests SET resource = ? WHERE id = ?", {gift, gift["id"]});
    return gift;
}

BACKEND_SERVICE(GiftRequests)

}
