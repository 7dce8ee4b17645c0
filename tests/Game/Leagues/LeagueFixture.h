/*
 * Puts a signed-in player into a team with a running league season, so that a test can start by
 * adding points. The constructor changes the backend's configuration first and signs in
 * afterwards, so the player starts with those values. Helpers that talk to the backend step frames
 * until the result has arrived, which lets tests read it right away.
 */
#pragma once

#include "Game/Accounts/DeviceFixture.h"

#include "Game/Events/GameControllerEvents.h"
#include "Game/Leagues/LeaguesServiceWrapper.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Records/Teams.h"
#include "Game/Teams/ClubsServiceWrapper.h"

#include "Foundation/Json.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"

namespace Tarrowby {

// A player in a team, with the leagues on.
class LeagueTest : public DeviceTest {
protected:
    LeagueTest() {
        // The tiers cover different cases: 2 has a value that is no number, 1 and 7 have ordinary
        // ones, and 8 has values at or near no effect.
        backend.Steer<StandIns::LiveConfiguration>()->Change("leagues", Json::Parse(R"({"enabled": true,
            "tierRewards": {"0": [{"key": "Coins", "quantity": 25}], "1": [{"key": "Coins", "quantity": 1000}]},
            "tierModifiers": {"2": {"maxHearts": {"value": "many"}}, "1": {"heartsCooldown": {"value": 0.75},
                "maxHearts": {"value": 2}, "timedRewardBoosters": {"value": 1.5}},
                "7": {"heartsCooldown": {"value": 0.8}, "timedRewardBoosters": {"value": 1.15}, "maxHearts": {"value": 2}},
                "8": {"heartsCooldown": {"value": 1.00005}, "timedRewardBoosters": {"value": 0.755},
                    "maxHearts": {"value": 0}}}})"));
        PlayInTeam("phone");
    }

    // May be called again for the same or another device. It joins a team only if the league is
    // not active yet, so a returning player stays where they were.
    void PlayInTeam(std::string_view device) {
        PlayOn(device);
        Norvex::ServiceRef<ClubsServiceWrapper>()->ErrorGetUserTooEarly = false;
        if (!League().IsActive())
            Join("team-02");
        EnterMap();
        StepUntil([] { return League().CurrentActiveSeason(); });
    }

    static LeaguesServiceWrapper &League() { return *Norvex::ServiceRef<LeaguesServiceWrapper>(); }
    static int32_t Coins() { return Player().GetComponent<Inventory>()->GetCurrency("Coins")->Quantity(); }

    // Leaves the old team and waits until the league is inactive before joining, so that the old
    // membership cannot be mistaken for the new one.
    void Join(const std::string &team) {
        const Norvex::ServiceRef<ClubsServiceWrapper> clubs;
        if (!League().TeamId().empty()) {
            clubs->Leave();
            StepUntil([] { return !League().IsActive(); });
        }
        clubs->Join(team);
        StepUntil([&] { return League().TeamId() == team; });
    }
    static void EnterMap() {
        EnterGameControllerState entry;
        entry.StateName = "Map Entry";
        Norvex::Services::Event()->Dispatch(entry);
    }
    // Adds points to the player's score. Returns whether the service accepted them.
    bool Add(int32_t points) {
        const auto update = League().UpdateScore(points);
        StepUntil([&] { return update->IsDone(); });
        return !update->Exception();
    }
    // Needs at least one score sent for team-02, as it takes the last request. Scores sent for
    // other teams are not seen here.
    Value LastScoreSent() {
        return backend.Bodies("/teams/team-02/score")
            .back()["data"]
            .AsDictionary()["attributes"]
            .AsDictionary()["score"];
    }
    size_t Fetches() { return std::ranges::count(backend.Requests("/leagues/"), "POST", &StandIns::Request::method); }
};

}
