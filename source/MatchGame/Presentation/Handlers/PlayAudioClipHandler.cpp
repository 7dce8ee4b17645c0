/*
 * Plays one-shot sounds through a single audio source that all clips share. Handle picks the clip
 * and completes the command within the same call, whether or not a sound started. Play notes when
 * each started sound will end, and uses these times to refuse a clip whose voices are all taken.
 */
#include "MatchGame/Presentation/BoardController.h"

#include "MatchGame/Commands/FlowCommands.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Sound/AudioClip.h"
#include "Hostside/Sound/AudioSource.h"

namespace MatchGame {

// Plays the board's sounds by their index. Nobody waits for them.
class PlayAudioClipHandler final : public Handler<PlayAudio> {
public:
    struct Clip {
        Ref<AudioClip> audioClip;
        // How many times the clip may sound at the same time.
        int32_t voices = 1;
        // When each of the playing clips ends, in game time.
        std::vector<float> ends;
        static void Describe(TypeDescription<Clip> type) { type.Fields<&Clip::audioClip, &Clip::voices>(); }
    };

    static void Describe(TypeDescription<PlayAudioClipHandler> type) {
        type.Fields<&PlayAudioClipHandler::clips, &PlayAudioClipHandler::audioMixerGroup>();
    }

protected:
    void Handle(PlayAudio &command, BoardController &board, const Action &onComplete) override {
        // Index -1 passes silently, as a command without a sound; any other index outside the list
        // is logged.
        if (IsInside(command.index, static_cast<int>(clips.size())))
            Play(clips[command.index], board);
        else if (command.index != -1)
            Console::Error("Item not found for index: " + std::to_string(command.index));
        onComplete();
    }

private:
    void Play(Clip &clip, const BoardController &board) {
        const float now = FrameTime::SinceStart();
        // Ended sounds must go before the count below. With voices 2 and ends {1.0, 3.0}, at time
        // 2.0 only 3.0 stays, so one voice is free and the clip plays.
        std::erase_if(clip.ends, [now](float end) { return end <= now; });
        if (!clip.audioClip || static_cast<int32_t>(clip.ends.size()) >= clip.voices)
            return;
        // The source is made for the first sound that really plays, then reused.
        if (!source) {
            source = SceneObject::New("Sounds", board.View().GetTransform())->AddComponent<AudioSource>();
            source->SetGroup(audioMixerGroup.Get());
        }
        source->PlayOneShot(clip.audioClip.Get());
        clip.ends.push_back(now + clip.audioClip->Length());
    }

    std::vector<Clip> clips;
    Ref<AudioMixerGroup> audioMixerGroup;
    Ref<AudioSource> source;
};
DESCRIBED_TYPE(HandlerDefinitionOf<PlayAudioClipHandler>, "MatchGame.PlayAudioClipHandlerDefinition")

}
