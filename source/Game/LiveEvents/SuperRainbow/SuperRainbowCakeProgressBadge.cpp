/*
 * Passes the super rainbow's portal state and wins to the shared portal badge, which does the
 * drawing.
 */
#include "Game/EventKit/Badges/PortalProgressBadge.h"
#include "Game/LiveEvents/SuperRainbow/ISuperRainbowCakeQuestModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

class SuperRainbowCakeProgressBadge final : public PortalProgressBadge {
public:
    void Refresh() override {
        // If the model is missing or of another type, nothing is passed on and the badge keeps
        // what it showed last.
        if (const auto *cake = ModelAs<ISuperRainbowCakeQuestModel>())
            ShowWins(cake->IsPortalActive(), cake->IsPortalOpen(), cake->CurrentWins(), cake->RequiredWins());
    }

    static void Describe(TypeDescription<SuperRainbowCakeProgressBadge> type) { type.Base<PortalProgressBadge>(); }
};
DESCRIBED_TYPE(SuperRainbowCakeProgressBadge, "Tarrowby.SuperRainbowCakeProgressBadge")

}
