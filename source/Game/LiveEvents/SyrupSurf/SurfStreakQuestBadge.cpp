/*
 * Ties the shared counting badge to a winning streak: WinCount supplies the count and MaxWinCount
 * the limit, both given as member pointers in the template's arguments.
 */
#include "Game/EventKit/Badges/CountingEventBadge.h"
#include "Game/LiveEvents/WinStreak/IWinStreakEventModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

class SurfStreakQuestBadge final : public EventCountBadge<IWinStreakEventModel, &IWinStreakEventModel::WinCount,
                                                          &IWinStreakEventModel::MaxWinCount> {
public:
    static void Describe(TypeDescription<SurfStreakQuestBadge> type) { type.Base<EventCountBadge>(); }
};
DESCRIBED_TYPE(SurfStreakQuestBadge, "Tarrowby.SurfStreakQuestBadge")

}
