#pragma once

#include "MatchGame/Effects/EffectorDefinition.h"
#include "MatchGame/Presentation/Handlers/Handler.h"

namespace Norvex {
class AnimatorView;
}

// The animations of the boosters that the player aims at the board. The boosters' rules read the durations from here,
// so this header must not include scene objects.
namespace Tarrowby {

namespace Commands {

// The mitt exchanges two blocks.
class OvenMitt : public MatchGame::DebuggableCommand {
public:
    int32_t blockKey0 = 0;
    int32_t blockKey1 = 0;

    OvenMitt &Set(int32_t key0, int32_t key1, uint32_t delay) {
        DebuggableCommand::Set(delay);
        blockKey0 = key0;
        blockKey1 = key1;
        return *this;
    }
};

}

// Carries the first block to the second one's cell, and brings the second one back.
class OvenMittHandler final : public MatchGame::Handler<Commands::OvenMitt> {
public:
    // The sort order of the block that the mitt holds.
    int32_t blockSortOrder = 2;
    // Milliseconds that each block takes to the other's place. They move one after the other.
    uint32_t swapTime = 0;
    Ref<Norvex::View> ovenMittViewPrefab;

    static void Describe(TypeDescription<OvenMittHandler> type);

protected:
    void Handle(Commands::OvenMitt &command, MatchGame::BoardController &board, const Action &onComplete) override;
};
using OvenMittHandlerDefinition = MatchGame::HandlerDefinitionOf<OvenMittHandler>;

// The base for the boosters that fly over the board, with the movers of EffectMovers.h. For boards of SecondEngine, use
// CreateEffectorViewNoBoardController, with positions in the board's own space.
class BoosterFlightDefinition : public MatchGame::EffectorControllerDefinition {
public:
    Ref<Norvex::AnimatorView> viewPrototype;
    static void Describe(TypeDescription<BoosterFlightDefinition> type);
};

class PastryBagEffectorControllerDefinition final : public BoosterFlightDefinition {
public:
    // Milliseconds; 0 leaves the speed to the view.
    uint32_t timePerBlock = 0;
    uint32_t dropsPerBlock = 0;

    std::shared_ptr<MatchGame::EffectorController>
    CreateEffectorView(const MatchGame::EffectorPlace &place) const override;
    std::shared_ptr<MatchGame::EffectorController> CreateEffectorViewNoBoardController(int32_t numTiles,
                                                                                       const Vector2 &boardGridSize,
                                                                                       const Vector3 &start,
                                                                                       const Vector3 &end) const;
    static void Describe(TypeDescription<PastryBagEffectorControllerDefinition> type);
};

class RollingPinEffectorControllerDefinition final : public BoosterFlightDefinition {
public:
    // Milliseconds for each tile; 0 leaves the speed to the view.
    uint32_t delay = 0;
    // The column where the pin starts, counted from the row's first block: -1 is the column before it.
    int32_t startOffset = 0;

    std::shared_ptr<MatchGame::EffectorController>
    CreateEffectorView(const MatchGame::EffectorPlace &place) const override;
    std::shared_ptr<MatchGame::EffectorController>
    CreateEffectorViewNoBoardController(int32_t numTiles, const Vector3 &start, const Vector3 &end) const;
    static void Describe(TypeDescription<RollingPinEffectorControllerDefinition> type);
};

// The wooden spoon, thrown from beyond the lower right corner.
class WoodenSpoonEffectorControllerDefinition final : public BoosterFlightDefinition {
public:
    // How long the flight takes, in milliseconds.
    uint32_t time = 3000;
    float gravity = 9.8f;

    std::shared_ptr<MatchGame::EffectorController>
    CreateEffectorView(const MatchGame::EffectorPlace &place) const override;
    std::shared_ptr<MatchGame::EffectorController>
    CreateEffectorViewNoBoardController(const Vector2 &offset, const Vector3 &boardCenter, const Vector2 &boardGridSize,
                                        const Vector3 &cubePosition) const;
    static void Describe(TypeDescription<WoodenSpoonEffectorControllerDefinition> type);
};

}
