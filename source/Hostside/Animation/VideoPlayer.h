#pragma once

#include "Hostside/Animation/Film.h"
#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Scene/Component.h"
#include "Hostside/Sound/AudioMixer.h"

#include <optional>

namespace Hostside {

// A film without sound, made of the game's own pictures:
// { "type": "VideoClip", "frameRate": 12, "frames": ["oven/1", "oven/2"] }.
class VideoClip final : public DataAsset {
public:
    std::vector<WeakReference> frames;
    // Pictures a second.
    float frameRate = 24;

    static void Describe(TypeDescription<VideoClip> type);
};

// Shows a clip on the image or sprite renderer beside it, or a film from an address on the texture that it is given.
// Either is loaded first, which takes frames.
class VideoPlayer final : public Component {
public:
    VideoClip *Clip() const { return clip.Get(); }
    // Another one stops it.
    void SetClip(VideoClip *newClip);
    // Of a film's file (Film.h), below http, https or file. It goes before the clip, unless it is empty.
    const std::string &Address() const { return address; }
    void SetAddress(std::string newAddress);

    // Gets a film's pictures, and their size. Without one they are shown on the RawImage beside it.
    void SetTargetTexture(Texture2D *texture);
    // Otherwise the last picture stays.
    bool Loops() const { return loops; }
    void SetLoops(bool does) { loops = does; }
    // Of a film's sound, from 0 to 1.
    float Volume() const { return volume; }
    void SetVolume(float newVolume) { volume = newVolume; }
    bool IsMuted() const { return isMuted; }
    void SetMuted(bool mutes) { isMuted = mutes; }

    void Prepare();
    bool IsPrepared() const { return isPrepared; }
    // As soon as it is prepared.
    void Play();
    bool IsPlaying() const { return isPrepared && isStarted; }
    // Back to the beginning; it has to be prepared again.
    void Stop();

    // In seconds: the whole, 0 before it is prepared, and the place in it.
    float Length() const;
    float Time() const { return time; }

    // Each preparation ends with one of these.
    Signal<VideoPlayer> OnPrepared;
    Signal<VideoPlayer, const std::string &> OnFailed;
    // After the last picture, each time round.
    Signal<VideoPlayer> OnEnded;

    static void Describe(TypeDescription<VideoPlayer> type);

protected:
    void OnDisabled() override { Stop(); }
    void OnApplicationPause(bool isPaused) override;

private:
    void OnUpdate() override;
    Routine LoadPictures(std::vector<WeakReference> frames);
    Routine LoadFilm(std::string from);
    void FinishPreparation();

    size_t FrameCount() const { return film ? film->frames.size() : pictures.size(); }
    float FrameRate() const;
    void ShowFrame(size_t frame);
    void BeginSound();
    void TuneSound() const;

    Ref<VideoClip> clip;
    std::string address;
    Ref<Texture2D> target;
    bool loops = false;
    float volume = 1;
    bool isMuted = false;

    std::vector<Ref<Sprite>> pictures;
    // It is kept when the player stops.
    std::optional<Film> film;
    Owned<Texture2D> ownTarget;
    std::shared_ptr<Voice> voice;
    Routine preparation;
    bool isPrepared = false;
    bool isStarted = false;
    bool isSuspended = false;
    float time = 0;
    std::optional<size_t> shownFrame;
};

}

using namespace Hostside;
