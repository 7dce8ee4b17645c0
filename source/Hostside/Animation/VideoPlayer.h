#pragma once

#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Scene/Component.h"

namespace Hostside {

// A film without sound: { "type": "VideoClip", "frameRate": 12, "frames": ["oven/1", "oven/2"] }.
class VideoClip final : public DataAsset {
public:
    std::vector<WeakReference> frames;
    // Pictures a second.
    float frameRate = 24;

    static void Describe(TypeDescription<VideoClip> type);
};

// Shows a clip on the image or sprite renderer beside it. The pictures are loaded first, which takes frames.
class VideoPlayer final : public Component {
public:
    VideoClip *Clip() const { return clip.Get(); }
    // Another one stops it.
    void SetClip(VideoClip *newClip);

    void Prepare();
    bool IsPrepared() const { return isPrepared; }
    // As soon as it is prepared.
    void Play();
    bool IsPlaying() const { return isPrepared && isStarted; }
    // Back to the beginning; it has to be prepared again.
    void Stop();

    static void Describe(TypeDescription<VideoPlayer> type);

protected:
    void OnDisabled() override { Stop(); }

private:
    void OnUpdate() override;
    Routine LoadPictures(std::vector<WeakReference> frames);

    Ref<VideoClip> clip;
    // Otherwise the last picture stays.
    bool loops = false;

    std::vector<Ref<Sprite>> pictures;
    Routine preparation;
    bool isPrepared = false;
    bool isStarted = false;
    float time = 0;
};

}

using namespace Hostside;
