#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// The clubs service: the teams, and who is in which. At first there are the made-up teams of People.
//
// A club is kept as the resource that is sent: "id", "meta" and "attributes". ClubPatch.h has the rules of changing it.
class Clubs : public Service {
public:
    static constexpr int32_t Capacity = 50;

    explicit Clubs(Frame &frame);

    // The id of the player's team; empty without one.
    std::string TeamOf(std::string_view player);
    // In the order of their joining; empty for an unknown team.
    std::vector<std::string> MembersOf(std::string_view team);
    // The same as TeamOf, but whoever has none is refused.
    std::string RequiredTeamOf(std::string_view player);

    // Makes the player's changes to a club, and returns the changed club. Refuses changes that break a rule.
    Dictionary Patch(const std::string &player, std::string_view team, const List &operations,
                     const std::optional<std::string> &ifMatch = std::nullopt);

private:
    Answer Create(const std::string &player, const Request &request);
    Answer GetUser(const std::string &player, const Request &request);
    Answer GetInfo(const Request &request);
    Answer Search(const Request &request);
    Answer Patch(const std::string &player, std::string_view team, const Request &request);
    Answer AnswerWith(const Dictionary &club, int status = 200) const;

    bool Knows(std::string_view player);
    // Null if there is no such club.
    Dictionary Find(std::string_view id);
    Dictionary Required(std::string_view id);
    std::vector<Dictionary> All();
    // Refuses a name that is taken, and a member of another club. A club without members ends.
    void Store(const Dictionary &club);
    // Calls Store() with a new entity tag for the club.
    void StoreChanged(const Dictionary &club);
    Dictionary AsOfNow(const Dictionary &club);
    void LetOthersJoin(std::string_view team);
    // Called at the first request, so that no launch waits for it.
    void FoundSeededTeams();
};

}
