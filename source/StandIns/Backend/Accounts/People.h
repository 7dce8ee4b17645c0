#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// The made-up players that the backend starts with, so that nobody is alone. Each service makes its own records of
// them.
class People : public Service {
public:
    struct Person {
        // The player's id. Empty for somebody who has never played.
        std::string id;
        std::string name;
        // The id of the person's account, which is the same at every provider of sign-ins.
        std::string account;
        // The highest unlocked level.
        int32_t level = 1;
        // Empty without one.
        std::string team;
        // The player ids of this person's friends. Only people who are offered for signing in have any.
        std::vector<std::string> friends;
    };
    struct Team {
        std::string id;
        std::string name;
        std::string icon;
        std::string description;
    };

    // The content of people.json, with each id only once.
    struct File {
        explicit File(Seed &seed);
        // Reads content/backend/people.json for the stand-in phone. Works without the built-in backend, too.
        static File OnPhone();

        std::vector<Person> players;
        std::vector<Person> signIns;
        std::vector<Person> newcomers;
        std::vector<Team> teams;
    };

    explicit People(Frame &frame) : Service(frame), file(frame.Seed()) {}

    const std::vector<Person> &Players() const { return file.players; }
    const std::vector<Person> &SignIns() const { return file.signIns; }
    const std::vector<Person> &Newcomers() const { return file.newcomers; }
    const std::vector<Team> &Teams() const { return file.teams; }
    // Returns the person in Players() or SignIns() with this id, or null.
    const Person *Find(std::string_view playerId) const;
    // Like Find, but by a social id, which is "pid" and the player's id.
    const Person *FindBySocialId(std::string_view socialId) const;

private:
    const File file;
};

}
