#pragma once

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Sound/SoundGroup.h"
#include "Engine/State/PersistableStateHandler.h"

#include <map>

namespace Norvex {

// The player's settings for sounds, music and vibration. Stored on this device only.
class SoundSettings final : public PersistableStateHandler {
public:
    bool SfxOn() const { return GetValue<bool>("sfxOn", true); }
    void SetSfxOn(bool isOn) { Set("sfxOn", SfxOn(), isOn); }
    bool MusicOn() const { return GetValue<bool>("musicOn", true); }
    void SetMusicOn(bool isOn) { Set("musicOn", MusicOn(), isOn); }
    // For players who have not chosen, the live configuration decides.
    bool VibrationOn() const;
    void SetVibrationOn(bool isOn) { Set("vibrationOn", VibrationOn(), isOn); }

    static void Describe(TypeDescription<SoundSettings> type);

private:
    void Set(std::string_view key, bool wasOn, bool isOn) {
        if (isOn != wasOn)
            SetValue(key, isOn);
    }
};

// Plays the sounds and music of the game, unless the player has switched them off.
//
//     Services::Sound()->PlaySound(tapSound);
//
// Each sound is played by the group of its category. Until the app is initialised there are no groups, and sounds are
// skipped.
class SoundService final : public Target {
public:
    static constexpr float DEFAULT_SOUND_VOLUME = 0.5f;

    using SoundController = std::shared_ptr<SoundGroup::SoundController>;
    using SoundCallback = Delegate<void(const SoundController &controller)>;

    // A sound whose clip may still be loading.
    class SoundControllerWrapper {
    public:
        // Null while the clip is loading, and if the sound was skipped.
        const SoundController &Controller() const { return controller; }
        void SetSoundController(const SoundController &newController) { controller = newController; }

    private:
        SoundController controller;
    };
    using Wrapper = std::shared_ptr<SoundControllerWrapper>;

    explicit SoundService(SoundSettings &settings);

    // The callback gets null if the sound can't be played now. It is not called if the sound's category has no group.
    void PlaySound(SoundDefinition *definition, float volume = DEFAULT_SOUND_VOLUME,
                   const SoundCallback &callback = {});
    // The duration is in seconds. Returns null if the player has switched sounds off.
    Wrapper FadeInSound(SoundDefinition *definition, const SoundCallback &callback, float duration,
                        float targetVolume = DEFAULT_SOUND_VOLUME);
    void FadeOutSound(const SoundController &controller, float duration);
    void FadeOutSound(const Wrapper &sound, float duration);
    void StopSounds();
    void StopSounds(const SoundCategory &category);

    // If this music is playing already, it just continues.
    void PlayMusic(MusicDefinition *definition);
    void StopMusic();
    // Plays the last music again, from its start.
    void RestartMusic();
    void FadeMusic(float targetVolume, float fadeTime);
    // Changes the volume until EndTemporaryMusicFade is called.
    void FadeMusicTemporary(float targetVolume, float fadeTime);
    void EndTemporaryMusicFade(float fadeTime);

    // Plays a sound, and lowers the music until EndSoundAndTemporaryMusicFade is called.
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

    // Loads the clips, so that they can be played without a delay.
    void PreloadSound(const SoundDefinition &definition) { Load(definition.PeekResource()); }
    void PreloadMusic(const MusicDefinition &definition);
    void ClearSoundCache() { soundCache.clear(); }

    // Mutes and unmutes all sounds for a time, without changing the player's settings.
    void MuteSound() { MuteGroups(true); }
    void UnmuteSound() { MuteGroups(false); }

    void AddSoundGroup(SoundGroup &group) { soundGroups.emplace_back(&group); }
    void SetMusicGroup(MusicGroup &group) { musicGroup = &group; }

    // Whether sounds are on at the moment. The player's settings may differ.
    bool SoundOn() const { return soundOn; }
    void SetSoundOn(bool isOn) { soundOn = isOn; }
    bool MusicOn() const { return musicOn; }
    void SetMusicOn(bool isOn) { musicOn = isOn; }
    bool VibrationOn() const { return vibrationOn; }
    void SetVibrationOn(bool isOn) { vibrationOn = isOn; }
    bool MusicPlaying() const { return musicGroup && musicGroup->IsPlaying(); }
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
    // The last music that was asked for. Its clip may still be loading.
    Ref<MusicDefinition> music;
    // The volume before a temporary fade; empty if there is none.
    std::optional<float> savedMusicVolume;
    // The number of sounds that lower the music. After the last of them, the music gets its volume back.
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
