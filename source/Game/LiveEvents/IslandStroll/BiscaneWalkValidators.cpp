/*
 * Lets the walk's intro run in an event sequence if an active walk is past its popup cooldown and
 * the base validator agrees.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/IslandStroll/IBiscaneWalkQuestModel.h"

namespace Tarrowby {

using namespace Norvex;

class BiscaneWalkRunOnceSequencedEventValidator final : public RunOnceSequencedEventValidator {
public:
    bool IsDataValid(const IContext *const &context) override {
        // Validating has a side effect: a walk whose rewards are granted is restarted first, so
        // that the check below already sees its new state.
        for (IBiscaneWalkQuestModel *walk : FindEvents<IBiscaneWalkQuestModel>()) {
            if (walk->State() == QuestModelState::RewardsGranted)
                walk->ResetQuest();
        }
        return FindInEvents(&WantsIntro) && RunOnceSequencedEventValidator::IsDataValid(context);
    }

    static void Describe(TypeDescription<BiscaneWalkRunOnceSequencedEventValidator> type) {
        type.Base<RunOnceSequencedEventValidator>();
    }

private:
    static bool WantsIntro(IBiscaneWalkQuestModel &walk) {
        return walk.IsActive() && IsExactly(walk, "BiscaneWalkQuestModel") && walk.CanShowIntroPopup();
    }
};
DESCRIBED_TYPE(BiscaneWalkRunOnceSequencedEventValidator, "Tarrowby.BiscaneWalkRunOnceSequencedEventValidator")

}
