#include "Application/Tours/TourVocabulary.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Services.h"
#include "Game/Rewards/RewardSources.h"

namespace Tarrowby {

namespace {

void GrantReward(Tour &, const TourArguments &with) {
    Norvex::ServiceRef<Norvex::IRewardService>()->Apply(with.Text(1), with.Number(0), &RewardSources::Get().Reward);
}

const TourVocabulary rewardWords("Rewards",
                                 {{"grant NUMBER of NAME", "a reward key; timed ones count minutes", GrantReward}});

}

}
