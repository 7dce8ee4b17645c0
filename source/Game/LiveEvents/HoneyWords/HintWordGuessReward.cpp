/*
 * Pays a reward out as extra tries in the active hint words quest, which FindEvent looks up by its
 * interface.
 */
#include "Game/EventKit/EventLookup.h"
#include "Game/EventKit/EventRewards.h"
#include "Game/LiveEvents/HoneyWords/HintWordsQuestModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

class HintWordGuessReward final : public EventTokenReward {
public:
    static void Describe(TypeDescription<HintWordGuessReward> type);

private:
    IEventModel *FindEvent() const override { return FindFirstActiveQuest<IHintWordsQuestModel>(); }
    void GiveTo(IEventModel &event, int32_t count) const override {
        // Adds to the present tries: 3 and a count of 2 give 5. Does nothing if the event has no
        // HintWordsQuestModel.
        if (auto *tries = event.Find<HintWordsQuestModel>())
            tries->SetTryAmount(tries->TryAmount() + count);
    }
};
DESCRIBED_STRATEGY(HintWordGuessReward, EventTokenReward)

}
