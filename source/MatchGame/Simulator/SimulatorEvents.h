#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

// An event of a simulator. Calls the mechanics that observe it, in the order of the board's mechanics, then the
// subscribers from outside. A clone doesn't take over the subscribers.
//
//     simulator.onPostBreakBlock.Add(Delegate(this, &LevelSimulator::OnBoardBreakBlock));
template <auto handler>
class MechanicEvent;

template <typename Observer, typename... Args, void (Observer::*handler)(Args...)>
class MechanicEvent<handler> {
public:
    using Handler = Delegate<void(Args...)>;

    Connection Add(Handler subscriber) { return subscribers.Add(std::move(subscriber)); }
    bool Remove(const Handler &subscriber) { return subscribers.Remove(subscriber); }
    bool Remove(Connection connection) { return subscribers.Remove(connection); }

private:
    friend class Simulator;

    struct Entry {
        Observer *observer;
        const Mechanic *mechanic;
    };

    void Observe(Mechanic &mechanic) {
        if (auto *observer = dynamic_cast<Observer *>(&mechanic))
            observers.push_back({observer, &mechanic});
    }
    void Forget() { observers.clear(); }
    void Raise(SimulatorStateLogger &logger, const char *name, Args... args) {
        if (observers.empty() && subscribers.IsEmpty())
            return;
        logger.PushEventStack(name);
        for (const Entry &entry : observers) {
            logger.SetObserver(entry.mechanic);
            (entry.observer->*handler)(args...);
        }
        logger.SetObserver(nullptr);
        subscribers.Raise(args...);
        logger.PopEventStack();
    }

    std::vector<Entry> observers;
    Signal<MechanicEvent, Args...> subscribers;
};

}
