/*
 * Answers the five "pvp." operations, with one stored record for each event and user. GetGroup
 * creates the record through Join; UpdateScore, ClaimReward and AcknowledgeReward refuse a player
 * who has none. They change the record in place, and Save writes it back and stamps it. Rivals are
 * stored by id only: GroupOf works out their scores anew from the time that has passed, so the
 * group in an answer and the final place rest on the same calculation. The prize is settled once,
 * by the first claim after the end.
 */
#include "StandIns/Backend/LiveEvents/Competitions.h"

#include "Foundation/Conversion.h"
#include "StandIns/Backend/Accounts/People.h"
#include "StandIns/Backend/LiveEvents/Rivals.h"
#include "StandIns/Backend/Protocol/Displays.h"
#include "StandIns/Backend/Protocol/PlayerStates.h"
#include "StandIns/Backend/Protocol/Trees.h"
#include "StandIns/Backend/Social/Pictures.h"

#include <algorithm>

namespace StandIns {

namespace {

// Error codes, as the client numbers them.
constexpr int32_t EVENT_NOT_OVER = 1, EVENT_OVER = 2, INVALID_EVENT = 5, USER_NOT_IN_GROUP = 10,
                  FINAL_REWARD_NOT_CALCULATED = 11, USER_NOT_QUALIFIED = 13, EVENT_NOT_STARTED = 16;

// If the list is missing, the one returned is new and not part of the tree. A caller that adds to
// it must set it in the tree himself, as UpdateScore does.
List ListAt(const Dictionary &tree, std::string_view key) {
    const List found = ValueAt(tree, key).AsList();
    return found ? found : List();
}

int32_t CountAt(const Dictionary &tree, std::string_view key) { return Data::Opt<int32_t>(tree, key, 0); }

// Only the gain since joining counts: a score that went from 100 to 250 is a progress of 150.
int32_t ProgressOf(const Dictionary &user) { return CountAt(user, "currentVal") - CountAt(user, "initialVal"); }

// Returns the score at the path `expression`, where a["b"] is the same as a.b.
int32_t ScoreIn(const Dictionary &state, std::string_view expression) {
    // For example, a["b"]["c"] first becomes a.b"].c"] and then a.b.c.
    const std::string path = Replace(Replace(expression, "[\"", "."), "\"]", "");
    return path.empty() ? 0 : Data::OptPath<int32_t>(state, 0, path);
}

}

Competitions::Competitions(Frame &frame) : Service(frame) {
    // The primary key lets Save's REPLACE overwrite a player's earlier record for the same event.
    database.Define("CREATE TABLE IF NOT EXISTS competitionRaces(event TEXT, user TEXT, record JSON, "
                    "PRIMARY KEY(event, user))");
    const std::pair<const char *, Dictionary (Competitions::*)(const Call &)> operations[] = {
        {"pvp.getEvents", &Competitions::GetEvents},         {"pvp.getGroup", &Competitions::GetGroup},
        {"pvp.updateScore", &Competitions::UpdateScore},     {"pvp.claimReward", &Competitions::ClaimReward},
        {"pvp.ackReward", &Competitions::AcknowledgeReward},
    };
    for (const auto &[name, operation] : operations)
        frame.Get<Gateway>().OnOperation(name, std::bind_front(operation, this));
}

// --- Requests ---

Dictionary Competitions::GetEvents(const Call &call) {
    const Dictionary events;
    const int32_t level = LevelOf(call.player);
    for (const Calendar::Entry *entry : frame.Get<Calendar>().Entries(Calendar::Kind::Competition)) {
        for (const Calendar::Occurrence &occurrence : entry->KnownAt(frame.Now())) {
            const std::string id = entry->IdOf(occurrence);
            const Dictionary record = RecordOf(id, UserFor(call));
            // Only `until` is checked here: clients look themselves whether the player has reached the event's first
            // level.
            const bool isOffered = !entry->until || level < *entry->until;
            // Three cases follow. Long after the end, only a race that may still bring a prize is
            // listed. Before that, the event is listed if the player's level is below `until`, or
            // if he has joined, so that outgrowing the event doesn't take a running race from him.
            const bool isLongOver = frame.Now() > occurrence.end + Calendar::UsuallyAfter();
            if (isLongOver ? MayWaitForPrize(record) : isOffered || record)
                frame.Get<Calendar>().Try(*entry, [&] { events.Set(id, ConfigurationOf(*entry, occurrence)); });
        }
    }
    return {{"events", events}};
}

// Whether the player may still get his prize. Also true for a day after it was paid, so that the client still knows the
// race while it shows the result.
bool Competitions::MayWaitForPrize(const Dictionary &record) {
    const Dictionary reward = record ? ValueAt(record, "reward").AsDictionary() : nullptr;
    // 0 stands for a prize that was not acknowledged, and also for one that was not claimed yet.
    // Both keep the race listed without a time limit.
    const int64_t paidAt = reward ? Data::Opt<int64_t>(reward, "ackedAt", 0) : 0;
    return record && (paidAt == 0 || DateTime::FromUnixMilliseconds(paidAt).AddDays(1) > frame.Now());
}

Dictionary Competitions::GetGroup(const Call &call) {
    Race race = Find(call);
    if (!race.record && !Data::Opt<bool>(call.parameters, "join", true))
        return {{"eventId", race.event}, {"group", Dictionary()}};
    // Join fills in race.record, which GroupAnswer needs.
    if (!race.record)
        Join(race, call);
    return GroupAnswer(race);
}

Dictionary Competitions::UpdateScore(const Call &call) {
    const Race race = FindJoined(call);
    // The end itself no longer belongs to the event. ClaimReward tests the exact opposite, so at
    // each moment one of the two operations is open and the other refuses.
    if (frame.Now() >= race.occurrence.end)
        throw OperationRefusal(EVENT_OVER, "The event is over");
    TakeScore(race, call);
    const int32_t progress = ProgressOf(race.record);
    const List earned, paid = ListAt(race.record, "intermediateRewards");
    // A reward is known by its score alone, so of two with the same score only the first is paid.
    // With a progress of 150, rewards at 50, 100 and 200, and the one at 50 already paid, only the
    // one at 100 is earned now.
    for (const Value &each : ListAt(race.definition, "intermediateRewards")) {
        const Dictionary reward = each.AsDictionary();
        const auto isSame = [&](const Value &other) {
            return CountAt(other.AsDictionary(), "score") == CountAt(reward, "score");
        };
        if (CountAt(reward, "score") <= progress && std::ranges::none_of(paid, isSame)) {
            earned.Add(reward);
            paid.Add(reward);
        }
    }
    // Needed for the first reward, when `paid` is a new list that the record doesn't hold yet.
    race.record.Set("intermediateRewards", paid);
    // Comes before the answer, which contains the "savedAt" that Save sets.
    Save(race);
    const Dictionary answer = GroupAnswer(race);
    answer.Set("rewards", earned);
    return answer;
}

// The first claim settles the prize. It brings the player's last score, as he may have won without a connection.
Dictionary Competitions::ClaimReward(const Call &call) {
    const Race race = FindJoined(call);
    if (frame.Now() < race.occurrence.end)
        throw OperationRefusal(EVENT_NOT_OVER, "The event is not over");
    // Once the reward is in the record, later claims take no score and keep the place that was
    // settled.
    if (!race.record.Has("reward")) {
        // The score must be in the record before FinalRewardOf compares it with the rivals'
        // scores.
        TakeScore(race, call);
        race.record.Set("reward", FinalRewardOf(race));
    }
    // AcknowledgeReward reads the race from the database again, so a new reward has to be stored
    // by then.
    Save(race);
    return Data::Opt<bool>(call.parameters, "ack", true) ? AcknowledgeReward(call) : GroupAnswer(race);
}

// A repeated request changes nothing, since the answer to the first may have been lost.
Dictionary Competitions::AcknowledgeReward(const Call &call) {
    const Race race = FindJoined(call);
    const Dictionary reward = ValueAt(race.record, "reward").AsDictionary();
    if (!reward)
        throw OperationRefusal(FINAL_REWARD_NOT_CALCULATED, "The reward was not claimed");
    // Keeps the time of the first acknowledgement, from which MayWaitForPrize counts its day.
    if (Data::Opt<int64_t>(reward, "ackedAt", 0) == 0)
        reward.Set("ackedAt", frame.Now().UnixMilliseconds());
    Save(race);
    return GroupAnswer(race);
}

// --- Races ---

Dictionary Competitions::ConfigurationOf(const Calendar::Entry &entry, const Calendar::Occurrence &occurrence) {
    const Dictionary configuration = entry.Single(occurrence).Definition();
    const int64_t start = occurrence.start.UnixMilliseconds();
    configuration.Set("startTime", start);
    configuration.Set("endTime", occurrence.end.UnixMilliseconds());
    configuration.Set("expiresAt", (occurrence.end + entry.after).UnixMilliseconds());
    configuration.Set("endAssignmentTime", start);
    configuration.Set("minLevel", entry.level);
    return configuration;
}

// Gathers all that the operations need to know of a race. An unknown event is refused, but a
// missing record is not: FindJoined does that for the operations that need one.
Competitions::Race Competitions::Find(const Call &call) {
    Race race{.entry = nullptr, .occurrence = {}, .event = RequiredText(call.parameters, "eventId")};
    // Also sets race.occurrence, which the definition below depends on.
    race.entry = frame.Get<Calendar>().Find(Calendar::Kind::Competition, race.event, race.occurrence);
    if (!race.entry)
        throw OperationRefusal(INVALID_EVENT, "There is no such event");
    race.definition = race.entry->Single(race.occurrence).Definition();
    race.user = UserFor(call);
    race.record = RecordOf(race.event, race.user);
    return race;
}

std::string Competitions::UserFor(const Call &call) {
    const std::string socialId = frame.Get<PlayerStates>().SocialIdOf(call.player);
    return socialId.empty() ? call.player : socialId;
}

Dictionary Competitions::RecordOf(const std::string &event, const std::string &user) {
    return database.Cell("SELECT record FROM competitionRaces WHERE event = ? AND user = ?", {event, user})
        .AsDictionary();
}

Dictionary Competitions::StateOf(const std::string &player) {
    PlayerStates &states = frame.Get<PlayerStates>();
    return states.OrNewcomers(states.Tree(player));
}

// A known player without a stored level counts as level 1, which differs from the 0 for an unknown
// one.
int32_t Competitions::LevelOf(const std::string &player) {
    const Dictionary state = StateOf(player);
    return state ? Data::Opt<int32_t>(state, "unlockedLevel", 1) : 0;
}

Competitions::Race Competitions::FindJoined(const Call &call) {
    Race race = Find(call);
    if (!race.record)
        throw OperationRefusal(USER_NOT_IN_GROUP, "The player has not joined");
    return race;
}

// Checks the time and the level before anything is drawn or stored, so a refused player leaves no
// record. Only joining checks the level; a player who rises above it later can finish the race.
void Competitions::Join(Race &race, const Call &call) {
    const DateTime now = frame.Now();
    if (now < race.occurrence.start)
        throw OperationRefusal(EVENT_NOT_STARTED, "The event has not started");
    if (now >= race.occurrence.end)
        throw OperationRefusal(EVENT_OVER, "The event is over");
    if (!race.entry->IsFor(LevelOf(call.player)))
        throw OperationRefusal(USER_NOT_QUALIFIED, "It is for players of other levels");

    // The path comes from the occurrence's definition, whereas "{id}" is looked for below in the
    // entry's own, unfilled one.
    const int32_t score = ScoreIn(StateOf(call.player), Data::Opt<std::string>(race.definition, "clientExpr", ""));
    // Whether the score is kept for this event alone, as "{id}" in its path tells. Then all of it counts, even points
    // from before the player joined.
    const bool isOwnCounter = Contains(Data::Opt<std::string>(race.entry->Definition(), "clientExpr", ""), "{id}");
    // The size includes the player: the default of 10 gives 9 rivals, and a size of 1 or less
    // gives none.
    const int32_t size = std::max(Data::Opt<int32_t>(race.definition, "groupSize", 10), 1);
    const List rivals;
    for (const std::string &id : frame.Get<Rivals>().Draw(size_t(size - 1), ""))
        rivals.Add("pid" + id);
    // With a score of 500 at joining, the player starts with a progress of 500 if the counter is
    // the event's own, and otherwise with 0.
    race.record = {{"initialVal", isOwnCounter ? 0 : score},
                   {"currentVal", score},
                   {"joinedAt", now.UnixMilliseconds()},
                   {"rivals", rivals}};
    Save(race);
}

// Race holds the record by reference, so the new "savedAt" also shows in answers that the caller
// builds afterwards.
void Competitions::Save(const Race &race) {
    race.record.Set("savedAt", frame.Now().UnixMilliseconds());
    database.Run("REPLACE INTO competitionRaces VALUES(?, ?, ?)", {race.event, race.user, race.record});
}

// Scores never fall: a device that was not used for a while sends its own count before it knows of the others' wins.
void Competitions::TakeScore(const Race &race, const Call &call) {
    if (const Value score = ValueAt(call.parameters, "clientScore"); !score.IsNull())
        race.record.Set("currentVal", std::max(CountAt(race.record, "currentVal"), Convert<int32_t>(score)));
}

// --- Groups ---

Dictionary Competitions::DisplayOf(const std::string &id) {
    const Dictionary shown = frame.Get<Displays>().Of(id);
    Value picture = ValueAt(shown, "i");
    // The account's picture is only a fallback for a display that has none.
    if (const People::Person *person = frame.Get<People>().FindBySocialId(id); person && picture.IsNull())
        picture = Pictures::AddressOf(frame.Address(), person->account);
    return {{"name", ValueAt(shown, "n")}, {"image", picture}, {"data", ValueAt(shown, "d")}};
}

Dictionary Competitions::GroupOf(const Race &race) {
    const auto joined = Convert<int64_t>(race.record["joinedAt"]);
    const int64_t now = frame.Now().UnixMilliseconds(), end = race.occurrence.end.UnixMilliseconds();
    // The rivals' time runs from the player's joining, not from the event's start: 4 hours after
    // joining with 10 hours left, the share is 0.4. The divisor is at least 1 ms, and shares above
    // 1 are cut by ScoreAfter, so scores stand still after the end.
    const double share = double(now - joined) / double(std::max<int64_t>(end - joined, 1));
    const int32_t highest = Data::Opt<int32_t>(race.entry->tree, "rivalScore", 100);
    // The player goes in first, with join position 0. The count of users then numbers the rivals
    // from 1.
    const Dictionary users{{race.user, Dictionary{{"initialVal", race.record["initialVal"]},
                                                  {"currentVal", race.record["currentVal"]},
                                                  {"joinPosition", 0},
                                                  {"display", DisplayOf(race.user)}}}};
    // The seed consists of event, user and rival. So a rival's score follows the same curve in
    // each answer, and the same rival does differently in another player's race.
    for (const Value &rival : race.record["rivals"].AsList()) {
        const std::string id(rival.AsText());
        users.Set(id, Dictionary{{"initialVal", 0},
                                 {"currentVal", Rivals::ScoreAfter(share, highest, List{race.event, race.user, id})},
                                 {"joinPosition", int32_t(users.Count())},
                                 {"display", DisplayOf(id)}});
    }
    const Dictionary group{
        {"id", race.event + "-" + race.user},
        {"bandId", race.entry->name},
        {"createdAt", joined},
        {"updatedAt", race.record["savedAt"]},
        {"timezone", "UTC"},
        {"users", users},
        {"finalRewards", Dictionary()},
        {"intermediateRewards", Dictionary{{race.user, ListAt(race.record, "intermediateRewards")}}}};
    // Before the claim, the final rewards stay an empty dictionary.
    if (race.record.Has("reward"))
        group["finalRewards"].AsDictionary().Set(race.user, race.record["reward"]);
    return group;
}

Dictionary Competitions::GroupAnswer(const Race &race) {
    const Dictionary reward = ValueAt(race.record, "reward").AsDictionary();
    const Dictionary answer{{"eventId", race.event},
                            {"savedAt", race.record["savedAt"]},
                            {"ackedAt", reward ? reward["ackedAt"] : Value(0)},
                            {"group", GroupOf(race)}};
    if (reward)
        answer.Set("reward", reward);
    return answer;
}

// Returns the player's final place, which counts from 0, with its rewards. Of equal scores, the player's comes first.
Dictionary Competitions::FinalRewardOf(const Race &race) {
    // Counts the users with a strictly higher progress. With 150 for the player and 200, 150 and
    // 90 for the rivals, the position is 1. ClaimReward calls this only after the end, when the
    // rivals' scores no longer change.
    int32_t position = 0;
    for (const auto &[id, user] : GroupOf(race)["users"].AsDictionary())
        position += id != race.user && ProgressOf(user.AsDictionary()) > ProgressOf(race.record);
    const Dictionary settled{
        {"rewards", List()}, {"position", position}, {"claimedAt", frame.Now().UnixMilliseconds()}, {"ackedAt", 0}};
    // "from" is included and "to" is not: from 1 to 3 covers the positions 1 and 2. The first
    // range that fits wins, and a position outside all ranges keeps the empty list.
    for (const Value &each : ListAt(race.definition, "finalRewards")) {
        const Dictionary reward = each.AsDictionary();
        if (CountAt(reward, "from") <= position && position < CountAt(reward, "to")) {
            settled.Set("rewards", ListAt(reward, "rewards"));
            break;
        }
    }
    return settled;
}

BACKEND_SERVICE(Competitions)

}
