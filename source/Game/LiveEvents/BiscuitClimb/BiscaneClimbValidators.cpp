/*
 * Yes-or-no checks on climb events, based on the current tier and, for the advert banner, on the
 * start time of the champions' climb. They change nothing in the models, and a missing climb or
 * tier gives false, except that the banner accepts a climb without a current tier.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/BiscuitClimb/IBiscaneClimbModels.h"

#include "Engine/Utilities/DateTimeUtil.h"

namespace Tarrowby {

using namespace Norvex;

// True while the champions' climb is still to come.
RULE_VALIDATOR(BiscaneClimbChampionAdBannerValidator, EventModelRule, IBiscaneClimbSubQuestModel &tier) {
    constexpr auto Champion = BiscaneClimbSubQuestType::Champion;
    const IBiscaneClimbQuestModel *climb = tier.ParentQuestModel();
    // The champions' own tier is refused, as it would announce itself.
    if (tier.SubQuestModelType() == Champion || !climb)
        return false;
    const IBiscaneClimbSubQuestModel *champion = climb->TryGetSubQuestModelOfType(Champion);
    const IBiscaneClimbSubQuestModel *current = climb->TryGetCurrentSubQuestModel();
    // The start time must lie strictly in the future, so the banner ends at the very millisecond
    // of the start.
    return champion && champion->StartTimeMs() > DateTimeUtil::GetUnixTimeInMilliseconds() &&
           (!current || current->SubQuestModelType() != Champion);
}

RULE_VALIDATOR(BiscaneClimbMainSequencedPopupValidator, EventListRule, IBiscaneClimbQuestModel &climb) {
    IBiscaneClimbSubQuestModel *tier = climb.TryGetCurrentSubQuestModel();
    return climb.IsActive() && tier && tier->CanShowPostGamePopup();
}

class BiscaneClimbSequencedTaskEventValidator final : public AbstractEventModelValidator {
public:
    bool IsDataValid(IEventModel *const &model) override {
        const auto climb = dynamic_cast<IBiscaneClimbQuestModel *>(model);
        const IBiscaneClimbSubQuestModel *tier = climb ? climb->TryGetCurrentSubQuestModel() : nullptr;
        // An empty list of invalid states accepts any climb that has a current tier. Null and
        // other kinds of event fail the cast above and are rejected.
        return tier && std::ranges::count(invalidTaskStates, tier->CurrentModelTaskState()) == 0;
    }

    static void Describe(TypeDescription<BiscaneClimbSequencedTaskEventValidator> type) {
        type.Base<AbstractEventModelValidator>().Fields<&BiscaneClimbSequencedTaskEventValidator::invalidTaskStates>();
    }

private:
    std::vector<EventTaskState> invalidTaskStates;
};
DESCRIBED_TYPE(BiscaneClimbSequencedTaskEventValidator, "Tarrowby.BiscaneClimbSequencedTaskEventValidator")

}
