/*
 * Finds the event's popup due while the event is active and, if it is a quest, its progress is
 * still zero.
 */
#include "Game/EventKit/EventValidators.h"

namespace Tarrowby {

using namespace Norvex;

// Not once the player has got somewhere in it.
class StarBiscanesPopupValidator final : public RunOncePerEventValidator {
public:
    bool IsDue(const IEventModel &model) const override {
        // A model that is no quest gives null here, and then only IsActive() decides.
        const auto quest = dynamic_cast<const IQuestModel *>(&model);
        return !(quest && quest->Progress() > 0) && model.IsActive();
    }

    static void Describe(TypeDescription<StarBiscanesPopupValidator> type) { type.Base<RunOncePerEventValidator>(); }
};
DESCRIBED_TYPE(StarBiscanesPopupValidator, "Tarrowby.StarBiscanesPopupValidator")

}
