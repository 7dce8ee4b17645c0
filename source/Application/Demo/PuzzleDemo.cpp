#include "Foundation/Describe.h"
#include "Game/Levels/CameraToBoundsFitter.h"
#include "SecondEngine/Breaking/DragDropMechanic.h"
#include "SecondEngine/Core/Clock.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Presentation/BoardController.h"
#include "SecondEngine/Workshop/Recorder.h"

namespace Tarrowby {

using PuzzleGame::DualVector3Int;
using PuzzleGame::Handlers;

// A page with a board of the second engine. An agent plays, the user may join in, and the last game can be replayed.
class PuzzleDemo final : public Component {
public:
    void NewGame() {
        recorder->Record();
        boardController->Load(*boardState);
    }

    // Replays the last game, which then goes on.
    void Replay() {
        if (recorder->CurrentState() == PuzzleGame::Recorder::State::Playing)
            return;
        agentPlayed = agent->IsActiveSelf();
        agent->SetActive(false);
        input->SetActive(false);
        replayed->SetActive(true);
        replayEnd = clock->CurrentTick().tickNumber;
        recorder->Play();
        boardController->Load(*boardState);
    }

    // Records the end of a line as an empty value, since a track can only hold values.
    void EndLine() { lineEnds->CaptureEvent({}); }

    static void Describe(TypeDescription<PuzzleDemo> type) {
        using Self = PuzzleDemo;
        type.Base<Component>()
            .Fields<&Self::boardController, &Self::boardState, &Self::recorder, &Self::clock, &Self::agent,
                    &Self::input, &Self::lineEnds, &Self::replayed, &Self::fitter>()
            .Methods<&Self::NewGame, &Self::Replay>()
            .Mark(Handlers<&Self::EndLine>());
    }

protected:
    void OnStart() override {
        NewGame();
        const PuzzleGame::BoardSpace::Bounds &cells = boardController->Simulator().BoardSpace().BoardBounds();
        const Vector3 size{float(cells.Size().x), float(cells.Size().y), 0};
        fitter->SetBounds({{(size.x - 1) / 2, (size.y - 1) / 2, 0}, size / 2});
    }

private:
    void OnUpdate() override {
        if (recorder->CurrentState() != PuzzleGame::Recorder::State::Playing ||
            clock->CurrentTick().tickNumber < replayEnd)
            return;
        recorder->Stop();
        agent->SetActive(agentPlayed);
        input->SetActive(true);
        replayed->SetActive(false);
    }

    Ref<PuzzleGame::Reference::BoardController> boardController;
    Ref<PuzzleGame::BoardState> boardState;
    Ref<PuzzleGame::Recorder> recorder;
    Ref<PuzzleGame::Clock> clock;
    Ref<SceneObject> agent;
    // The object that takes the player's touches.
    Ref<SceneObject> input;
    Ref<PuzzleGame::Vector3IntTrack> lineEnds;
    // The object that is shown during a replay.
    Ref<SceneObject> replayed;
    Ref<CameraToBoundsFitter> fitter;

    int32_t replayEnd = 0;
    bool agentPlayed = false;
};
DESCRIBED_TYPE(PuzzleDemo, "Tarrowby.PuzzleDemo")

// Turns drag-and-drop moves of players and agents into pairs of cells, which a recorder can store.
class DropPairs final : public PuzzleGame::SimulatedComponent,
                        public PuzzleGame::IInitialSetup,
                        public PuzzleGame::ITicker {
public:
    PuzzleGame::OrderedEvent<DualVector3Int> onDropped;

    void InitialSetup() override { waiting.reset(); }
    void PickUp(const Vector3Int &cell) { picked = cell; }
    void PutDown(const Vector2Int &cell) { Set({picked, {cell.x, cell.y, picked.z}}); }
    void Set(const DualVector3Int &pair) { waiting = pair; }
    void Tick(const PuzzleGame::Tick &) override {
        if (waiting)
            onDropped.Invoke(*std::exchange(waiting, std::nullopt));
    }
    void Drop(const DualVector3Int &pair) {
        rule->OnDrag(pair.vector0);
        rule->OnValidDrop({pair.vector1.x, pair.vector1.y});
    }

    static void Describe(TypeDescription<DropPairs> type) {
        type.Base<SimulatedComponent>().Fields<&DropPairs::rule, &DropPairs::onDropped>().Mark(
            Handlers<&DropPairs::PickUp, &DropPairs::PutDown, &DropPairs::Set, &DropPairs::Drop>());
    }

private:
    Ref<PuzzleGame::DragDropMechanic> rule;
    Vector3Int picked;
    std::optional<DualVector3Int> waiting;
};
DESCRIBED_TYPE(DropPairs, "Tarrowby.DropPairs")

}
