/*
 * Runs coroutines on a component and checks when they go on, in what order, and what ends them.
 * StartRoutine runs a routine at once up to its first real wait, and Step then moves the frames in
 * which waits end. The routines write into the shared list of notes, which a test takes and
 * empties, so each expectation covers only what has happened since the one before. A Flag ends a
 * wait by hand, and a Held shows when a routine's locals are freed.
 */
#include "Hostside/Scene/Component.h"
#include "Hostside/Scene/Patience.h"
#include "StageFixture.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Actor : Component {
    Routine Look(int &looks) {
        // The counter goes up at each check and is above zero from the first, so the wait depends
        // on IsEnabled alone, while the test can tell how often the condition was asked.
        co_await WaitWhile([this, &looks] { return ++looks > 0 && IsEnabled(); });
    }
};

class RoutineTest : public StageTest {
public:
    // What the routines have noted since the last call.
    std::vector<std::string> Notes() { return std::exchange(notes, {}); }
    auto NotesAfter(int frames) {
        Step(frames);
        return Notes();
    }

    // Has no wait of its own. The co_return is what makes it a coroutine, one that ends in the
    // same step in which it begins.
    Routine Say(std::string text) {
        notes.push_back(text);
        co_return;
    }
    // Both parameters are taken by value, because the coroutine keeps its own copies while it
    // waits. References to the caller's temporaries would dangle by then.
    Routine SayAfter(Wait wait, std::string text) {
        co_await wait;
        notes.push_back(text);
    }

    std::vector<std::string> notes;
    SceneObject *object = SceneObject::New("Host");
    // Must stay below object, because members are initialised in the order of their declaration.
    Actor *host = object->AddComponent<Actor>();
};

struct Flag : IWaitable {
    bool IsOver() const override { return isOver; }
    // Keeps one callback only, so a second routine waiting for the same flag would replace the
    // first. The tests therefore use one flag for each waiter.
    bool CallWhenOver(const Action &callback) override {
        whenOver = callback;
        return true;
    }
    // Has something to call only after a routine has begun to wait for the flag. isOver is set
    // first, so that a callback that asks the flag already finds it over.
    void Finish() {
        isOver = true;
        whenOver();
    }

    bool isOver = false;
    Action whenOver;
};

// Writes a note when the routine's locals are freed.
struct Held {
    // Keeps a reference to the notes, which must outlive the routine. Copying is ruled out, so one
    // object leaves exactly one note.
    Held(std::vector<std::string> &notes, std::string text) : notes(notes), text(std::move(text)) {}
    Held(const Held &) = delete;
    ~Held() { notes.push_back(text); }

    std::vector<std::string> &notes;
    std::string text;
};

}

TEST_F(RoutineTest, TimeWaitsEndInTheFirstFrameInWhichTheTimeHasPassed) {
    const auto countFrames = [this](Wait wait) {
        int frames = 0;
        // The routine starts before the first frame is counted, so a wait that took no frame would
        // give 0. The limit of 1000 ends the loop if the note never comes.
        for (host->StartRoutine(SayAfter(wait, "done")); notes.empty() && frames < 1000; ++frames)
            Step();
        notes.clear();
        return frames;
    };
    EXPECT_EQ(countFrames(NextFrame()), 1);
    EXPECT_EQ(countFrames(WaitForSeconds(0)), 1);
    EXPECT_EQ(countFrames(WaitForSeconds(-1)), 1);
    // The fixture's frames last 1/60 second, so one second takes 60 of them and half a second 30.
    EXPECT_EQ(countFrames(WaitForSeconds(1)), 60);
    EXPECT_EQ(countFrames(WaitForSecondsRealtime(0.5f)), 30);

    // A wait of 0 seconds lasts until the next frame, even if it begins before the routines of this frame run.
    FrameLoop::Current().AddStep(FramePhase::Input, {host, [this] {
                                                         if (FrameTime::FrameCount() == 1000)
                                                             host->StartRoutine(SayAfter(WaitForSeconds(0), "next"));
                                                     }});
    // Makes frame 1000 the last one stepped. The waits above have used fewer than 100 frames, so
    // the difference is positive. The routine begins in that frame's input phase and must not yet
    // have ended when it closes.
    Step(1000 - FrameTime::FrameCount());
    EXPECT_THAT(Notes(), IsEmpty());
    EXPECT_THAT(NotesAfter(1), ElementsAre("next"));

    // At half speed one second of game time takes two real ones, 120 frames, while the real-time
    // wait still takes 60. At scale 0 game time stands still, yet a wait of 0 seconds ends in the
    // next frame.
    FrameTime::SetScale(0.5f);
    EXPECT_EQ(countFrames(WaitForSeconds(1)), 120);
    EXPECT_EQ(countFrames(WaitForSecondsRealtime(1)), 60);
    FrameTime::SetScale(0);
    EXPECT_EQ(countFrames(WaitForSeconds(0)), 1);
}

