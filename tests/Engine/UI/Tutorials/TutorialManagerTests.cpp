/*
 * Checks the order in which a tutorial manager runs tutorials, their steps and the commands in
 * each step. Commands and the end of the queue write to one log, and commands named slow hold the
 * run until the test calls their completion. That lets a test press the button, reset or turn the
 * screen in the middle of a step. Start hands over the data, queues the placement's tutorials and
 * shows the first, so tutorials must be added before it.
 */
#include "Engine/EngineFixture.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/UI/Tutorials/BaseTutorialManager.h"
#include "Engine/UI/Tutorials/TutorialEvents.h"
#include "Engine/UI/Tutorials/TutorialTriggers.h"

#include <set>

namespace Norvex {

namespace {

using Lines = std::vector<std::string>;

// Keeps completions in memory, where the tests can read them, and makes SetData callable from
// outside.
struct RecordingTutorials final : BaseTutorialManager {
    using BaseTutorialManager::SetData;
    bool IsEnabled() const override { return true; }
    void MarkCompleted(const std::string &name) override { completed.insert(name); }
    bool HasCompleted(const std::string &name) const override { return completed.contains(name); }
    void DoStepAnalytics() override {}

    std::set<std::string> completed;
};

// Records its name. A command whose name begins with "slow" ends only when the test calls `pending`.
struct NotedCommand final : BaseTutorialCommand {
    // The run goes on only through onComplete. Each slow command overwrites pending, so a test
    // that needs the completion of an earlier run has to copy it first.
    void Run(const Call &call) override {
        log->push_back(Name());
        if (Name().starts_with("slow"))
            *pending = call.onComplete;
        else
            call.onComplete();
    }

    Lines *log = nullptr;
    Action *pending = nullptr;
};

// While closed it holds back the next tutorial but not the one that is running.
struct GatedPlacement final : BaseTutorialPlacement {
    bool ReadyForNextTutorial() const override { return isReady; }
    bool isReady = true;
};

struct TutorialStepsTest : EngineTest {
    TutorialStepsTest() {
        Screen::SetSize({1080, 1920});
        services.Bind<IScreenManager, ScreenManager>();
        ServiceRef<IScreenManager>().Get();
        data.placements = {placement.get()};
        data.triggers = {next.get()};
        Services::Event()->AddEventHandler<TutorialFinished>([this] { log.push_back("finished"); });
    }

    // Adds a tutorial. Each of its steps is a list of command names; with the word "wait" in it, the step waits for the
    // next button.
    TutorialDefinition &Add(const std::string &name, const std::vector<Lines> &steps) {
        // The definitions refer to assets by pointer, so Keep holds on to the owners for the
        // length of the test.
        TutorialDefinition &tutorial = Keep(CreateAsset<TutorialDefinition>(name));
        tutorial.placement = placement.get();
        for (const Lines &words : steps) {
            TutorialStep &step = tutorial.steps.emplace_back();
            for (const std::string &word : words) {
                // Not a command but a mark on the step, so its position among the words does not
                // matter. A step without it ends as soon as its commands are done.
                if (word == "wait") {
                    step.nextTrigger = next.get();
                    continue;
                }
                NotedCommand &command = Keep(CreateAsset<NotedCommand>(word));
                command.log = &log;
                command.pending = &pending;
                step.commands.emplace_back(&command);
            }
        }
        data.tutorials.emplace_back(&tutorial);
        return tutorial;
    }
    template <typename T>
    T &Keep(Owned<T> asset) {
        return static_cast<T &>(*assets.emplace_back(std::move(asset)));
    }
    void Start() {
        manager.SetData(data);
        // A failed assertion here leaves Start but not the test that called it.
        ASSERT_TRUE(manager.EnqueueTutorials(placement.get(), {}, true));
        manager.ShowNextTutorial();
    }
    // Empties the log as it reads it, so each expectation covers just what happened since the last
    // one.
    Lines Take() { return std::exchange(log, {}); }
    void PressNext() { Services::Event()->Dispatch<NextTutorialStep>(); }
    void Resize(int32_t width, int32_t height) {
        ServiceRef<IScreenManager>()->DispatchScreenResolutionChangeEvent(width, height);
        Step(20);
    }

