#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/PopupConfigs.h"

#include "Engine/Rewards/RewardModel.h"

namespace Tarrowby {

class RewardHolderView;

using DesperateBuyFtueRewardPopupConfig = PlainPopupConfig<CanvasViewType::DESPERATE_BUY_FTUE_REWARD>;

// Shows the gift that follows the free moves. The player gets it however the popup is closed.
class DesperateBuyFtueRewardPopup final : public BasePopup<DesperateBuyFtueRewardPopupConfig>, public IPopUpDataSource {
public:
    void Close() override;
    std::string GetPopupCd(std::string_view) const override { return "DesperateBuy_FTUE_Gift"; }

    static void Describe(TypeDescription<DesperateBuyFtueRewardPopup> type);

protected:
    bool Setup() override;

private:
    void Grant(const Norvex::RewardModel &reward) const;

    Ref<RewardHolderView> rewardIconView;
    // The gift, until it is granted.
    std::optional<Norvex::RewardModel> rewardModel;
};

}
