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
    // In pictures per second.
    float frameRate = 24;

    static void Describe(TypeDescription<VideoClip> type);
};

// Plays either a clip, on the Image or SpriteRenderer of its object, or a film from a file or the web, on a texture.
// Both are loaded first, which takes some frames.
class VideoPlayer final : public Component {
public:
    VideoClip *Clip() const { return clip.Get(); }
    // Setting another clip stops the player.
    void SetClip(VideoClip *newClip);
    // The address of a film's file (see Film.h), with http, https or file. Unless it is empty, the film plays instead
    // of the clip.
    const std::string &Address() const { return address; }
    void SetAddress(std::string newAddress);

    // The texture that shows a film, and gets the film's size. If there is none, the RawImage of the player's object
    // shows the film.
    void SetTargetTexture(Texture2D *texture);
    // Whether the player begins again after the last picture. Otherwise that picture stays.
    bool Loops() const { return loops; }
    void SetLoops(bool does) { loops = does; }
    // The volume of a film's sound, from 0 to 1.
    float Volume() const { return volume; }
    void SetVolume(float newVolume) { volume = newVolume; }
    bool IsMuted() const { return isMuted; }
    void SetMuted(bool mutes) { isMuted = mutes; }

    void Prepare();
    bool IsPrepared() const { return isPrepared; }
    // Plays as soon as the player is prepared.
    void Play();
    bool IsPlaying() const { return isPrepared && isStarted; }
    // Goes back to the beginning. The player has to be prepared again.
    void Stop();

    // In seconds: the whole length, which is 0 before the player is prepared, and the current time in it.
    float Length() const;
    float Time() const { return time; }

    // Each preparation ends with one of these two.
    Signal<VideoPlayer> OnPrepared;
    Signal<VideoPlayer, const std::string &> OnFailed;
    // Raised after the last picture, each time if the player loops.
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
    // Kept when the player stops.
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
