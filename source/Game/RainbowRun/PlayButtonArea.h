#pragma once

#include "Game/RainbowRun/IRainbowRunTrackerView.h"
#include "Game/UI/Binding/ModelBindableObjectManager.h"

#include "Hostside/Canvas/RectTransform.h"

// Makes room on the map for the play button and the rainbow run's tracker.
namespace Tarrowby {

// Moves the play button up while the rainbow run's tracker is open.
class PlayButtonAreaManager final : public Component {
public:
    static void Describe(TypeDescription<PlayButtonAreaManager> type);

protected:
    void OnCreated() override;

private:
    void OnTrackerFlowStart();
    void OnTrackerFlowComplete();

    Ref<RectTransform> playButton;
    float rainbowPlayButtonPosY = 0;
    Ref<IRainbowRunTrackerView> rainbowRunTracker;

    float defaultPlayButtonPosY = 0;
};

// The slot for the trackers of events. Each of them moves the rainbow run's tracker further up.
class PlayButtonEventTrackerManager final : public ModelBindableObjectManager {
public:
    static void Describe(TypeDescription<PlayButtonEventTrackerManager> type);

protected:
    void OnCreated() override;
    void OnLayoutUpdated() override;

private:
    Ref<RectTransform> rainbowRunTrackerObject;
    float rainbowRunTrackerOffsetPerActiveObject = 100;

    float rainbowRunTrackerOriginalYPosition = 0;
};

}
