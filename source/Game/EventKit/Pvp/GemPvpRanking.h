#pragma once

#include "GemSdk/GemUserEvent.h"

#include <optional>
#include <string>
#include <vector>

namespace Tarrowby {

class IGemModel;

// Ranks the player's group in a user event, for leaderboards. Keeps each member's previous standing, too, so that a
// screen that opens later can show what has changed.
class GemPvpRanking {
public:
    // What differs between the contests.
    struct Rules {
        // Whether to use the event's setting RankDownTies: it ranks the player after others with the same score.
        // Without it, he always ranks before them.
        bool mindsRankDownTies = false;
        // Whether Version() also grows when only other members have scored. It may then grow even if nothing is new.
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
        // The index in Members(). Don't use it in Member::previous: after a change of the member's score, it is 0
        // there.
        int32_t position = 0;
        int32_t score = 0;
    };
    struct Member {
        std::string playerId;
        bool isLocalPlayer = false;
        // The standing before the last change of the member's rank or score.
        Standing previous;
        Standing current;
    };

    explicit GemPvpRanking(const Rules &rules) : rules(rules) {}

    // Whether the contest is over, and the player has neither points nor a prize. Then he is told nothing of it, since
    // he may have been put into a group unasked.
    static bool IsMissed(const IGemModel &contest);
    // Ranks the group by the score "scoreId". Returns false if the event hasn't begun, so that there is no group to
    // rank, and after an error, which is logged.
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
