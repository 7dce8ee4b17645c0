#pragma once

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Sound/SoundGroup.h"
#include "Engine/State/PersistableStateHandler.h"

#include <map>

namespace Norvex {

// What the player wants to hear and feel. It stays on this device.
class SoundSettings final : public PersistableStateHandler {
public:
    bool SfxOn() const { return GetValue<bool>("sfxOn", true); }
    void SetSfxOn(bool isOn) { Set("sfxOn", SfxOn(), isOn); }
    bool MusicOn() const { return GetValue<bool>("musicOn", true); }
    void SetMusicOn(bool isOn) { Set("musicOn", MusicOn(), isOn); }
    // Players who have not chosen follow the live configuration.
    bool VibrationOn() const;
    void SetVibrationOn(bool isOn) { Set("vibrationOn", VibrationOn(), isOn); }

    static void Describe(TypeDescription<SoundSettings> type);

private:
    void Set(std::string_view key, bool wasOn, bool isOn) {
        if (isOn != wasOn)
            SetValue(key, isOn);
    }
};

// Plays the sounds and the music of the game, as far as the player wants to hear them.
//
//     Services::Sound()->PlaySound(tapSound);
//
// Sounds go to the group of their category. Until the groups are there, which is when the app is initialised, they are
// left out.
class SoundService final : public Target {
public:
    static constexpr float DEFAULT_SOUND_VOLUME = 0.5f;

    using SoundController = std::shared_ptr<SoundGroup::SoundController>;
    using SoundCallback = Delegate<void(const SoundController &controller)>;

    // A sound whose clip may still be loading.
    class SoundControllerWrapper {
    public:
        // None until then, and for a sound that was left out.
        const SoundController &Controller() const { return controller; }
        void SetSoundController(const SoundController &newController) { controller = newController; }

    private:
        SoundController controller;
    };
    using Wrapper = std::shared_ptr<SoundControllerWrapper>;

    explicit SoundService(SoundSettings &settings);

    // The callback gets none where the sound may not be heard now; where its category has no group it is not called.
    void PlaySound(SoundDefinition *definition, float volume = DEFAULT_SOUND_VOLUME,
                   const SoundCallback &callback = {});
    // In seconds. None while the player wants no sounds.
    Wrapper FadeInSound(SoundDefinition *definition, const SoundCallback &callback, float duration,
                        float targetVolume = DEFAULT_SOUND_VOLUME);
    void FadeOutSound(const SoundController &controller, float duration);
    void FadeOutSound(const Wrapper &sound, float duration);
    void StopSounds();
    void StopSounds(const SoundCategory &category);

    // What is playing already goes on.
    void PlayMusic(MusicDefinition *definition);
    void StopMusic();
    // What was played last, from its start.
    void RestartMusic();
    void FadeMusic(float targetVolume, float fadeTime);
    // Until the temporary fade is ended.
    void FadeMusicTemporary(float targetVolume, float fadeTime);
    void EndTemporaryMusicFade(float fadeTime);

    // A sound in the foreground: the music goes back for it, and returns with its end.
    Wrapper PlaySoundAndTemporarilyFadeMusic(SoundDefinition *sound, float soundTargetVolume, float musicTargetVolume,
                                             float soundFadeInTime, float musicFadeOutTime);
    Wrapper PlaySoundAndTemporarilyFadeMusic(SoundDefinition *sound, float soundTargetVolume, float musicTargetVolume,
                                             float fadeTime) {
        return PlaySoundAndTemporarilyFadeMusic(sound, soundTargetVolume, musicTargetVolume, fadeTime, fadeTime);
    }
    void EndSoundAndTemporaryMusicFade(const Wrapper &sound, float soundFadeOutTime, float musicFadeInTime);
    void EndSoundAndTemporaryMusicFade(const Wrapper &sound, float fadeTime) {
        EndSoundAndTemporaryMusicFade(sound, fadeTime, fadeTime);
    }

    // So that the first time comes without a delay.
    void PreloadSound(const SoundDefinition &definition) { Load(definition.PeekResource()); }
    void PreloadMusic(const MusicDefinition &definition);
    void ClearSoundCache() { soundCache.clear(); }

    // For a while, whatever the player wants.
    void MuteSound() { MuteGroups(true); }
    void UnmuteSound() { MuteGroups(false); }

    void AddSoundGroup(SoundGroup &group) { soundGroups.emplace_back(&group); }
    void SetMusicGroup(MusicGroup &group) { musicGroup = &group; }

    // What is in force now.
    bool SoundOn() const { return soundOn; }
    void SetSoundOn(bool isOn) { soundOn = isOn; }
    bool MusicOn() const { return musicOn; }
    void SetMusicOn(bool isOn) { musicOn = isOn; }
    bool VibrationOn() const { return vibrationOn; }
    void SetVibrationOn(bool isOn) { vibrationOn = isOn; }
    bool MusicPlaying() const { return musicGroup && musicGroup->IsPlaying(); }
    // None while there is silence.
    MusicDefinition *PlayingMusic() const { return MusicPlaying() ? music.Get() : nullptr; }
    int32_t SoundsPlaying() const;
    SoundSettings &Settings() const { return settings; }

    static void Describe(TypeDescription<SoundService> type);

private:
    void OnPlaySound(const PlaySoundEvent &event) { PlaySound(event.Definition.Get()); }
    void OnPlayMusic(const PlayMusicEvent &event);
    void ApplySettings(Observable &);
    void OnConfigChange() { vibrationOn = settings.VibrationOn(); }

    SoundGroup *GetGroupByCategory(const SoundCategory *category) const;
    const AssetService::Loaded<AudioClip> &Load(const WeakReference &resource);
    void PlayMusic(MusicDefinition &definition, size_t index, float volume);
    bool CanChangeMusicVolume(float target) const { return MusicPlaying() && musicGroup->SettledVolume() != target; }
    void LowerMusicFor(const SoundGroup::SoundController &sound);
    void MuteGroups(bool mutes);

    SoundSettings &settings;
    std::map<std::string, AssetService::Loaded<AudioClip>> soundCache;
    std::vector<Ref<SoundGroup>> soundGroups;
    Ref<MusicGroup> musicGroup;
    // What was asked for last. Its clip may still be loading.
    Ref<MusicDefinition> music;
    // None while no temporary fade is active.
    std::optional<float> savedMusicVolume;
    // The music returns with the end of the last one that has lowered it.
    int soundsOverMusic = 0;
    bool soundOn = false;
    bool musicOn = false;
    bool vibrationOn = false;
};

class SoundServiceInstaller final : public ServiceWithSettingsInstaller<SoundService, SoundSettings> {
public:
    static void Describe(TypeDescription<SoundServiceInstaller> type);
};

}
