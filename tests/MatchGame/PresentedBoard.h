#pragma once

#include "Foundation/Format.h"
#include "Hostside/ContentFixture.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/TestBoard.h"

namespace MatchGame {

// A command that takes the given time.
class Timed : public DebuggableCommand {
public:
    int id = 0;
    float seconds = 0;

    Timed &Set(int number, float duration, uint32_t delay = 0) {
        DebuggableCommand::Set(delay);
        id = number;
        seconds = duration;
        return *this;
    }
};

class TimedHandler final : public Handler<Timed> {
protected:
    void Handle(Timed &command, BoardController &board, const Action &onComplete) override {
        if (command.seconds > 0)
            board.View().StartRoutine(Wait(command.seconds, onComplete));
        else
            onComplete();
    }

private:
    static Routine Wait(float seconds, Action onComplete) {
        co_await WaitForSeconds(seconds);
        onComplete();
    }
};

// A board from rows of letters (see TestBoard.h) with plain views for its pieces:
//
//     AddHandler<ShakeBlockHandler>();
//     Start({"RG"});
//     Queue &queue = Written();
//     queue.Enqueue<ShakeBlock>(InSeries, *test.At(0, 0), 0u);
//     board->Commands().Resolve(queue, Log("over"));
//     StepSeconds(0.3);
class PresentedBoardTest : public ContentTest {
protected:
    PresentedBoardTest() {
        pieceView = SceneObject::New("Piece")->AddComponent<BlockView>();
        test.piece.baseView = pieceView;
        AddHandler<TimedHandler>();
    }
    ~PresentedBoardTest() override { board.reset(); }

    template <typename H>
    H &AddHandler() {
        auto &definition = test.Make<HandlerDefinitionOf<H>>("Handler");
        test.rules.commandHandlerDefinitions.push_back(&definition);
        return definition.prototype;
    }
    // Adds one of the game's handlers by the name of its command. The prototype is JSON with the fields that designers
    // set.
    void UseHandler(const std::string &command, const std::string &prototype = "{}") {
        const std::string type = "MatchGame." + command + "HandlerDefinition";
        test.rules.commandHandlerDefinitions.push_back(
            Load<HandlerDefinition>(command, R"({"type": ")" + type + R"(", "prototype": )" + prototype + "}"));
    }
    void Start(std::vector<std::string> rows) {
        test.Start(std::move(rows));
        Present();
    }
    // Creates the board's views. Start calls this; calling it again creates new ones.
    void Present() {
        // This pointer doesn't own the simulator: the test board does.
        const std::shared_ptr<Simulator> simulator(std::shared_ptr<void>(), test.simulator.get());
        board = std::make_shared<BoardController>(simulator,
                                                  BoardView::Create(nullptr, simulator->Board().Size(), nullptr));
        board->SyncBlockViewsWithModel();
        board->Commands().Subscribe<Timed>(
            [this](Timed &command) { log.push_back(std::to_string(command.id) + " at " + Seconds()); });
    }
    Queue &Written() { return test.simulator->RecordingQueue(); }
    BlockView *ViewAt(int x, int y) { return board->GetBlockView(test.At(x, y)->key); }
    std::string Seconds() const { return ToText(FrameTime::SinceStart(), "0.0"); }
    Action Log(std::string text) {
        return [this, text] { log.push_back(text + " at " + Seconds()); };
    }
    std::vector<std::string> TakeLog() { return std::exchange(log, {}); }

    TestBoard test;
    BlockView *pieceView;
    std::shared_ptr<BoardController> board;
    std::vector<std::string> log;
};

}
