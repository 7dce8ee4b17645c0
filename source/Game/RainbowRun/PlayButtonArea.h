#pragma once

#include "Game/RainbowRun/IRainbowRunTrackerView.h"
#include "Game/UI/Binding/ModelBindableObjectManager.h"

#include "Hostside/Canvas/RectTransform.h"

// How the map's play button and the rainbow run's tracker make room.
namespace Tarrowby {

// The button stands higher while the tracker is open.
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

// The slot for the trackers of events. That of the run stands above them all.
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
