#pragma once

#include "Game/UI/Pages/NavigationLocation.h"

#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// Shows that something is on or off, with a clip that goes there or one that is there at once. A clip that is not named
// is not played.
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

// A tab, which is a toggle in the group of its bar.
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
