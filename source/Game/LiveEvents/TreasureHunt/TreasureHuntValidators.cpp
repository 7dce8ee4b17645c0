/*
 * Holds the checks that decide whether a hunt's event data is usable, whether a model is a hunt,
 * whether its clock runs, and whether its popup may open by itself. The checks for the first hunt
 * and for the V2 hunt use different model types, so neither accepts the other's model by mistake
 * of name. Each class or rule answers with true or false and changes nothing in the model.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/EventKit/Gem/IGemModel.h"
#include "Game/EventKit/Gem/TBGemModelManager.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntGEMModel.h"

#include "Engine/Services/Logging/CaughtExceptionLogger.h"

namespace Tarrowby {

using namespace Norvex;

// Lets the popup open by itself if a hunt has a won chest and its AutoPopupOnWin is set. Unlike the base class, it
// needs no "eventTypeName".
class TreasureHuntSequencedPopupValidator final : public SequencedEventPopupValidator {
public:
    bool IsDataValid(const IContext *const &) override {
        for (const ITreasureHuntGEMModel *hunt : FindModels<ITreasureHuntGEMModel, IGemModelManager>()) {
            // The first active hunt with a won chest decides alone. If its AutoPopupOnWin is off,
            // later hunts are not looked at.
            if (hunt->IsActive() && hunt->HasWon())
                return hunt->AutoPopupOnWin();
        }
        return false;
    }

    static void Describe(TypeDescription<TreasureHuntSequencedPopupValidator> type) {
        type.Base<SequencedEventPopupValidator>();
    }
};
DESCRIBED_TYPE(TreasureHuntSequencedPopupValidator, "Tarrowby.TreasureHuntSequencedPopupValidator")

// Rejects an event whose data can't be read, or that has no score for levels, so that no model is made for it.
class TreasureHuntGemUserEventScriptableValidator final : public GemUserEventScriptableDataValidator {
public:
    bool IsDataValid(const IGemModel::UserEvent &event) override {
        try {
            if (event && event->Event) {
                // The result is dropped on purpose. The call is made to see whether the data can
                // be read, since a failure throws and ends in the catch below.
                event->Event->GetData<TreasureHuntConfigData>();
                // Rewards are optional, but if there are some, one unreadable reward rejects the
                // whole event.
                if (event->Event->Rewards)
                    for (const auto &[id, reward] : *event->Event->Rewards)
                        reward.GetData<TreasureHuntRewardData>();
            }
        } catch (const std::exception &) {
            // The exception stops here, so a bad event is logged and refused without disturbing
            // the caller.
            CaughtExceptionLogger::Error<TreasureHuntGemUserEventScriptableValidator>();
            return false;
        }
        // An empty event passes the block above without a check and is refused here.
        return event && event->Scores && event->Scores->Find(TreasureHuntGEMModel::SCORE_NAME);
    }

    static void Describe(TypeDescription<TreasureHuntGemUserEventScriptableValidator> type) {
        type.Base<GemUserEventScriptableDataValidator>();
    }
};
DESCRIBED_TYPE(TreasureHuntGemUserEventScriptableValidator, "Tarrowby.TreasureHuntGemUserEventScriptableValidator")

class TreasureHuntIsConnectedScriptableValidator final : public AbstractEventModelValidator {
public:
    // Looks at the model's type alone. A null model is refused too, since dynamic_cast turns null
    // into null.
    bool IsDataValid(IEventModel *const &model) override {
        return dynamic_cast<const TreasureHuntGEMModel *>(model) != nullptr;
    }

    static void Describe(TypeDescription<TreasureHuntIsConnectedScriptableValidator> type) {
        type.Base<AbstractEventModelValidator>();
    }
};
DESCRIBED_TYPE(TreasureHuntIsConnectedScriptableValidator, "Tarrowby.TreasureHuntIsConnectedScriptableValidator")

// True while the hunt's clock is running, since wins count only then.
RULE_VALIDATOR(TreasureHuntClockRunsValidator, EventModelRule, TreasureHuntGEMModel &hunt) {
    // The state alone is not enough, as the time left must also be above zero. At exactly 0 the
    // rule is false.
    return hunt.State() == TreasureHuntState::InProgress && hunt.GetTimeLeftInGoalWindow() > 0;
}

class TreasureHuntV2SequencedPopupValidator final : public OptInReminderIsEventStartedSequencedPopupValidator {
public:
    static void Describe(TypeDescription<TreasureHuntV2SequencedPopupValidator> type) {
        type.Base<OptInReminderIsEventStartedSequencedPopupValidator>();
    }

private:
    bool IsModelValid(IEventModel &model) override {
        const auto hunt = dynamic_cast<ITreasureHuntV2GemModel *>(&model);
        // Comes before the base class's check, so a model of another type is refused even if that
        // check would accept it.
        if (!hunt)
            return false;
        // Besides the base class's reasons, an active hunt may open its popup when a chest can be
        // claimed or when the player has reached the END state. IsActive is asked for these two
        // added reasons alone.
        return OptInReminderIsEventStartedSequencedPopupValidator::IsModelValid(model) ||
               (hunt->IsActive() && (hunt->ShowClaimPopup() || hunt->CurrentState() == PlayerFacingStates::END));
    }
};
DESCRIBED_TYPE(TreasureHuntV2SequencedPopupValidator, "Tarrowby.TreasureHuntV2SequencedPopupValidator")

}
