#pragma once

#include "Game/UI/Pages/NavigationLocation.h"

#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// Shows an on or off state: with a clip for the change, or with one that shows the new state at once. A clip that is
// null is skipped.
class BinaryStateController final : public Component {
public:
    void AnimateOn() { AnimateState(true); }
    void AnimateOff() { AnimateState(false); }
    void AnimateState(bool state) { PlayAnimation((state ? animateOn : animateOff).Get()); }
    void ToggleOn() { ToggleState(true); }
    void ToggleOff() { ToggleState(false); }
    void ToggleState(bool state) { PlayAnimation((state ? toggleOn : toggleOff).Get()); }
    void PlayAnimation(AnimationClip *clip);

    static void Describe(TypeDescription<BinaryStateController> type);

private:
    Ref<ClipPlayer> animation;
    Ref<AnimationClip> animateOff;
    Ref<AnimationClip> animateOn;
    Ref<AnimationClip> toggleOff;
    Ref<AnimationClip> toggleOn;
};

// A tab, which is a toggle in its bar's toggle group.
class ToggleGroupedNavigatorButton : public Component, public IToggleGroupedNavigatorButton {
public:
    void SetNavigationLocation(const std::string &locId) override { locationId = locId; }
    void SetOnButtonClicked(ClickCallback callback) override { onButtonClicked = std::move(callback); }
    void SetNavButtonSelected(bool selected, bool animate) override;
    void ToggleDividers(bool left, bool right) override;
    void OnToggleValueChanged(bool selected);

    static void Describe(TypeDescription<ToggleGroupedNavigatorButton> type);

protected:
    void OnCreated() override;

private:
    Ref<Toggle> toggle;
    std::vector<Ref<BinaryStateController>> stateControllers;
    Ref<SceneObject> leftDivider;
    Ref<SceneObject> rightDivider;

    std::string locationId;
    ClickCallback onButtonClicked;
};

}