    Lines log;
    Action pending;
    std::vector<Owned<DataAsset>> assets;
    Owned<GatedPlacement> placement = CreateAsset<GatedPlacement>("Here");
    Owned<NextButtonTrigger> next = CreateAsset<NextButtonTrigger>("Next");
    BaseTutorialManager::TutorialManagerData data;
    // Declared last and therefore destroyed first, while the assets, the placement and the trigger
    // it works with still exist.
    RecordingTutorials manager;
};

TEST_F(TutorialStepsTest, StepsWaitForTheirCommandsAndTriggersAndTutorialsForTheirPlacement) {
    Add("First", {{"a"}, {"slow", "b", "wait"}, {"c", "wait"}});
    // Refused by its validator, as the next one is by its context. If either ran, "never" would
    // turn up in the log.
    Add("Refused", {{"never"}}).validators = {&Keep(CreateAsset<ConstantValidator>())};
    Add("Elsewhere", {{"never"}}).context = "Shop";
    Add("Second", {{"d"}});
    Start();
    // The step with a ends by itself, and b does not appear because commands of one step run one
    // after the other.
    EXPECT_EQ(Take(), (Lines{"a", "slow"}));

    // A press during a running command is remembered and ends the step once its commands are done.
    // If both presses counted, the step with c would be over too.
    PressNext();
    PressNext();
    Step(3);
    EXPECT_EQ(Take(), Lines());
    pending();
    pending();
    Step(3);
    EXPECT_EQ(Take(), (Lines{"b", "c"})) << "Two presses count once, and so do two completions";

    // First can still finish and be marked, but Second has to wait, and the queue is not reported
    // as finished meanwhile.
    placement->isReady = false;
    PressNext();
    Step(30);
    EXPECT_EQ(manager.completed, std::set<std::string>{"First"});
    EXPECT_EQ(Take(), Lines());
    placement->isReady = true;
    Step(30);
    EXPECT_EQ(Take(), (Lines{"d", "finished"}));
    EXPECT_FALSE(manager.IsRunning());
}

TEST_F(TutorialStepsTest, WhatWasInterruptedLeavesNothingBehind) {
    TutorialDefinition &tutorial = Add("First", {{"slow", "a", "wait"}, {"b", "wait"}});
    Add("Second", {{"never"}});
    // One drops the run and the other counts it as done, yet neither may let the old run reach
    // into the next.
    const std::function<void()> interruptions[] = {[&] { manager.Reset(true); },
                                                   [&] { manager.ForceCompleteRunningTutorials(); }};
    for (const auto &interrupt : interruptions) {
        Start();
        PressNext();
        // Copied because showing the tutorial again replaces pending with the completion of the
        // new run.
        const Action late = pending;
        interrupt();
        manager.ShowTutorial(&tutorial);
        Take();
        // A completion that belongs to the interrupted run must not let the new run's slow command
        // pass.
        late();
        EXPECT_EQ(Take(), Lines());
        // This one belongs to the new run, so a follows and the step then waits. A press kept from
        // before would have let b run as well.
        pending();
        Step(3);
        EXPECT_EQ(Take(), Lines{"a"}) << "The earlier press is forgotten";
    }
    // Second is marked although its command never ran.
    EXPECT_EQ(manager.completed, (std::set<std::string>{"First", "Second"}));
}

TEST_F(TutorialStepsTest, AChangeOfTheScreenRunsThePresentStepAgain) {
    Add("First", {{"gift"}, {"slow", "a", "wait"}});
    Start();
    Take();
    const Action late = pending;
    ServiceRef<IScreenManager>()->ForceScreenOrientation(ScreenOrientation::LandscapeLeft);
    // The turn has made this completion stale: the step will start over, so the old slow command
    // may not carry it on.
    late();
    Resize(1920, 1080);
    EXPECT_TRUE(manager.Refreshing());
    pending();
    // Just the present step is repeated. The gift of the step before must not be given twice.
    EXPECT_EQ(Take(), (Lines{"slow", "a"})) << "Once for the turn, and not for its resolution";

    // Locks are counted: after two locks and one release the refresh is still held back, and the
    // resize causes nothing. The last release makes up for it, although the screen does not change
    // again.
    manager.SetRefreshLock(true);
    manager.SetRefreshLock(true);
    manager.SetRefreshLock(false);
    Resize(2160, 1080);
    EXPECT_EQ(Take(), Lines());
    manager.SetRefreshLock(false);
    Step(20);
    pending();
    EXPECT_EQ(Take(), (Lines{"slow", "a"}));

    // Turning the screen would repeat the step after a pause, but the tutorial ends before that.
    ServiceRef<IScreenManager>()->ForceScreenOrientation(ScreenOrientation::Portrait);
    PressNext();
    // The repeats above came within 20 frames, so 60 are enough to show that none comes after the
    // end.
    Step(60);
    EXPECT_EQ(Take(), Lines{"finished"});
}

}

}
