#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"

namespace Hostside {
class Button;
class Image;
class Sprite;
}

namespace Norvex {
class SoundDefinition;
class VibrationDefinition;
}

namespace Tarrowby {

enum class SoundType : int32_t { MusicOn, SfxOn, VibrationOn };

// Lets the button on its object switch music, sounds or vibration, and shows with a picture whether that is on.
class SoundSettingsButtonWidget final : public Norvex::AbstractBindableComponent {
public:
    SoundType soundType = SoundType::MusicOn;

    void Bind() override;
    void Unbind() override;
    void Refresh();

    static void Describe(TypeDescription<SoundSettingsButtonWidget> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void OnButtonClicked();
    void DispatchChange(std::string_view name, bool isOn) const;
    void PlayToggleSound() const;
    void UpdateSprite() const;

    // If null, the image on the same object is used.
    Ref<Image> buttonImage;
    Ref<Sprite> toggledOnSprite;
    Ref<Sprite> toggledOffSprite;
    // Both may be null.
    Ref<Norvex::SoundDefinition> toggleOnSound;
    Ref<Norvex::VibrationDefinition> toggleOnVibration;

    Ref<Button> button;
    bool isToggled = false;
};

}
