/*
 * Translates the goals of a second engine's board into block goals while such a board is set, and
 * otherwise leaves them to the base class.
 */
#include "Game/Levels/PrototypeLevelDataPayload.h"

#include "Game/Levels/Sources/INewEngineController.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void PrototypeLevelDataPayload::ForgetMatch3BoardState() { match3BoardState = nullptr; }

std::shared_ptr<const MatchGame::BlockGoalSet> PrototypeLevelDataPayload::GetBlockGoalSet() const {
    if (!match3BoardState)
        return LevelDataPayload::GetBlockGoalSet();
    const Norvex::ServiceRef<INewEngineController> engine;
    auto goals = std::make_shared<MatchGame::BlockGoalSet>();
    for (const PuzzleGame::Match3BoardState::Goal &goal : match3BoardState->Goals()) {
        // Without the engine's controller no goal has a detector, so the result is an empty set
        // and not null.
        if (MatchGame::BlockDetector *detector =
                engine ? engine->GetMappedBlockDetector(goal.blockDefinition) : nullptr)
            goals->Insert(MatchGame::BlockGoal(detector, goal.amount, true));
    }
    return goals;
}

void PrototypeLevelDataPayload::Reset() {
    LevelDataPayload::Reset();
    // A board that stayed here would go on replacing the goals of the next level.
    ForgetMatch3BoardState();
}

void PrototypeLevelDataPayload::Describe(TypeDescription<PrototypeLevelDataPayload> type) {
    type.Base<LevelDataPayload>().Constructor<const Config &, User &>().Mark(
        Norvex::ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(PrototypeLevelDataPayload, "Tarrowby.PrototypeLevelDataPayload")

}
