#pragma once

#include "GemSdk/GemUserEvent.h"

#include <optional>
#include <string>
#include <vector>

namespace Tarrowby {

class IGemModel;

// Ranks the player's group in a user event, and remembers how each of its members has moved last: a screen that opens
// later can still show it. The components of the contests make their own rows of it.
class GemPvpRanking {
public:
    // In what the contests differ.
    struct Rules {
        // Where the event says so, the player comes behind those with the same score. Else he always comes before.
        bool mindsRankDownTies = false;
        // The version also rises with the scores of others, and as long as the player's own last move is shown.
        bool countsAllMoves = false;
        // In the log. They count as 0.
        bool tellsOfMissingScores = false;
        // Before the messages in the log.
        std::string_view groupName;
        std::string_view componentName;
    };
    struct Standing {
        // From 1; 0 before he is ranked.
        int32_t rank = 0;
        // From 0.
        int32_t position = 0;
        int32_t score = 0;
    };
    struct Member {
        std::string playerId;
        bool isLocalPlayer = false;
        // Before his last move.
        Standing previous;
        Standing current;
    };

    explicit GemPvpRanking(const Rules &rules) : rules(rules) {}

    // It is over, and the player, who may have been put into a group unasked, has neither points nor a prize: he is
    // told nothing of it.
    static bool IsMissed(const IGemModel &contest);
    // By the score of this id, none where the event doesn't say. False where there is no group to rank: the event may
    // not have begun yet, and what is wrong is logged.
    bool Generate(const Kelvane::GemSdk::GemUserEvent *event, const std::optional<std::string> &scoreId);
    void ResetVersion() { version = 0; }

    // The first comes first.
    const std::vector<Member> &Members() const { return members; }
    // Or none.
    const Member *LocalMember() const;
    // Another one whenever there is something new to show about the player.
    int32_t Version() const { return version; }

private:
    void Enter(const std::vector<Member> &before, const std::string &playerId, bool isLocal, int32_t score);
    void Rank(bool isRankedDown);

    const Rules rules;
    std::vector<Member> members;
    int32_t version = 0;
};

}
