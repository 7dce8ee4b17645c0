/*
 * Follows tutorial events and keeps the board in one of three states: open, limited to cutouts, or
 * fully locked while a tutorial is refreshed.
 */
#include "Game/Levels/TutorialInputLock.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

void TutorialInputLock::Initialize() {
    const auto events = Norvex::Services::Event();
    events->AddEventHandler<Norvex::ShowTutorialOverlay>(this, &TutorialInputLock::OnShowTutorialOverlay);
    events->AddEventHandler<Norvex::UpdateTutorialOverlayCutouts>(this, &TutorialInputLock::OnUpdateCutouts);
    events->AddEventHandler<Norvex::HideTutorialOverlay>(this, &TutorialInputLock::OnHideTutorialOverlay);
    events->AddEventHandler<Norvex::ResetTutorialComponents>(this, &TutorialInputLock::OnResetTutorialComponents);
}

bool TutorialInputLock::Allows(const Vector2 &point) const {
    // lockDown outranks the cutouts; with neither, every point is allowed.
    if (lockDown || !cutouts)
        return !lockDown;
    return Norvex::AnyAllowsInput(*cutouts, point);
}

void TutorialInputLock::OnShowTutorialOverlay(Norvex::ShowTutorialOverlay &event) {
    lockDown = false;
    cutouts = event.cutouts;
}

void TutorialInputLock::OnUpdateCutouts(Norvex::UpdateTutorialOverlayCutouts &event) {
    // An update without a running tutorial must not create cutouts, as even an empty list would
    // end the unrestricted state.
    if (!cutouts && !lockDown)
        return;
    // During a refresh the cutouts are gone, so a list is needed before the insertion below.
    if (event.ClearOlderCutouts || !cutouts)
        cutouts.emplace();
    lockDown = false;
    cutouts->insert(cutouts->end(), event.NewCutouts.begin(), event.NewCutouts.end());
}

void TutorialInputLock::OnHideTutorialOverlay() {
    lockDown = false;
    cutouts.reset();
}

void TutorialInputLock::OnResetTutorialComponents(Norvex::ResetTutorialComponents &event) {
    // Must read cutouts before they are reset. Testing lockDown too keeps the lock through a
    // second refresh in a row.
    lockDown = event.refreshing && (cutouts || lockDown);
    cutouts.reset();
}

}
