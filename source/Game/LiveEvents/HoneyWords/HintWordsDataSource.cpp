/*
 * Adds to the analytics of a finished round whether the word event's timed bonus was running.
 */
#include "Game/EventKit/EventLookup.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/LiveEvents/HoneyWords/IHintWordsQuestModel.h"

#include "Engine/Analytics/AnalyticsDataSource.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

class HintWordsDataSource final : public AnalyticsDataSource {
public:
    HintWordsDataSource() {
        Provide<RoundEndEvent>({"hintwords_timed_bonus"}, [](const RoundEndEvent &) {
            const auto *const words = FindFirstActiveEvent<IHintWordsQuestModel>();
            // Without an active event there is no value at all, which keeps that case apart from
            // 0, an event whose bonus isn't running.
            return words ? std::optional(words->BonusActivated() ? 1 : 0) : std::nullopt;
        });
    }
    static void Describe(TypeDescription<HintWordsDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(HintWordsDataSource, "Tarrowby.HintWordsDataSource")

}
