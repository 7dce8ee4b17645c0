#include "Hostside/Sound/AudioMixer.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Sound/AudioOutput.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <cmath>

namespace Hostside {

// --- Voices ---

void Voice::Advance(double count) {
    place += count * pitch;
    if (place >= Length())
        place = loops && Length() > 0 ? std::fmod(place, Length()) : Length();
}

void Voice::AddTo(std::span<float> output) {
    if (!samples)
        return Advance(double(output.size() / 2));
    const float change = (volume - heardVolume) / float(output.size() / 2);
    for (size_t i = 0; i < output.size() && IsMoving(); i += 2) {
        const size_t here = size_t(place) * 2;
        const size_t next = here + 2 < samples->size() ? here + 2 : loops ? 0 : here;
        const float part = float(place - std::floor(place));
        heardVolume += change;
        for (size_t side = 0; side < 2; ++side)
            output[i + side] +=
                heardVolume * std::lerp(float((*samples)[here + side]), float((*samples)[next + side]), part);
        Advance(1);
    }
}

// --- The mixer ---

static constinit ProcessWide<AudioMixer> mixer;

// What the sound library has open. Decoding needs something, so that may be a device without a sound.
enum class OpenDevice { None, Silent, Speakers };
static OpenDevice device = OpenDevice::None;

static bool Open(OpenDevice wanted) {
    if (device != OpenDevice::None)
        Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    if (wanted == OpenDevice::Silent)
        SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE);
    else
        SDL_ResetHint(SDL_HINT_AUDIODRIVER);
    const bool isOpen = Mix_OpenAudioDevice(audioRate, AUDIO_S16SYS, 2, 1024, nullptr, 0) == 0;
    device = isOpen ? wanted : OpenDevice::None;
    return isOpen;
}

AudioMixer &AudioMixer::Current() { return mixer.Get(); }

AudioMixer::AudioMixer() {
    FrameLoop::Current().AddStep(FramePhase::Input, Delegate(this, &AudioMixer::FollowFrames));
    Listen();
}

AudioMixer::~AudioMixer() { Mix_HookMusic(nullptr, nullptr); }

bool AudioMixer::HasSpeakers() { return device == OpenDevice::Speakers; }

void AudioMixer::Listen() {
    if (!HasSpeakers())
        return;
    const auto fill = [](void *self, uint8_t *bytes, int size) {
        static_cast<AudioMixer *>(self)->Mix({reinterpret_cast<int16_t *>(bytes), size_t(size) / sizeof(int16_t)});
    };
    Mix_HookMusic(fill, this);
}

template <typename F>
void AudioMixer::ForEachMoving(F &&action) {
    const auto lock = Lock();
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
        return int16_t(std::clamp(std::lround(value), long(INT16_MIN), long(INT16_MAX)));
    });
}

void AudioMixer::FollowFrames() {
    if (!HasSpeakers())
        ForEachMoving([](Voice &voice) { voice.Advance(double(FrameTime::UnscaledDelta()) * audioRate); });
}

AudioSamples AudioMixer::Decode(std::string_view file) {
    if (device == OpenDevice::None && !Open(OpenDevice::Silent))
        throw FormatError(std::string("No sound can be decoded: ") + Mix_GetError());
    // The library forgets to close what it cannot read.
    const std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)> stream(SDL_RWFromConstMem(file.data(), int(file.size())),
                                                                    &SDL_RWclose);
    // It comes in the form in which the device was opened.
    const std::unique_ptr<Mix_Chunk, decltype(&Mix_FreeChunk)> chunk(Mix_LoadWAV_RW(stream.get(), 0), &Mix_FreeChunk);
    if (!chunk)
        throw FormatError(Mix_GetError());
    const auto *samples = reinterpret_cast<const int16_t *>(chunk->abuf);
    return {samples, samples + chunk->alen / (2 * sizeof(int16_t)) * 2};
}

// --- The speakers ---

AudioOutput::AudioOutput() {
    if (Open(OpenDevice::Speakers))
        mixer.Get().Listen();
    else
        Console::Log(std::string("There is no sound here: ") + Mix_GetError());
}

AudioOutput::~AudioOutput() {
    if (device == OpenDevice::Speakers)
        Mix_CloseAudio();
    device = OpenDevice::None;
}

void AudioOutput::CloseSilentDevice() {
    if (device != OpenDevice::Silent)
        return;
    Mix_CloseAudio();
    device = OpenDevice::None;
}

}
