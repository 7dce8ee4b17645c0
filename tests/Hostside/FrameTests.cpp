/*
 * Checks the order of the phases within a frame, the moment at which a new time scale counts, and
 * what console handlers are told. A Worker and some steps added to the frame loop write to one
 * list that the test owns, so the list shows how callbacks, routines and steps interleave. Each
 * StepSeconds runs one frame of the given length.
 */
#include "Hostside/Scene/Component.h"
#include "StageFixture.h"

#include <thread>

using testing::ElementsAre;

namespace {

class FrameTest : public StageTest, public Target {};

struct Worker : Component {
    void OnFixedStep() override { Note("fixed step"); }
    void OnUpdate() override {
        Note("update");
        // Thrown in each update, to show that the error is logged and the rest of the frame still
        // runs.
        throw Error("in update");
    }
    void OnLateUpdate() override { Note("late update"); }
    void OnDestroyed() override { Note("destroyed"); }

    void Note(std::string text) { notes->push_back(text); }
    Routine Rounds() {
        for (;;) {
            co_await NextFrame();
            Note("routine");
            co_await WaitForEndOfFrame();
            Note("end of frame");
        }
    }
    Routine AfterFixedStep() {
        co_await WaitForFixedStep();
        Note("after fixed step");
    }

    // Has to be set before the first frame, as Note doesn't check it, and the list must outlive
    // the worker, which still writes when it is destroyed.
    std::vector<std::string> *notes = nullptr;
};

}

TEST_F(FrameTest, PhasesComeInTheirOrder) {
    std::vector<std::string> notes;
    Worker *worker = SceneObject::New("Worker")->AddComponent<Worker>();
    worker->notes = &notes;
    worker->StartRoutine(worker->Rounds());
    worker->StartRoutine(worker->AfterFixedStep());
    FrameLoop &loop = FrameLoop::Current();
    const auto addStep = [&](FramePhase phase, std::string text) {
        loop.AddStep(phase, {this, [&notes, text] { notes.push_back(text); }});
    };
    // Added in the reverse of the order in which they run, so that only the phase can put them
    // right.
    addStep(FramePhase::Draw, "draw");
    addStep(FramePhase::Layout, "layout");
    addStep(FramePhase::Animate, "animate");
    addStep(FramePhase::Input, "input");
    // Not yet due after 0.04 seconds, but due after 0.05. So "destroyed" comes in the second
    // frame, and the routine no longer reaches its "end of frame".
    Destroy(worker, 0.05f);

    // Two fixed steps fit into 0.04 seconds and none into the next 0.01. The routine that waits
    // for one goes on after the first.
    StepSeconds(0.04);
    EXPECT_THAT(notes, ElementsAre("input", "fixed step", "after fixed step", "fixed step", "update", "routine",
                                   "animate", "late update", "layout", "draw", "end of frame"));
    notes.clear();
    StepSeconds(0.01);
    EXPECT_THAT(notes,
                ElementsAre("input", "update", "routine", "animate", "late update", "destroyed", "layout", "draw"));
    EXPECT_THAT(TakeErrors(), ElementsAre("Error: in update", "Error: in update"));
}

TEST_F(FrameTest, AFrameUsesTheTimeScaleThatWasSetBeforeIt) {
    // Input comes after the frame's delta has been fixed: the first frame still lasts 0.5, the
    // second 0.5 * 2 = 1, together 1.5.
    FrameLoop::Current().AddStep(FramePhase::Input, {this, [] { FrameTime::SetScale(2); }});
    StepSeconds(0.5);
    EXPECT_EQ(FrameTime::Delta(), 0.5f);
    StepSeconds(0.5);
    EXPECT_EQ(FrameTime::Delta(), 1);
    EXPECT_EQ(FrameTime::UnscaledDelta(), 0.5f);
    EXPECT_EQ(FrameTime::SinceStart(), 1.5f);
    EXPECT_EQ(FrameTime::UnscaledSinceStart(), 1);
    EXPECT_EQ(FrameTime::FrameCount(), 2);
    EXPECT_THROW(FrameTime::SetScale(-1), OutOfRangeError);
}

TEST_F(FrameTest, TheConsoleHearsEveryThread) {
    std::vector<ConsoleEntry> entries;
    const Connection connection =
        Console::AddHandler({this, [&entries](const ConsoleEntry &entry) { entries.push_back(entry); }});
    // Joined at once, so that the warning is the first entry.
    std::thread([] { Console::Write(ConsoleKind::Warning, "Loader", "slow"); }).join();
    Console::SetStackTrace(ConsoleKind::Log, StackTraceMode::ScriptOnly);
    Console::Log("here");
    Console::RemoveHandler(connection);
    Console::Log("unheard");

    ASSERT_EQ(entries.size(), 2u);
    EXPECT_EQ(entries[0].text, "Loader: slow");
    EXPECT_EQ(entries[0].stackTrace, "");
    EXPECT_FALSE(entries[0].isFromMainThread);
    EXPECT_NE(entries[1].stackTrace, "");
    EXPECT_TRUE(entries[1].isFromMainThread);
}
