/*
 * Registers a lambda for each of three analytics events when it is constructed. All of them end in
 * SecondsLeft, which looks for the active hunt anew at each call, so nothing is remembered between
 * events.
 */
#include "Game/EventKit/EventLookup.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/LiveEvents/TreasureHunt/ITreasureHuntModels.h"
#include "Game/OutOfMoves/DesperateBuyPopupV2.h"

#include "Engine/Analytics/AnalyticsDataSource.h"
#include "Engine/Analytics/ClickEvents.h"
#include "Engine/UI/Screens/Popup.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Adds the seconds that are left for the current task to analytics. Of all popups, only the offer of more moves reports
// them.
class TreasureHuntV2DataSource final : public AnalyticsDataSource {
public:
    TreasureHuntV2DataSource() {
        Provide<RoundEndEvent>({"th_timer_remaining"}, [](const RoundEndEvent &) { return SecondsLeft(); });
        ProvideForPopup<PopupDisplayedEvent>();
        ProvideForPopup<PopupClickEvent>();
    }
    static void Describe(TypeDescription<TreasureHuntV2DataSource> type) { type.Base<AnalyticsDataSource>(); }

private:
    template <typename Event>
    void ProvideForPopup() {
        // An event without a popup fails the cast as well, and so reports no value.
        Provide<Event>({"th_timer_remaining"}, [](const Event &event) {
            return dynamic_cast<const DesperateBuyPopupV2 *>(event.Popup) ? SecondsLeft() : std::nullopt;
        });
    }
    static std::optional<int32_t> SecondsLeft() {
        const auto *const hunt = FindFirstActiveEvent<ITreasureHuntV2GemModel>();
        // The model counts in milliseconds, and the division drops the rest: 59,999 becomes 59. No
        // value means that no hunt is active, while 0 means that less than a second is left.
        return hunt ? std::optional(int32_t(hunt->GoalWindowTimeLeft() / 1000)) : std::nullopt;
    }
};
DESCRIBED_TYPE(TreasureHuntV2DataSource, "Tarrowby.TreasureHuntV2DataSource")

}
