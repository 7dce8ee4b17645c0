#pragma once

#include <cstdint>

namespace Tarrowby {

// What testers can force in the leagues; all of that is off in a normal run. Also the example teams that the standings
// show while a guide explains the leagues to the player.
struct LeaguesSwitches {
    static LeaguesSwitches &Get();

    int32_t MAX_TIER = 11;

    // Further teams in the standings.
    bool ENABLE_TEST_TEAMS = false;
    int32_t MAX_TEST_TEAMS = 20;
    int32_t NUMBER_TEST_TEAMS = 19;
    int32_t BASE_SCORE_TEST_PLAYERS = 0;
    int32_t SCORE_SPREAD_TEST_TEAMS = 5;

    // Pretends that a new season has come, until one is started.
    bool ENABLE_FAKE_NEW_SEASON = false;
    // When the season changes, FAKE_TIER_AMT replaces the tier from the service.
    bool ENABLE_FAKE_TIER = false;
    int32_t FAKE_TIER_AMT = 0;
    bool ENABLE_FAKE_PROMOTE = false;
    bool ENABLE_FAKE_DEMOTE = false;
    bool ENABLE_FAKE_MAINTAIN = false;

    // The standings show example teams in place of the real ones, for the guide.
    bool ENABLE_FTUE_TEAMS = false;
    int32_t NUMBER_FTUE_TEAMS = 6;
    // The lowest score of the guide's example teams, and the step from each score to the next. Both resemble a real
    // league.
    int32_t BASE_SCORE_FTUE_PLAYERS = 40;
    int32_t SCORE_SPREAD_FTUE_TEAMS = 10;
};

}
