/*
 * Checks the chain from objects to events: a target has a life, references and delegates go quiet
 * once that life ends, and signals call delegates and drop the dead ones. Much of it concerns
 * changes in the middle of a raise, when handlers add or remove others, destroy a target or the
 * signal itself, or throw. Listeners note the numbers they hear, and a speaker raises its signal
 * in one of three ways, so the tests compare plain lists of calls.
 */
#include "Foundation/Signal.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <limits>
#include <memory>
#include <thread>
#include <vector>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Notes what it hears, in order. It also makes EndLife public, so that a test can end the life
// while the object still exists.
class Listener : public Target {
public:
    void Hear(int number) { heard.push_back(number); }
    int Count() const { return int(heard.size()); }
    using Target::EndLife;

    std::vector<int> heard;
};

// Owns a signal, and raises it in the way that a test asks for.
class Speaker {
public:
    enum class Way { Snapshot, Present, NewestFirst };

    void Say(int number, Way way = Way::Snapshot) {
        if (way == Way::Snapshot)
            said->Raise(number);
        else if (way == Way::Present)
            said->RaisePresent(number);
        else
            said->RaiseNewestFirst(number);
    }

    // Held by pointer so that a handler can destroy the signal while it is being raised.
    std::unique_ptr<Signal<Speaker, int>> said = std::make_unique<Signal<Speaker, int>>();
};

constexpr Speaker::Way allWays[] = {Speaker::Way::Snapshot, Speaker::Way::Present, Speaker::Way::NewestFirst};

TEST(Target, ReferencesReadAsNoneOnceTheLifeEnds) {
    struct Popup : Listener {};
    auto popup = std::make_unique<Popup>();
    const Ref<Popup> ref = popup.get();
    const Ref<Listener> asBase = ref;
    EXPECT_EQ(asBase->Count(), 0);
    EXPECT_EQ(DynamicCast<Popup>(asBase), ref);
    EXPECT_EQ(ref.GetTarget(), popup.get());

    // The object stays in memory, so the references must turn null because of its life, not its
    // destruction.
    popup->EndLife();
    EXPECT_FALSE(ref);
    EXPECT_EQ(asBase, nullptr);
    EXPECT_EQ(ref.GetTarget(), nullptr);
    EXPECT_THROW(ref->Count(), MissingReferenceError);
    EXPECT_FALSE(Ref<Popup>(popup.get())) << "a life that has ended never begins again";

    popup.reset();
    // The new target reuses the Life object of the destroyed one, but the old reference must stay null.
    const Listener next;
    // A reference to the new target is alive while the old one stays null, so the two lives are
    // told apart even in the same Life object.
    const Ref<const Listener> nextRef = &next;
    EXPECT_TRUE(nextRef);
    EXPECT_FALSE(ref);
}

TEST(Target, LivesMayEndOnAnotherThread) {
    for (int round = 0; round < 3; ++round) {
        std::vector<std::unique_ptr<Listener>> listeners;
        std::vector<Ref<Listener>> refs;
        // Lives begin on this thread and end on another. Repeating the round lets blocks that were
        // given up over there be used again here.
        for (int i = 0; i < 10000; ++i)
            refs.emplace_back(listeners.emplace_back(std::make_unique<Listener>()).get());
        // Joining before the check makes the end of the lives visible to this thread.
        std::thread([&] { listeners.clear(); }).join();
        EXPECT_TRUE(std::ranges::none_of(refs, [](const Ref<Listener> &ref) { return bool(ref); }));
    }
}

TEST(Target, ABlockIsRetiredOnceItsNumbersAreUsedUp) {
    const Listener listener;
    Life *const life = Life::Begin(listener);
    // Sets the number to its last value by hand, since reaching it by beginning and ending lives
    // would take billions of rounds. Ending this life then uses up the block, and the next life
    // must get another one.
    life->number = std::numeric_limits<uint32_t>::max();
    Life::End(life);
    Life *const next = Life::Begin(listener);
    EXPECT_NE(next, life) << "the marks of its first life would read as alive";
    Life::End(next);
}

