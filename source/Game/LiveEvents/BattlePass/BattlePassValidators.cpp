/*
 * Decides when the pass's end popup and its premium offer may enter the popup sequence. Both need
 * the content to be ready and some progress made, but the end popup wants a finished or expired
 * pass and the offer one still in progress.
 */
#include "Game/LiveEvents/BattlePass/IBattlePassMainQuestModel.h"
#include "Game/LiveEvents/EventValidators.h"
#include "Game/LiveEvents/Quests/BaseQuestModel.h"
#include "Game/LiveEvents/Quests/QuestGuides.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(BattlePassEndSequencedPopupValidator, EventListRule, IBattlePassMainQuestModel &pass) {
    const bool hasEnded = pass.State() == QuestModelState::Completed || pass.State() == QuestModelState::Expired;
    const auto ftue = pass.GetComponent<QuestFtue>();
    // ShouldShow comes last because a counted yes uses up a showing, so the other conditions must
    // already hold.
    return pass.FeatureServiceReady() && hasEnded && pass.SafeProgress() >= 1 && ftue &&
           ftue->ShouldShow(dynamic_cast<BaseQuestModel *>(&pass), true);
}

// The first pass that the player has begun decides.
class BattlePassPremiumPurchasePopupValidator final : public SequencedEventPopupValidator {
public:
    bool IsDataValid(const IContext *const &) override {
        IBattlePassMainQuestModel *pass = FindInEvents(&IsBegun);
        // If the chosen pass declines, no later pass is tried.
        return pass && pass->HasQuestConfig() && pass->ShouldShowPremiumPurchasePopup();
    }

    static void Describe(TypeDescription<BattlePassPremiumPurchasePopupValidator> type) {
        type.Base<SequencedEventPopupValidator>();
    }

private:
    static bool IsBegun(IBattlePassMainQuestModel &pass) {
        return pass.FeatureServiceReady() && pass.State() == QuestModelState::InProgress && pass.SafeProgress() > 0;
    }
};
DESCRIBED_TYPE(BattlePassPremiumPurchasePopupValidator, "Tarrowby.BattlePassPremiumPurchasePopupValidator")

}
