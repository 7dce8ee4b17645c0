/*
 * Connects the shared banner for multiplier win streaks to the Waffle Draw, by answering its
 * question for a coordinator with the one that the draw's model holds, which may be null.
 */
#include "Game/EventKit/Level/MultiplierDesperateBuyPopupsBanner.h"
#include "Game/LiveEvents/WaffleDraw/IKenoGemModel.h"

namespace Tarrowby {

class DesperateBuyPopupsKenoBanner final : public MultiplierDesperateBuyPopupsBanner<IKenoGemModel> {
public:
    static void Describe(TypeDescription<DesperateBuyPopupsKenoBanner> type) {
        type.Base<MultiplierDesperateBuyPopupsBanner>();
    }

private:
    MultiplierWinStreakProgressCoordinator *Coordinator(IKenoGemModel &model) const override {
        return model.ProgressCoordinator();
    }
};
DESCRIBED_TYPE(DesperateBuyPopupsKenoBanner, "Tarrowby.DesperateBuyPopupsKenoBanner")

}
