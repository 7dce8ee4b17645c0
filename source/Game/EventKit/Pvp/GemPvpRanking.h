#pragma once

#include "GemSdk/GemUserEvent.h"

#include <optional>
#include <string>
#include <vector>

namespace Tarrowby {

class IGemModel;

// Ranks the player's group in a user event. It also remembers how each member has moved last, so that a screen that
// opens later can still show it. The components of the contests make their own rows from the members.
class GemPvpRanking {
public:
    // What differs between the contests.
    struct Rules {
        // Whether the event's RankDownTies counts, with which the player comes behind others with the same score.
        // Otherwise he always comes before them.
        bool mindsRankDownTies = false;
        // If true, the version also grows when others score, and at each ranking while the player's present rank
        // differs from the previous one.
        bool countsAllMoves = false;
        // Whether to log missing scores, which count as 0.
        bool tellsOfMissingScores = false;
        // Prefixes of the messages in the log.
        std::string_view groupName;
        std::string_view componentName;
    };
    struct Standing {
        // Counted from 1; 0 before the member is ranked.
        int32_t rank = 0;
        // Counted from 0.
        int32_t position = 0;
        int32_t score = 0;
    };
    struct Member {
        std::string playerId;
        bool isLocalPlayer = false;
        // The standing before the member's last move.
        Standing previous;
        Standing current;
    };

    explicit GemPvpRanking(const Rules &rules) : rules(rules) {}

    // Whether the contest is over, and the player has neither points nor a prize. Then he is told nothing of it, since
    // he may have been put into a group unasked.
    static bool IsMissed(const IGemModel &contest);
    // Ranks the group by the score "scoreId". False if there is no group to rank, since the event has not begun, or
    // after an error in the log.
    bool Generate(const Kelvane::GemSdk::GemUserEvent *event, const std::optional<std::string> &scoreId);
    void ResetVersion() { version = 0; }

    // Ordered by rank.
    const std::vector<Member> &Members() const { return members; }
    // Null before the first ranking.
    const Member *LocalMember() const;
    // Changes whenever there is something new to show about the player.
    int32_t Version() const { return version; }

private:
    void Enter(const std::vector<Member> &before, const std::string &playerId, bool isLocal, int32_t score);
    void Rank(bool isRankedDown);

    const Rules rules;
    std::vector<Member> members;
    int32_t version = 0;
};

}
