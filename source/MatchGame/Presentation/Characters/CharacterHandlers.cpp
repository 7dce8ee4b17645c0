/*
 * Carries out the commands that concern characters: playing an animation, turning all eyes to one
 * block, and swapping the sprite of a contained block. The two free functions get no callback,
 * while AnimateCharacterHandler can pass its own on to the view and so wait for an animation.
 * Blocks without a view or a character are skipped.
 */
#include "MatchGame/Presentation/Characters/CharacterView.h"
#include "MatchGame/Presentation/Handlers/InstantHandler.h"

#include "MatchGame/Commands/CharacterCommands.h"

// Handlers of the commands for the characters on blocks.
namespace MatchGame {

namespace {

CharacterView *CharacterOf(const BlockView *view) { return view ? view->characterView.Get() : nullptr; }

// The subject needs a view but no character. If it has one, that character is told to look at its
// own block too.
void TurnAllEyes(const LookTarget &command, BoardController &board) {
    BlockView *subject = board.GetBlockView(command.key);
    if (!subject)
        return;
    board.Board().ForEachBlock([&](const BlockModel &block) {
        if (CharacterView *character = CharacterOf(board.TryGetBlockView(block.key)))
            character->LookAtSubject(*subject);
    });
}

void HandOverBlock(const SetCharacterContainedBlock &command, BlockView &view) {
    if (view.characterView)
        view.characterView->SetCharacterContainedBlock(command.subSprite);
}

}

class AnimateCharacterHandler final : public Handler<AnimateCharacter> {
public:
    static void Describe(TypeDescription<AnimateCharacterHandler>) {}

protected:
    void Handle(AnimateCharacter &command, BoardController &board, const Action &onComplete) override {
        CharacterView *character = command.param ? CharacterOf(board.GetBlockView(command.key)) : nullptr;
        if (!character)
            return onComplete();
        // Only a trigger can be waited for. Any other parameter is set to command.value and the
        // command completes at once, even with waitForAnimComplete.
        if (!dynamic_cast<const Norvex::TriggerAnimatorViewParameter *>(command.param))
            character->SetCharacterParam(*command.param, command.value);
        else if (command.waitForAnimComplete)
            return character->TriggerCharacterAnimation(*command.param, onComplete);
        else
            character->TriggerCharacterAnimation(*command.param);
        onComplete();
    }
};

DESCRIBED_TYPE(HandlerDefinitionOf<AnimateCharacterHandler>, "MatchGame.AnimateCharacterHandlerDefinition")
DESCRIBED_TYPE(InstantHandlerDefinition<&TurnAllEyes>, "MatchGame.LookTargetHandlerDefinition")
DESCRIBED_TYPE(InstantHandlerDefinition<&HandOverBlock>, "MatchGame.SetCharacterContainedBlockHandlerDefinition")

}