TEST(Delegate, KnowsItsTargetAndFunction) {
    Listener one, other;
    const Delegate<void(int)> hear(&one, &Listener::Hear);
    // Delegates made separately are equal when both target and function match; a different target
    // is enough to make them unequal.
    EXPECT_EQ(hear, Delegate(&one, &Listener::Hear));
    EXPECT_NE(hear, Delegate(&other, &Listener::Hear));
    EXPECT_TRUE(hear.HasTarget(one));
    EXPECT_FALSE(hear.HasTarget(other));

    hear(7);
    EXPECT_THAT(one.heard, ElementsAre(7));

    const Delegate<int()> count(&one, &Listener::Count);
    EXPECT_EQ(count(), 1);
    one.EndLife();
    // The call goes through quietly although Count would have answered 1, as it did before the
    // life ended.
    EXPECT_EQ(count(), 0) << "without its target it answers with the empty value";
    EXPECT_FALSE(count.IsLive());
}

TEST(Delegate, DoesNothingWithoutATarget) {
    const Delegate<int()> method(static_cast<Listener *>(nullptr), &Listener::Count);
    // The lambda never touches its target and could answer 7, but a null target silences it just
    // like a method. The casts give the null pointers a type.
    const Delegate<int()> lambda(static_cast<const Listener *>(nullptr), [] { return 7; });
    for (const Delegate<int()> &callback : {method, lambda}) {
        EXPECT_FALSE(callback.IsLive());
        EXPECT_EQ(callback(), 0);
    }
}

TEST(Delegate, KeepsWhatALambdaCaptured) {
    const auto large = std::make_shared<std::vector<int>>(3, 5);
    // The result is 3 elements plus 8 of padding, so 11. The padding makes the captured data
    // larger than a few pointers.
    Delegate<size_t()> size = [large, padding = std::array<long, 8>()] { return large->size() + padding.size(); };
    {
        const Delegate<size_t()> copy = size;
        EXPECT_EQ(copy, size);
        // Clearing the original must leave the copy working. Once the copy is gone as well,
        // `large` is the sole owner again, which shows that the captures were released.
        size = nullptr;
        EXPECT_EQ(copy(), 11u);
    }
    EXPECT_EQ(large.use_count(), 1);
}

TEST(Signal, EachWayToRaiseHasItsOrder) {
    Speaker speaker;
    std::vector<int> order;
    for (int i = 1; i <= 3; ++i)
        speaker.said->Add([&order, i](int) { order.push_back(i); });
    for (const Speaker::Way way : allWays)
        speaker.Say(0, way);
    // One raise for each way: the first two go from oldest to newest, the last from newest to
    // oldest.
    EXPECT_THAT(order, ElementsAre(1, 2, 3, 1, 2, 3, 3, 2, 1));
}

// The second of three handlers removes the others and adds one.
TEST(Signal, HandlersMayChangeTheListDuringARaise) {
    struct Case {
        Speaker::Way way;
        std::vector<int> called;
    };
    // Snapshot still calls 3 after its removal. Present skips it. NewestFirst has already called 3
    // when 2 runs, and then no longer reaches 1. The handlers named 4 are added during the raise
    // and are not called by it in any of the three ways.
    const Case cases[] = {
        {Speaker::Way::Snapshot, {1, 2, 3}},
        {Speaker::Way::Present, {1, 2}},
        {Speaker::Way::NewestFirst, {3, 2}},
    };
    for (const Case &each : cases) {
        Speaker speaker;
        std::vector<int> called;
        const auto note = [&](int name) { return [&called, name](int) { called.push_back(name); }; };
        const Connection first = speaker.said->Add(note(1));
        // Declared before the handler that captures it by reference, and filled in only when the
        // third handler is added. It must be set before the raise.
        Connection third;
        speaker.said->Add([&](int) {
            called.push_back(2);
            speaker.said->Remove(first);
            speaker.said->Remove(third);
            // More handlers than the list has room for.
            for (int i = 0; i < 20; ++i)
                speaker.said->Add(note(4));
        });
        third = speaker.said->Add(note(3));

        speaker.Say(0, each.way);
        EXPECT_EQ(called, each.called);
        // Three handlers, minus the two removed, plus the twenty added.
        EXPECT_EQ(speaker.said->Count(), 21);
    }
}

