/*
 * Sets the heights of the play button and of the rainbow run's tracker, and leaves their x as it
 * is. The play button takes its raised height when the tracker's flow starts; when the flow
 * completes, it stays there or goes back, depending on whether the tracker is open. The tracker's
 * own height follows the number of active objects in the slot. Both components note the original
 * height in OnCreated, before they move anything.
 */
#include "Game/RainbowRun/PlayButtonArea.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

static void SetAnchoredHeight(RectTransform &rect, float y) {
    rect.SetAnchoredPosition({rect.AnchoredPosition().x, y});
}

void PlayButtonAreaManager::OnCreated() {
    defaultPlayButtonPosY = playButton->AnchoredPosition().y;
    Norvex::EventService &events = *Norvex::Services::Event();
    events.AddEventHandler<StartRainbowRunTrackerFlow>(this, &PlayButtonAreaManager::OnTrackerFlowStart);
    events.AddEventHandler<RainbowRunTrackerFlowComplete>(this, &PlayButtonAreaManager::OnTrackerFlowComplete);
}

void PlayButtonAreaManager::OnTrackerFlowStart() { SetAnchoredHeight(*playButton, rainbowPlayButtonPosY); }

void PlayButtonAreaManager::OnTrackerFlowComplete() {
    // Without a tracker the button goes back to its default height, as it does with a collapsed
    // one.
    const bool isOpen = rainbowRunTracker && !rainbowRunTracker->IsCollapsed();
    SetAnchoredHeight(*playButton, isOpen ? rainbowPlayButtonPosY : defaultPlayButtonPosY);
}

void PlayButtonEventTrackerManager::OnCreated() {
    ModelBindableObjectManager::OnCreated();
    rainbowRunTrackerOriginalYPosition = rainbowRunTrackerObject->AnchoredPosition().y;
}

void PlayButtonEventTrackerManager::OnLayoutUpdated() {
    // Counted from the original height, not the present one, so that repeated updates don't add
    // up. With an offset of 100, two active objects put the tracker at 200 above the original.
    const float offset = rainbowRunTrackerOffsetPerActiveObject * float(ActiveObjectCount());
    SetAnchoredHeight(*rainbowRunTrackerObject, rainbowRunTrackerOriginalYPosition + offset);
}

void PlayButtonAreaManager::Describe(TypeDescription<PlayButtonAreaManager> type) {
    using Self = PlayButtonAreaManager;
    type.Base<Component>().Fields<&Self::playButton, &Self::rainbowPlayButtonPosY, &Self::rainbowRunTracker>();
}
void PlayButtonEventTrackerManager::Describe(TypeDescription<PlayButtonEventTrackerManager> type) {
    using Self = PlayButtonEventTrackerManager;
    type.Base<ModelBindableObjectManager>()
        .Fields<&Self::rainbowRunTrackerObject, &Self::rainbowRunTrackerOffsetPerActiveObject>();
}
DESCRIBED_TYPE(PlayButtonAreaManager, "Tarrowby.PlayButtonAreaManager")
DESCRIBED_TYPE(PlayButtonEventTrackerManager, "Tarrowby.PlayButtonEventTrackerManager")

}
