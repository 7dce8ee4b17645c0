#pragma once

#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

// A scrim inside a screen. It lights elements by moving them to a parent that is drawn above the scrim.
class SimpleReparentingTutorialScrim final : public Component {
public:
    struct TargetEntry {
        Ref<Transform> target;
        Ref<Transform> aboveScrimParent;
        static void Describe(TypeDescription<TargetEntry> type);
    };
    // The elements to light. Those without a TargetEntry are ignored.
    using Targets = std::vector<Transform *>;

    // Shows the scrim and lights these targets in place of earlier ones. A tap anywhere calls the action, if there is
    // one.
    void ShowScrim(const Targets &targets) { ShowScrim({}, targets); }
    void ShowScrim(Action tapToContinueAction, const Targets &targets);
    void HideScrim();
    void HideScrimImmediate();

    void PlaceObjectsAboveScrim(const Targets &targets);
    void ReturnObjectsAboveScrim();

    void SetTapToContinueButtonActive(bool active);
    // Replaces all click listeners of the tap-to-continue button.
    void SetTapToContinueCallback(Action action);

    static void Describe(TypeDescription<SimpleReparentingTutorialScrim> type);

private:
    static constexpr float FADE_TIME = 0.1f;
    static constexpr float SCRIM_SHOW_OPACITY = 0.65f;

    // A lit element, and where to put it back.
    struct Lifted {
        Ref<Transform> target;
        Ref<Transform> parent;
        int siblingIndex;
    };

    void FadeTo(float alpha, Action onComplete);

    std::vector<TargetEntry> targetEntries;
    Ref<Image> scrim;
    Ref<Button> tapToContinueButton;

    std::vector<Lifted> lifted;
};

}