TEST_F(RoutineTest, PatienceLastsWhileTheGameLacksTheFocus) {
    std::string ends;
    Patience::CallAfter(2, [&] { ends += "a"; });
    StepSeconds(1);
    Stage::Current().SetFocused(false);
    const Patience later(1);
    // These 60 seconds count for neither of the two, also not for the one that was made without
    // the focus. Afterwards the first stands at 1 + 0.9 = 1.9 of 2 seconds, and the last 0.2 takes
    // it to 2.1 and the second to 1.1 of 1.
    StepSeconds(60);
    Stage::Current().SetFocused(true);
    StepSeconds(0.9);
    EXPECT_EQ(ends, "");
    StepSeconds(0.2);
    EXPECT_EQ(ends, "a");
    EXPECT_TRUE(later.IsOver());
}

TEST_F(RoutineTest, ChainsOfInstantStepsTakeNoFrames) {
    // The lambda captures nothing and gets what it needs as parameters. Captures live in the
    // lambda object, not in the coroutine, and would be lost if that object ended before the
    // routine.
    const auto turn = [](RoutineTest &test, Flag &flag) -> Routine {
        for (int i = 0; i < 3; ++i)
            co_await test.Say("instant");
        co_await WaitUntil([] { return true; });
        test.notes.push_back("waits");
        co_await flag;
        for (int i = 0; i < 2; ++i)
            co_await test.Say("late");
        test.notes.push_back("end");
    };
    Flag flag;
    const Routine run = host->StartRoutine(turn(*this, flag));
    // All of this has happened inside StartRoutine: neither the finished calls nor the condition
    // that was already true has cost a frame.
    EXPECT_THAT(Notes(), ElementsAre("instant", "instant", "instant", "waits"));
    EXPECT_THAT(NotesAfter(3), IsEmpty());

    // The end of the wait only marks the routine as ready. It goes on when the next frame reaches its routines.
    flag.Finish();
    EXPECT_FALSE(run.IsOver());
    EXPECT_THAT(NotesAfter(1), ElementsAre("late", "late", "end"));
    EXPECT_TRUE(run.IsOver());
}

TEST_F(RoutineTest, GoOnInTheOrderInWhichTheyBeganToWait) {
    Flag first, second;
    const auto wait = [](RoutineTest &test, Flag &flag, std::string text) -> Routine {
        co_await flag;
        test.notes.push_back(text);
    };
    host->StartRoutine(wait(*this, first, "first"));
    host->StartRoutine(wait(*this, second, "second"));
    // The flags finish in reverse, so the expected order can only come from the order in which the
    // routines began to wait.
    second.Finish();
    first.Finish();
    EXPECT_THAT(NotesAfter(1), ElementsAre("first", "second"));

    bool isOpen = false;
    // 0.01 seconds is less than one frame of 1/60, so this wait ends in the same frame as the ones
    // below and only their order is tested.
    host->StartRoutine(SayAfter(WaitForSeconds(0.01f), "timer"));
    const auto condition = [](RoutineTest &test, bool &door) -> Routine {
        co_await WaitUntil([&door] { return door; });
        test.notes.push_back("condition");
    };
    host->StartRoutine(condition(*this, isOpen));
    host->StartRoutine(SayAfter(NextFrame(), "frame"));
    host->StartRoutine(SayAfter(WaitForEndOfFrame(), "end of frame"));
    // Set after the routine has found the door shut and begun to wait. Opened earlier, it would
    // have gone on inside StartRoutine.
    isOpen = true;
    EXPECT_THAT(NotesAfter(1), ElementsAre("timer", "condition", "frame", "end of frame"));
}

