#pragma once

#include "StandIns/Backend/Accounts/People.h"

namespace StandIns {

// What the made-up players do in their teams. Nothing runs by itself: it is worked out whenever somebody looks, by the
// backend's clock.
class MadeUpMembers : public Service {
public:
    explicit MadeUpMembers(Frame &frame);

    // A person's entry in a club. Its last visit is the number of days since 1970.
    Dictionary EntryOf(const People::Person &person, bool leads, int64_t joinedAt);
    // Gives each made-up member of the club a last visit within the last days.
    void Visit(const Dictionary &club);
    // A team that a player has founded gains a member every two minutes, up to five, if it is open to all. True if
    // somebody has come now.
    bool Join(const Dictionary &club);

    // Returns the made-up player with this id, or null. Searches People::Players(), but not People::SignIns().
    const People::Person *Find(std::string_view player) const;
    // The made-up ones among the members, in the same order.
    std::vector<std::string> In(const std::vector<std::string> &members);

private:
    const People::Person *NextNewcomer(const Dictionary &club);
};

}
