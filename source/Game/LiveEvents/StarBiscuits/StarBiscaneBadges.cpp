/*
 * Shows the event's stars on two kinds of badge. The map badge takes its behaviour from its base
 * class. The level badge stores no star count: Refresh and CanShowLoseProgress work it out anew
 * through Stars(), from the current score and the level's definition, so it is 0 where either is
 * missing.
 */
#include "Game/EventKit/Badges/CollectionQuestBadges.h"
#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/EventKit/Level/ILevelEventTraits.h"
#include "Game/Levels/GameMoves.h"
#include "Game/Levels/LevelDataPayload.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// The badge on the map, with the stars of won levels.
class StarBiscaneQuestBadge final : public CountingCollectionQuestBadge {
public:
    static void Describe(TypeDescription<StarBiscaneQuestBadge> type) { type.Base<CountingCollectionQuestBadge>(); }
};
DESCRIBED_TYPE(StarBiscaneQuestBadge, "Tarrowby.StarBiscaneQuestBadge")

// The event's progress badge for a level, with the stars that the current score is worth.
class StarBiscaneCollectionProgressBadge final : public BaseQuestProgressBadge {
public:
    void Refresh() override {
        const auto *event = ModelAs<IBaseCollectionEvent>();
        if (!event)
            return;
        const int32_t count = Stars();
        const int32_t gain = event->GetCount(true);
        progressCountText->SetText(ToText(Context() == ProgressBadgeContext::ACHIEVEMENTS ? gain : count - gain));
        // A count of 0 hides the badge on the collection shelf only; in other contexts it is shown
        // even then.
        Host()->SetActive(count > 0 || Context() != ProgressBadgeContext::COLLECTION_SHELF);
    }

    static void Describe(TypeDescription<StarBiscaneCollectionProgressBadge> type) {
        type.Base<BaseQuestProgressBadge>().Fields<&StarBiscaneCollectionProgressBadge::progressCountText>();
    }

protected:
    // The shelf follows the same rule as the win progress.
    bool CanShowContextCollectionShelf(IEventModel &model) override { return CanShowWinProgress(model); }
    bool CanShowLoseProgress(IEventModel &model) override {
        // A lost level that is worth no stars shows no badge, whatever the base class would say.
        return Stars() > 0 && BaseQuestProgressBadge::CanShowLoseProgress(model);
    }

private:
    // The stars that the current score is worth; 0 outside of levels.
    static int32_t Stars() {
        // Services, module and level definition may each be null, so every step is checked before
        // the next one uses it.
        const ServiceRef<MatchGame::ILevelManager> levels;
        const ServiceRef<ILevelDataPayload> payload;
        const GameScore *score = levels ? levels->GetModule<GameScore>() : nullptr;
        const LevelDefinition *level = payload ? payload->GetLevelDefinition() : nullptr;
        return score && level ? level->modelPrototype.GetStarsWithScore(int32_t(score->GetValue())) : 0;
    }

    Ref<Label> progressCountText;
};
DESCRIBED_TYPE(StarBiscaneCollectionProgressBadge, "Tarrowby.StarBiscaneCollectionProgressBadge")

}
