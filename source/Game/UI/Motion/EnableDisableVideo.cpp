/*
 * Prepares and plays a video when the component is enabled, and stops both the preparation and the
 * video when it is disabled.
 */
#include "Game/UI/Motion/EnableDisableVideo.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

void EnableDisableVideo::OnEnabled() {
    if (videoPlayer->IsPrepared())
        videoPlayer->Play();
    else if (preparation.IsOver())
        preparation = StartRoutine(PrepareAndPlay());
}

void EnableDisableVideo::OnDisabled() {
    // Otherwise the routine could go on to start the video after the component was disabled.
    preparation.Stop();
    if (videoPlayer)
        videoPlayer->Stop();
}

Routine EnableDisableVideo::PrepareAndPlay() {
    videoPlayer->SetClip(videoClip.Get());
    co_await WaitForEndOfFrame();
    videoPlayer->Prepare();
    co_await WaitUntil([this] { return videoPlayer->IsPrepared(); });
    videoPlayer->Play();
    if (loadingImage)
        loadingImage->SetActive(false);
}

void EnableDisableVideo::Describe(TypeDescription<EnableDisableVideo> type) {
    using Self = EnableDisableVideo;
    type.Base<Component>().Fields<&Self::videoPlayer, &Self::videoClip, &Self::videoURL, &Self::loadingImage>();
}

DESCRIBED_TYPE(EnableDisableVideo, "Tarrowby.EnableDisableVideo")

}
