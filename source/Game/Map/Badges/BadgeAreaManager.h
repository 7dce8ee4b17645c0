#pragma once

#include "Game/RainbowRun/IRainbowRunTrackerView.h"

#include "Hostside/Canvas/RectTransform.h"

namespace Tarrowby {

// Shortens the columns of badges to make room for a collection's progress above and the rainbow run's tracker below.
class BadgeAreaManager final : public Component {
public:
    void UpdateBadgeAreaMax(bool shrinkForProgressHud);
    void UpdateBadgeAreaMin(bool shrinkForRainbowRunTracker);
    // Updates the columns when their offsets change, as they may when the phone is turned.
    void OnFieldsChanged() override;

    static void Describe(TypeDescription<BadgeAreaManager> type);

protected:
    void OnCreated() override;

private:
    void OnRainbowRunTrackerFlowStart() { UpdateBadgeAreaMin(true); }
    void OnRainbowRunTrackerFlowComplete();

    Ref<RectTransform> leftHud, rightHud;
    float progressHudOffset = 0;
    float rainbowRunTrackerOffset = 0;
    // May be null.
    Ref<IRainbowRunTrackerView> rainbowRunTracker;

    bool isCreated = false;
    bool isShrunkForProgressHud = false;
    bool isShrunkForRainbowRunTracker = false;
    float leftHudStartingMaxOffset = 0, rightHudStartingMaxOffset = 0;
    float leftHudStartingMinOffset = 0, rightHudStartingMinOffset = 0;
};

}
