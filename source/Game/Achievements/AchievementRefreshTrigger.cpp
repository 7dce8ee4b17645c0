#include "Game/Achievements/AchievementEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/UI/Sequences/ScriptableTriggerSequencer.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Updates the achievements and the map's badges at each arrival at the map, before the badges are animated.
class AchievementRefreshTrigger final : public ScriptableSequencedTrigger {
public:
    void Execute(Action onComplete) override {
        ScriptableSequencedTrigger::Execute(std::move(onComplete));
        Norvex::Services::Event()->Dispatch<AchievementRefreshEvent>();
        Norvex::Services::Event()->Dispatch<CheckMapBadges>();
        Complete();
    }

    static void Describe(TypeDescription<AchievementRefreshTrigger> type) { type.Base<ScriptableSequencedTrigger>(); }
};
DESCRIBED_TYPE(AchievementRefreshTrigger, "Tarrowby.AchievementRefreshTrigger")

}
