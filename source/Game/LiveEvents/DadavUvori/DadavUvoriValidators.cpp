/*
 * Decides whether popups and rules apply to the race: one check compares the started task with a
 * configured flag, the other passes while a result is unseen.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/DadavUvori/IDadavUvoriQuestModel.h"

namespace Tarrowby {

using namespace Norvex;

// Opens a popup at the race's end either for players who took part or for those who didn't, as requiredOptInState says.
class DadavUvoriAutoPopDeactivateEventPopupValidator final : public AutoPopEventPopupValidator {
public:
    static void Describe(TypeDescription<DadavUvoriAutoPopDeactivateEventPopupValidator> type) {
        type.Base<AutoPopEventPopupValidator>()
            .Fields<&DadavUvoriAutoPopDeactivateEventPopupValidator::requiredOptInState>();
    }

private:
    bool IsModelValid(IEventModel &model) override {
        const auto quest = dynamic_cast<IDadavUvoriQuestModel *>(&model);
        // The base check must pass in either case. A model of another type counts as not started,
        // so it is accepted when requiredOptInState is false and refused when it is true.
        return AutoPopEventPopupValidator::IsModelValid(model) && (quest && quest->TaskStarted()) == requiredOptInState;
    }

    bool requiredOptInState = false;
};
DESCRIBED_TYPE(DadavUvoriAutoPopDeactivateEventPopupValidator,
               "Tarrowby.DadavUvoriAutoPopDeactivateEventPopupValidator")

RULE_VALIDATOR(DadavUvoriResultValidator, ValidatedEventRule, IDadavUvoriQuestModel &race) {
    return race.HasUnseenResult();
}

}
