/*
 * Decides when the baking challenge may be offered, both as an event model and as a popup. The
 * first validator judges the model it is handed and keeps no state. The second looks for an active
 * quest itself and remembers that it has already said yes.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/TallCake/ITierChallengeModels.h"
#include "Game/LiveEvents/TallCake/TierChallengeFeature.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using namespace Norvex;

// Passes only one of the challenge's two quests: the opt-in quest until the player has joined, and the main quest after
// that. Passes all models of other events.
class BakingChallengeIsMainQuestActiveValidator final : public AbstractEventModelValidator {
public:
    bool IsDataValid(IEventModel *const &model) override {
        // Declared outside the try block, so that the error message can still tell how far the
        // check had come.
        bool hasSubQuests = false;
        try {
            const auto optIn = dynamic_cast<ITierChallengeOptInQuestModel *>(model);
            if (optIn && IsExactly(*model, "TierChallengeOptInQuestModel"))
                return IsOptInOpen(*optIn, hasSubQuests);
            // A null model passes, and it is tested first because IsExactly needs an object. The
            // main quest passes only while it is active.
            return !model || !IsExactly(*model, "TierChallengeQuestModel") || model->IsActive();
        } catch (const std::exception &error) {
            Report(Format(
                "Wendal-9816 BakingChallengeIsMainQuestActiveValidator, model: {0}, subquests: {1}, exception: {2}",
                true, hasSubQuests, error.what()));
            // A model whose check throws is hidden, and the exception goes no further.
            return false;
        }
    }

    static void Describe(TypeDescription<BakingChallengeIsMainQuestActiveValidator> type) {
        type.Base<AbstractEventModelValidator>();
    }

private:
    // Looks only at the first sub-quest. While that run is active the opt-in quest is refused, and
    // the main quest passes in its place. A null first entry lets the opt-in quest through without
    // a look at its time.
    static bool IsOptInOpen(const ITierChallengeOptInQuestModel &optIn, bool &hasSubQuests) {
        const std::vector<IEventModel *> subQuests = optIn.GetSubQuests();
        hasSubQuests = !subQuests.empty();
        if (hasSubQuests)
            return !subQuests[0] || (optIn.IsActiveWithTimeLeft() && !subQuests[0]->IsActive());
        // Without a sub-quest there is no run to join, so this is logged and the opt-in quest
        // stays hidden.
        Report(Format("[BakingChallengeIsMainQuestActiveValidator] tierChallengeOptInQuestModel: {0}, no subquests "
                      "found! Subquests: {1}",
                      optIn.Id(), Join(",", optIn.SubQuestIds())));
        return false;
    }

    static void Report(std::string_view message) {
        Services::GetLogger<BakingChallengeIsMainQuestActiveValidator>().Error(message);
    }
};
DESCRIBED_TYPE(BakingChallengeIsMainQuestActiveValidator, "Tarrowby.BakingChallengeIsMainQuestActiveValidator")

// Lets the popup open by itself once in each session of the app, while the challenge is active.
class BakingChallengePopupSequencedValidator final : public AssetValidator {
public:
    bool IsValid() override {
        // The exchange has to stay last. If the quest or the feature isn't ready, evaluation stops
        // before it, and the one opening is still available for a later call.
        return FindFirstActiveQuest<ITierChallengeOptInQuestModel>() &&
               IsFeatureReady(&Type::Of<TierChallengeFeature>()) && !std::exchange(alreadyRunThisSession, true);
    }

    static void Describe(TypeDescription<BakingChallengePopupSequencedValidator> type) { type.Base<AssetValidator>(); }

private:
    // Not saved, so a new validator object starts with false again.
    bool alreadyRunThisSession = false;
};
DESCRIBED_TYPE(BakingChallengePopupSequencedValidator, "Tarrowby.BakingChallengePopupSequencedValidator")

}
