#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/Bingo/IBingoModels.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(BingoChallengePopupSequencerValidator, PlainRule, ) {
    const auto bingo = FindFirstEvent<IBingoChallengeQuestModel>();
    return bingo && bingo->CanShowProgress();
}

// For the badge, which stays after the event's end while the player has balls to unwrap.
RULE_VALIDATOR(BingoChallengeOpenValidator, EventModelRule, IBingoChallengeQuestModel &bingo) {
    return bingo.TimeLeft() > 0 || bingo.BallsInventory() > 0;
}

RULE_VALIDATOR(BingoV2StartSequencedPopupValidator, EventListRule, IBingoV2GemModel &bingo) {
    return bingo.IsStartPopupDue();
}

// Needs no "eventTypeName", since there is only one event of this kind.
class BingoV2EventEndSequencedPopupValidator final : public SequencedEventPopupValidator {
public:
    bool IsDataValid(const IContext *const &) override {
        const auto bingo = FindFirstEvent<IBingoV2GemModel>();
        if (!bingo || bingo->EndAutoPopDisabled() || !bingo->IsActive())
            return false;
        const PlayerFacingStates state = bingo->CurrentState();
        return (state == PlayerFacingStates::CLAIM || state == PlayerFacingStates::END) &&
               (bingo->HasInteractions() || bingo->CoinPayout() > 0);
    }

    static void Describe(TypeDescription<BingoV2EventEndSequencedPopupValidator> type) {
        type.Base<SequencedEventPopupValidator>();
    }
};
DESCRIBED_TYPE(BingoV2EventEndSequencedPopupValidator, "Tarrowby.BingoV2EventEndSequencedPopupValidator")

}
