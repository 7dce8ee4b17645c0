/*
 * Gives event rules two tests of the harvest: whether the model has news, and whether the running
 * quest is at a chosen step. The step is a field of the validator, and its default is PlayLevel.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/CandiedOrchard/HarvestSeasonMainQuestModel.h"

namespace Tarrowby {

using namespace Norvex;

using HarvestTaskState = IHarvestSeasonMainQuestModel::TaskState;
DESCRIBED_ENUM(HarvestTaskState, "Tarrowby.HarvestSeasonMainQuestModel.TaskState",
               {"PlayLevel", HarvestTaskState::PlayLevel}, {"Ripening", HarvestTaskState::Ripening},
               {"CanHarvest", HarvestTaskState::CanHarvest})

RULE_VALIDATOR(HarvestNewsValidator, EventListRule, HarvestSeasonMainQuestModel &model) { return model.HasNews(); }

class HarvestFestivalStateValidator final : public AbstractEventModelValidator {
public:
    // The model passed in is ignored; the first active harvest quest is asked instead. Without one
    // the answer is false, and the player must also be at a level that counts.
    bool IsDataValid(IEventModel *const &) override {
        const auto season = FindFirstActiveQuest<IHarvestSeasonMainQuestModel>();
        return season && season->CurrentTaskState() == state && season->IsInCorrectLevel();
    }

    static void Describe(TypeDescription<HarvestFestivalStateValidator> type) {
        type.Base<AbstractEventModelValidator>().Fields<&HarvestFestivalStateValidator::state>();
    }

private:
    HarvestTaskState state = HarvestTaskState::PlayLevel;
};
DESCRIBED_TYPE(HarvestFestivalStateValidator, "Tarrowby.HarvestFestivalStateValidator")

}
