#pragma once

#include "Game/Boosters/PreGameInventoryBoosterUIFlow.h"

#include "Engine/Rewards/RewardModel.h"
#include "Hostside/Frames/Routine.h"

namespace Tarrowby {

// Gives the player the moves and boosters of the offer that was taken, and tells analytics of the purchase.
class DesperateBuyUIFlow final : public PreGameInventoryBoosterUIFlow {
public:
    // The longest wait for the moves to show on the board, in seconds.
    static constexpr float MAX_MOVES_APPLY_WAIT = 1.5f;

    DesperateBuyUIFlow() : PreGameInventoryBoosterUIFlow(nullptr) {}

protected:
    void ProcessBoosters() override;
    void OnFinished() override;

private:
    enum class Payment { Coins, Bundle, FirstTimeGift, Advert, FailedAdvert };

    void ProcessPurchase();
    void ProcessAdvert();
    void ProcessRewards(const Norvex::RewardModels &rewards, Payment payment);
    static std::string_view ContextOf(Payment payment);
    Routine FinishWhenMovesShow();
    void OnPurchaseFlowComplete() { isCompletionTold = true; }

    bool isCompletionTold = false;
};

}
