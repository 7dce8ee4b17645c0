#pragma once

#include "Hostside/Animation/VideoPlayer.h"

namespace Tarrowby {

// Plays a video while it is enabled. An image is shown until the video has been loaded.
class EnableDisableVideo final : public Component {
public:
    static void Describe(TypeDescription<EnableDisableVideo> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Routine PrepareAndPlay();

    Ref<VideoPlayer> videoPlayer;
    Ref<VideoClip> videoClip;
    // Only a note of where the video came from; what is played is the clip.
    std::string videoURL;
    Ref<SceneObject> loadingImage;

    Routine preparation;
};

}
