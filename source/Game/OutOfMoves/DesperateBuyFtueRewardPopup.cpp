/*
 * Shows the gift and pays it on closing. Setup takes a copy of the reward from the model and
 * returns false if there is none; Close hands that copy to Grant. The copy matters because paying
 * raises the count of gifts, after which Reward may name another one.
 */
#include "Game/OutOfMoves/DesperateBuyFtueRewardPopup.h"

#include "Game/OutOfMoves/DesperateBuyFtueModel.h"
#include "Game/Rewards/RewardHolderView.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

bool DesperateBuyFtueRewardPopup::Setup() {
    const DesperateBuyFtueModel *model = DesperateBuyFtueModel::Find();
    rewardModel = model ? model->Reward() : std::nullopt;
    if (!rewardModel)
        return false;
    rewardIconView->UpdateViewData(&*rewardModel, true);
    return true;
}

void DesperateBuyFtueRewardPopup::Close() {
    // Empties rewardModel before paying, so a second Close pays nothing.
    if (const auto reward = std::exchange(rewardModel, {}))
        Grant(*reward);
    BasePopup::Close();
}

void DesperateBuyFtueRewardPopup::Grant(const Norvex::RewardModel &reward) const {
    DesperateBuyFtueModel *model = DesperateBuyFtueModel::Find();
    if (!model)
        return;
    model->GrantReward(reward);
    // The reward popup opens only if something is waiting under the model's source.
    Norvex::IRewardSource *source = model->RewardSource();
    if (const Norvex::ServiceRef<Norvex::IRewardFlowManager> flow; flow->HasRewards({source}))
        flow->ShowPopup({source});
}

void DesperateBuyFtueRewardPopup::Describe(TypeDescription<DesperateBuyFtueRewardPopup> type) {
    type.Base<BasePopup>().Fields<&DesperateBuyFtueRewardPopup::rewardIconView>();
}
DESCRIBED_TYPE(DesperateBuyFtueRewardPopupConfig, "Tarrowby.DesperateBuyFtueRewardPopupConfig")
DESCRIBED_TYPE(DesperateBuyFtueRewardPopup, "Tarrowby.DesperateBuyFtueRewardPopup")

}
