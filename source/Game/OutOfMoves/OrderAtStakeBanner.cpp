/*
 * Switches the banner's look to suit the offer's screen, and refreshes its goals.
 */
#include "Game/OutOfMoves/OrderAtStakeBanner.h"

#include "Game/Levels/Cards/LevelGoalsBanner.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void OrderAtStakeBanner::SetupPopupStateOfBanner(DesperateBuyPopupState state) {
    // Indexed by the state's value, so the order must match DesperateBuyPopupState: LossAversion
    // is 3 and gives "hidden".
    static constexpr const char *LOOKS[] = {"offer", "sure", "free", "hidden"};
    Show(LOOKS[size_t(state)]);
    goals->SetupView(true);
}

void OrderAtStakeBanner::Describe(TypeDescription<OrderAtStakeBanner> type) {
    type.Base<Looks>().Field<&OrderAtStakeBanner::goals>("goals");
}
DESCRIBED_TYPE(OrderAtStakeBanner, "Tarrowby.OrderAtStakeBanner")

}
