#pragma once

#include "StandIns/Backend/LiveEvents/Calendar.h"
#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// Runs the Calendar's competitions, by answering the client's "pvp." operations. Each player races against made-up
// rivals. The client reports the scores; points from before the player joined usually don't count.
class Competitions : public Service {
public:
    explicit Competitions(Frame &frame);

private:
    // A player's part in one occurrence of a competition.
    struct Race {
        const Calendar::Entry *entry;
        Calendar::Occurrence occurrence;
        std::string event;
        std::string user;
        Dictionary definition;
        // Null before the player has joined.
        Dictionary record;
    };

    Dictionary GetEvents(const Call &call);
    Dictionary GetGroup(const Call &call);
    Dictionary UpdateScore(const Call &call);
    Dictionary ClaimReward(const Call &call);
    Dictionary AcknowledgeReward(const Call &call);

    // The caller's social id, or else the client id.
    std::string UserFor(const Call &call);
    // Null for a user who has not joined.
    Dictionary RecordOf(const std::string &event, const std::string &user);
    Dictionary StateOf(const std::string &player);
    // 0 if nothing is known of the player.
    int32_t LevelOf(const std::string &player);
    bool MayWaitForPrize(const Dictionary &record);
    Race Find(const Call &call);
    Race FindJoined(const Call &call);
    void Join(Race &race, const Call &call);
    void Save(const Race &race);
    void TakeScore(const Race &race, const Call &call);
    Dictionary GroupAnswer(const Race &race);
    Dictionary GroupOf(const Race &race);
    Dictionary FinalRewardOf(const Race &race);
    Dictionary ConfigurationOf(const Calendar::Entry &entry, const Calendar::Occurrence &occurrence);
    Dictionary DisplayOf(const std::string &id);
};

}
