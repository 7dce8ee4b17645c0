/*
 * Checks how EventService chooses, orders and drops handlers. Handlers append to one shared trace
 * string, so a dispatch is judged by the text it leaves: "m1" is listener m receiving an event
 * with one point. The tests go from plain adding and removing to BusHandlers, events sent by type
 * alone, one-shot handlers, changes made during a dispatch and handlers that throw.
 */
#include "Engine/EngineFixture.h"
#include "Engine/Services/BusHandlers.h"
#include "Foundation/Describe.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace Norvex {

namespace {

struct Scored : GameEvent<Scored> {
    static void Describe(TypeDescription<Scored>) {}
    int Points = 1;
};
struct BigScored : Scored {};

// The three methods differ in what they need: OnScored the event's class, OnAny just the interface
// and OnNothing no event. That decides which of them an event sent by its type can reach.
struct Listener : Target {
    explicit Listener(std::string &trace, char name = 'm') : trace(trace), name(name) {}
    void OnScored(const Scored &event) { trace += std::string(1, name) + ToText(event.Points); }
    void OnAny(IGameEvent &) { trace += '*'; }
    void OnNothing() { trace += name; }

    std::string &trace;
    char name;
};

class EventTest : public EngineTest {
protected:
    template <typename F>
    std::string TraceOf(F action) {
        // Cleared first, so the result holds this action's calls and nothing earlier.
        trace.clear();
        action();
        return trace;
    }
    std::string Dispatched() {
        return TraceOf([&] { events.Dispatch<Scored>(); });
    }

    EventService &events = *Services::Event();
    std::string trace;
    Listener listener{trace};
};

}

DESCRIBED_TYPE(Scored, "Tests.Scored")

TEST_F(EventTest, CallsEachHandlerOfTheExactClassOnceInOrder) {
    events.AddEventHandler<Scored>(&listener, &Listener::OnScored);
    events.AddEventHandler<Scored>(&listener, &Listener::OnNothing);
    // The same target and method are already in the list, so this adds nothing and the trace has a
    // single "m1".
    events.AddEventHandler<Scored>(&listener, &Listener::OnScored);
    events.AddEventHandler<Scored>(&listener, &Listener::OnAny);
    EXPECT_EQ(Dispatched(), "m1m*");
    // BigScored derives from Scored but has a handler list of its own, which is still empty here.
    EXPECT_EQ(TraceOf([&] { events.Dispatch(BigScored()); }), "");

    events.AddEventHandler<BigScored>(&listener, &Listener::OnScored);
    EXPECT_EQ(TraceOf([&] { events.Dispatch(BigScored()); }), "m1");

    events.RemoveEventHandler<Scored>(&listener, &Listener::OnScored);
    events.RemoveEventHandler<Scored>(&listener, &Listener::OnScored);
    EXPECT_EQ(Dispatched(), "m*");
}

TEST_F(EventTest, WhatWasAddedOneByOneIsRemovedTogether) {
    events.AddEventHandler<Scored>(&listener, &Listener::OnAny);
    BusHandlers handlers;
    for (int time = 0; time < 2; ++time) {
        handlers.Add<Scored>(&listener, &Listener::OnScored);
        handlers.Add<Scored>(&listener, &Listener::OnNothing);
        handlers.Add<BigScored>(&listener, &Listener::OnScored);
    }
    // Removing through a copy leaves the handlers of the original registered.
    BusHandlers(handlers).Remove();
    EXPECT_EQ(Dispatched(), "*m1m") << "A copy has handlers of its own";
    handlers.Remove();
    EXPECT_EQ(Dispatched(), "*");
    EXPECT_EQ(TraceOf([&] { events.Dispatch(BigScored()); }), "");
}

TEST_F(EventTest, AnEventSentByNameReachesOnlyHandlersThatNeedNoClass) {
    const Type &type = *Type::Find("Tests.Scored");
    events.AddEventHandler<Scored>(&listener, &Listener::OnScored);
    events.AddEventHandler(type, &listener, &Listener::OnAny);
    events.AddEventHandler(type, &listener, &Listener::OnNothing);
    // There is no Scored object in this dispatch, so OnScored is passed over. Handlers added by
    // class and by type share one list, as the next line shows.
    EXPECT_EQ(TraceOf([&] { events.Dispatch(type); }), "*m");
    EXPECT_EQ(Dispatched(), "m1*m");
    EXPECT_THROW(events.Dispatch(Type::Of<Listener>()), Error);
}

TEST_F(EventTest, OneShotHandlersRunOnce) {
    events.OnNextDispatch<Scored>([&](const Scored &event) {
        trace += 'a' + char(event.Points);
        // The handler is taken out before it is called. Were it still in the list, this nested
        // dispatch would run it again. With one point it writes 'a' + 1, that is 'b'.
        events.Dispatch<Scored>();
    });
    events.OnNextDispatch<Scored>(&listener, &Listener::OnNothing);
    const Connection unwanted = events.OnNextDispatch<Scored>([&] { trace += 'u'; });
    events.RemoveEventHandler<Scored>(unwanted);
    {
        // Destroyed before the event is sent, so its handler must not run and no 'g' may appear.
        Listener gone(trace, 'g');
        events.OnNextDispatch<Scored>(&gone, &Listener::OnNothing);
    }
    // The one-shot handler isn't used up by an event that it can't receive.
    EXPECT_EQ(TraceOf([&] { events.Dispatch(*Type::Find("Tests.Scored")); }), "m");
    EXPECT_EQ(Dispatched(), "b");
    EXPECT_EQ(Dispatched(), "");
}

TEST_F(EventTest, HandlersMayChangeTheListWhileItIsWalked) {
    Listener second(trace, '2'), added(trace, '+');
    int depth = 0;
    events.AddEventHandler<Scored>([&] {
        trace += '(';
        if (depth++ == 0) {
            events.AddEventHandler<Scored>(&added, &Listener::OnNothing);
            events.RemoveEventHandler<Scored>(&second, &Listener::OnNothing);
            events.Dispatch<Scored>();
        }
        trace += ')';
    });
    events.AddEventHandler<Scored>(&second, &Listener::OnNothing);
    events.AddEventHandler<Scored>(&listener, &Listener::OnNothing);
    // The inner dispatch writes "()m+": second is already removed and added is already in. The
    // outer walk then closes its bracket, skips second although it hadn't reached it yet, and goes
    // on to m. It doesn't call added, which joined after that walk had begun.
    EXPECT_EQ(Dispatched(), "(()m+)m");
}

TEST_F(EventTest, AThrowingHandlerEndsTheDispatchAndIsLogged) {
    bool throws = true;
    events.AddEventHandler<Scored>(&listener, &Listener::OnNothing);
    events.AddEventHandler<Scored>([&] {
        // Throws the first time only, so the second dispatch shows that the handlers stay
        // registered after a failure.
        if (std::exchange(throws, false))
            throw FormatError("bad score");
    });
    events.AddEventHandler<Scored>(&listener, &Listener::OnScored);
    EXPECT_EQ(Dispatched(), "m");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("possible out of range exception or event listener threw")));
    EXPECT_EQ(Dispatched(), "mm1");
}

}
