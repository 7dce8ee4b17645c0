/*
 * Lets a tour grant rewards and open the popup that shows them. Both ways of granting go through
 * the reward service with RewardSources' Reward as the source, and the popup is asked for with
 * that same source. The popup's data is optional: without a VALUE a null pointer is passed on.
 */
#include "Application/Tours/TourVocabulary.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/RewardSetData.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Game/Rewards/RewardSources.h"

namespace Tarrowby {

namespace {

void GrantReward(Tour &, const TourArguments &with) {
    // The phrase has the number before the name, so argument 0 is the amount and argument 1 the
    // key, while Apply takes the key first.
    Norvex::ServiceRef<Norvex::IRewardService>()->Apply(with.Text(1), with.Number(0), &RewardSources::Get().Reward);
}

void GrantRewardWith(Tour &, const TourArguments &with) {
    const Norvex::RewardModel reward(with.Text(1), with.Number(0), with.Json(2).AsDictionary());
    Norvex::ServiceRef<Norvex::IRewardService>()->Apply(reward, &RewardSources::Get().Reward);
}

void ShowRewards(std::shared_ptr<Norvex::RewardSetData> data) {
    Norvex::RewardShowOptions options;
    options.rewardSetData = std::move(data);
    Norvex::ServiceRef<Norvex::IRewardFlowManager>()->ShowPopup({&RewardSources::Get().Reward}, options);
}

void ShowRewardsWith(Tour &, const TourArguments &with) {
    const auto data = std::make_shared<Norvex::RewardSetData>();
    // Fields are set by their names. The first unknown one throws, so no popup opens with half of
    // its data.
    for (const auto &[field, value] : with.Json(0).AsDictionary()) {
        if (!Instance::Of(*data).Set(field, value))
            throw TourFailure(Format("A set of rewards has no field {0}", field));
    }
    ShowRewards(data);
}

const TourVocabulary rewardWords("Rewards",
                                 {{"grant NUMBER of NAME", "a reward key; timed ones count minutes", GrantReward},
                                  {"grant NUMBER of NAME with VALUE", "the reward's data", GrantRewardWith},
                                  {"show the rewards", "that were granted so",
                                   [](Tour &, const TourArguments &) { ShowRewards(nullptr); }},
                                  {"show the rewards with VALUE", "the fields of a RewardSetData", ShowRewardsWith}});

}

}
