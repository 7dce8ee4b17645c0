/*
 * Makes any level the current one in the level data payload and hands it to the game controller.
 * The level is checked first, so a failure throws before the payload is touched. Choose() then
 * fills the payload completely before it sends the event, so that listeners find the new level
 * there.
 */
#include "Game/Debug/LevelShortcut.h"

#include "Game/Flow/IGameController.h"
#include "Game/Levels/PrototypeLevelDataPayload.h"
#include "Game/Levels/Sources/PrototypeBoards.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby {

using Norvex::ServiceRef;

static void Choose(int32_t level, const Ref<LevelDefinition> &definition,
                   const Ref<PuzzleGame::Match3BoardState> &prototypeBoard) {
    const ServiceRef<ILevelDataPayload> payload;
    // Has to come before the setters, or it would clear what they set.
    payload->Reset();
    payload->SetCurrentLevel(level);
    payload->SetLevelDefinition(definition);
    payload->SetBlockGoalSet(definition->ActiveBoardState()->CreateBlockGoalSet());
    if (auto *prototype = dynamic_cast<PrototypeLevelDataPayload *>(payload.Get()))
        prototype->SetMatch3BoardState(prototypeBoard.Get());
    Norvex::Services::Event()->Dispatch<MatchGame::LevelDefinitionSetEvent>();
    ServiceRef<IGameController>()->Pexlar_PlayLevel(definition.Get());
}

void ChooseAnyLevel(int32_t level) {
    const auto &progression = *ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
    const auto definition = ContentLoader::Current().Load<LevelDefinition>(progression.GetLevelBundleMapping(level));
    if (!definition || !definition->Check(ContentLoader::Current()))
        throw ArgumentError(Format("There is no level {0} that can be played", level));
    // Captures by value, as the board may arrive after this function has returned.
    LoadPrototypeBoard(level)->WithValue([=](const auto &board) { Choose(level, definition, board); });
}

}
