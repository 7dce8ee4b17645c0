#pragma once

#include "Engine/Sound/SoundDefinition.h"
#include "Engine/UI/Binding/CoreBehaviour.h"
#include "Hostside/Sound/AudioSource.h"

#include <deque>
#include <memory>
#include <set>
#include <vector>

namespace Norvex {

// Plays the sounds of one category, each on a channel of its own. There are only so many channels: a sound for which
// none is free is left out, and the others go on. It adds itself to the sound service as soon as the app is
// initialised.
class SoundGroup final : public CoreBehaviour {
public:
    class SoundController;

    // None until it is loaded.
    SoundCategory *Category() const { return category.Get(); }
    int32_t SoundsPlaying() const { return static_cast<int32_t>(activeChannels.size()); }
    bool AllChannelsFree() const { return activeChannels.empty(); }

    // The channel, or none where the sound may not be heard now.
    AudioSource *PlayDefinition(AudioClip *clip, SoundDefinition &definition, float volume);
    // The same for whoever wants to change or end the sound later.
    std::shared_ptr<SoundController> PlaySound(AudioClip *clip, SoundDefinition &definition, float volume);

    void StopChannels();
    void ToggleChannelMute(bool muted);
    void MuteChannels() { ToggleChannelMute(true); }
    void UnmuteChannels() { ToggleChannelMute(false); }
    // Their sounds end unnoticed.
    void ClearChannels();

    static void Describe(TypeDescription<SoundGroup> type);

protected:
    void OnCreated() override;

private:
    struct ChannelMapping {
        Ref<SoundDefinition> definition;
        AudioSource *channel;
        std::shared_ptr<SoundController> controller;
    };

    // Takes back the channels of sounds that have ended.
    void OnUpdate() override;
    void SetUp();
    void Register(const Ref<SoundCategory> &loadedCategory);
    int32_t CountOf(const SoundDefinition &definition) const;
    void BlockForRepeatDelay(SoundDefinition &definition);

    WeakReference soundCategory;
    int32_t maxChannels = 5;
    Ref<AudioMixerGroup> mixerGroup;
    bool loadImmediately = true;

    Ref<SoundCategory> category;
    // In the order in which they were started.
    std::vector<ChannelMapping> activeChannels;
    std::deque<AudioSource *> freeChannels;
    std::set<const SoundDefinition *> blockedSounds;
};

// A hold on one sound that was started. It stays good when the sound has ended: playing it again takes another channel.
class SoundGroup::SoundController final : public Target,
                                          public std::enable_shared_from_this<SoundController>,
                                          private RoutineOwner {
public:
    SoundController(SoundGroup &group, AudioClip *clip, SoundDefinition &definition, float volume)
        : soundGroup(&group), clip(clip), definition(&definition), volume(volume) {}

    AudioClip *Clip() const { return clip.Get(); }
    SoundDefinition *Definition() const { return definition.Get(); }

    void Play(float newVolume);
    // From the start.
    void Play();
    void Stop();
    // In seconds. Whoever is faded to silence is stopped then.
    void Fade(float duration, float endVolume, const Action &onComplete = {});
    // False where none was running.
    bool TryStopFade();

    float Volume() const { return volume; }
    void SetVolume(float newVolume);

private:
    friend SoundGroup;

    void OnChannelLost();

    Ref<SoundGroup> soundGroup;
    Ref<AudioClip> clip;
    Ref<SoundDefinition> definition;
    float volume;
    Ref<AudioSource> channel;
    Routine fadeRoutine;
};

// The one channel of the music. It gives itself to the sound service as soon as the app is initialised.
class MusicGroup final : public CoreBehaviour {
public:
    bool IsPlaying() const { return source->IsPlaying(); }
    bool Mute() const { return source->IsMuted(); }
    void SetMute(bool mutes) { source->SetMuted(mutes); }
    float Volume() const { return source->Volume(); }
    // Where the fade that is running leads.
    float SettledVolume() const { return settledVolume; }

    // Ends what is playing. The callback comes whenever the clip has been played to its end.
    void Prepare(AudioClip *clip, bool loops, const Action &callback);
    // From the start.
    void Play(float volume);
    void Fade(float duration, float endVolume, const Action &onComplete = {});
    void Stop();

    static void Describe(TypeDescription<MusicGroup> type);

protected:
    void OnCreated() override;

private:
    Routine WaitForEnd();

    Ref<AudioSource> source;
    float settledVolume = 1;
    Action callbackWhenDone;
    Routine fadeRoutine;
    Routine endRoutine;
};

}
