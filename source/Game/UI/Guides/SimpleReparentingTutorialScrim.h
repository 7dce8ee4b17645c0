#pragma once

#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

// A scrim inside a screen, which lights things by moving them below a parent that is drawn above it.
class SimpleReparentingTutorialScrim final : public Component {
public:
    struct TargetEntry {
        Ref<Transform> target;
        Ref<Transform> aboveScrimParent;
        static void Describe(TypeDescription<TargetEntry> type);
    };
    // Those without an entry are left alone.
    using Targets = std::vector<Transform *>;

    // What was lit before goes back. With an action, a tap anywhere calls it.
    void ShowScrim(const Targets &targets) { ShowScrim({}, targets); }
    void ShowScrim(Action tapToContinueAction, const Targets &targets);
    void HideScrim();
    void HideScrimImmediate();

    void PlaceObjectsAboveScrim(const Targets &targets);
    void ReturnObjectsAboveScrim();

    void SetTapToContinueButtonActive(bool active);
    // In place of all that listen to the button.
    void SetTapToContinueCallback(Action action);

    static void Describe(TypeDescription<SimpleReparentingTutorialScrim> type);

private:
    static constexpr float FADE_TIME = 0.1f;
    static constexpr float SCRIM_SHOW_OPACITY = 0.65f;

    // Where it belongs.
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
