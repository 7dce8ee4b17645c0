/*
 * Attaches a block named FscEventData to the events for the start and the end of a round. The
 * constructor registers one provider for each of the two, and both call EventData, so the two
 * blocks have the same layout. The values are read from the current side content model whenever a
 * provider runs, and nothing is kept in between.
 */
#include "Game/Events/PlayerEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentGemModel.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentLevelProgression.h"

#include "Engine/Analytics/AnalyticsDataSource.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Adds the player's current side content to the analytics of rounds.
class FscRoundEventDataSource final : public AnalyticsDataSource {
public:
    FscRoundEventDataSource() {
        Provide<RoundStartEvent>({"FscEventData"}, [](const RoundStartEvent &) { return EventData(); });
        Provide<RoundEndEvent>({"FscEventData"}, [](const RoundEndEvent &) { return EventData(); });
    }
    static void Describe(TypeDescription<FscRoundEventDataSource> type) { type.Base<AnalyticsDataSource>(); }

private:
    static Dictionary EventData() {
        const FlexibleSideContentGemModel *const model = FlexibleSideContentLevelProgression::CurrentGemModel();
        // A round outside the side content world, or with an event that is no longer active, gets
        // a null dictionary instead of one with empty fields.
        if (!model || !model->IsActive())
            return nullptr;
        const Dictionary data{{"fsc_event_id", model->GemUserEvent()->Id},
                              {"fsc_event_uuid", model->GemUserEvent()->Uuid},
                              {"fsc_current_round", model->CurrentRound()},
                              {"fsc_current_win_count", model->CurrentWinCount()},
                              {"fsc_max_tiers", model->MaxAvailableTiers()}};
        const std::string theme = model->ConfigData<std::string>(FlexibleSideContentConstants::THEME_BUNDLE, "");
        // The key is left out if no theme bundle is set, so a report without fsc_theme means an
        // event without a theme, not an empty name.
        if (!theme.empty())
            data.Set("fsc_theme", theme);
        return data;
    }
};
DESCRIBED_TYPE(FscRoundEventDataSource, "Tarrowby.FscRoundEventDataSource")

}
