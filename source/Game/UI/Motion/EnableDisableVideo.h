#pragma once

#include "Hostside/Animation/VideoPlayer.h"

namespace Tarrowby {

// Plays a film while it is enabled, with a picture in its place until it has been loaded.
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
    // A note of where the film came from; only the clip is played.
    std::string videoURL;
    Ref<SceneObject> loadingImage;

    Routine preparation;
};

}
