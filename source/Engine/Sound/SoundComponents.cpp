/*
 * Connects objects in a scene to the sound system. Most of these components don't play anything
 * themselves: they dispatch a PlaySoundEvent or PlayMusicEvent and leave the playing to whoever
 * handles it, while SoundListener and StopSoundsComponent call the sound service directly.
 * SoundSettingsWidget works in both directions, since it writes the player's choices to the shared
 * SoundSettings and redraws its toggles when these settings change.
 */
#include "Engine/Sound/SoundComponents.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Selectable.h"

namespace Norvex {

// Shared by the clip and animation components. A null definition or a missing event service means
// silence, not an error.
static void DispatchPlaySound(const Ref<SoundDefinition> &definition) {
    if (!definition)
        return;
    PlaySoundEvent event;
    event.Definition = definition;
    if (const auto events = Services::Event())
        events->Dispatch(event);
}

void MusicPlayer::OnStart() {
    if (playOnAwake)
        WhenAppIsInitialized(Delegate(this, &MusicPlayer::Play));
}

// The event goes out one frame later, and the definition is read only then.
void MusicPlayer::Play() {
    Services::Async()->OnNextFrame(Action(this, [this] {
        PlayMusicEvent event;
        event.Definition = definition;
        Services::Event()->Dispatch(event);
    }));
}

void PlaySoundClip::OnStart() {
    // The button is looked up only if playOnClick is set. Without a button on the object, the flag
    // has no effect.
    if (Button *button = playOnClick ? GetComponent<Button>() : nullptr)
        button->Clicked.Add(Delegate(this, &PlaySoundClip::Play));
    if (playOnAwake)
        Services::Async()->OnNextFrame(Delegate(this, &PlaySoundClip::Play));
}

// The future is kept in loaded, so later calls reuse the first load instead of asking the asset
// service again.
void PlaySoundClip::Play() {
    if (!loaded)
        loaded = Services::Asset()->Load<SoundDefinition>(definition);
    loaded->WithValue(&DispatchPlaySound);
}

void PlaySoundAnimationEvent::PlayDefinition(Ref<SoundDefinition> definition) { DispatchPlaySound(definition); }

void SoundListener::OnCreated() {
    if (eventBinding)
        eventBinding->Subscribe(Delegate(this, &SoundListener::SetParameter));
}

// Compares parameters by identity, not by name. The loop doesn't stop at the first match, so two
// entries for the same parameter play two sounds.
void SoundListener::SetParameter(const AnimatorViewParameter *parameter) {
    const auto sounds = Services::Sound();
    for (const SoundMapping &mapping : soundList)
        if (sounds && mapping.animationParameter == parameter)
            sounds->PlaySound(mapping.soundEffect.Get());
}

void StopSoundsComponent::OnDestroyed() {
    // The service can be missing when the object is destroyed, and then there is nothing to stop.
    const auto sounds = Services::Sound();
    if (!sounds)
        return;
    if (soundCategory)
        sounds->StopSounds(*soundCategory);
    else
        sounds->StopSounds();
}

void SoundSettingsWidget::OnStart() {
    SoundSettings &settings = Services::Sound()->Settings();
    // Shows the stored values before the toggles get their handlers, so filling in the widget
    // can't count as a choice of the player.
    ShowSettings(settings);
    settings.AddListener(Delegate(this, &SoundSettingsWidget::ShowSettings));
    sfxToggle->ValueChanged.Add(Delegate(this, &SoundSettingsWidget::OnToggled));
    musicToggle->ValueChanged.Add(Delegate(this, &SoundSettingsWidget::OnToggled));
    if (vibrationToggle)
        vibrationToggle->ValueChanged.Add(Delegate(this, &SoundSettingsWidget::OnToggled));
}

// Also runs as the listener of the settings. Setting the toggles without notification keeps this
// from calling OnToggled again, which would write to the settings once more.
void SoundSettingsWidget::ShowSettings(Observable &) {
    const SoundSettings &settings = Services::Sound()->Settings();
    sfxToggle->SetOnWithoutNotify(settings.SfxOn());
    musicToggle->SetOnWithoutNotify(settings.MusicOn());
    if (vibrationToggle)
        vibrationToggle->SetOnWithoutNotify(settings.VibrationOn());
}

// One handler serves all toggles, so it finds the changed one by comparing each toggle with its
// stored setting. If sound goes from on to off while music stays on, only "sfx" is stored and
// dispatched, with false.
void SoundSettingsWidget::OnToggled(bool) {
    SoundSettings &settings = Services::Sound()->Settings();
    // Reads all toggles first, since storing the first setting resets them.
    const bool wantsSfx = sfxToggle->IsOn();
    const bool wantsMusic = musicToggle->IsOn();
    // Without a vibration toggle, the wanted value equals the stored one, so the last comparison
    // finds no change.
    const bool wantsVibration = vibrationToggle ? vibrationToggle->IsOn() : settings.VibrationOn();
    if (wantsSfx != settings.SfxOn()) {
        settings.SetSfxOn(wantsSfx);
        DispatchChange("sfx", wantsSfx);
    }
    if (wantsMusic != settings.MusicOn()) {
        settings.SetMusicOn(wantsMusic);
        DispatchChange("music", wantsMusic);
    }
    if (wantsVibration != settings.VibrationOn()) {
        settings.SetVibrationOn(wantsVibration);
        DispatchChange("vibration", wantsVibration);
    }
    // Invoked after the settings are stored, even if no value differed.
    onSettingChanged.Invoke();
}

// --- Descriptions ---

void MusicPlayer::Describe(TypeDescription<MusicPlayer> type) {
    using Self = MusicPlayer;
    type.Base<CoreBehaviour>().Fields<&Self::definition, &Self::playOnAwake>().Methods<&Self::Play>();
}
void PlaySoundClip::Describe(TypeDescription<PlaySoundClip> type) {
    // The loaded future is left out because Play creates it at run time.
    type.Base<Component>()
        .Fields<&PlaySoundClip::definition, &PlaySoundClip::playOnAwake, &PlaySoundClip::playOnClick>()
        .Methods<&PlaySoundClip::Play>();
}
void PlaySoundAnimationEvent::Describe(TypeDescription<PlaySoundAnimationEvent> type) {
    type.Base<Component>().Methods<&PlaySoundAnimationEvent::PlayDefinition>();
}
void SoundListener::SoundMapping::Describe(TypeDescription<SoundMapping> type) {
    type.Fields<&SoundMapping::animationParameter, &SoundMapping::soundEffect>();
}
void SoundListener::Describe(TypeDescription<SoundListener> type) {
    type.Base<Component>().Fields<&SoundListener::eventBinding, &SoundListener::soundList>();
}
void StopSoundsComponent::Describe(TypeDescription<StopSoundsComponent> type) {
    type.Base<Component>().Fields<&StopSoundsComponent::soundCategory>();
}
void SoundSettingsWidget::Describe(TypeDescription<SoundSettingsWidget> type) {
    using Self = SoundSettingsWidget;
    type.Base<SettingsWidget>().Fields<&Self::sfxToggle, &Self::musicToggle, &Self::vibrationToggle>();
}
DESCRIBED_TYPE(MusicPlayer, "Norvex.MusicPlayer")
DESCRIBED_TYPE(PlaySoundClip, "Norvex.PlaySoundClip")
DESCRIBED_TYPE(PlaySoundAnimationEvent, "Norvex.PlaySoundAnimationEvent")
DESCRIBED_TYPE(SoundListener, "Norvex.SoundListener")
DESCRIBED_TYPE(StopSoundsComponent, "Norvex.StopSoundsComponent")
DESCRIBED_TYPE(SoundSettingsWidget, "Norvex.SoundSettingsWidget")

}
