#pragma once

#include "Hostside/Canvas/Selectable.h"

#include <vector>

namespace Hostside {

class Toggle;

// Lets only one of its toggles be on.
class ToggleGroup final : public Component {
public:
    // Whether a click can switch off the toggle that is on.
    bool AllowsSwitchOff() const { return allowsSwitchOff; }
    void SetAllowsSwitchOff(bool does) { allowsSwitchOff = does; }
    const std::vector<Toggle *> &Toggles() const { return toggles; }
    // The toggle that is on, or null.
    Toggle *Active() const;
    void SetAllOff();

    static void Describe(TypeDescription<ToggleGroup> type);

private:
    friend Toggle;

    bool allowsSwitchOff = false;
    std::vector<Toggle *> toggles;
};

class Toggle : public Selectable, public IPointerClickHandler {
public:
    Signal<Toggle, bool> ValueChanged;

    bool IsOn() const { return isOn; }
    void SetOn(bool on) { Set(on, true); }
    void SetOnWithoutNotify(bool on) { Set(on, false); }

    ToggleGroup *Group() const { return group.Get(); }
    void SetGroup(ToggleGroup *newGroup);
    // A graphic that is visible only while the toggle is on.
    Graphic *Mark() const { return mark.Get(); }
    void SetMark(Graphic *graphic);

    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<Toggle> type);

    void OnFieldsChanged() override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Set(bool on, bool notifies);
    void Show(bool on, bool notifies);
    void JoinGroup(bool joins);
    void SwitchOthersOff(bool notifies);

    bool isOn = false;
    Ref<Graphic> mark;
    Ref<ToggleGroup> group;
    EventList onValueChanged;
};

}

using namespace Hostside;
