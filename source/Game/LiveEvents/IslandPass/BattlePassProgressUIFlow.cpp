#include "Game/EventKit/Flow/EventProgressUIFlows.h"
#include "Game/LiveEvents/IslandPass/BattlePassMainQuestModel.h"
#include "Game/UI/Sequences/UnaskedPopups.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Opens the pass's popup on the map, once the items of the last level have flown to the badge. Also introduces a new
// season.
class BattlePassProgressUIFlow final : public BaseEventProgressUIFlow, public IMapProgressEventUIFlow {
public:
    static void Describe(TypeDescription<BattlePassProgressUIFlow> type) { type.Base<BaseEventProgressUIFlow>(); }

protected:
    bool ShouldShowHasProgressed(const IProgressEvent &) const override {
        BattlePassMainQuestModel *pass = mainModel();
        if (!pass || pass->ShowShowProgress())
            return pass;
        return pass->IsActive() && !pass->HasEnded() && !pass->FTUEShown() && UnaskedPopups::Left() > 0;
    }

private:
    BattlePassMainQuestModel *mainModel() const { return ModelAs<BattlePassMainQuestModel>(); }
};
DESCRIBED_TYPE(BattlePassProgressUIFlow, "Tarrowby.BattlePassProgressUIFlow")

}
