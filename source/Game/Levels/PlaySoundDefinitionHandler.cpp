#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Presentation/Handlers/Handler.h"

#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Plays the board's sounds by their index, unless the player has switched sounds off. The board doesn't wait until they
// end.
class PlaySoundDefinitionHandler final : public MatchGame::Handler<MatchGame::PlayAudio> {
public:
    static void Describe(TypeDescription<PlaySoundDefinitionHandler> type) {
        type.Fields<&PlaySoundDefinitionHandler::clips>();
    }

protected:
    void Handle(MatchGame::PlayAudio &command, MatchGame::BoardController &, const Action &onComplete) override {
        const auto sounds = Norvex::Services::Sound();
        if (sounds && command.index >= 0 && command.index < static_cast<int32_t>(clips.size()))
            sounds->PlaySound(clips[command.index].Get());
        onComplete();
    }

private:
    std::vector<Ref<Norvex::SoundDefinition>> clips;
};
DESCRIBED_TYPE(MatchGame::HandlerDefinitionOf<PlaySoundDefinitionHandler>,
               "Tarrowby.PlaySoundDefinitionHandlerDefinition")

}
