/*
 * Checks the order and lifetime rules of Future, Observable and Observer, and the cursor of
 * Multiplexer. The Future and Observable tests collect what their callbacks do in the fixture's
 * notes and compare the whole list, so a missing, extra or misplaced call shows up. Several
 * callbacks destroy or change the very object that is calling them, and some tests pass simply by
 * not touching freed memory.
 */
#include "Engine/UI/Binding/Observer.h"
#include "Engine/Utilities/Future.h"
#include "Engine/Utilities/Multiplexer.h"

#include "Engine/EngineFixture.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace Norvex {

namespace {

class FutureTest : public EngineTest {
protected:
    // Notes nothing until the future completes or is cancelled; the first run stops at the
    // co_await.
    Routine AwaitAndNote() {
        co_await future;
        notes.push_back("resumed");
    }
    Future<int>::Callback Note(const std::string &name) {
        return [this, name](int value) { notes.push_back(name + ToText(value)); };
    }

    std::shared_ptr<Future<int>> future = std::make_shared<Future<int>>();
    std::vector<std::string> notes;
};

struct WaitingLabel : Observer {
    void UpdateFromTarget(Observable &) override { ++updates; }
    int updates = 0;
};

}

TEST_F(FutureTest, CallsBackOnceNewestFirstAndAtOnceWhenComplete) {
    EXPECT_THROW(future->Value(), InvalidOperationError);
    future->WithValue(Note("a"));
    future->WithValue(Note("b"));
    future->SetValue(1);
    // The callbacks a and b were used up by the first value, so the second calls nobody. It does
    // replace the stored value, which c then gets at once as 2.
    future->SetValue(2);
    future->WithValue(Note("c"));
    EXPECT_THAT(notes, ElementsAre("b1", "a1", "c2"));
}

TEST_F(FutureTest, ACallbackMayDropTheLastHolder) {
    auto text = std::make_shared<Future<std::string>>();
    // A text this long is kept on the heap, so a callback that read it after the future had been
    // freed would be likely to show it.
    const std::string longText(100, 'x');
    text->WithValue([&](const std::string &value) { notes.push_back(value); });
    text->WithValue([&](const std::string &value) {
        // Runs first, being the newest. The future has to stay alive through its own SetValue, for
        // the value used on the next line and for the older callback still to come.
        text.reset();
        notes.push_back(value);
    });
    text->SetValue(longText);
    EXPECT_THAT(notes, ElementsAre(longText, longText));

    // The same with a future that no shared_ptr owns, so SetValue can't rely on sharing its own
    // ownership.
    auto owned = std::make_unique<Future<int>>();
    owned->WithValue([&](int) { owned.reset(); });
    owned->SetValue(1);
}

TEST_F(FutureTest, ListenersWithAContextComeAfterThePlainOnes) {
    const auto noteWith = [this](int value, const std::string &context) { notes.push_back(context + ToText(value)); };
    const Observable::ContextListener removed = [this](Observable &, const Value &) { notes.push_back("removed"); };
    future->WithValue(Note("a"));
    future->AddListener("x", removed);
    future->AddListener("y", [this](Observable &, const Value &context) { notes.emplace_back(context.AsText()); });
    future->WithContextAndValue(std::string("b"), noteWith);
    future->WithValue(Note("c"));
    future->RemoveListener(removed);
    future->SetValue(1);
    future->WithContextAndValue(std::string("d"), noteWith);
    // Plain callbacks come first, c before a, then those with a context, b before y: newest first
    // in both groups. Once the future is complete, d is called at once.
    EXPECT_THAT(notes, ElementsAre("c1", "a1", "b1", "y", "d1"));
}

