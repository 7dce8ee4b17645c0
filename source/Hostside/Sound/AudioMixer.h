#pragma once

#include "Foundation/Target.h"
#include "Hostside/Sound/Recording.h"

#include <memory>
#include <mutex>
#include <span>
#include <vector>

namespace Hostside {

// One sound that is being played. The mixer's lock guards everything in it.
struct Voice {
    double Length() const { return double(recording->Length()); }
    bool IsMoving() const { return !isPaused && !isSuspended && place < Length(); }
    // Moves on by `count` samples, times the pitch. At the end of the recording the voice stays there, or starts again
    // if it loops.
    void Advance(double count);
    void AddTo(std::span<float> output);

    std::shared_ptr<Recording> recording;
    // The current position, in samples from the start.
    double place = 0;
    float pitch = 1;
    bool loops = false;
    bool isPaused = false;
    // Set while the whole program is in the background.
    bool isSuspended = false;
    float volume = 0;
    // Follows the volume smoothly: a jump would be heard as a click.
    float heardVolume = 0;
};

// Mixes all voices. While an AudioOutput exists, its thread asks for the sound; otherwise the voices go on silently
// with the frames.
class AudioMixer final : public Target {
public:
    static AudioMixer &Current();
    AudioMixer();
    ~AudioMixer() override;

    std::unique_lock<std::mutex> Lock() { return std::unique_lock(mutex); }
    // Plays the voice as long as other code holds it. The caller must have the lock.
    void Add(const std::shared_ptr<Voice> &voice) { voices.push_back(voice); }

    void Mix(std::span<int16_t> output);

    // Whether an AudioOutput exists and has found speakers.
    static bool HasSpeakers();

private:
    void FollowFrames();
    template <typename F>
    void ForEachMoving(F &&action);

    std::mutex mutex;
    std::vector<std::weak_ptr<Voice>> voices;
    std::vector<float> sum;
};

}

using namespace Hostside;
