/*
 * Answers the "/gem/v2/" requests about the timed events that players hold, each a row in the
 * database. Fetch makes the missing rows from the calendar. HeldFrom turns a row into a Held: it
 * rebuilds the definition from the calendar, advances the stage by the clock and lays the stored
 * settings over the data. Patch compares versions, takes the device's changes, awards prizes and
 * saves. Changes to a Held's event or rivals are made in place and last only if Save follows.
 * Rivals without stored scores get calculated ones whenever a group is written.
 */
#include "StandIns/Backend/LiveEvents/UserEvents.h"

#include "Foundation/Bytes.h"
#include "Foundation/Conversion.h"
#include "Foundation/Format.h"
#include "Foundation/Lenient.h"
#include "Hostside/Frames/Console.h"
#include "StandIns/Backend/LiveEvents/Rivals.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"
#include "StandIns/Backend/Protocol/PlayerStates.h"
#include "StandIns/Backend/Protocol/Trees.h"

#include <algorithm>
#include <ranges>

namespace StandIns {

using Kelvane::CommonSdk::FindOtherKinds;
using Kelvane::CommonSdk::SettingSlip;

namespace {

// The order matters: stages are compared with < and >, and their numbers are the indices into
// STAGE_NAMES.
enum class Stage { Upcoming, Ready, AwaitingGroup, InProgress, Completed, Rewarded };
constexpr std::string_view STAGE_NAMES[] = {"Upcoming",   "Ready",     "AwaitingGroup",
                                            "InProgress", "Completed", "Rewarded"};

// Refuses unknown names with 400, so a wrong state from a request can't get into an event through
// this function.
Stage StageNamed(std::string_view name) {
    const auto *const found = std::ranges::find(STAGE_NAMES, name);
    if (found == std::end(STAGE_NAMES))
        throw Refusal(400, Format("There is no state {0}", name));
    return Stage(found - STAGE_NAMES);
}

Stage StageOf(const Dictionary &event) { return StageNamed(event["state"].AsText()); }
void SetStage(const Dictionary &event, Stage stage) { event.Set("state", STAGE_NAMES[size_t(stage)]); }

// If the key is missing, the result is a new dictionary that is not part of the tree. It is fine
// for reading, but what is set in it is lost.
Dictionary TreeOrEmpty(const Dictionary &tree, std::string_view key) {
    const Dictionary found = ValueAt(tree, key).AsDictionary();
    return found ? found : Dictionary();
}

bool IsAwarded(const Dictionary &reward) { return !ValueAt(reward, "awardedAt").IsNull(); }
bool IsClaimed(const Dictionary &reward) { return Data::Opt<bool>(reward, "claimed", false); }

Dictionary Unawarded() { return {{"awardedAt", nullptr}, {"claimed", false}, {"claimedAt", nullptr}}; }

// Keeps the time of an earlier award, so it can be called again for the same reward. A reward that
// the event doesn't list yet, such as one from its data, is added first.
void Award(const Dictionary &rewards, std::string_view id, int64_t time) {
    if (!rewards.Has(id))
        rewards.Set(id, Unawarded());
    if (const Dictionary reward = rewards[id].AsDictionary(); !IsAwarded(reward))
        reward.Set("awardedAt", time);
}

// Returns the event's possible rewards. Those in the event's data take the place of the definition's.
Dictionary RewardsDefinedFor(const Dictionary &definition, const Dictionary &event) {
    const Dictionary data = ValueAt(event, "data").AsDictionary();
    return data && data.Has("rewards") ? TreeOrEmpty(data, "rewards") : TreeOrEmpty(definition, "rewards");
}

Dictionary FinalRewardsOf(const Dictionary &definition, const Dictionary &event) {
    const Dictionary rewards;
    for (const auto &[id, reward] : RewardsDefinedFor(definition, event))
        if (Data::Opt<std::string>(reward, "type", "") == "Final")
            rewards.Set(id, reward);
    return rewards;
}

// Takes out of the event's rewards what the player owned before he got the event.
void LeaveOut(const List &owned, const Dictionary &definition) {
    // Removes the items in place, so this works on a definition that was just built for one
    // player.
    for (const auto &[id, reward] : TreeOrEmpty(definition, "rewards"))
        for (const Value &item : owned)
            TreeOrEmpty(reward.AsDictionary(), "items").Remove(item.AsText());
}

int32_t ScoreFor(const Dictionary &scores, std::string_view type) {
    const Value score = ValueAt(scores, type);
    return score.IsNull() ? 0 : Convert<int32_t>(score);
}

// A key that is missing or null leaves the event's value as it was, so a device can send only what
// has changed.
void TakeMember(const Dictionary &event, const Dictionary &sent, std::string_view key) {
    if (const Value value = ValueAt(sent, key); !value.IsNull())
        event.Set(key, value);
}

}

UserEvents::UserEvents(Frame &frame) : Service(frame) {
    // A player has at most one row for each entry and occurrence. The occurrence is identified by
    // its start in Unix milliseconds.
    database.Define("CREATE TABLE IF NOT EXISTS userEvents(uuid TEXT PRIMARY KEY, player TEXT, entry TEXT, "
                    "occurrence INTEGER, event JSON, rivals JSON, UNIQUE(player, entry, occurrence));"
                    // The event that was last accepted from each device, and the confirmed version that it was based
                    // on.
                    "CREATE TABLE IF NOT EXISTS takenUserEvents(uuid TEXT, client TEXT, confirmedAt INTEGER, "
                    "event JSON, PRIMARY KEY(uuid, client));"
                    // Earlier versions stored the occurrence's number. This replaces it by the occurrence's start.
                    "UPDATE userEvents SET occurrence = event ->> '$.startsAt' WHERE occurrence < 1000000000");
    // Each handler is registered through this wrapper, so that the signature is checked before the
    // handler reads or changes anything.
    const auto on = [&](std::string_view method, const std::string &path, auto handler) {
        frame.OnPath(method, "/gem/v2/" + path, [this, handler](const Request &request) {
            CheckSignature(request);
            return (this->*handler)(request);
        });
    };
    const std::string events = "devices/{player}/userEvents", group = "admin/events/{event}/groups/{group}/";
    on("POST", events, &UserEvents::Fetch);
    on("POST", "userEvents/{uuid}", &UserEvents::FetchOfPlayers);
    on("GET", events + "/{uuid}", &UserEvents::Read);
    on("PATCH", events + "/{uuid}", &UserEvents::Patch);
    on("DELETE", "admin/" + events + "/{uuid}", &UserEvents::Delete);
    on("PUT", "admin/" + events + "/{uuid}", &UserEvents::Put);
    on("PATCH", group + "users/{user}", &UserEvents::PatchGroupMember);
    on("POST", group + "addFakeUser", &UserEvents::AddGroupMember);
}

void UserEvents::SetKey(std::string_view key) { frame.Keep("userEventsKey", key); }

void UserEvents::CheckSignature(const Request &request) {
    const Value key = frame.Kept("userEventsKey");
    // While no key is kept, or an empty one, requests need no signature.
    if (key.IsNull() || key.AsText().empty())
        return;
    // The sender must sign these four parts in the same order, with line feeds between them. The
    // signature is expected as hexadecimal text in capitals.
    const std::string message = Format("{0}\n{1}\n{2}\n{3}", request.method, request.path,
                                       request.Header("X-Authorization-Timestamp"), request.body);
    const std::string expected = ToUpper(ToHex(HmacSha256(message, ByteView(FromBase64(key.AsText())).Text())));
    if (!EqualInConstantTime(request.Header("Authorization"), expected))
        throw Refusal(401, "The signature does not fit");
}

// --- Held events ---

std::optional<UserEvents::Held> UserEvents::HeldFrom(const Dictionary &row) {
    // There is no result for a missing row, nor for a row whose entry is no longer in the
    // calendar. Callers treat both as an event that doesn't exist.
    const Calendar::Entry *entry =
        row ? frame.Get<Calendar>().Find(Calendar::Kind::UserEvent, row["entry"].AsText()) : nullptr;
    std::optional<Held> held;
    if (entry)
        frame.Get<Calendar>().Try(*entry, [&] { held = HeldFrom(row, *entry); });
    return held;
}

// Builds the working form of a row. Loading can also write: Advance saves the event if its stage
// has changed with time.
UserEvents::Held UserEvents::HeldFrom(const Dictionary &row, const Calendar::Entry &entry) {
    Held held{.entry = &entry,
              .start = row["occurrence"].Get<int64_t>(),
              .player = std::string(row["player"].AsText()),
              .event = row["event"].AsDictionary(),
              .rivals = row["rivals"].AsDictionary()};
    // The definition is not stored but made from the calendar each time, so a change of the
    // calendar also reaches events that players already have.
    held.definition = DefinitionOf(entry, held.start);
    if (const List owned = ValueAt(held.event, "owned").AsList())
        LeaveOut(owned, held.definition);
    // Must come before the settings are read, since Advance puts them into the event when it
    // starts.
    Advance(held);
    // Works on a clone, because LayOverData removes unreadable values from the settings, and the
    // event must keep them as they were stored.
    if (const Dictionary settings = ValueAt(held.event, "settings").AsDictionary())
        LayOverData(held, Value(settings).Clone().AsDictionary());
    return held;
}

// Reports each slip once.
void UserEvents::Report(const Held &held, const SettingSlip &slip) {
    const std::string place =
        Format(slip.path.empty() ? "userEvents.{0}: {1}" : "userEvents.{0}.{1}", held.entry->name, slip.ToString());
    if (reported.insert(place).second)
        Console::ContentError("The live configuration's " + place);
}

// Lays the settings over the event's data, without what the game can't read.
void UserEvents::LayOverData(const Held &held, const Dictionary &settings) {
    // The definition's own data stays untouched here, as the pattern for the check of kinds and as
    // the fallback at the end.
    const Dictionary own = TreeOrEmpty(held.definition, "data");
    const auto leaveOut = [&](const std::vector<SettingSlip> &slips) {
        // Goes from the last slip to the first, so that the indices of earlier list items stay right.
        for (const SettingSlip &slip : slips | std::views::reverse)
            if (slip.TakeFrom(settings))
                Report(held, slip);
    };
    const auto layOver = [&] {
        // Starts from a fresh clone each time. The second round would otherwise still contain the
        // values that the first one laid over.
        const Dictionary data = Value(own).Clone().AsDictionary();
        LayOver(data, settings);
        held.definition.Set("data", data);
    };
    // Works in two rounds: first it drops values of another kind than the event's own, then those
    // that turn out to be unreadable in the finished definition.
    leaveOut(FindOtherKinds(own, settings));
    layOver();
    if (const std::vector<SettingSlip> slips = frame.UnreadableSettings(held.definition); !slips.empty()) {
        leaveOut(slips);
        layOver();
    }
    // If something is still unreadable, drops all of `settings`, so that the event has just its own data.
    if (const std::vector<SettingSlip> slips = frame.UnreadableSettings(held.definition); !slips.empty()) {
        held.definition.Set("data", own);
        Report(held, slips.front());
    }
}

// The player in the path must own the event; a uuid that belongs to another player gives 404 as
// well.
UserEvents::Held UserEvents::Find(const Request &request) {
    if (auto held = HeldFrom(database.Row("SELECT * FROM userEvents WHERE uuid = ? AND player = ?",
                                          {request.arguments.at("uuid"), request.arguments.at("player")})))
        return std::move(*held);
    throw Refusal(404, "There is no such event");
}

// Finds a group by its id, which is that of the event of its only real player.
UserEvents::Held UserEvents::FindGroup(const Request &request) {
    // The check for rivals leaves out events that have no group yet, and those that never get one.
    if (auto held =
            HeldFrom(database.Row("SELECT * FROM userEvents WHERE uuid = ? AND entry = ? AND rivals IS NOT NULL",
                                  {request.arguments.at("group"), request.arguments.at("event")})))
        return std::move(*held);
    throw Refusal(404, "There is no such group");
}

// Replaces the row with the same uuid. The table's UNIQUE rule makes REPLACE also remove another
// row for the same player, entry and occurrence.
void UserEvents::Save(const Held &held) {
    database.Run("REPLACE INTO userEvents VALUES(?, ?, ?, ?, ?, ?)",
                 {held.event["eventUUID"], held.player, held.entry->name, held.start, held.event, held.rivals});
}

// --- Making events ---

// How long a player's prizes wait for him after an event's end. The entry can only prolong this time.
static TimeSpan WhileOwed(const Calendar::Entry &entry) { return std::max(entry.after, TimeSpan::FromDays(24)); }

// The start picks the occurrence, and all times are derived from it in milliseconds. The id, the
// timing and the triggers replace what the entry says, while category and type are only defaults.
Dictionary UserEvents::DefinitionOf(const Calendar::Entry &entry, int64_t start) {
    const auto length = int64_t(entry.length->TotalMilliseconds());
    const Dictionary definition =
        entry.FilledIn(entry.Definition(), DateTime::FromUnixMilliseconds(start)).AsDictionary();
    definition.Set("eventId", entry.name);
    if (!definition.Has("eventCategory"))
        definition.Set("eventCategory", "Offline");
    if (!definition.Has("eventType"))
        definition.Set("eventType", entry.name);
    definition.Set("timing", Dictionary{{"fetchDuration", int64_t(entry.ahead.TotalMilliseconds())},
                                        {"duration", length},
                                        {"expireDuration", int64_t(WhileOwed(entry).TotalMilliseconds())}});
    definition.Set("triggers", Dictionary{{"date", Dictionary{{"start", start}, {"end", start + length}}}});
    return definition;
}

// Events are stored under the player's account, but the live configuration is asked for by player
// id, hence the translation.
Dictionary UserEvents::LiveSettingsOf(const Held &held) {
    const std::string player = frame.Get<PlayerStates>().PlayerOfAccount(held.player);
    const Dictionary live = frame.Get<LiveConfiguration>().TreeOfPlayer(player);
    return DictionaryAt(DictionaryAt(live, "userEvents"), held.entry->name);
}

void UserEvents::MakeMissing(const std::string &player) {
    PlayerStates &states = frame.Get<PlayerStates>();
    const Dictionary state = states.OrNewcomers(states.TreeOfAccount(player));
    // Without any state there is no level to compare, so no events are made.
    if (!state)
        return;
    const DateTime now = frame.Now();
    const int32_t level = Data::Opt<int32_t>(state, "unlockedLevel", 1);
    for (const Calendar::Entry *entry : frame.Get<Calendar>().Entries(Calendar::Kind::UserEvent)) {
        if (!entry->IsFor(level))
            continue;
        // An event that ends for players at some level isn't made ahead, since the player may have reached that level
        // when it starts.
        const TimeSpan ahead = entry->until ? TimeSpan() : entry->ahead;
        for (const Calendar::Occurrence &occurrence : entry->Between(now, now + ahead)) {
            // Two starts that lie closer together than one length overlap. For a 7-day event, a
            // stored start 3 days away blocks the new one, and one exactly 7 days away doesn't.
            const int64_t start = occurrence.start.UnixMilliseconds();
            // If the calendar has changed, the player may still have an event that overlaps this one.
            if (occurrence.end > now &&
                !database.Row("SELECT uuid FROM userEvents WHERE (player, entry) = (?, ?) AND abs(occurrence - ?) < ?",
                              {player, entry->name, start, int64_t(entry->length->TotalMilliseconds())}))
                frame.Get<Calendar>().Try(*entry, [&] { Make(player, state, *entry, start); });
        }
    }
}

void UserEvents::Make(const std::string &player, const Dictionary &state, const Calendar::Entry &entry, int64_t start) {
    const Dictionary definition = DefinitionOf(entry, start), scores, rewards;
    // Each type of score starts at 0. AwardProgress passes over rewards whose type has no score in
    // the event, and PositionIn ranks by the first type listed here.
    if (const List types = ValueAt(TreeOrEmpty(definition, "scoring"), "types").AsList())
        for (const Value &type : types)
            scores.Set(type.AsText(), 0);
    for (const auto &[id, reward] : TreeOrEmpty(definition, "rewards"))
        rewards.Set(id, Unawarded());
    // The entry's "once" maps an item to a path in the player's state, and a number other than 0
    // there means that he owns it. This is noted only now, so that an item won during the event
    // stays among its rewards.
    const List owned;
    for (const auto &[item, path] : TreeOrEmpty(entry.tree, "once"))
        if (Data::Opt<int32_t>(state, path.AsText(), 0) != 0)
            owned.Add(item);
    const int64_t now = frame.Now().UnixMilliseconds();
    // A new event is stored as Upcoming even if it has started already. The next load moves it on
    // to Ready and stores its settings.
    Save({.entry = &entry,
          .start = start,
          .player = player,
          .definition = definition,
          .event = {{"eventId", entry.name},
                    {"eventUUID", frame.NewId()},
                    {"state", STAGE_NAMES[size_t(Stage::Upcoming)]},
                    {"scores", scores},
                    {"rewards", rewards},
                    {"data", nullptr},
                    {"createdAt", now},
                    {"startedAt", nullptr},
                    {"startsAt", start},
                    {"updatedAt", now},
                    {"endsAt", start + int64_t(entry.length->TotalMilliseconds())},
                    {"completedAt", nullptr},
                    {"owned", owned}},
          .rivals = nullptr});
}

// --- Time and awards ---

void UserEvents::Advance(Held &held) {
    const int64_t now = frame.Now().UnixMilliseconds(), end = Convert<int64_t>(held.event["endsAt"]);
    // The event is changed in place, so only a clone can tell afterwards whether there is
    // something to save.
    const Value before = Value(held.event).Clone();
    if (StageOf(held.event) == Stage::Upcoming && now >= Convert<int64_t>(held.event["startsAt"])) {
        SetStage(held.event, Stage::Ready);
        // Stores the settings in the event, so that they stay the same until its end.
        if (const Dictionary settings = LiveSettingsOf(held))
            held.event.Set("settings", settings);
    }
    // Time alone doesn't complete an "Offline" event; its device does that. For the others the end
    // counts as the time of completion, however late the event is loaded. A Rewarded event stays
    // closed.
    if (held.Category() != "Offline" && now >= end && StageOf(held.event) != Stage::Rewarded) {
        if (StageOf(held.event) != Stage::Completed) {
            SetStage(held.event, Stage::Completed);
            held.event.Set("completedAt", end);
        }
    }
    if (Value(held.event) != before)
        Save(held);
}

void UserEvents::AwardProgress(const Held &held) {
    const Dictionary scores = held.event["scores"].AsDictionary();
    for (const auto &[id, reward] : RewardsDefinedFor(held.definition, held.event)) {
        const Dictionary targets = TreeOrEmpty(reward.AsDictionary(), "atScores");
        // All targets must be reached: with targets of 50 and 10 in two types, scores of 60 and 9
        // are not enough. A reward without targets counts as reached at once.
        const bool isReached = std::ranges::all_of(targets, [&](const Dictionary::Entry &target) {
            return scores.Has(target.key) && ScoreFor(scores, target.key) >= Convert<int32_t>(target.value);
        });
        // A reward that names no type counts as one for progress; "Final" ones are left to
        // AwardFinalPosition.
        if (isReached && Data::Opt<std::string>(reward, "type", "Progress") == "Progress")
            Award(held.event["rewards"].AsDictionary(), id, frame.Now().UnixMilliseconds());
    }
}

// The place can still change until the player has claimed a final reward. After that, a new place
// could take back a prize that he already has. Events without a group have no place.
bool UserEvents::IsPlaceOpen(const Held &held) {
    const Dictionary rewards = held.event["rewards"].AsDictionary();
    return held.rivals &&
           std::ranges::none_of(FinalRewardsOf(held.definition, held.event), [&](const Dictionary::Entry &reward) {
               return IsClaimed(TreeOrEmpty(rewards, reward.key));
           });
}

void UserEvents::AwardFinalPosition(const Held &held) {
    const int32_t position = PositionIn(held);
    // A place that was given is only ever improved: with 3 stored, a new 2 is taken, but 3 or 4
    // changes nothing.
    if (!AwaitsPlace(held) && position >= Convert<int32_t>(held.event["finalPosition"]))
        return;
    held.event.Set("finalPosition", position);
    const Dictionary rewards = held.event["rewards"].AsDictionary();
    for (const auto &[id, reward] : FinalRewardsOf(held.definition, held.event)) {
        const Dictionary places = TreeOrEmpty(reward.AsDictionary(), "atScores");
        // Resets each final reward first, so that the prize for the earlier place is withdrawn
        // when a better one is awarded. IsPlaceOpen has made sure that none was claimed.
        rewards.Set(id, Unawarded());
        // Places count from 1 here and both bounds are included, so 2 to 3 fits the second and the
        // third. A missing "maxPosition" reads as 0 and fits no place.
        if (ScoreFor(places, "minPosition") > position || position > ScoreFor(places, "maxPosition"))
            continue;
        Award(rewards, id, Convert<int64_t>(held.event["endsAt"]));
        // Puts an event that was Rewarded back to Completed, since there is a prize to claim
        // again.
        SetStage(held.event, Stage::Completed);
    }
}

Dictionary UserEvents::GroupOf(const Held &held) {
    const Dictionary scores = held.event["scores"].AsDictionary(),
                     users{{held.player, Dictionary{{"data", nullptr}, {"scores", scores}}}};
    // Needs "startedAt", which TakeFromPlayer sets before it draws the rivals.
    const auto begin = Convert<double>(held.event["startedAt"]), end = Convert<double>(held.event["endsAt"]);
    const double share = (double(frame.Now().UnixMilliseconds()) - begin) / std::max(end - begin, 1.0);
    const int32_t highest = Data::Opt<int32_t>(held.entry->tree, "rivalScore", 100);
    for (const auto &[id, rival] : held.rivals) {
        // The clone keeps the calculated scores out of held.rivals. If they were stored there, the
        // rivals would stand still from then on.
        const Dictionary user = rival.Clone().AsDictionary();
        // A rival who has scores got them through PatchGroupMember or AddGroupMember, and they are
        // shown as they are.
        if (!user.Has("scores")) {
            const Dictionary made;
            // The seed includes the event's uuid, the rival and the type of score, so each answer
            // continues the same curve, with a separate one for each type.
            for (const auto &[type, score] : scores)
                made.Set(type, Rivals::ScoreAfter(share, highest, List{held.event["eventUUID"], id, type}));
            user.Set("scores", made);
        }
        users.Set(id, user);
    }
    return {{"users", users}};
}

// The event's first type of score decides the position.
int32_t UserEvents::PositionIn(const Held &held) {
    const Dictionary own = held.event["scores"].AsDictionary();
    const std::string type(own.IsEmpty() ? "" : (*own.begin()).key);
    // With 100 for the player and 120, 100 and 80 for the rivals, the position is 2, or 3 if ties
    // rank down. Adding 1 to the rival's whole score turns "greater" into "at least".
    const bool ranksTiesDown = Data::Opt<bool>(TreeOrEmpty(held.definition, "pvp"), "rankDownTies", false);
    int32_t position = 1;
    for (const auto &[id, user] : GroupOf(held)["users"].AsDictionary()) {
        const int32_t score = ScoreFor(TreeOrEmpty(user.AsDictionary(), "scores"), type);
        position += id != held.player && score + (ranksTiesDown ? 1 : 0) > ScoreFor(own, type);
    }
    return position;
}

// --- Requests of players ---

Dictionary UserEvents::Write(const Held &held, bool withDefinition) {
    // Cloned, because the three members removed next are kept only for the backend's own use and
    // must stay in the stored event.
    const Dictionary answer = Value(held.event).Clone().AsDictionary();
    answer.Remove("finalPosition");
    answer.Remove("owned");
    answer.Remove("settings");
    answer.Set("pvp", nullptr);
    if (held.rivals) {
        const Value &id = held.event["eventUUID"];
        // "finalPosition" is null until a place was given. The event's uuid serves as the group's
        // id, by which FindGroup finds it again.
        answer.Set("pvp", Dictionary{{"finalPosition", ValueAt(held.event, "finalPosition")},
                                     {"bucketId", held.entry->name},
                                     {"groupId", id},
                                     {"groups", Dictionary{{id.AsText(), GroupOf(held)}}}});
    }
    if (withDefinition)
        answer.Set("event", held.definition);
    return answer;
}

List UserEvents::Of(std::string_view player) {
    const List events;
    for (const Dictionary &row : database.Rows("SELECT * FROM userEvents WHERE player = ? ORDER BY rowid", {player}))
        if (const auto held = HeldFrom(row))
            events.Add(Write(*held, true));
    return events;
}

// Whether the device still gets this event. Once over, an event can stay longer than usual: if it may still owe a
// prize, or if its category is "Offline" and the device hasn't closed it yet.
bool UserEvents::IsStillKnown(const Held &held) {
    const Dictionary rewards = TreeOrEmpty(held.event, "rewards");
    const bool owesSomething = std::ranges::any_of(rewards, [](const Dictionary::Entry &reward) {
        return IsAwarded(reward.value.AsDictionary()) && !IsClaimed(reward.value.AsDictionary());
    });
    const bool isOpen = held.Category() == "Offline" && StageOf(held.event) != Stage::Rewarded;
    // An owed or undecided prize keeps the event for at least 24 days. An open "Offline" event
    // stays for the entry's own time, and any other for that time or the usual one, whichever is
    // shorter.
    const TimeSpan after = owesSomething || AwaitsPlace(held) ? WhileOwed(*held.entry)
                           : isOpen                           ? held.entry->after
                                                              : std::min(held.entry->after, Calendar::UsuallyAfter());
    return frame.Now().UnixMilliseconds() <=
           Convert<int64_t>(held.event["endsAt"]) + int64_t(after.TotalMilliseconds());
}

static bool WantsDefinition(const Request &request) { return request.Query("includeConfig") == "true"; }

Answer UserEvents::Fetch(const Request &request) {
    request.JsonBody();
    const std::string &player = request.arguments.at("player");
    // Comes before the query, so that new events are already in this answer.
    MakeMissing(player);
    // "state" may occur several times in the query, and an event with any of these states is
    // wanted. Without it, all are.
    const auto [first, last] = request.query.equal_range("state");
    const List events;
    for (const Dictionary &row :
         database.Rows("SELECT * FROM userEvents WHERE player = ? ORDER BY entry, occurrence", {player})) {
        // Loading advances the stage, so the filter below compares the state as of now, not the
        // one that was stored.
        const auto held = HeldFrom(row);
        if (!held || !IsStillKnown(*held))
            continue;
        const bool isWanted = first == last || std::any_of(first, last, [&](const auto &state) {
                                  return state.second == held->event["state"].AsText();
                              });
        if (isWanted)
            events.Add(Write(*held, WantsDefinition(request)));
    }
    return Answer::OfJson(Dictionary{{"userEvents", events}});
}

// Given one player's event, returns those that the listed players have for the same occurrence of the live event.
Answer UserEvents::FetchOfPlayers(const Request &request) {
    const Dictionary events;
    // Matches rows by entry and occurrence, since each player's event has its own uuid. Listed
    // players without such an event are left out of the answer.
    for (const Value &player : request.JsonBody()["userIds"].AsList()) {
        const auto held = HeldFrom(
            database.Row("SELECT theirs.* FROM userEvents theirs JOIN userEvents mine USING(entry, occurrence) "
                         "WHERE mine.uuid = ? AND theirs.player = ?",
                         {request.arguments.at("uuid"), player}));
        if (held)
            events.Set(player.AsText(), Write(*held, false));
    }
    return Answer::OfJson(Dictionary{{"userEvents", events}});
}

Answer UserEvents::Read(const Request &request) {
    return Answer::OfJson(Dictionary{{"userEvent", Write(Find(request), WantsDefinition(request))}});
}

Answer UserEvents::Patch(const Request &request) {
    Held held = Find(request);
    const Dictionary sent = request.JsonBody();
    // Must come before anything is taken over, because the refusal sends the event as it is
    // stored.
    RefuseOutdated(held, request);
    // For an "Offline" event, the device decides on scores, rewards and times. For the others, it
    // can only propose, and the rules here decide.
    if (held.Category() == "Offline")
        TakeFromDevice(held, sent);
    else
        TakeFromPlayer(held, sent);
    // Taken before the awards, since rewards in the event's data replace those of the definition.
    if (sent.Has("data"))
        held.event.Set("data", sent["data"].AsDictionary());
    const Value updated = ValueAt(sent, "updatedAt");
    // This time also serves as the event's version, which RefuseOutdated compares with the one
    // that a device has confirmed.
    held.event.Set("updatedAt", updated.IsNull() ? Value(frame.Now().UnixMilliseconds()) : updated);
    if (held.Category() == "Solo")
        AwardProgress(held);
    // The stage is tested after the changes were taken, so the request that completes the event
    // also gets its place. A later one with better scores can still improve it.
    if (IsPlaceOpen(held) && StageOf(held.event) >= Stage::Completed)
        AwardFinalPosition(held);
    Save(held);
    // Remembers what was accepted from this device and which version it had confirmed then, so
    // that its next request isn't refused if this answer gets lost.
    if (const std::string client = request.Header("X-Client-Id"); !client.empty())
        database.Run("REPLACE INTO takenUserEvents VALUES(?, ?, ?, ?)",
                     {held.event["eventUUID"], client, Convert<int64_t>(Value(request.Header("X-Confirmed-At"))),
                      Write(held, false)});
    return Answer::OfJson(Dictionary{{"userEvent", Write(held, WantsDefinition(request))}});
}

// Refuses a change that is based on an old version of the event. Requests that name no client are
// not checked.
void UserEvents::RefuseOutdated(const Held &held, const Request &request) {
    const std::string client = request.Header("X-Client-Id");
    if (client.empty())
        return;
    const auto confirmedAt = Convert<int64_t>(Value(request.Header("X-Confirmed-At")));
    const auto changedAt = Data::Opt<int64_t>(held.event, "updatedAt", 0);
    // The event as it was after the last change that was accepted from this device. The device may not know this
    // version, as the answer can be lost or still on its way.
    const Dictionary taken =
        database
            .Cell("SELECT event FROM takenUserEvents WHERE uuid = ? AND client = ? AND confirmedAt <= ?",
                  {held.event["eventUUID"], client, confirmedAt})
            .AsDictionary();
    const int64_t takenAt = taken ? Data::Opt<int64_t>(taken, "updatedAt", 0) : 0;
    // Say a device confirmed version 100 and its change made it 200, but the answer was lost. It
    // sends again with 100: the stored 200 equals the version taken from it, so the request
    // passes. Had something else changed the event to 300, neither would match.
    if (changedAt == confirmedAt || changedAt == takenAt)
        return;
    const Dictionary conflict{{"userEvent", Write(held, true)}};
    // Tells the device which of its changes was accepted last, but only if that is newer than what
    // it has confirmed.
    if (takenAt > confirmedAt) {
        taken.Set("event", held.definition);
        conflict.Set("lastTaken", taken);
    }
    throw Refusal(Answer::OfJson(conflict, 409));
}

void UserEvents::TakeFromDevice(const Held &held, const Dictionary &sent) {
    for (const std::string_view key : {"scores", "rewards", "startedAt", "endsAt", "completedAt"})
        TakeMember(held.event, sent, key);
    // Upcoming and Ready are ignored, so a device can't put the event back to the time before it
    // was begun.
    if (const Value state = ValueAt(sent, "state"); !state.IsNull() && StageNamed(state.AsText()) > Stage::Ready)
        held.event.Set("state", state);
}

void UserEvents::TakeFromPlayer(Held &held, const Dictionary &sent) {
    const Stage before = StageOf(held.event);
    // Scores may come in after the end as long as the place is open, because a device may have
    // been without a connection. Otherwise they are fixed once the event is completed.
    if (before < Stage::Completed || IsPlaceOpen(held))
        TakeMember(held.event, sent, "scores");
    const Dictionary rewards = held.event["rewards"].AsDictionary();
    bool knowsAllAwards = true;
    for (const auto &[id, value] : rewards) {
        const Dictionary reward = value.AsDictionary(), theirs = TreeOrEmpty(TreeOrEmpty(sent, "rewards"), id);
        // In a competition, the device itself awards the rewards for progress, so its awards are taken over.
        if (held.Category() == "Pvp" && IsAwarded(theirs) &&
            Data::Opt<std::string>(TreeOrEmpty(RewardsDefinedFor(held.definition, held.event), id), "type", "") ==
                "Progress")
            Award(rewards, id, Convert<int64_t>(theirs["awardedAt"]));
        // A claim counts only for a reward that was awarded here, and only once, so a repeated
        // request doesn't change the time of the claim.
        if (IsAwarded(reward) && IsClaimed(theirs) && !IsClaimed(reward)) {
            reward.Set("claimed", true);
            reward.Set("claimedAt", frame.Now().UnixMilliseconds());
        }
        // Checked after the device's own awards were taken over, so these count as known to it.
        knowsAllAwards = knowsAllAwards && (!IsAwarded(reward) || IsAwarded(theirs));
    }

    const Value state = ValueAt(sent, "state");
    Stage wanted = state.IsNull() ? before : StageNamed(state.AsText());
    // The device can't close the event before it knows of all the prizes.
    if (wanted == Stage::Rewarded && (AwaitsPlace(held) || !knowsAllAwards))
        wanted = Stage::Completed;
    // The stage only moves forward, and not at all while the event is Upcoming, which ends by the
    // clock in Advance.
    if (wanted <= before || before < Stage::Ready)
        return;
    SetStage(held.event, wanted);
    const int64_t now = frame.Now().UnixMilliseconds();
    // Uses the time here and not the device's, as the rivals' progress is measured from it.
    if (before < Stage::InProgress)
        held.event.Set("startedAt", now);
    // Keeps the time that Advance has set if the event was completed by its end.
    if (wanted >= Stage::Completed && ValueAt(held.event, "completedAt").IsNull())
        held.event.Set("completedAt", now);
    // The group is formed when the player first moves the event on. The rivals get no scores,
    // which makes GroupOf calculate them. A group size of 10 means 9 rivals, as the player is one
    // of the group.
    if (held.Category() == "Pvp" && !held.rivals) {
        held.rivals = Dictionary();
        const int32_t size = Data::Opt<int32_t>(TreeOrEmpty(held.definition, "pvp"), "groupSize", 10);
        for (const std::string &rival : frame.Get<Rivals>().Draw(size_t(std::max(size, 1) - 1), held.player))
            held.rivals.Set(rival, Dictionary{{"data", nullptr}});
    }
}

// --- Requests of tools ---

Answer UserEvents::Delete(const Request &request) {
    // The returned uuids tell whether a row was there, so deleting an unknown event answers with
    // "success" as false.
    const List removed = database.Column("DELETE FROM userEvents WHERE uuid = ? AND player = ? RETURNING uuid",
                                         {request.arguments.at("uuid"), request.arguments.at("player")});
    return Answer::OfJson(Dictionary{{"success", !removed.IsEmpty()}});
}

// Accepts all that is sent, even an earlier state of the event.
Answer UserEvents::Put(const Request &request) {
    const Held held = Find(request);
    // Takes only members that the event already has. The two ids stay, since rows are found and
    // saved by them.
    for (const auto &[key, value] : Convert<Dictionary>(request.JsonBody()["userEvent"]))
        if (held.event.Has(key) && key != "eventId" && key != "eventUUID")
            held.event.Set(key, value);
    // Called only for its refusal: an unknown state must be turned down before it is stored, or
    // the event could no longer be loaded.
    StageOf(held.event);
    Save(held);
    return Answer::OfJson(Write(held, true));
}

Answer UserEvents::PatchGroupMember(const Request &request) {
    const Held held = FindGroup(request);
    const std::string &user = request.arguments.at("user");
    const Dictionary sent = request.JsonBody();
    if (user != held.player && !held.rivals.Has(user))
        throw Refusal(404, "There is no such player in the group");
    // For the player this is the event itself, and for a rival his stored entry, so what is set in
    // it is saved with `held`. Scores set for a rival replace the calculated ones for good.
    const Dictionary member = user == held.player ? held.event : held.rivals[user].AsDictionary();
    for (const std::string_view key : {"data", "scores"})
        TakeMember(member, sent, key);
    Save(held);
    return Answer::OfJson(GroupOf(held));
}

Answer UserEvents::AddGroupMember(const Request &request) {
    const Held held = FindGroup(request);
    const Dictionary member{{"data", nullptr}}, sent = request.JsonBody();
    for (const std::string_view key : {"data", "scores"})
        TakeMember(member, sent, key);
    const std::string wanted = Data::Opt<std::string>(sent, "userId", "");
    // Adding must not overwrite a member, so an id that is taken gets 409. Without an id, a new
    // one is made below.
    if (wanted == held.player || held.rivals.Has(wanted))
        throw Refusal(409, "There is such a player in the group already");
    held.rivals.Set(wanted.empty() ? "fake-" + frame.NewId() : wanted, member);
    Save(held);
    return Answer::OfJson(GroupOf(held));
}

BACKEND_SERVICE(UserEvents)

}
