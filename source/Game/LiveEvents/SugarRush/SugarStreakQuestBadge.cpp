/*
 * Binds the streak's WinCount() and MaxWinCount() to the shared counting badge as template
 * arguments, which leaves this class nothing to add but its described name.
 */
#include "Game/EventKit/Badges/CountingEventBadge.h"
#include "Game/LiveEvents/SugarRush/ISugarStreakQuestModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

class SugarStreakQuestBadge final : public EventCountBadge<ISugarStreakQuestModel, &ISugarStreakQuestModel::WinCount,
                                                           &ISugarStreakQuestModel::MaxWinCount> {
public:
    static void Describe(TypeDescription<SugarStreakQuestBadge> type) { type.Base<EventCountBadge>(); }
};
DESCRIBED_TYPE(SugarStreakQuestBadge, "Tarrowby.SugarStreakQuestBadge")

}
