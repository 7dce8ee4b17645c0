/*
 * One template serves both commands, as each carries an optional vibration; a command without one
 * does nothing.
 */
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Presentation/Handlers/InstantHandler.h"

#include "Engine/Haptics/VibrationService.h"

namespace MatchGame {

namespace {

template <typename T>
void LetFeel(const T &command, BoardController &) {
    if (command.vibrationDefinition)
        command.vibrationDefinition->Vibrate();
}

}

DESCRIBED_TYPE(InstantHandlerDefinition<&LetFeel<Vibrate>>, "MatchGame.VibrateHandlerDefinition")
DESCRIBED_TYPE(InstantHandlerDefinition<&LetFeel<MatchedBlocks>>, "MatchGame.MatchedBlocksHandlerDefinition")

}