TEST_F(FutureTest, CancellingResumesRoutinesButCallsNobody) {
    Services::Async()->StartRoutine(AwaitAndNote());
    future->WithValue(Note("a"));
    Step();
    EXPECT_THAT(notes, ElementsAre());
    future->Cancel();
    Step();
    // Cancelling counts as having a value, which lets the waiting routine go on. The later
    // SetValue(5) doesn't undo it, and the callback gets the default 0.
    EXPECT_TRUE(future->HasValue());
    EXPECT_THAT(notes, ElementsAre("resumed"));
    future->SetValue(5);
    EXPECT_TRUE(future->Cancelled());
    EXPECT_THAT(notes, ElementsAre("resumed", "a0"));
}

TEST_F(FutureTest, WhenAllCompleteRunsOnceAfterTheLast) {
    const std::vector futures{future, std::make_shared<Future<int>>(), std::make_shared<Future<int>>()};
    const auto done = [this] { notes.push_back("done"); };
    // Complete before the wait begins, so it must be counted as done already. The other two end in
    // reverse order, and done runs after the last one.
    futures[1]->SetValue(1);
    WhenAllComplete(futures, done);
    futures[2]->SetValue(1);
    EXPECT_THAT(notes, ElementsAre());
    futures[0]->SetValue(1);
    EXPECT_THAT(notes, ElementsAre("done"));
    // With nothing to wait for, the action runs at once.
    WhenAllComplete(std::vector<std::shared_ptr<Future<int>>>(), done);
    EXPECT_THAT(notes, ElementsAre("done", "done"));
}

TEST_F(FutureTest, ListenersMayThrowChangeTheListAndEndTheObservable) {
    auto observable = std::make_unique<Observable>();
    const auto note = [this](const char *name) { notes.push_back(name); };
    observable->AddListener([&](Observable &) { note("a"); });
    observable->AddListener([&](Observable &) {
        note("b");
        observable.reset();
    });
    const Connection c = observable->AddListener([&](Observable &) { note("c"); });
    observable->AddListener([&](Observable &) { throw FormatError("d fails"); });
    observable->AddListener([&](Observable &self) {
        note("e");
        self.RemoveListener(c);
        self.AddListener([&](Observable &) { note("late"); });
    });
    // Newest first: e removes c and adds "late", d throws and is reported, c is skipped, and b
    // destroys the observable. That ends the round before a, and "late" isn't part of it.
    observable->NotifyListeners();
    EXPECT_THAT(notes, ElementsAre("e", "b"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Exception notifying listener.")));
}

TEST_F(FutureTest, AnObserverShowsItsTargetAtOnceAndOnlyTheCurrentOne) {
    Observable first, second;
    WaitingLabel *label = SceneObject::New("Label")->AddComponent<WaitingLabel>();
    label->SetTarget(&first);
    label->SetTarget(&second);
    first.NotifyListeners();
    // Each SetTarget updates at once, which makes 2; the notification from the abandoned first
    // target adds nothing.
    EXPECT_EQ(label->updates, 2);
    second.NotifyListeners();
    EXPECT_EQ(label->updates, 3);
    DestroyImmediate(label);
    // The destroyed label must have left its target's list, or this would call into freed memory.
    second.NotifyListeners();
}

TEST(Multiplexer, WalksAndSelects) {
    Multiplexer<std::string> boards;
    for (const char *name : {"a", "b", "c"})
        boards.Add(name);
    std::string walked;
    while (boards.MoveNext())
        walked += boards.Current();
    EXPECT_EQ(walked, "abc");
    // A finished walk stands past the last member, where Current gives an empty value.
    EXPECT_EQ(boards.Current(), "");

    EXPECT_TRUE(boards.TrySelect(0));
    EXPECT_TRUE(boards.TrySelect(2));
    EXPECT_FALSE(boards.TrySelect(5));
    // The refused index 5 changes neither the selection nor the prior one, so these are still
    // members 0 and 2.
    EXPECT_EQ(boards.Prior() + boards.Current(), "ac");
    EXPECT_TRUE(boards.LastMemberIsSelected());
}

}
