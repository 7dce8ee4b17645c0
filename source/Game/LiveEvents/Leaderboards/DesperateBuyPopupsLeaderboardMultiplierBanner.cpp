/*
 * Ties the shared banner of the desperate-buy popups to rankings with a multiplier, taking both
 * the streak coordinator and the choice to animate from the model.
 */
#include "Game/EventKit/Level/MultiplierDesperateBuyPopupsBanner.h"
#include "Game/LiveEvents/Leaderboards/ILeaderboardModels.h"

namespace Tarrowby {

class DesperateBuyPopupsLeaderboardMultiplierBanner final
    : public MultiplierDesperateBuyPopupsBanner<ILeaderboardMultiplierGemPvpModel> {
public:
    static void Describe(TypeDescription<DesperateBuyPopupsLeaderboardMultiplierBanner> type) {
        type.Base<MultiplierDesperateBuyPopupsBanner>();
    }

private:
    MultiplierWinStreakProgressCoordinator *Coordinator(ILeaderboardMultiplierGemPvpModel &model) const override {
        // The model's component may be null or of another kind. The cast gives null in both cases,
        // so callers can't count on a coordinator.
        return dynamic_cast<MultiplierWinStreakProgressCoordinator *>(
            model.TryGetLeaderboardProgressCoordinatorComponent());
    }
    bool IsAnimated(const ILeaderboardMultiplierGemPvpModel &model) const override {
        return model.AnimateDesperateBuyBanner();
    }
};
DESCRIBED_TYPE(DesperateBuyPopupsLeaderboardMultiplierBanner, "Tarrowby.DesperateBuyPopupsLeaderboardMultiplierBanner")

}
