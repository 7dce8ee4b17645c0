/*
 * Keeps a button, its picture and one of the sound settings in step. Bind listens to the button
 * and reads the setting; a click then flips the shown state, writes it to the settings if they
 * differ, reports the change, and gives feedback by vibration, sound and picture. The setting is
 * reached through a table of member pointers, so the rest of the code is nearly the same for each
 * type.
 */
#include "Game/UI/Controls/SoundSettingsButtonWidget.h"

#include "Engine/Haptics/VibrationService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Text/TextWidgets.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

using Norvex::Services;
using Norvex::SoundSettings;

namespace {

// One setting: the name it is reported under, and the getter and setter to call on the settings
// object.
struct SoundSwitch {
    std::string_view analyticsName;
    bool (SoundSettings::*isOn)() const;
    void (SoundSettings::*set)(bool);
};

const SoundSwitch &SwitchOf(SoundType type) {
    // In the order of SoundType, whose value is the index: VibrationOn is 2 and picks the third
    // row. A new type needs its row at the same place.
    static constexpr SoundSwitch switches[] = {
        {"music", &SoundSettings::MusicOn, &SoundSettings::SetMusicOn},
        {"sfx", &SoundSettings::SfxOn, &SoundSettings::SetSfxOn},
        {"vibration", &SoundSettings::VibrationOn, &SoundSettings::SetVibrationOn},
    };
    // The cast turns a negative value into a huge one, so this one test catches values on both
    // sides of the range.
    if (size_t(type) >= std::size(switches))
        throw OutOfRangeError("soundType");
    return switches[size_t(type)];
}

}

void SoundSettingsButtonWidget::OnCreated() {
    AbstractBindableComponent::OnCreated();
    button = GetComponent<Button>();
    if (!buttonImage)
        buttonImage = GetComponent<Image>();
}

void SoundSettingsButtonWidget::OnDestroyed() {
    AbstractBindableComponent::OnDestroyed();
    // Takes the handler off the button even if the component is destroyed while bound.
    Unbind();
}

void SoundSettingsButtonWidget::Bind() {
    // Makes a repeated Bind harmless: with two handlers, one click would switch the setting and
    // switch it back.
    Unbind();
    button->Clicked.Add(Delegate(this, &SoundSettingsButtonWidget::OnButtonClicked));
    Refresh();
}

void SoundSettingsButtonWidget::Unbind() {
    // The button is null until OnCreated has found it.
    if (button)
        button->Clicked.Remove(Delegate(this, &SoundSettingsButtonWidget::OnButtonClicked));
}

void SoundSettingsButtonWidget::Refresh() {
    isToggled = (Services::Sound()->Settings().*SwitchOf(soundType).isOn)();
    UpdateSprite();
}

void SoundSettingsButtonWidget::OnButtonClicked() {
    const SoundSwitch &setting = SwitchOf(soundType);
    SoundSettings &settings = Services::Sound()->Settings();
    // Flips what the player sees, not the setting. If the setting was switched on elsewhere while
    // the button still shows off, a click makes the button show on, and nothing is written or
    // reported.
    isToggled = !isToggled;
    const bool changes = (settings.*setting.isOn)() != isToggled;
    if (changes) {
        (settings.*setting.set)(isToggled);
        DispatchChange(setting.analyticsName, isToggled);
    }
    if (changes && soundType == SoundType::VibrationOn && toggleOnVibration)
        toggleOnVibration->Vibrate();
    // Comes first, since the toggle's sound can't be heard until sounds are switched on.
    settings.NotifyListeners();
    PlayToggleSound();
    UpdateSprite();
}

void SoundSettingsButtonWidget::DispatchChange(std::string_view name, bool isOn) const {
    Norvex::AppConfigEvent event;
    event.configID = name;
    event.configValue = isOn ? 100 : 0;
    Services::Event()->Dispatch(event);
}

void SoundSettingsButtonWidget::PlayToggleSound() const {
    // Switching off is silent, as is a button without a sound.
    if (toggleOnSound && isToggled)
        Services::Sound()->PlaySound(toggleOnSound.Get());
}

void SoundSettingsButtonWidget::UpdateSprite() const {
    buttonImage->SetSprite((isToggled ? toggledOnSprite : toggledOffSprite).Get());
}

DESCRIBED_ENUM(SoundType, "Tarrowby.SoundType", {"MusicOn", SoundType::MusicOn}, {"SfxOn", SoundType::SfxOn},
               {"VibrationOn", SoundType::VibrationOn})

void SoundSettingsButtonWidget::Describe(TypeDescription<SoundSettingsButtonWidget> type) {
    using Self = SoundSettingsButtonWidget;
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::buttonImage, &Self::toggledOnSprite, &Self::toggledOffSprite, &Self::toggleOnSound,
                &Self::toggleOnVibration, &Self::soundType>();
}
DESCRIBED_TYPE(SoundSettingsButtonWidget, "Tarrowby.SoundSettingsButtonWidget")

}
