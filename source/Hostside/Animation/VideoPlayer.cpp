/*
 * Loads either the pictures of a clip or a film, and then shows them by the clock. Prepare starts
 * one of two routines, which end in FinishPreparation unless a film fails. From then on OnUpdate
 * turns the time into a picture for ShowFrame and keeps the voice's volume up to date. Stop undoes
 * the preparation but keeps the film, so that the next Prepare needn't fetch it again. Once the
 * mixer has the voice, its fields change only under the mixer's lock.
 */
#include "Hostside/Animation/VideoPlayer.h"

#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "Foundation/Uri.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/SpriteLibrary.h"
#include "Hostside/Frames/Background.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Web/WebRequest.h"

namespace Hostside {

void VideoPlayer::SetClip(VideoClip *newClip) {
    if (clip == newClip)
        return;
    Stop();
    clip = newClip;
}

void VideoPlayer::SetAddress(std::string newAddress) {
    if (address == newAddress)
        return;
    // The routine has to end before the film is dropped, or it could still store the film of the
    // old address.
    Stop();
    film.reset();
    address = std::move(newAddress);
}

void VideoPlayer::SetTargetTexture(Texture2D *texture) {
    target = texture;
    // Makes the next ShowFrame load its picture into the new texture, even if the old texture has
    // it already.
    shownFrame.reset();
}

// --- Loading ---

void VideoPlayer::Prepare() {
    // A failed preparation is over but leaves isPrepared false, so it can be tried again.
    if (isPrepared || !preparation.IsOver())
        return;
    if (!address.empty())
        preparation = StartRoutine(LoadFilm(address));
    else if (clip)
        preparation = StartRoutine(LoadPictures(clip->frames));
}

Routine VideoPlayer::LoadPictures(std::vector<WeakReference> frames) {
    std::vector<std::shared_ptr<AssetRequest<Sprite>>> requests;
    for (const WeakReference &frame : frames)
        requests.push_back(ContentLoader::Current().LoadAsync<Sprite>(frame.Identifier()));
    pictures.clear();
    // All requests are queued by now, and waiting for them in turn keeps the clip's order. A
    // picture that fails is left out and the later ones move up: of 1, 2 and 3 without 2, there
    // remain 1 and 3.
    for (const auto &request : requests) {
        co_await request;
        if (const Ref<Sprite> picture = request->Asset())
            pictures.push_back(picture);
    }
    FinishPreparation();
}

Routine VideoPlayer::LoadFilm(std::string from) {
    // Even a film that was kept is reported a frame later, so OnPrepared isn't raised while
    // Prepare is still running.
    co_await NextFrame();
    std::string problem;
    if (!film) {
        const std::optional<Uri> place = Uri::TryParse(from);
        const bool isFile = place && place->IsFile();
        WebRequest request("GET", from);
        if (place && place->IsWeb()) {
            request.Send();
            co_await request;
            problem = request.Error();
        } else if (!isFile) {
            problem = "It is no address of a film";
        }
        if (problem.empty()) {
            // InBackground is used since a long film would hold up the frame. If the player is stopped meanwhile,
            // nothing waits for the film.
            std::future<Film> reading = InBackground([file = isFile ? place->LocalPath() : "", body = request.Body()] {
                return file.empty() ? Film::Read(body) : Film::Read(ReadFile(file));
            });
            // A wait of zero seconds only asks for the state, so the frame isn't held up.
            co_await WaitUntil(
                [&] { return reading.wait_for(std::chrono::seconds(0)) != std::future_status::timeout; });
            try {
                film = reading.get();
            } catch (const Error &error) {
                problem = error.Message();
            }
        }
    }
    if (film)
        FinishPreparation();
    else
        OnFailed.Raise(problem);
}

void VideoPlayer::FinishPreparation() {
    isPrepared = true;
    OnPrepared.Raise();
}

// --- Playing ---

void VideoPlayer::Play() {
    Prepare();
    isStarted = true;
}

void VideoPlayer::Stop() {
    // The preparation is forgotten at once: a handler of OnPrepared may stop the player, and play it again, before this
    // routine has ended.
    std::exchange(preparation, {}).Stop();
    voice = nullptr;
    isPrepared = isStarted = false;
    time = 0;
    shownFrame.reset();
}

float VideoPlayer::FrameRate() const { return film ? film->frameRate : clip ? std::max(clip->frameRate, 0.0f) : 0; }

float VideoPlayer::Length() const { return isPrepared && FrameRate() > 0 ? float(FrameCount()) / FrameRate() : 0; }

void VideoPlayer::OnUpdate() {
    if (!IsPlaying() || FrameCount() == 0)
        return;
    if (time == 0)
        BeginSound();
    TuneSound();
    const auto frame = size_t(time * FrameRate());
    time += FrameTime::Delta();
    // With 24 pictures at 12 per second, a time of 2.05 gives frame 24, which is past the end: a
    // loop shows picture 0, otherwise picture 23 stays.
    const bool hasEnded = frame >= FrameCount();
    ShowFrame(hasEnded && !loops ? FrameCount() - 1 : frame % FrameCount());
    if (!hasEnded)
        return;
    // A loop carries over the time beyond the end, but at least one delta: a time of 0 would make
    // the next update begin the sound a second time.
    time = loops ? std::max(time - Length(), FrameTime::Delta()) : 0;
    isStarted = loops;
    if (loops)
        BeginSound();
    OnEnded.Raise();
}

void VideoPlayer::ShowFrame(size_t frame) {
    if (!film)
        return ShowSpriteOn(*this, pictures[frame].Get());
    // A picture often lasts for several updates and is loaded only once. An empty one leaves the
    // previous picture standing.
    if (std::exchange(shownFrame, frame) == frame || film->frames[frame].empty())
        return;
    if (!target) {
        ownTarget = Texture2D::Create(1, 1, "Film");
        target = ownTarget.get();
        if (RawImage *image = GetComponent<RawImage>())
            image->SetTexture(target.Get());
    }
    // Repeating textures stay out of the atlas, which isn't made for pictures that change all the time.
    target->SetWrap(WrapMode::Repeat);
    try {
        target->LoadImage(film->frames[frame]);
    } catch (const FormatError &error) {
        Console::ContentError(address + ": " + error.Message());
    }
}

void VideoPlayer::BeginSound() {
    voice = nullptr;
    if (!film || !film->sound)
        return;
    voice = std::make_shared<Voice>();
    voice->recording = film->sound;
    // TuneSound takes the lock itself, so it runs before the lock below. The mixer thus gets the
    // voice with its volume already set.
    TuneSound();
    const auto lock = AudioMixer::Current().Lock();
    AudioMixer::Current().Add(voice);
}

void VideoPlayer::TuneSound() const {
    if (!voice)
        return;
    const auto lock = AudioMixer::Current().Lock();
    voice->volume = isMuted ? 0 : std::clamp(volume, 0.0f, 1.0f);
    voice->isSuspended = isSuspended;
}

void VideoPlayer::OnApplicationPause(bool isPaused) {
    // Stop doesn't reset this, so a voice that begins during the pause is suspended too.
    isSuspended = isPaused;
    TuneSound();
}

void VideoClip::Describe(TypeDescription<VideoClip> type) {
    type.Base<DataAsset>().Fields<&VideoClip::frames, &VideoClip::frameRate>();
}
void VideoPlayer::Describe(TypeDescription<VideoPlayer> type) {
    type.Base<Component>()
        .Fields<&VideoPlayer::clip, &VideoPlayer::address, &VideoPlayer::loops, &VideoPlayer::volume>()
        .Field<&VideoPlayer::isMuted>("muted")
        .Methods<&VideoPlayer::Play, &VideoPlayer::Stop>();
}

DESCRIBED_TYPE(VideoClip, "Hostside.VideoClip")
DESCRIBED_TYPE(VideoPlayer, "Hostside.VideoPlayer")

}
