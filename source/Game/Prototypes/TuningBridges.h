#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/MoveEvents.h"
#include "MatchGame/Simulator/MechanicTuningData.h"
#include "SecondEngine/Breaking/BreakerPattern.h"
#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"
#include "SecondEngine/Matching/MatchMaker.h"

namespace PuzzleGame {
class BoostersUI;
class FinalizeMechanic;
class MatchMechanic;
class MoveCount;
class Shuffle;
class SpawnMechanic;
}
namespace PuzzleGame::Match3 {
class BlockGoalSet;
}

namespace Tarrowby {

// Celebrates the end of a level over the whole screen.
class MiniGameCelebrationEffect final : public Component {
public:
    PuzzleGame::OrderedEvent<> onEffectEnd;

    void PlayEffect();
    void HidePopupOverlay();

    static void Describe(TypeDescription<MiniGameCelebrationEffect> type);

private:
    void OnEffectComplete();

    bool showOverlay = false, hideOverlay = false;
    int32_t defaultWinEffect = 0;
};

// Connects one booster's button in the HUD with the board: lets the player aim the booster there, and reports its use.
class BoosterBridge final : public Component {
public:
    PuzzleGame::OrderedEvent<> onCancelled;

    void OnApply(const std::vector<Vector3Int> &cells, const Ref<PuzzleGame::BreakerPattern> &pattern);

    static void Describe(TypeDescription<BoosterBridge> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override { handlers.Remove(); }

private:
    void OnBoosterInputEnable(BoosterInputEnableEvent &event);
    void OnBoosterUseCanceled(BoosterUseCanceledEvent &event);

    Ref<PuzzleGame::BoostersUI> newInput;
    // The booster's button. It must be listed in the boosterMap of the BoostersUI.
    Ref<SceneObject> button;
    std::string boosterId;
    Norvex::BusHandlers handlers;
};

// Gives the board a separate set of match shapes in levels where a tap sets off breakers.
class TappableEnableBridge final : public PuzzleGame::SimulatedComponent, public PuzzleGame::IInitialSetup {
public:
    PuzzleGame::OrderedEvent<bool> onTappableSwitch;

    void InitialSetup() override;

    static void Describe(TypeDescription<TappableEnableBridge> type);

private:
    Ref<PuzzleGame::FinalizeMechanic> finalizeMechanic;
    Ref<PuzzleGame::Shuffle> shuffle;
    Ref<PuzzleGame::MatchMechanic> matchMechanic;
    Ref<PuzzleGame::MatchShapesDefinition> tappableMatchShapes, tappableCheckMatchShapes;
};

// Brings blocks that help a player who keeps losing. Unfinished: nothing raises cascadesRemaining yet, so none come.
class CascadesGeneratorBridge final : public PuzzleGame::SimulatedComponent,
                                      public PuzzleGame::IInitialSetup,
                                      public PuzzleGame::IFinalSetup {
public:
    static constexpr int32_t DEFAULT_MOVES_REMAINING = 1;
    static constexpr int32_t DEFAULT_MAX_CASCADING_PIECES = 4;

    void InitialSetup() override;
    void FinalSetup() override;
    // Makes the next block from a spawner one that helps the player, if any are left. `cell` is ignored.
    void OnApply(const Vector3Int &cell);
    void OnMoveChange() {}

    static void Describe(TypeDescription<CascadesGeneratorBridge> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override { handlers.Remove(); }

private:
    void OnAddMoves();
    void OnBoosterUseStart() { doIgbCascade = enableAfterIGBs; }
    bool TryGenerateActivationCurveOutput();

    bool enable = true;
    Ref<PuzzleGame::FinalizeMechanic> finalizeMechanic;
    Ref<PuzzleGame::Trait> colorTrait;
    Ref<PuzzleGame::MoveCount> moveCount;
    Ref<PuzzleGame::Match3::BlockGoalSet> blockGoalSet;
    Ref<PuzzleGame::SpawnMechanic> spawnMechanic;
    Ref<PuzzleGame::BlockDefinition> blockDefinition;

    std::vector<int32_t> desperateBuyCascades;
    bool isDesperateBuy = false;
    size_t desperateBuyIndex = 0;
    bool enableAfterIGBs = false, doIgbCascade = false;
    int32_t totalMoves = 0, totalGoalsCount = 0;
    int32_t cascadesRemaining = 0, cascadingPiecesLeft = 0;
    PuzzleGame::TraitSet helpBlockCustomTraitSet;
    Norvex::BusHandlers handlers;
};

}