TEST_F(RoutineTest, ADeepChainOfCallsNeedsNoStack) {
    struct Nest {
        // Each level awaits the next, so 100,000 coroutines are alive at once. If one resumed or
        // freed the next by an ordinary nested call, each level would take a piece of the thread's
        // stack. The first run below tests the way back up, the second the stopping.
        static Routine Down(int levels) {
            if (levels > 0)
                co_await Down(levels - 1);
            else
                co_await NextFrame();
        }
    };
    const Routine run = host->StartRoutine(Nest::Down(100'000));
    Step();
    EXPECT_TRUE(run.IsOver());
    const Routine stopped = host->StartRoutine(Nest::Down(100'000));
    stopped.Stop();
    EXPECT_TRUE(stopped.IsOver());
}

TEST_F(RoutineTest, StoppingFreesWhatIsHeldFromTheInsideOut) {
    struct Calls {
        static Routine Inner(RoutineTest &test) {
            const Held held(test.notes, "inner freed");
            co_await WaitForSeconds(100);
        }
        static Routine Outer(RoutineTest &test) {
            const Held held(test.notes, "outer freed");
            co_await Inner(test);
        }
        static Routine Waiter(RoutineTest &test, Routine other) {
            // Waits for a routine that was started separately, so it is not part of the chain that
            // Stop ends. It goes on in the next frame.
            co_await other;
            test.notes.push_back("waiter goes on");
        }
    };
    const Routine outer = host->StartRoutine(Calls::Outer(*this));
    host->StartRoutine(Calls::Waiter(*this, outer));
    outer.Stop();
    EXPECT_TRUE(outer.IsOver());
    EXPECT_THAT(Notes(), ElementsAre("inner freed", "outer freed"));
    // Stopping again changes nothing: the locals are not freed twice, and the waiter goes on once.
    outer.Stop();
    EXPECT_THAT(NotesAfter(1), ElementsAre("waiter goes on"));
}

TEST_F(RoutineTest, OneThatStopsItselfRunsToItsNextWait) {
    const auto stopSelf = [](RoutineTest &test, Routine &self) -> Routine {
        const Held held(test.notes, "freed");
        // Lets StartRoutine return and fill in self, which the routine holds by reference. Without
        // this wait it would stop an empty handle.
        co_await NextFrame();
        // A coroutine cannot be freed while its own code is running, so this takes effect at the
        // next co_await. Say is not run there, and the locals are freed.
        self.Stop();
        test.notes.push_back("still here");
        co_await test.Say("never");
        test.notes.push_back("never");
    };
    Routine self;
    self = host->StartRoutine(stopSelf(*this, self));
    EXPECT_THAT(NotesAfter(1), ElementsAre("still here", "freed"));
    EXPECT_TRUE(self.IsOver());
}

TEST_F(RoutineTest, AnErrorEndsTheCallersUntilOneCatchesIt) {
    struct Calls {
        static Routine Fail(std::string text) {
            co_await NextFrame();
            throw Error(text);
        }
        static Routine Pass() { co_await Fail("broken"); }
        static Routine Catch(RoutineTest &test) {
            try {
                co_await Pass();
            } catch (const Error &error) {
                test.notes.push_back("caught " + error.Message());
            }
        }
        static Routine Await(RoutineTest &test, Routine other) {
            // Awaits a routine that already runs on its own. Its error is reported there and not
            // thrown here, unlike in Catch, where the awaited call is part of the same chain.
            co_await other;
            test.notes.push_back("goes on");
        }
    };
    host->StartRoutine(Calls::Catch(*this));
    const Routine failing = host->StartRoutine(Calls::Pass());
    host->StartRoutine(Calls::Await(*this, failing));
    EXPECT_THAT(NotesAfter(1), ElementsAre("caught broken", "goes on"));
    EXPECT_THAT(TakeErrors(), ElementsAre("Error: broken"));
}

TEST_F(RoutineTest, EndWithTheirComponentOrWhenTheObjectIsDeactivated) {
    SceneObject *child = SceneObject::New("Child", object->GetTransform());
    Actor *other = child->AddComponent<Actor>();
    const Routine first = host->StartRoutine(SayAfter(NextFrame(), "first"));
    const Routine second = other->StartRoutine(SayAfter(NextFrame(), "second"));

    // Disabling the component leaves its routine waiting. Deactivating the parent object ends the
    // routines of the whole tree below it.
    other->SetEnabled(false);
    EXPECT_FALSE(second.IsOver());
    object->SetActive(false);
    EXPECT_TRUE(first.IsOver() && second.IsOver());
    // The routine comes back already over and its body never runs, so no note is left for the last
    // expectation.
    EXPECT_TRUE(host->StartRoutine(Say("never")).IsOver());
    EXPECT_THAT(TakeErrors(), ElementsAre("A routine cannot start on \"Host\", because the object is inactive"));

    object->SetActive(true);
    host->StartRoutine(SayAfter(NextFrame(), "never"));
    const Routine third = other->StartRoutine(SayAfter(NextFrame(), "third"));
    // Only the routine started on this component ends. The one on the child goes on, because the
    // object they belong to is still active.
    DestroyImmediate(host);
    EXPECT_FALSE(third.IsOver());
    EXPECT_THAT(NotesAfter(1), ElementsAre("third"));
}

TEST_F(RoutineTest, AMemberFunctionEndsWithItsObjectWhoeverHasStartedIt) {
    Actor *visitor = SceneObject::New("Visitor")->AddComponent<Actor>();
    int looks = 0;
    const auto visit = [](RoutineTest &test, Routine look) -> Routine {
        co_await look;
        test.notes.push_back("goes on");
    };
    host->StartRoutine(visit(*this, visitor->Look(looks)));
    Step();
    // The object lasts until the end of the coming frame, so the condition is asked once more:
    // once at the start, once in the step above and once now, 3 in all. The waiting routine learns
    // of the end one frame later.
    Destroy(visitor->Host());
    EXPECT_THAT(NotesAfter(1), IsEmpty());
    EXPECT_THAT(NotesAfter(1), ElementsAre("goes on"));
    EXPECT_EQ(looks, 3);

    struct Animation : Component, IWaitable {
        // Never over by itself, so only the destruction of the component can end the wait for it.
        bool IsOver() const override { return false; }
    };
    const auto watch = [](RoutineTest &test, Animation *animation) -> Routine {
        co_await *animation;
        test.notes.push_back("nothing left to watch");
    };
    Animation *animation = object->AddComponent<Animation>();
    host->StartRoutine(watch(*this, animation));
    Destroy(animation);
    Step();
    EXPECT_THAT(NotesAfter(1), ElementsAre("nothing left to watch"));
}

TEST_F(RoutineTest, SteppedByHandTheyTakeOneStepWhateverTheyWaitFor) {
    const auto walk = [](RoutineTest &test) -> Routine {
        co_await WaitForSeconds(100);
        test.notes.push_back("one");
        co_await WaitForEndOfFrame();
        throw Error("end");
    };
    // Not started on a component, so no frame moves it. Each Step by hand runs it to its next wait
    // without regard to the 100 seconds.
    const Routine routine = walk(*this);
    EXPECT_TRUE(routine.Step());
    EXPECT_EQ(routine.Waiting(), WaitForSeconds(100));
    EXPECT_TRUE(routine.Step());
    EXPECT_EQ(routine.Waiting(), WaitForEndOfFrame());
    EXPECT_THAT(Notes(), ElementsAre("one"));
    // With no caller that catches it, the error reaches whoever steps. The routine is over after
    // that, and a further Step returns false.
    EXPECT_THROW(routine.Step(), Error);
    EXPECT_FALSE(routine.Step());
}
