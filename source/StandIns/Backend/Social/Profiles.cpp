/*
 * Serves the profiles that players see of each other. ProfileOf tells three cases apart: a row
 * with a profile, a row with NULL for a deleted one, and no row, for which SeededProfile makes one
 * up if the player is a made-up person or a newcomer. Profiles are put together by ProfileFrom
 * both before they are stored and when they are made up, so they have the same members wherever
 * they come from.
 */
#include "StandIns/Backend/Social/Profiles.h"

#include "StandIns/Backend/Accounts/Accounts.h"
#include "StandIns/Backend/Accounts/People.h"
#include "StandIns/Backend/Protocol/Trees.h"
#include "StandIns/Backend/Social/Newcomers.h"
#include "StandIns/Backend/Social/Pictures.h"
#include "StandIns/Backend/Social/SocialGraph.h"
#include "StandIns/Backend/Social/SocialRequests.h"

#include "Foundation/Conversion.h"

namespace StandIns {

namespace {

// Makes a profile whose members all have the right types, so that one player's profile can't spoil a list for all who
// read it.
Dictionary ProfileFrom(std::string_view player, const Dictionary &given) {
    // A member that is null is treated like one that is absent.
    const auto member = [&](std::string_view key, const Value &usual) {
        const Value value = ValueAt(given, key);
        return value.IsNull() ? usual : value;
    };
    // The id is the player's own, whatever id was given. Members that aren't named here are
    // dropped.
    const Dictionary profile{{"id", player}};
    for (const std::string_view key :
         {"displayName", "nickName", "realName", "avatar", "picture", "frameId", "clubId"}) {
        const Value text = member(key, "");
        profile.Set(key, text.AsText());
    }
    profile.Set("level", Convert<int32_t>(member("level", 1)));
    profile.Set("installDate", Convert<int64_t>(member("installDate", 0)));
    profile.Set("numFriends", Convert<int32_t>(member("numFriends", 0)));
    profile.Set("winStreak", Convert<int32_t>(member("winStreak", 0)));
    // What is inside the dictionary is left as it was given.
    profile.Set("data", member("data", Dictionary()).AsDictionary());
    return profile;
}

}

Profiles::Profiles(Frame &frame) : Service(frame) {
    database.Define("CREATE TABLE IF NOT EXISTS profiles(player TEXT PRIMARY KEY, profile JSON)");
    // Registers a handler that gets the caller's id as its first argument, so no handler has to
    // find it out itself. It goes through this->frame because the constructor's parameter of the
    // same name isn't captured.
    const auto on = [&](std::string_view method, const std::string &path, auto handler) {
        frame.OnPath(method, "/playerprofile/v1/" + path, [this, handler](const Request &request) {
            return (this->*handler)(this->frame.Get<Accounts>().Caller(request), request);
        });
    };
    on("GET", "me", &Profiles::ReadOwn);
    on("DELETE", "me", &Profiles::Delete);
    on("POST", "update", &Profiles::Update);
    on("GET", "profile/{id}", &Profiles::ReadOne);
    on("POST", "profiles", &Profiles::ReadMany);
}

Dictionary Profiles::ProfileOf(std::string_view player) {
    const Dictionary row = database.Row("SELECT profile FROM profiles WHERE player = ?", {player});
    if (!row)
        return SeededProfile(player);
    // For a deleted profile the result is null, as for an unknown player, and SeededProfile isn't
    // asked.
    return row["profile"].IsNull() ? Dictionary(nullptr) : row["profile"].AsDictionary();
}

Dictionary Profiles::SeededProfile(std::string_view player) {
    std::optional<People::Person> person = frame.Get<Newcomers>().Find(player);
    // If both know the id, the person from People wins over the newcomer.
    if (const People::Person *madeUp = frame.Get<People>().Find(player))
        person = *madeUp;
    if (!person)
        return nullptr;
    // The day of the installation fits somebody who has won a level a day.
    const DateTime installed = frame.FirstStart() - TimeSpan::FromDays(person->level);
    // Somebody at level 30 was installed 30 days before the first start and has a winStreak of 30
    // % 7 = 2. A name without a space becomes the realName as a whole, since substr then runs to
    // the end.
    return ProfileFrom(player, {{"displayName", person->name},
                                {"realName", person->name.substr(0, person->name.find(' '))},
                                {"picture", Pictures::AddressOf(frame.Address(), person->account)},
                                {"level", person->level},
                                {"installDate", installed.UnixSeconds()},
                                {"numFriends", int32_t(frame.Get<SocialGraph>().FriendsOf(player).size())},
                                {"clubId", person->team},
                                {"winStreak", person->level % 7}});
}

Answer Profiles::ReadOwn(const std::string &caller, const Request &) {
    const Dictionary profile = ProfileOf(caller);
    // A caller without a profile gets the usual values, such as level 1, instead of a 404. They
    // aren't stored.
    return Answer::OfJson(profile ? profile : ProfileFrom(caller, Dictionary()));
}

Answer Profiles::Update(const std::string &caller, const Request &request) {
    const Dictionary profile = ProfileFrom(caller, BoundedBody(request));
    // Replaces the whole profile: a body with nothing but a level resets the avatar to "" and the
    // winStreak to 0. It also brings back a deleted profile.
    database.Run("REPLACE INTO profiles VALUES(?, ?)", {caller, profile});
    return Answer::OfJson(profile);
}

// Leaves a row without a profile. Without a row, ProfileOf would return the SeededProfile.
Answer Profiles::Delete(const std::string &caller, const Request &) {
    // Has to be asked before the row is replaced, after which ProfileOf finds nothing. A second
    // deletion thus answers false.
    const bool wasThere = bool(ProfileOf(caller));
    database.Run("REPLACE INTO profiles VALUES(?, NULL)", {caller});
    return Answer::OfJson(wasThere);
}

Answer Profiles::ReadOne(const std::string &, const Request &request) {
    const Dictionary profile = ProfileOf(request.arguments.at("id"));
    if (!profile)
        throw SocialRefusal(404, "That player has no profile");
    return Answer::OfJson(profile);
}

Answer Profiles::ReadMany(const std::string &, const Request &request) {
    // Players without a profile are left out, so the list can be shorter than the ids, and readers
    // must go by each profile's id and not by its position.
    List players;
    for (const std::string &id : IdsInBody(request))
        if (const Dictionary profile = ProfileOf(id))
            players.Add(profile);
    return Answer::OfJson(Dictionary{{"players", players}});
}

BACKEND_SERVICE(Profiles)

}
