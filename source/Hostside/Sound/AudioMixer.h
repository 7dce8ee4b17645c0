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
    // By so many samples at normal speed. At its end it stays there, or begins anew.
    void Advance(double count);
    void AddTo(std::span<float> output);

    std::shared_ptr<Recording> recording;
    // In samples from the start.
    double place = 0;
    float pitch = 1;
    bool loops = false;
    bool isPaused = false;
    // With the whole program.
    bool isSuspended = false;
    float volume = 0;
    // Follows the volume smoothly: a jump would be heard as a click.
    float heardVolume = 0;
};

// Mixes all voices. While there is an AudioOutput, its thread drives them; otherwise the time of the frames does.
class AudioMixer final : public Target {
public:
    static AudioMixer &Current();
    AudioMixer();
    ~AudioMixer() override;

    std::unique_lock<std::mutex> Lock() { return std::unique_lock(mutex); }
    // Plays it as long as somebody holds it. The caller has the lock.
    void Add(const std::shared_ptr<Voice> &voice) { voices.push_back(voice); }

    void Mix(std::span<int16_t> output);

    // Whether somebody can hear it.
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
