#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/LiveEvents/CandiedOrchard/IHarvestSeasonMainQuestModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Shown after a won level that has watered the tree, to players who have seen the event's guide.
class HarvestFestivalProgressBadge final : public BaseQuestProgressBadge {
public:
    static void Describe(TypeDescription<HarvestFestivalProgressBadge> type) { type.Base<BaseQuestProgressBadge>(); }

protected:
    bool CanShowContextAchievements(Norvex::IEventModel &model) override {
        const auto *harvest = dynamic_cast<const IHarvestSeasonMainQuestModel *>(&model);
        return harvest && harvest->HasShownQuestFtue() && harvest->HasProgressedThisLevel() &&
               BaseQuestProgressBadge::CanShowContextAchievements(model);
    }
    bool CanShowLoseProgress(Norvex::IEventModel &) override { return false; }
};
DESCRIBED_TYPE(HarvestFestivalProgressBadge, "Tarrowby.HarvestFestivalProgressBadge")

}
