/*
 * Compares the streak's current tier with the one in its snapshot to decide whether a popup
 * follows a won level.
 */
#include "Game/EventKit/Flow/EventProgressUIFlows.h"
#include "Game/LiveEvents/WinStreak/IBaseWinStreakQuestModel.h"
#include "Game/LiveEvents/WinStreak/IWinStreakQuestModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Shows the popup after a win, but only if the win has reached a new tier.
class SugarStreakQuestProgressUIFlow final : public BaseEventProgressUIFlow, public ILevelWonEvenUIFlow {
public:
    static void Describe(TypeDescription<SugarStreakQuestProgressUIFlow> type) { type.Base<BaseEventProgressUIFlow>(); }

protected:
    bool ShouldShowHasProgressed(const IProgressEvent &event) const override {
        // Both interfaces are sought on the same event object, and one that lacks either shows
        // nothing. With a snapshot of tier 1, staying on tier 1 gives false and reaching tier 2
        // gives true.
        const auto *now = dynamic_cast<const IWinStreakQuestModel *>(&event);
        const auto *before = dynamic_cast<const IBaseWinStreakQuestModel *>(&event);
        return event.HasProgressed() && now && before && now->CurrentTier() > before->SnapshotTier();
    }
};
DESCRIBED_TYPE(SugarStreakQuestProgressUIFlow, "Tarrowby.SugarStreakQuestProgressUIFlow")

}
