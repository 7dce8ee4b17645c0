#include "Hostside/Animation/VideoPlayer.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/SpriteLibrary.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Hostside {

void VideoPlayer::SetClip(VideoClip *newClip) {
    if (clip == newClip)
        return;
    Stop();
    clip = newClip;
}

void VideoPlayer::Prepare() {
    if (clip && !isPrepared && preparation.IsOver())
        preparation = StartRoutine(LoadPictures(clip->frames));
}

Routine VideoPlayer::LoadPictures(std::vector<WeakReference> frames) {
    std::vector<std::shared_ptr<AssetRequest<Sprite>>> requests;
    for (const WeakReference &frame : frames)
        requests.push_back(ContentLoader::Current().LoadAsync<Sprite>(frame.Identifier()));
    pictures.clear();
    for (const auto &request : requests) {
        co_await request;
        if (const Ref<Sprite> picture = request->Asset())
            pictures.push_back(picture);
    }
    isPrepared = true;
}

void VideoPlayer::Play() {
    Prepare();
    isStarted = true;
}

void VideoPlayer::Stop() {
    preparation.Stop();
    isPrepared = isStarted = false;
    time = 0;
}

void VideoPlayer::OnUpdate() {
    if (!IsPlaying() || !clip || pictures.empty())
        return;
    const auto frame = size_t(time * std::max(clip->frameRate, 0.0f));
    time += FrameTime::Delta();
    const bool hasEnded = !loops && frame >= pictures.size();
    ShowSpriteOn(*this, (hasEnded ? pictures.back() : pictures[frame % pictures.size()]).Get());
    if (hasEnded) {
        isStarted = false;
        time = 0;
    }
}

void VideoClip::Describe(TypeDescription<VideoClip> type) {
    type.Base<DataAsset>().Field<&VideoClip::frames>("frames").Field<&VideoClip::frameRate>("frameRate");
}
void VideoPlayer::Describe(TypeDescription<VideoPlayer> type) {
    type.Base<Component>()
        .Field<&VideoPlayer::clip>("clip")
        .Field<&VideoPlayer::loops>("loops")
        .Method<&VideoPlayer::Play>("Play")
        .Method<&VideoPlayer::Stop>("Stop");
}

DESCRIBED_TYPE(VideoClip, "Hostside.VideoClip")
DESCRIBED_TYPE(VideoPlayer, "Hostside.VideoPlayer")

}
