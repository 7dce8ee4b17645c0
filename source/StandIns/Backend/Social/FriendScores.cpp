/*
 * Answers the operation "friends.scores" with the progress of those of the given accounts that are
 * friends of the caller. Read() turns each account id into a player, drops everyone who isn't in
 * the caller's list of friends, and passes the state through ProgressIn(), which picks the fields
 * that go out. People without a stored state get one made from their level, in the form that
 * ProgressIn() reads, so both take the same path.
 */
#include "StandIns/Backend/Social/FriendScores.h"

#include "Foundation/Numbers.h"
#include "StandIns/Backend/Accounts/Accounts.h"
#include "StandIns/Backend/Accounts/People.h"
#include "StandIns/Backend/Protocol/PlayerStates.h"
#include "StandIns/Backend/Protocol/Trees.h"
#include "StandIns/Backend/Social/SocialGraph.h"

namespace StandIns {

// The social id of a player of the account service is this text, followed by the player's id.
static const std::string PLAYER_ID_MARK = "pid";

// Gives an empty dictionary if the section can't be had, so that callers can loop over it without
// a check.
static Dictionary SectionOfState(const Value &tree, std::string_view key) {
    return Lenient<Dictionary>(Data::As(tree), key).value_or(Dictionary());
}

static Dictionary MadeUpState(const People::Person &person) {
    const Dictionary levels;
    // The unlocked level itself gets no score, so a person at level 1 has none at all.
    for (int32_t level = 1; level < person.level; ++level) {
        const int32_t chance = VersionOf(List{person.id, level});
        // A chance of 1234 gives 4000 + 534 * 10 = 9340. From 0 up, chances give scores from 4000
        // to 10990.
        levels.Add(ToText(level), Dictionary{{"score", 4000 + chance % 700 * 10}});
    }
    return {{"unlockedLevel", person.level}, {"levels", levels}};
}

// Returns the parts of a state that friends may see.
static Dictionary ProgressIn(const Dictionary &state, const List &questIds) {
    const Dictionary scores, quests;
    // The game drops the records of finished islands, but keeps their scores here.
    for (const auto &[level, score] : SectionOfState(state, "levelScores")) {
        if (score.IsNumber())
            scores.Set(level, score);
    }
    // Comes second so that the score in a level's record replaces the one kept in "levelScores".
    for (const auto &[level, record] : SectionOfState(state, "levels")) {
        const Value score = record.IsDictionary() ? ValueAt(record.AsDictionary(), "score") : Value();
        if (score.IsNumber())
            scores.Set(level, score);
    }
    const Dictionary questRecords = SectionOfState(state, "quests");
    for (const Value &id : questIds ? questIds : List()) {
        const Dictionary data = SectionOfState(ValueAt(questRecords, id.AsText()), "data");
        // Passes on nothing but the scores of a quest, and only for quests that the caller named.
        if (data.Has("scores"))
            quests.Set(id.AsText(), Dictionary{{"data", Dictionary{{"scores", data["scores"]}}}});
    }
    return {{"unlockedLevel", ValueAt(state, "unlockedLevel")},
            {"currentAirship", ValueAt(state, "currentAirship")},
            {"scores", scores},
            {"quests", quests}};
}

FriendScores::FriendScores(Frame &frame) : Service(frame) {
    frame.Get<Gateway>().OnOperation("friends.scores", std::bind_front(&FriendScores::Read, this));
}

Dictionary FriendScores::Read(const Call &call) {
    const List ids = call.parameters["ids"].AsList();
    if (ids.Count() > MostIds)
        throw OperationRefusal(413, "These are too many ids");
    const std::string socialId = frame.Get<PlayerStates>().SocialIdOf(call.player);
    if (!socialId.starts_with(PLAYER_ID_MARK))
        throw OperationRefusal(403, "The caller is not signed in");

    // Cuts off the mark: "pid42" becomes "42".
    const std::vector<std::string> friends = FriendsOf(socialId.substr(PLAYER_ID_MARK.size()));
    const Dictionary answer;
    for (const Value &id : ids) {
        const std::string player = PlayerOfAccount(id.AsText());
        // Strangers are left out without an error. The answer uses the account ids of the call as
        // keys, not the players' ids.
        if (std::ranges::count(friends, player) == 0)
            continue;
        if (const Dictionary state = StateOf(player))
            answer.Set(id.AsText(), ProgressIn(state, ValueAt(call.parameters, "quests").AsList()));
    }
    return answer;
}

// Joins the friends from the social graph with those of the sign-in people whose account is linked
// to the player. Somebody may be in the list twice, which doesn't matter to Read(), as it only
// looks for presence.
std::vector<std::string> FriendScores::FriendsOf(const std::string &player) {
    std::vector<std::string> friends = frame.Get<SocialGraph>().FriendsOf(player);
    const std::vector<std::string> accounts = frame.Get<Accounts>().IdsOf(player, "facebook");
    for (const People::Person &person : frame.Get<People>().SignIns()) {
        if (std::ranges::count(accounts, person.account) > 0)
            friends.insert(friends.end(), person.friends.begin(), person.friends.end());
    }
    return friends;
}

std::string FriendScores::PlayerOfAccount(std::string_view account) {
    const std::vector<People::Person> &madeUp = frame.Get<People>().Players();
    const auto person = std::ranges::find(madeUp, account, &People::Person::account);
    // Made-up players come first; only an account that none of them has is looked up among the
    // real ones.
    return person != madeUp.end() ? person->id : frame.Get<Accounts>().PlayerOf("facebook", account);
}

// A stored state goes before a made-up one. The result is null for a player who has neither, and
// Read() then leaves him out.
Dictionary FriendScores::StateOf(const std::string &player) {
    if (const Dictionary state = frame.Get<PlayerStates>().TreeOfAccount(player))
        return state;
    const People::Person *person = frame.Get<People>().Find(player);
    return person ? MadeUpState(*person) : nullptr;
}

BACKEND_SERVICE(FriendScores)

}
