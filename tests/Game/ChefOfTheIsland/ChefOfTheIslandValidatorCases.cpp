/*
 * Pairs the condition StartingEpisode=1 with StartingEpisode=2 for one validator, and binds a fake
 * manager in the service container before the case is used.
 */
#include "Game/ValidatorCases.h"

#include "Engine/Services/Services.h"
#include "Game/ChefOfTheIsland/IChefOfTheIslandManager.h"

namespace Tarrowby {
namespace {

struct FakeChefs : IChefOfTheIslandManager {
    FACT(int32_t, StartingEpisode)
    QUESTION(CanShowReachedFirst)
    QUESTION(CanShowPassedAFriend)
};

const ValidatorCases
    cases([] { Norvex::Services::Container().BindInstance<IChefOfTheIslandManager>(std::make_shared<FakeChefs>()); },
          {{"ChefOfTheIslandValidator", "StartingEpisode=1", "StartingEpisode=2", false}});

}
}
