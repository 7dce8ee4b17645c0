/*
 * Answers yes or no about the current portal event: whether its portal is open, whether it is open
 * with a given behaviour, and whether the progress popup may appear by itself. Each check asks for
 * the current model anew and gives false if there is none.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/NewMechanicsReveal/INewMechanicsRevealQuestModel.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(NewMechanicsRevealPortalOpenEventModelValidator, EventModelRule, ) {
    const auto model = INewMechanicsRevealQuestModel::Current();
    return model && model->IsPortalOpen();
}

// True if the portal with the required key is open. Without a key, any open portal will do.
class PortalOpenValidator final : public AbstractEventModelValidator {
public:
    // The model passed in is ignored, as the answer concerns the current event.
    bool IsDataValid(IEventModel *const &) override {
        const auto model = INewMechanicsRevealQuestModel::Current();
        return model && model->IsPortalOpen() &&
               (requiredPortalKey.empty() || model->OpenPortalBehaviorKey() == requiredPortalKey);
    }

    static void Describe(TypeDescription<PortalOpenValidator> type) {
        type.Base<AbstractEventModelValidator>().Fields<&PortalOpenValidator::requiredPortalKey>();
    }

private:
    std::string requiredPortalKey;
};
DESCRIBED_TYPE(PortalOpenValidator, "Tarrowby.PortalOpenValidator")

class NewMechanicsRevealAutoPopOnPortalOpenOrJustClosedValidator final : public AssetValidator {
public:
    bool IsValid() override {
        const auto model = INewMechanicsRevealQuestModel::Current();
        if (!model || !model->IsActive() || !model->CanAutoPopProgressPopup())
            return false;
        // An open portal passes only until it is also shown as open. After that the result is
        // false, even with triggerOnClosing set.
        if (model->IsPortalOpen())
            return triggerOnOpening && !model->IsPortalVisuallyOpen();
        // The portal is closed by now, so having been open when the last level began means that it
        // has closed since.
        return triggerOnClosing && model->PortalWasOpenOnBeginningOfTheLastLevelPlayed();
    }

    static void Describe(TypeDescription<NewMechanicsRevealAutoPopOnPortalOpenOrJustClosedValidator> type) {
        using Self = NewMechanicsRevealAutoPopOnPortalOpenOrJustClosedValidator;
        type.Base<AssetValidator>().Fields<&Self::triggerOnOpening, &Self::triggerOnClosing>();
    }

private:
    // With both flags left at false, the validator never passes.
    bool triggerOnOpening = false;
    bool triggerOnClosing = false;
};
DESCRIBED_TYPE(NewMechanicsRevealAutoPopOnPortalOpenOrJustClosedValidator,
               "Tarrowby.NewMechanicsRevealAutoPopOnPortalOpenOrJustClosedValidator")

}
