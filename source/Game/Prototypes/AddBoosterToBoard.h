#pragma once

#include "Game/Events/BoosterEvents.h"
#include "SecondEngine/Presentation/BoardController.h"
#include "SecondEngine/Presentation/Tweens.h"

#include "Engine/Services/BusHandlers.h"

namespace PuzzleGame {
class CloneBlockMechanic;
class MorphMechanic;
}

namespace Tarrowby {

class BoardBoosterEffect;

// Brings boosters onto a board of the second engine. Each flies to a plain piece, and replaces it.
class AddBoosterToBoardBridge final : public PuzzleGame::Mechanic, public PuzzleGame::IFinalSetup {
public:
    struct MorphTraitData {
        Ref<PuzzleGame::BlockDefinition> blockDefinition;
        // The trait that the booster takes over from the piece, such as the colour.
        Ref<PuzzleGame::Trait> customTrait;

        static void Describe(TypeDescription<MorphTraitData> type);
    };
    using Mapping = std::map<std::string, MorphTraitData>;

    // Raised to let the block fly to the cell, within this many seconds.
    PuzzleGame::OrderedEvent<PuzzleGame::Fix64, PuzzleGame::Block, Vector3Int> onAddApply;

    PuzzleGame::Fix64 ViewDuration() const { return PuzzleGame::MsToSec(viewDuration); }
    PuzzleGame::Fix64 DelayPerBooster() const { return PuzzleGame::MsToSec(delayPerBooster); }
    void SwitchTappableMappingDict(bool isTappable) { isTappableMapping = isTappable; }
    void FinalSetup() override;

    static void Describe(TypeDescription<AddBoosterToBoardBridge> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override { handlers.Remove(); }

private:
    void OnAddBoosterToBoard(AddBoosterToBoard &event);
    PuzzleGame::SteppedTask Run(PuzzleGame::Block booster, Vector3Int cell, PuzzleGame::Fix64 delay, Action onComplete);

    Ref<PuzzleGame::MorphMechanic> morphMechanic;
    Ref<PuzzleGame::CloneBlockMechanic> cloneBlockMechanic;
    // The only kind of piece that boosters replace.
    Ref<PuzzleGame::BlockDefinition> defaultBlockDefinition;
    // The trait whose default value is the layer of the pieces.
    Ref<PuzzleGame::Trait> depth;
    // The breakers that boosters become, by the boosters' names. The second map is for levels where specials are
    // tapped.
    Mapping mappingDict, tappableMappingDict;
    // In milliseconds.
    int32_t viewDuration = 0;
    int32_t delayPerBooster = 0;

    std::vector<Vector3Int> cells;
    bool isTappableMapping = false;
    // The number of boosters on their way.
    int32_t flying = 0;
    Norvex::BusHandlers handlers;
};

// Shows the flight of a booster, from below the board.
class AddBoosterToBoardView final : public Component {
public:
    void ApplyAdd(PuzzleGame::Fix64 duration, const PuzzleGame::Block &block, const Vector3Int &cell) {
        StartRoutine(Fly(duration.ToFloat(), block, cell));
    }

    static void Describe(TypeDescription<AddBoosterToBoardView> type);

private:
    static constexpr float yStartOffset = 5;

    Routine Fly(float seconds, PuzzleGame::Block block, Vector3Int cell);

    Ref<PuzzleGame::Reference::BoardController> boardController;
    Ref<BoardBoosterEffect> boardBoosterEffect;
    AnimationCurve yOffsetCurve;
};

}
