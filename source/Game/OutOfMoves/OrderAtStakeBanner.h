#pragma once

#include "Game/OutOfMoves/IDesperateBuyViews.h"

#include "Engine/UI/Controls/Looks.h"

namespace Tarrowby {

class LevelGoalsBannerComponent;

// Shows the goals that are still open, and a look for each screen of the offer: "offer", "sure", "free" and "hidden".
class OrderAtStakeBanner final : public Norvex::Looks, public IDesperateBuyPopupsBannerManager {
public:
    void SetupPopupStateOfBanner(DesperateBuyPopupState state) override;

    static void Describe(TypeDescription<OrderAtStakeBanner> type);

private:
    Ref<LevelGoalsBannerComponent> goals;
};

}
