/*
 * Controls what covers the challenge's screen while the player arrives. Entering the challenge or
 * changing to its world puts the overlay up, whichever event comes first, and the start of the
 * flow takes it down. Once the screen is shown, the current popup is closed for a player who
 * hasn't joined yet.
 */
#include "Game/LiveEvents/TallCake/TierChallengeCanvas.h"

#include "Game/EventKit/Quests/GameActiveQuestHelper.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/LiveEvents/TallCake/ITierChallengeModels.h"
#include "Game/Player/ILevelProgression.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/Popup.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void TierChallengeCanvas::OnCreated() {
    AutoRotatableCanvasView::OnCreated();
    const auto events = Norvex::Services::Event();
    events->AddEventHandler<TierChallengeEnter>(this, &TierChallengeCanvas::AddHidingOverlay);
    events->AddEventHandler<DoTierChallengeFlow>(this, &TierChallengeCanvas::AsyncRemoveHidingOverlay);
    events->AddEventHandler<WorldTypeChanged>(this, &TierChallengeCanvas::OnWorldTypeChanged);
}

void TierChallengeCanvas::ShowView() {
    // Requests to show the view are ignored while it is inactive or disabled.
    if (IsActiveAndEnabled())
        AutoRotatableCanvasView::ShowView();
}

void TierChallengeCanvas::OnShowComplete() {
    AutoRotatableCanvasView::OnShowComplete();
    const auto *challenge = GameActiveQuestHelper::GetActiveQuestByType<ITierChallengeOptInQuestModel>();
    // Without an active opt-in quest, or once the player has joined, popups are left open.
    if (!challenge || challenge->OptedIn())
        return;
    if (Norvex::AbstractPopup *popup = Norvex::Services::Popup()->CurrentPopup())
        popup->Close();
}

void TierChallengeCanvas::OnWorldTypeChanged(WorldTypeChanged &event) {
    // Changing to another world leaves the overlay as it is; only the flow's start removes it.
    if (event.Type == WorldType::TIER_CHALLENGE)
        AddHidingOverlay();
}

void TierChallengeCanvas::AsyncRemoveHidingOverlay() {
    Norvex::Services::Async()->AtEndOfFrame(Action(this, [this] { hidingOverlay->SetActive(false); }));
}

void TierChallengeCanvas::Describe(TypeDescription<TierChallengeCanvas> type) {
    type.Base<AutoRotatableCanvasView>().Fields<&TierChallengeCanvas::hidingOverlay>();
}
DESCRIBED_TYPE(TierChallengeCanvas, "Tarrowby.TierChallengeCanvas")

}
