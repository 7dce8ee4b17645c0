#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/EventList.h"

namespace Norvex {
class SoundDefinition;
}

namespace Tarrowby {

// A switch with a picture for each state. When its screen is hidden, it returns to its default state. Wire a button to
// OnClicked.
class ToggleableButton : public Norvex::AbstractBindableComponent {
public:
    bool IsToggled() const { return isToggled; }
    // The new state is shown at the next bind.
    void SetToggled(bool is) { isToggled = is; }
    virtual void OnClicked();

    void Bind() override { UpdateSprite(); }
    void Unbind() override { isToggled = defaultToggeledState; }

    static void Describe(TypeDescription<ToggleableButton> type);

protected:
    void OnCreated() override;
    virtual void OnChanged();
    virtual void UpdateSprite();

    Ref<Image> toggleImage;

private:
    Ref<Sprite> toggledOnSprite;
    Ref<Sprite> toggledOffSprite;
    bool defaultToggeledState = false;
    Ref<Norvex::SoundDefinition> toggleOnSound;
    Ref<Norvex::SoundDefinition> toggleOffSound;
    EventList toggeledOnFunction;
    EventList toggeledOffFunction;

    bool isToggled = false;
};

// A check box: its picture is a mark that is shown or hidden.
class ToggleCheckBox final : public ToggleableButton {
public:
    // If invokeOnChanged is false, only the picture changes: no listener is called, and no sound is played.
    void SetToggleState(bool state, bool invokeOnChanged);

    static void Describe(TypeDescription<ToggleCheckBox> type);

protected:
    void UpdateSprite() override;
};

}
