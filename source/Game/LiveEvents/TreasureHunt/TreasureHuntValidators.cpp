#include "Game/LiveEvents/EventValidators.h"
#include "Game/LiveEvents/Gem/IGemModel.h"
#include "Game/LiveEvents/TreasureHunt/ITreasureHuntModels.h"

namespace Tarrowby {

using namespace Norvex;

// The first hunt that is won in time decides; it needs no "eventTypeName".
class TreasureHuntSequencedPopupValidator final : public SequencedEventPopupValidator {
public:
    bool IsDataValid(const IContext *const &) override {
        for (const ITreasureHuntGEMModel *hunt : FindModels<ITreasureHuntGEMModel, IGemModelManager>()) {
            if (hunt->IsActive() && hunt->HasWon() && hunt->GetTimeLeftInGoalWindow() > 0)
                return hunt->AutoPopupOnWin();
        }
        return false;
    }

    static void Describe(TypeDescription<TreasureHuntSequencedPopupValidator> type) {
        type.Base<SequencedEventPopupValidator>();
    }
};
DESCRIBED_TYPE(TreasureHuntSequencedPopupValidator, "Tarrowby.TreasureHuntSequencedPopupValidator")

class TreasureHuntV2SequencedPopupValidator final : public OptInReminderIsEventStartedSequencedPopupValidator {
public:
    static void Describe(TypeDescription<TreasureHuntV2SequencedPopupValidator> type) {
        type.Base<OptInReminderIsEventStartedSequencedPopupValidator>();
    }

private:
    bool IsModelValid(IEventModel &model) override {
        const auto hunt = dynamic_cast<ITreasureHuntV2GemModel *>(&model);
        if (!hunt)
            return false;
        return OptInReminderIsEventStartedSequencedPopupValidator::IsModelValid(model) ||
               (hunt->IsActive() && (hunt->ShowClaimPopup() || hunt->CurrentState() == PlayerFacingStates::END));
    }
};
DESCRIBED_TYPE(TreasureHuntV2SequencedPopupValidator, "Tarrowby.TreasureHuntV2SequencedPopupValidator")

}