TEST(Signal, AHandlerMayDestroyTheSignal) {
    for (const Speaker::Way way : allWays) {
        Speaker speaker;
        Listener listener;
        const auto held = std::make_shared<int>(5);
        speaker.said->Add(Delegate(&listener, &Listener::Hear));
        speaker.said->Add([&speaker, held](int) {
            // Destroys the signal from inside its own raise. The running handler must outlive
            // this, because it still reads its capture on the next line.
            speaker.said.reset();
            EXPECT_EQ(*held, 5) << "what the running handler captured is still there";
        });
        speaker.said->Add(Delegate(&listener, &Listener::Hear));
        speaker.Say(1, way);
        // The same listener stands before and after the destroying handler, so exactly one of the
        // two calls happens, whichever end the raise starts from.
        EXPECT_THAT(listener.heard, ElementsAre(1)) << "nothing is called after the signal is gone";
        // The captured copy must be released after the raise, though the signal was gone before
        // the handler returned.
        EXPECT_EQ(held.use_count(), 1);
    }
}

TEST(Signal, DropsHandlersWhoseTargetIsGone) {
    Speaker speaker;
    auto listener = std::make_unique<Listener>();
    Listener other;
    speaker.said->Add(Delegate(listener.get(), &Listener::Hear));
    speaker.said->Add(Delegate(&other, &Listener::Hear));
    // Destroys the listener halfway through the first raise. The fourth handler has the same
    // target and must be skipped, although it was in the list when the raise began.
    speaker.said->Add([&](int) { listener.reset(); });
    speaker.said->Add(Delegate(listener.get(), &Listener::Hear));

    speaker.Say(1);
    speaker.Say(2);
    EXPECT_THAT(other.heard, ElementsAre(1, 2));
    // The handlers of `other` and the lambda remain; both of the dead listener's are gone from the
    // list. The lambda runs again in the second raise, where its reset does nothing.
    EXPECT_EQ(speaker.said->Count(), 2);
}

TEST(Signal, AnExceptionEndsTheRaiseAndNothingElse) {
    Speaker speaker;
    Listener listener;
    const Connection failing = speaker.said->Add([](int) { throw FormatError("no"); });
    speaker.said->Add(Delegate(&listener, &Listener::Hear));
    // The exception reaches whoever raised the signal, and the handlers after the failing one are
    // not called.
    EXPECT_THROW(speaker.Say(1), FormatError);
    EXPECT_THAT(listener.heard, IsEmpty());

    EXPECT_TRUE(speaker.said->Remove(failing));
    // The signal stays usable after the exception: handlers can be removed, and a new raise
    // reaches the listener.
    speaker.Say(2);
    EXPECT_THAT(listener.heard, ElementsAre(2));
    EXPECT_EQ(speaker.said->Count(), 1);
}

TEST(Signal, RemovesTheEqualHandlerThatWasAddedLast) {
    Speaker speaker;
    std::vector<int> order;
    Listener listener;
    const Delegate<void(int)> hear(&listener, &Listener::Hear);
    speaker.said->Add(hear);
    // Notes how many calls the listener has had so far, which tells whether the remaining equal
    // handler stands before or after this one.
    speaker.said->Add([&](int) { order.push_back(listener.Count()); });
    speaker.said->Add(hear);
    EXPECT_TRUE(speaker.said->Remove(hear));
    speaker.Say(1);
    // With the older handler removed instead, the lambda would run first and note 0.
    EXPECT_THAT(order, ElementsAre(1)) << "the older one still comes first";
    EXPECT_TRUE(speaker.said->Remove(hear));
    // Each call removes a single handler. Two equal ones were added, so the third attempt finds
    // none and says so.
    EXPECT_FALSE(speaker.said->Remove(hear));
}

}
