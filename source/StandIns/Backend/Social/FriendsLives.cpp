/*
 * Works out, when Act is called for a player, what his made-up friends have done since the last
 * call, and writes it to the inboxes through PlayerInboxes. Nothing here waits or runs on its own:
 * requests fall due by their age in playerMessages, and the daily pair of messages by the time
 * kept in friendsDays. A player without made-up friends leaves Act before either is looked at.
 */
#include "StandIns/Backend/Social/FriendsLives.h"

#include "Foundation/Conversion.h"
#include "StandIns/Backend/Accounts/People.h"
#include "StandIns/Backend/Social/PlayerInboxes.h"
#include "StandIns/Backend/Social/SocialGraph.h"

namespace StandIns {

static constexpr int64_t ANSWER_MILLISECONDS = 60 * 1000;
static constexpr int64_t FIRST_DEEDS_MILLISECONDS = 120 * 1000;
static constexpr int64_t DAY_MILLISECONDS = 86400 * 1000;

// Deliver refuses a message whose data isn't a dictionary, so an empty one goes along.
static Dictionary MessageAboutLives(std::string_view type) {
    return {{"dataType", type}, {"ttl", int64_t(30) * 86400}, {"data", Dictionary()}};
}

FriendsLives::FriendsLives(Frame &frame) : Service(frame) {
    database.Define("CREATE TABLE IF NOT EXISTS friendsDays(player TEXT PRIMARY KEY, days INTEGER, next INTEGER)");
}

void FriendsLives::Act(std::string_view player) {
    const std::vector<std::string> friends = MadeUpFriendsOf(player);
    if (friends.empty())
        return;
    AnswerRequests(player, friends);
    DoTheDaysDeeds(player, friends);
}

std::vector<std::string> FriendsLives::MadeUpFriendsOf(std::string_view player) {
    std::vector<std::string> friends = frame.Get<SocialGraph>().FriendsOf(player);
    const std::vector<People::Person> &madeUp = frame.Get<People>().Players();
    std::erase_if(friends, [&](const std::string &id) {
        return std::ranges::find(madeUp, id, &People::Person::id) == madeUp.end();
    });
    return friends;
}

void FriendsLives::AnswerRequests(std::string_view player, const std::vector<std::string> &friends) {
    PlayerInboxes &inboxes = frame.Get<PlayerInboxes>();
    for (const Dictionary &request :
         database.Rows("SELECT id, recipient FROM playerMessages WHERE sender = ? AND dataType = 'request_life_v3'"
                       " AND createdAt <= ? ORDER BY rowid",
                       {player, frame.Now().UnixMilliseconds() - ANSWER_MILLISECONDS})) {
        const std::string asked(request["recipient"].AsText());
        // Requests to other recipients stay in their inboxes.
        if (std::ranges::find(friends, asked) == friends.end())
            continue;
        // The request goes first, or the next call would find and answer it again.
        inboxes.Remove(asked, request["id"].AsText());
        inboxes.Deliver(asked, player, MessageAboutLives("send_life_v3"));
    }
}

void FriendsLives::DoTheDaysDeeds(std::string_view player, const std::vector<std::string> &friends) {
    const int64_t now = frame.Now().UnixMilliseconds();
    const Dictionary known = database.Row("SELECT days, next FROM friendsDays WHERE player = ?", {player});
    if (!known) {
        // The first call only sets the time of the first deeds.
        database.Run("INSERT INTO friendsDays VALUES(?, 0, ?)", {player, now + FIRST_DEEDS_MILLISECONDS});
        return;
    }
    const auto days = Convert<int64_t>(known["days"]), next = Convert<int64_t>(known["next"]);
    if (now < next)
        return;
    PlayerInboxes &inboxes = frame.Get<PlayerInboxes>();
    // The friends take turns. With three friends and days at 4, friend 1 sends and friend 2 asks;
    // a lone friend does both. Act has made sure that the list isn't empty, which the remainder
    // needs.
    inboxes.Deliver(friends[days % friends.size()], player, MessageAboutLives("send_life_v3"));
    inboxes.Deliver(friends[(days + 1) % friends.size()], player, MessageAboutLives("request_life_v3"));
    // Days on which the player didn't ask for his messages are skipped, not made up for.
    const int64_t daysPassed = (now - next) / DAY_MILLISECONDS + 1;
    // Somebody who comes 2.5 days after next has daysPassed = 3, so the new next lies half a day
    // ahead, at its usual time of day. The days column grows by one all the same, since it counts
    // turns.
    database.Run("UPDATE friendsDays SET days = ?, next = ? WHERE player = ?",
                 {days + 1, next + daysPassed * DAY_MILLISECONDS, player});
}

BACKEND_SERVICE(FriendsLives)

}
