/*
 * Gives analytics one value when a round ends: whether the portal was open as that level began.
 * The model noted it at level load, so a loss that has closed the portal since doesn't change it.
 */
#include "Game/Events/TrackedEvents.h"
#include "Game/LiveEvents/NewMechanicsReveal/INewMechanicsRevealQuestModel.h"

#include "Engine/Analytics/AnalyticsDataSource.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

class NewMechanicsRevealDataSource final : public AnalyticsDataSource {
public:
    NewMechanicsRevealDataSource() {
        Provide({"new_mechanics_reveal_portal_open"}, [](const RoundEndEvent &) {
            const auto *const reveal = INewMechanicsRevealQuestModel::Current();
            // Without such an event there is no value, rather than false.
            return reveal ? std::optional(reveal->PortalWasOpenOnBeginningOfTheLastLevelPlayed()) : std::nullopt;
        });
    }
    static void Describe(TypeDescription<NewMechanicsRevealDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(NewMechanicsRevealDataSource, "Tarrowby.NewMechanicsRevealDataSource")

}
