/*
 * Adds up all moving voices into 16-bit stereo sound. With speakers, the audio device's thread
 * calls Mix through heardMixer; without them, FollowFrames moves the voices on by the time of each
 * frame, so HasSpeakers decides which of the two drives them. Both go through ForEachMoving, which
 * takes the mixer's lock and forgets voices that nobody holds any more.
 */
#include "Hostside/Sound/AudioMixer.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Sound/AudioOutput.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>

namespace Hostside {

// --- Voices ---

void Voice::Advance(double count) {
    // With a length of 100 and a pitch of 2, place 99 becomes 101: a looping voice goes on at 1,
    // another stays at 100. The check for an empty recording avoids fmod by 0.
    place += count * pitch;
    if (place >= Length())
        place = loops && Length() > 0 ? std::fmod(place, Length()) : Length();
}

void Voice::AddTo(std::span<float> output) {
    // Output holds left and right in turn, so half its size is the number of steps. The extra
    // samples cover the neighbour needed for interpolation: from place 10, 4 steps at pitch 1 ask
    // for 16 samples and read up to number 14.
    const double last = place + double(output.size() / 2) * pitch + 1;
    const AudioSamples &samples = recording->Samples(size_t(last) + 1);
    const size_t sides = recording->Sides();
    // Spreads the change of volume over the block, so that heardVolume arrives at `volume` with
    // its last step.
    const float change = (volume - heardVolume) / float(output.size() / 2);
    for (size_t i = 0; i < output.size() && IsMoving(); i += 2) {
        const size_t here = size_t(place) * sides;
        // After the last sample a looping voice blends into the first one, another into the last
        // one itself.
        const size_t next = here + sides < samples.size() ? here + sides : loops ? 0 : here;
        const float part = float(place - std::floor(place));
        heardVolume += change;
        for (size_t side = 0; side < 2; ++side) {
            // A recording with one side gives 0 for both, so it is heard left and right.
            const size_t from = side % sides;
            output[i + side] += heardVolume * std::lerp(float(samples[here + from]), float(samples[next + from]), part);
        }
        Advance(1);
    }
}

// --- The mixer ---

static constinit ProcessWide<AudioMixer> mixer;

// The number of the open audio device; 0 while the speakers are closed.
static SDL_AudioDeviceID speakers = 0;
// The mixer that the speakers' thread asks for sound. Guarded by the device's own lock.
static AudioMixer *heardMixer = nullptr;

static void LetHear(AudioMixer *mixer) {
    // The device's lock waits for a running callback. Once LetHear(nullptr) has returned, the
    // speakers' thread no longer uses the mixer, and it can be destroyed.
    SDL_LockAudioDevice(speakers);
    heardMixer = mixer;
    SDL_UnlockAudioDevice(speakers);
}

AudioMixer &AudioMixer::Current() { return mixer.Get(); }

AudioMixer::AudioMixer() {
    FrameLoop::Current().AddStep(FramePhase::Input, Delegate(this, &AudioMixer::FollowFrames));
    LetHear(this);
}

AudioMixer::~AudioMixer() { LetHear(nullptr); }

bool AudioMixer::HasSpeakers() { return speakers != 0; }

template <typename F>
void AudioMixer::ForEachMoving(F &&action) {
    const auto lock = Lock();
    // Clears out and visits in one pass. Paused voices are skipped but stay in the list; only
    // those without a holder are removed.
    std::erase_if(voices, [&](const std::weak_ptr<Voice> &held) {
        const std::shared_ptr<Voice> voice = held.lock();
        if (voice && voice->IsMoving())
            action(*voice);
        return !voice;
    });
}

void AudioMixer::Mix(std::span<int16_t> output) {
    sum.assign(output.size(), 0);
    ForEachMoving([&](Voice &voice) { voice.AddTo(sum); });
    std::ranges::transform(sum, output.begin(), [](float value) {
        // Several loud voices can exceed 16 bits. A sum of 40000 becomes 32767 instead of wrapping
        // round to a negative value.
        return int16_t(std::clamp(std::lround(value), long(INT16_MIN), long(INT16_MAX)));
    });
}

void AudioMixer::FollowFrames() {
    if (!HasSpeakers())
        ForEachMoving([](Voice &voice) { voice.Advance(double(FrameTime::UnscaledDelta()) * audioRate); });
}

// --- The speakers ---

AudioOutput::AudioOutput() {
    SDL_AudioSpec form{};
    form.freq = audioRate;
    form.format = AUDIO_S16SYS;
    form.channels = 2;
    form.samples = 1024;
    form.callback = [](void *, uint8_t *bytes, int size) {
        if (heardMixer)
            heardMixer->Mix({reinterpret_cast<int16_t *>(bytes), size_t(size) / sizeof(int16_t)});
        else
            std::fill_n(bytes, size, uint8_t(0));
    };
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0)
        speakers = SDL_OpenAudioDevice(nullptr, false, &form, nullptr, 0);
    // SDL opens a device paused, and the callback isn't asked for sound until this call.
    if (speakers)
        SDL_PauseAudioDevice(speakers, false);
    else
        Console::Log(std::string("There is no sound here: ") + SDL_GetError());
}

AudioOutput::~AudioOutput() {
    if (speakers)
        SDL_CloseAudioDevice(std::exchange(speakers, 0));
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

}
