#include "Game/EventKit/Components/EventBindableObjectComponent.h"
#include "Game/LiveEvents/CandiedOrchard/IHarvestSeasonMainQuestModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Tells the player before a level that playing it lets fruit grow, unless there is fruit on the tree already.
class HarvestWinObjectComponent final : public EventBindableObjectComponent {
public:
    static void Describe(TypeDescription<HarvestWinObjectComponent> type) { type.Base<EventBindableObjectComponent>(); }

private:
    bool ShouldProvideAssetForManager(const ModelBindableObjectManager &) const override {
        using Harvest = IHarvestSeasonMainQuestModel;
        const auto *harvest = ActiveModel<Harvest>();
        return harvest && harvest->CurrentTaskState() == Harvest::TaskState::PlayLevel && harvest->IsInCorrectLevel();
    }
};
DESCRIBED_TYPE(HarvestWinObjectComponent, "Tarrowby.HarvestWinObjectComponent")

}
