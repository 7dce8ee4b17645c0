/*
 * Puts the player into a team through the clubs service, then waits until the leagues service
 * reports the same team ID, since the step relies on both agreeing.
 */
#include "Application/Tours/Tour.h"
#include "Engine/Services/Services.h"
#include "Game/Leagues/LeaguesServiceWrapper.h"
#include "Game/Teams/ClubsServiceWrapper.h"

namespace Tarrowby {

namespace {

void JoinTeam(Tour &tour, const TourArguments &with) {
    const auto isIn = [&] { return Norvex::ServiceRef<LeaguesServiceWrapper>()->TeamId() == with.Text(0); };
    Norvex::ServiceRef<ClubsServiceWrapper>()->Join(with.Text(0));
    tour.WaitUntil([&] { return Unless(isIn(), "The player is not in that team"); });
}

const TourVocabulary
    teamWords("Teams", {{"join the team ID", "one of people.json, as if through the teams screen", JoinTeam}}, {});

}

}
