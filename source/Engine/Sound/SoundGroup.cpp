/*
 * Plays sounds on a pool of audio sources, and music on a single one. In a SoundGroup,
 * PlayDefinition moves a source from freeChannels to activeChannels, and OnUpdate moves it back
 * once it has gone quiet. A SoundController holds on to its source only during that time: the
 * group tells it when the source is taken away, and a later Play asks for a new one. MusicGroup
 * expects Prepare before Play, and uses routines to fade and to notice the end of a clip. Both
 * kinds of fade share FadeVolume.
 */
#include "Engine/Sound/SoundGroup.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"
#include "Foundation/Math.h"
#include "Hostside/Frames/FrameTime.h"

#include <algorithm>

namespace Norvex {

namespace {

// Starts from the channel's current volume, so a fade that replaces another continues without a
// jump. With a duration of 0 the loop is skipped and the end volume is set directly. The channel
// is held by reference between frames, so it must outlive the routine.
Routine FadeVolume(AudioSource &channel, float duration, float endVolume, Action onComplete) {
    const float startVolume = channel.Volume();
    for (float elapsed = 0; elapsed < duration;) {
        elapsed += FrameTime::Delta();
        channel.SetVolume(Math::Lerp(startVolume, endVolume, elapsed / duration));
        co_await NextFrame();
    }
    // The last frame usually overshoots the duration, so the exact end volume is set here.
    channel.SetVolume(endVolume);
    onComplete();
}

}

// --- Sounds ---

void SoundGroup::OnCreated() { WhenAppIsInitialized(Delegate(this, &SoundGroup::SetUp)); }

// Audio sources already on the object join the pool first, and new ones fill it up to maxChannels.
// With 2 present and a maximum of 5, 3 are added; with 7 present, all 7 are used.
void SoundGroup::SetUp() {
    for (AudioSource *channel : GetComponents<AudioSource>())
        freeChannels.push_back(channel);
    while (static_cast<int32_t>(freeChannels.size()) < maxChannels) {
        auto *channel = AddComponent<AudioSource>();
        channel->SetPlaysByItself(false);
        channel->SetGroup(mixerGroup.Get());
        freeChannels.push_back(channel);
    }
    if (loadImmediately)
        Services::Asset()->Load<SoundCategory>(soundCategory)->WithValue(Delegate(this, &SoundGroup::Register));
}

void SoundGroup::Register(const Ref<SoundCategory> &loadedCategory) {
    // Set before the group is added, so the service can already read Category(). If the category
    // is null, the group stays unregistered.
    category = loadedCategory;
    if (category)
        Services::Sound()->AddSoundGroup(*this);
}

AudioSource *SoundGroup::PlayDefinition(AudioClip *clip, SoundDefinition &definition, float volume) {
    if (!clip) {
        Services::GetLogger<SoundGroup>().Error("{0} SoundGroup received null audio clip for {1}", Name(),
                                                definition.Name());
        return nullptr;
    }
    // A sound is refused during its repeat delay, or while as many copies as it allows are active.
    if (blockedSounds.contains(&definition) || CountOf(definition) >= definition.MaxSimultaneous())
        return nullptr;
    BlockForRepeatDelay(definition);
    if (freeChannels.empty())
        return nullptr;
    // Taken from the front, while freed channels go to the back, so the channels are used in turn.
    AudioSource *channel = freeChannels.front();
    freeChannels.pop_front();
    channel->SetClip(clip);
    channel->SetLoops(definition.Loop());
    channel->SetVolume(volume);
    channel->Play();
    // Must stay the last entry on return, because SoundController::Play attaches itself to
    // activeChannels.back().
    activeChannels.push_back({&definition, channel, nullptr});
    return channel;
}

std::shared_ptr<SoundGroup::SoundController> SoundGroup::PlaySound(AudioClip *clip, SoundDefinition &definition,
                                                                   float volume) {
    auto controller = std::make_shared<SoundController>(*this, clip, definition, volume);
    controller->Play();
    // Without a channel, the new controller is dropped and the caller gets null.
    return controller->channel ? controller : nullptr;
}

int32_t SoundGroup::CountOf(const SoundDefinition &definition) const {
    return static_cast<int32_t>(std::ranges::count(
        activeChannels, &definition, [](const ChannelMapping &mapping) { return mapping.definition.Get(); }));
}

// With a delay of 0.5, further starts are refused for half a second. A delay of 0 or less never
// blocks.
void SoundGroup::BlockForRepeatDelay(SoundDefinition &definition) {
    if (definition.RepeatDelay() <= 0)
        return;
    blockedSounds.insert(&definition);
    Services::Async()->AfterDelay(definition.RepeatDelay(),
                                  Action(this, [this, &definition] { blockedSounds.erase(&definition); }));
}

// The predicate frees channels while the vector is being compacted, so nothing called from it may
// change activeChannels. OnChannelLost keeps to this: it only ends the fade and forgets the
// channel.
void SoundGroup::OnUpdate() {
    std::erase_if(activeChannels, [this](const ChannelMapping &mapping) {
        if (mapping.channel->IsPlaying())
            return false;
        mapping.channel->SetClip(nullptr);
        freeChannels.push_back(mapping.channel);
        if (mapping.controller)
            mapping.controller->OnChannelLost();
        return true;
    });
}

// The entries stay in activeChannels until OnUpdate finds that their channels are quiet.
void SoundGroup::StopChannels() {
    for (const ChannelMapping &mapping : activeChannels)
        mapping.channel->Stop();
}

void SoundGroup::ToggleChannelMute(bool muted) {
    // For the mixer group, 0 is the unmuted level, whereas a channel at volume 0 is silent.
    if (mixerGroup)
        mixerGroup->SetVolume(muted ? AudioMixerGroup::silence : 0);
    // Includes the free channels, so sounds started later are muted too.
    for (AudioSource *channel : GetComponents<AudioSource>())
        channel->SetMuted(muted);
}

void SoundGroup::ClearChannels() {
    // The list is emptied before the controllers are told, so none of them finds its old entry in
    // it.
    for (const ChannelMapping &mapping : std::exchange(activeChannels, {})) {
        freeChannels.push_back(mapping.channel);
        if (mapping.controller)
            mapping.controller->OnChannelLost();
    }
}

// --- Controllers of single sounds ---

void SoundGroup::SoundController::Play(float newVolume) {
    // Comes first because Play passes the stored volume to a newly taken channel.
    SetVolume(newVolume);
    Play();
}

void SoundGroup::SoundController::Play() {
    TryStopFade();
    // A sound that still has its channel restarts there, without the checks for repeat delay and
    // simultaneous copies.
    if (channel)
        return channel->Play();
    if (!soundGroup || !definition)
        return;
    channel = soundGroup->PlayDefinition(clip.Get(), *definition, volume);
    // Lets the group report the loss of the channel, and keeps the controller alive until then.
    // The call to shared_from_this needs a controller owned by a shared pointer, as PlaySound
    // creates it.
    if (channel)
        soundGroup->activeChannels.back().controller = shared_from_this();
}

void SoundGroup::SoundController::Stop() {
    TryStopFade();
    if (channel)
        channel->Stop();
}

// Without a channel, nothing happens and onComplete isn't called. It isn't called for a fade that
// is cut short either.
void SoundGroup::SoundController::Fade(float duration, float endVolume, const Action &onComplete) {
    TryStopFade();
    if (!channel)
        return;
    const Action finish(this, [this, endVolume, onComplete] {
        // Until this point Volume() returns the value from before the fade, as the routine changes
        // only the channel.
        volume = endVolume;
        // Cleared first, so the Stop below doesn't try to stop the routine that is just running
        // this action.
        fadeRoutine = nullptr;
        onComplete();
        if (endVolume <= 0)
            Stop();
    });
    fadeRoutine = FadeVolume(*channel, duration, endVolume, finish);
    StartRoutine(fadeRoutine);
}

bool SoundGroup::SoundController::TryStopFade() {
    if (fadeRoutine.IsOver())
        return false;
    std::exchange(fadeRoutine, {}).Stop();
    return true;
}

void SoundGroup::SoundController::SetVolume(float newVolume) {
    volume = newVolume;
    if (channel)
        channel->SetVolume(newVolume);
}

void SoundGroup::SoundController::OnChannelLost() {
    TryStopFade();
    channel = nullptr;
}

// --- Music ---

void MusicGroup::OnCreated() {
    if (!source)
        source = GetOrAddComponent<AudioSource>();
    source->SetPlaysByItself(false);
    WhenAppIsInitialized(Action(this, [this] { Services::Sound()->SetMusicGroup(*this); }));
}

void MusicGroup::Prepare(AudioClip *clip, bool loops, const Action &callback) {
    // Ends the running fade and the wait for the end, so the callback of the old clip can't fire
    // for the new one.
    StopAllRoutines();
    source->Stop();
    source->SetClip(clip);
    source->SetLoops(loops);
    callbackWhenDone = callback;
}

void MusicGroup::Play(float volume) {
    endRoutine.Stop();
    fadeRoutine.Stop();
    settledVolume = volume;
    source->SetVolume(volume);
    source->Play();
    // Without a callback, nobody needs to know about the end, so no routine is started.
    if (callbackWhenDone)
        endRoutine = StartRoutine(WaitForEnd());
}

// Checks the position again after each wait, as playback can lag behind real time. At 4 of 10
// seconds it waits 6; if the clip is only at 9.5 then, it waits another 0.5.
Routine MusicGroup::WaitForEnd() {
    while (source->Clip() && source->Time() < source->Clip()->Length())
        co_await WaitForSecondsRealtime(source->Clip()->Length() - source->Time());
    // Copied because the callback may call Prepare, which replaces the member during the call.
    const Action callback = callbackWhenDone;
    callback();
}

void MusicGroup::Fade(float duration, float endVolume, const Action &onComplete) {
    fadeRoutine.Stop();
    settledVolume = endVolume;
    fadeRoutine = StartRoutine(FadeVolume(*source, duration, endVolume, onComplete));
}

void MusicGroup::Stop() {
    // Stopped by hand, the music doesn't count as played to its end, so the callback isn't called.
    endRoutine.Stop();
    source->Stop();
}

// --- Descriptions ---

void SoundGroup::Describe(TypeDescription<SoundGroup> type) {
    // Only the setup is described. The channel lists and blocked sounds are built at run time.
    type.Base<CoreBehaviour>()
        .Fields<&SoundGroup::soundCategory, &SoundGroup::maxChannels, &SoundGroup::mixerGroup,
                &SoundGroup::loadImmediately>();
}
void MusicGroup::Describe(TypeDescription<MusicGroup> type) {
    type.Base<CoreBehaviour>().Fields<&MusicGroup::source>();
}
DESCRIBED_TYPE(SoundGroup, "Norvex.SoundGroup")
DESCRIBED_TYPE(MusicGroup, "Norvex.MusicGroup")

}
