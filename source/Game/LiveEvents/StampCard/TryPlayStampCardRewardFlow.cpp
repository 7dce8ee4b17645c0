#include "Game/Flow/IGameController.h"
#include "Game/Flow/StateActions.h"
#include "Game/LiveEvents/StampCard/StampCardEventGemModel.h"
#include "Game/Map/IMapPages.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/RewardSetData.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

// A step of the game's flow on the way to the map. Pays and shows the grand prize of a full stamp card, and ends the
// card. Then sets the flow's trigger "Completed".
class TryPlayStampCardRewardFlow final : public AbstractStateAction {
public:
    static void Describe(TypeDescription<TryPlayStampCardRewardFlow> type) {
        type.Base<AbstractStateAction>().Fields<&TryPlayStampCardRewardFlow::rewardSetData>();
    }

private:
    void PerformAction(Animator &animator) override {
        animator.ResetTrigger(GameControllerState::COMPLETED);
        const Action complete = AnswerWith(animator, GameControllerState::COMPLETED);
        StampCardEventGemModel *const card = StampCardEventGemModel::InProgress();
        if (!card || !card->HasGrandPriceRewardFlow() || IMapPages::IsOnOtherPage())
            return complete();
        card->ClaimReward(card->StampSpotCount(), {}, {card, [card] { OnClaimFailed(*card); }});
        // If the grand prize is still unclaimed, the claim has failed. The next return to the map tries again.
        if (card->HasGrandPriceRewardFlow())
            return complete();
        if (const ServiceRef<IRewardFlowManager> rewards; rewards)
            rewards->ShowPopup({card->RewardSource()}, {.rewardSetData = rewardSetData, .onComplete = complete});
        else
            complete();
        card->CheckIfEndCurrentStampCardGame();
    }

    static void OnClaimFailed(const StampCardEventGemModel &card) {
        const auto &event = *card.GemUserEvent();
        Services::GetLogger<TryPlayStampCardRewardFlow>().Warn(
            "TryPlayStampCardRewardFlow OnClaimFailed, claiming rewards failed for event {0} {1} {2}", event.Id,
            event.Uuid, NameOf(event.State));
    }

    std::shared_ptr<RewardSetData> rewardSetData;
};
DESCRIBED_TYPE(TryPlayStampCardRewardFlow, "Tarrowby.TryPlayStampCardRewardFlow")

}
