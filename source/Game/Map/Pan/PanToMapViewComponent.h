#pragma once

#include "Game/Map/Pan/PanTargetMapView.h"
#include "Hostside/Canvas/PointerEvent.h"

namespace Hostside {
class Graphic;
}

namespace Tarrowby {

// Covers the screen, and reports the taps on it.
class PassthroughTapHandler final : public Component, public IPointerDownHandler, public IPointerUpHandler {
public:
    Signal<PassthroughTapHandler, PointerEvent &> OnTap;
    Signal<PassthroughTapHandler, PointerEvent &> OnTapRelease;

    bool Interactable() const;
    void SetInteractable(bool is);

    void OnPointerDown(PointerEvent &event) override { OnTap.Raise(event); }
    void OnPointerUp(PointerEvent &event) override;

    static void Describe(TypeDescription<PassthroughTapHandler> type);

private:
    Ref<Graphic> raycastBlocker;
};

// Shows where an event's goal lies: the map pans there and back to the airship, or a tooltip names the island. A tap
// skips the pan; a tap on the play button also presses that button.
//
// The event's popup calls Setup when it is set up, Play when it has made way, and Cleanup when it hides.
class PanToMapViewComponent final : public Component {
public:
    static constexpr float PAN_SPEED = 7.5f;
    static constexpr bool TAP_TO_SKIP_TOOLTIPS = true;

    void Setup();
    // Returns a routine that goes on even while this component is inactive. If pans are disabled, calls whenComplete at
    // once and returns null.
    Routine Play(IMapPanAnimationModel &model, Action whenComplete);
    // Ends the pan at once. Does nothing if it hasn't begun.
    void Skip();
    void Cleanup();

    static void Describe(TypeDescription<PanToMapViewComponent> type);

private:
    static Routine PlayCR(Ref<PanToMapViewComponent> self, int32_t target);
    // Returns false, and shows no tooltip, if the target is on the island that is shown, so that the map can pan there.
    bool SetupTooltip(const IslandDefault &island, int32_t target);
    Routine StartPanTo(IslandDefault &island, int32_t target);
    static float PlayShowAnimation(const IslandDefault &island, const IMapPanAnimationModel *model);
    void Complete();
    void CleanupTracking();

    void OnTap(PointerEvent &pointer);
    void OnTapRelease(PointerEvent &pointer);

    Ref<PanToMapViewNextIslandTooltip> tooltip;
    Ref<PassthroughTapHandler> skipDetector;

    Action onComplete;
    Routine mainRoutine;
    Routine panningRoutine;
    Ref<IMapPanAnimationModel> savedModel;
    bool cameraMoved = false;
};

}
