/*
 * Keeps one count of the popups that opened by themselves since the last level was loaded, and
 * works out how many may still follow. Events raise or reset the count, and sequences lower their
 * own limit to what Left returns.
 */
#include "Game/UI/Sequences/UnaskedPopups.h"

#include "Game/Events/CampaignEvents.h"
#include "Game/Events/PresenceEvents.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/Sequences/PopupSequenceConfig.h"
#include "Game/UI/Validators/ValidatorRules.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/Popup.h"

namespace Tarrowby {

using namespace Norvex;

UnaskedPopups::UnaskedPopups() {
    const auto events = Services::Event();
    events->AddEventHandler<PopupDisplayedEvent>(this, &UnaskedPopups::OnDisplayed);
    // Letters are counted even while areComing is false, unlike displayed popups.
    events->AddEventHandler<CRMPopUpOpenedEvent>(this, &UnaskedPopups::OnLetter);
    events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &UnaskedPopups::OnLevelLoadComplete);
    events->AddEventHandler<PlayerReturned>(this, &UnaskedPopups::OnLevelLoadComplete);
}

// Doesn't count the popup of a won level, which belongs to the level, nor the achievement banner before it, which
// closes by itself.
void UnaskedPopups::OnDisplayed(PopupDisplayedEvent &event) {
    const int32_t type = event.PopupConfig ? event.PopupConfig->type : 0;
    if (areComing && type != CanvasViewType::WIN_LEVEL && type != CanvasViewType::ACHIEVEMENT_SLIDER)
        ++count;
}

int32_t UnaskedPopups::Left() {
    // Stands for no limit. Callers add to it, as ScriptablePopupSequencer does with shownBefore,
    // so the largest int32_t would overflow.
    constexpr int32_t any = 1000;
    const auto counter = FindService<UnaskedPopups>();
    if (counter && counter->isInterrupted)
        return 0;
    const auto config = FindConfig<PopupSequenceConfig>();
    const PopupSequenceOverride *all = config ? config->TryGet("BetweenLevels") : nullptr;
    // With a limit of 3 and a count of 2, 1 is left. A count of 4 gives 0 rather than -1.
    return counter && all && all->LimitPerExecution ? std::max(all->GetLimitCount() - counter->count, 0) : any;
}

void UnaskedPopups::Describe(TypeDescription<UnaskedPopups> type) { type.Constructor<>(); }
DESCRIBED_TYPE(UnaskedPopups, "Tarrowby.UnaskedPopups")

}
