#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// The made-up players of the seed, so that nobody is alone. Each service makes its own records of them.
class People : public Service {
public:
    struct Person {
        // The player's. One who is offered for signing in and has never played has none.
        std::string id;
        std::string name;
        // With every provider of sign-ins.
        std::string account;
        // The highest that is unlocked.
        int32_t level = 1;
        // Empty without one.
        std::string team;
        // The ids of made-up players. Only those who are offered for signing in have any.
        std::vector<std::string> friends;
    };
    struct Team {
        std::string id;
        std::string name;
        std::string icon;
        std::string description;
    };

    explicit People(Frame &frame);

    // From the tree of people.json, which the phone reads too. The key is "players", "signIns" or "newcomers".
    static std::vector<Person> PersonsIn(const Value &seed, std::string_view key);

    const std::vector<Person> &Players() const { return players; }
    const std::vector<Person> &SignIns() const { return signIns; }
    const std::vector<Team> &Teams() const { return teams; }
    // Among both kinds, or none.
    const Person *Find(std::string_view playerId) const;
    // The same by a social id, which is "pid" and the player's.
    const Person *FindBySocialId(std::string_view socialId) const;

private:
    std::vector<Person> players;
    std::vector<Person> signIns;
    std::vector<Team> teams;
};

}
