/*
 * Decides when two popups of the pass may appear: one after the pass has ended, and one for buying
 * the paid track while it is in progress. Both demand that the feature service is ready and that
 * the player has made some progress.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/EventKit/Quests/BaseQuestModel.h"
#include "Game/EventKit/Quests/QuestGuides.h"
#include "Game/LiveEvents/IslandPass/IBattlePassMainQuestModel.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(BattlePassEndSequencedPopupValidator, EventListRule, IBattlePassMainQuestModel &pass) {
    const bool hasEnded = pass.State() == QuestModelState::Completed || pass.State() == QuestModelState::Expired;
    const auto ftue = pass.GetComponent<QuestFtue>();
    // The checks run from left to right, so ftue is known to exist before it is used. The cast
    // gives null for a pass that isn't a BaseQuestModel.
    return pass.FeatureServiceReady() && hasEnded && pass.SafeProgress() >= 1 && ftue &&
           ftue->ShouldShow(dynamic_cast<BaseQuestModel *>(&pass), true);
}

// Considers only the first pass that the player has begun.
class BattlePassPremiumPurchasePopupValidator final : public SequencedEventPopupValidator {
public:
    bool IsDataValid(const IContext *const &) override {
        // If this pass fails the checks below, no later one is tried.
        IBattlePassMainQuestModel *pass = FindInEvents(&IsBegun);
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
