/*
 * Turns requests for sounds and music, made by call or by event, into playback on the registered
 * groups. Clips come from a shared cache and may arrive later, so playback starts in a callback
 * that checks its references again. The flags soundOn and musicOn, copied from the settings at
 * construction and on each settings change, decide whether a request is heard. Music goes on clip
 * by clip as long as no other music is asked for. Temporary fades, whether asked for by a caller
 * or caused by a sound, share one saved volume.
 */
#include "Engine/Sound/SoundService.h"

#include "Engine/Haptics/HapticsConfig.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/Configuration/ConfigRootCache.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

#include <algorithm>

namespace Norvex {

// Without a config cache or a haptics provider the default is false. The result can change with
// the configuration, so OnConfigChange reads it again.
bool SoundSettings::VibrationOn() const {
    const auto *roots = Services::Container().ResolveOpt<ConfigRootCache>();
    const auto *haptics = roots ? roots->TryGet<IHapticsConfigProvider>() : nullptr;
    return GetValue<bool>("vibrationOn", haptics && haptics->VibrationDefaultValue());
}

SoundService::SoundService(SoundSettings &settings) : settings(settings) {
    const auto events = Services::Event();
    events->AddEventHandler<PlaySoundEvent>(this, &SoundService::OnPlaySound);
    events->AddEventHandler<PlayMusicEvent>(this, &SoundService::OnPlayMusic);
    events->AddEventHandler<ConfigChangeEvent>(this, &SoundService::OnConfigChange);
    ApplySettings(settings);
    settings.AddListener(Delegate(this, &SoundService::ApplySettings));
}

void SoundService::ApplySettings(Observable &) {
    // The comparison is with the live flags, so a value set through SetSoundOn or SetMusicOn lasts
    // only until the next change of a setting. Equal values are skipped, so a change of vibration
    // doesn't restart the music.
    if (soundOn != settings.SfxOn()) {
        soundOn = settings.SfxOn();
        MuteGroups(!soundOn);
    }
    if (musicOn != settings.MusicOn()) {
        musicOn = settings.MusicOn();
        if (musicGroup)
            musicGroup->SetMute(!musicOn);
        musicOn ? RestartMusic() : StopMusic();
    }
    vibrationOn = settings.VibrationOn();
}

// A std::map doesn't move its entries when others are added, so the returned reference stays valid
// until ClearSoundCache is called.
const AssetService::Loaded<AudioClip> &SoundService::Load(const WeakReference &resource) {
    AssetService::Loaded<AudioClip> &loaded = soundCache[resource.Identifier()];
    if (!loaded)
        loaded = Services::Asset()->Load<AudioClip>(resource);
    return loaded;
}

// --- Sounds ---

void SoundService::PlaySound(SoundDefinition *definition, float volume, const SoundCallback &callback) {
    if (!soundOn || !definition)
        return callback(nullptr);
    try {
        const Ref<SoundGroup> group = GetGroupByCategory(definition->Category());
        if (!group)
            return;
        const auto play = [this, group, sound = Ref(definition), volume, callback](const Ref<AudioClip> &clip) {
            const SoundController started = group && sound ? group->PlaySound(clip.Get(), *sound, volume) : nullptr;
            if (started && sound->MusicVolume() < 1)
                LowerMusicFor(*started);
            callback(started);
        };
        Load(definition->PopResource())->WithValue({this, play});
    } catch (...) {
        CaughtExceptionLogger::Error<SoundService>();
        callback(nullptr);
    }
}

// The sound starts at volume 0 and is faded up once its controller exists. The wrapper is returned
// at once and shared with the lambda, which fills it only after the callback has run, so the
// callback must use its own argument.
SoundService::Wrapper SoundService::FadeInSound(SoundDefinition *definition, const SoundCallback &callback,
                                                float duration, float targetVolume) {
    if (!soundOn)
        return nullptr;
    auto sound = std::make_shared<SoundControllerWrapper>();
    PlaySound(definition, 0, [sound, callback, duration, targetVolume](const SoundController &controller) {
        callback(controller);
        sound->SetSoundController(controller);
        if (controller)
            controller->Fade(duration, targetVolume);
    });
    return sound;
}

void SoundService::FadeOutSound(const SoundController &controller, float duration) {
    if (controller)
        controller->Fade(duration, 0);
}

void SoundService::FadeOutSound(const Wrapper &sound, float duration) {
    if (sound)
        FadeOutSound(sound->Controller(), duration);
}

// Categories match by name, not by address. If several groups have the same name, the first one
// added wins, and a null category finds none.
SoundGroup *SoundService::GetGroupByCategory(const SoundCategory *category) const {
    const auto serves = [category](const Ref<SoundGroup> &group) {
        return group && category && group->Category()->Name() == category->Name();
    };
    const auto found = std::ranges::find_if(soundGroups, serves);
    return found == soundGroups.end() ? nullptr : found->Get();
}

void SoundService::StopSounds() {
    for (const Ref<SoundGroup> &group : soundGroups)
        if (group)
            group->StopChannels();
}

void SoundService::StopSounds(const SoundCategory &category) {
    if (SoundGroup *group = GetGroupByCategory(&category))
        group->StopChannels();
}

void SoundService::MuteGroups(bool mutes) {
    for (const Ref<SoundGroup> &group : soundGroups)
        if (group)
            group->ToggleChannelMute(mutes);
}

int32_t SoundService::SoundsPlaying() const {
    int32_t count = 0;
    for (const Ref<SoundGroup> &group : soundGroups)
        count += group ? group->SoundsPlaying() : 0;
    return count;
}

// --- Music ---

void SoundService::OnPlayMusic(const PlayMusicEvent &event) {
    if (musicGroup)
        PlayMusic(event.Definition.Get());
    else
        Services::GetLogger<SoundService>().Error("Received a PlayMusicEvent, but no music group has been set!");
}

void SoundService::PlayMusic(MusicDefinition *definition) {
    // PlayingMusic gives the last music asked for while the group plays, so a second request for a
    // piece that is still loading over another one is ignored. Once the music has stopped, the
    // same definition starts again.
    if (!definition)
        Services::GetLogger<SoundService>().Warn("Tried to play a null MusicDefinition");
    else if (definition != PlayingMusic())
        PlayMusic(*definition, 0, 1);
}

void SoundService::PlayMusic(MusicDefinition &definition, size_t index, float volume) {
    const std::vector<WeakReference> &resources = definition.Resources();
    if (index >= resources.size() || resources[index].IsEmpty()) {
        Services::GetLogger<SoundService>().Error(
            resources.empty() ? "Tried to play a MusicDefinition '" + definition.Name() + "' with a null Resources!?"
                              : Format("Tried to play a MusicDefinition '{0}' with a null resource at index {1}",
                                       definition.Name(), index));
        return;
    }
    // Set before the load, so that the callback can tell whether its request is still the latest.
    // If A is asked for and then B, a late clip of A finds B here and is dropped.
    music = &definition;
    const auto play = [this, asked = music, index, volume](const Ref<AudioClip> &clip) {
        if (!musicGroup || !asked || asked != music)
            return;
        Action playNext;
        if (music->HasNext(index)) {
            PreloadMusic(*music);
            // The check is repeated when the group runs this action, as other music may have been
            // asked for meanwhile. With two clips, index 0 leads to index 1 at the same volume.
            playNext = Action(this, [this, asked, index, volume] {
                if (asked && asked == music)
                    PlayMusic(*asked, index + 1, volume);
            });
        }
        musicGroup->Prepare(clip.Get(), music->ShouldLoop(index), playNext);
        // The clip is prepared even with music off, so that RestartMusic has something to play
        // when the player switches it on.
        if (musicOn)
            musicGroup->Play(volume);
    };
    Load(resources[index])->WithValue({this, play});
}

void SoundService::PreloadMusic(const MusicDefinition &definition) {
    for (const WeakReference &resource : definition.Resources())
        Load(resource);
}

void SoundService::StopMusic() {
    if (musicGroup)
        musicGroup->Stop();
}

void SoundService::RestartMusic() {
    if (musicOn && musicGroup)
        musicGroup->Play(1);
}

void SoundService::FadeMusic(float targetVolume, float fadeTime) {
    if (CanChangeMusicVolume(targetVolume))
        musicGroup->Fade(fadeTime, targetVolume);
}

void SoundService::FadeMusicTemporary(float targetVolume, float fadeTime) {
    if (!musicGroup)
        return;
    // Only the first fade saves the volume. From 1, a fade to 0.4 and then one to 0.2 keep 1 as
    // the volume to return to.
    if (!savedMusicVolume)
        savedMusicVolume = musicGroup->SettledVolume();
    FadeMusic(targetVolume, fadeTime);
}

void SoundService::EndTemporaryMusicFade(float fadeTime) {
    // The exchange empties the saved volume, so a second call does nothing and the next temporary
    // fade saves afresh.
    if (const std::optional<float> volume = std::exchange(savedMusicVolume, {}))
        FadeMusic(*volume, fadeTime);
}

// --- Lowering the music ---

void SoundService::LowerMusicFor(const SoundGroup::SoundController &sound) {
    constexpr float fadeTime = 0.3f;
    FadeMusicTemporary(sound.Definition()->MusicVolume(), fadeTime);
    ++soundsOverMusic;
    const auto onOver = [this] {
        if (--soundsOverMusic == 0)
            EndTemporaryMusicFade(2 * fadeTime);
    };
    // The delay is the clip's length, so stopping the sound early doesn't bring the music back
    // sooner.
    Services::Async()->AfterDelay(sound.Clip()->Length(), Action(this, onOver));
}

SoundService::Wrapper SoundService::PlaySoundAndTemporarilyFadeMusic(SoundDefinition *sound, float soundTargetVolume,
                                                                     float musicTargetVolume, float soundFadeInTime,
                                                                     float musicFadeOutTime) {
    // Returning before the fade leaves the music alone when no sound will play.
    // EndSoundAndTemporaryMusicFade accepts the null wrapper.
    if (!soundOn)
        return nullptr;
    FadeMusicTemporary(musicTargetVolume, musicFadeOutTime);
    return FadeInSound(sound, {}, soundFadeInTime, soundTargetVolume);
}

void SoundService::EndSoundAndTemporaryMusicFade(const Wrapper &sound, float soundFadeOutTime, float musicFadeInTime) {
    FadeOutSound(sound, soundFadeOutTime);
    EndTemporaryMusicFade(musicFadeInTime);
}

// --- Descriptions ---

void SoundSettings::Describe(TypeDescription<SoundSettings> type) { type.Base<PersistableStateHandler>(); }
void SoundService::Describe(TypeDescription<SoundService> type) { type.Constructor<SoundSettings &>(); }
void SoundServiceInstaller::Describe(TypeDescription<SoundServiceInstaller> type) {
    type.Base<ServiceWithSettingsInstaller<SoundService, SoundSettings>>();
}
DESCRIBED_TYPE(SoundSettings, "Norvex.SoundSettings")
DESCRIBED_TYPE(SoundService, "Norvex.SoundService")
DESCRIBED_TYPE(SoundServiceInstaller, "Norvex.SoundServiceInstaller")

}
