/*
 * Runs one endless routine that raises OnSecond and then waits a second, so the first tick comes
 * before the first wait. Callbacks come and go through static methods, which look the ticker up in
 * the container and do nothing if there is none. Leaving takes a callback out of the signal but
 * not out of followers, the list that LeaveAll searches by object.
 */
#include "Engine/Services/SecondTicker.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Services/Yielders.h"

namespace Norvex {

SecondTicker::SecondTicker() { Services::Async()->StartRoutine(Run()); }

void SecondTicker::Follow(const Action &tick, bool follows) {
    const ServiceRef<SecondTicker> ticker;
    if (!ticker)
        return;
    if (!follows)
        return void(ticker->OnSecond.Remove(tick));
    if (ticker->OnSecond.Has(tick))
        return;
    ticker->OnSecond.Add(tick);
    // Drops the entry that an earlier Follow of this callback left behind, and entries that are no
    // longer live, so that rejoining doesn't make the list grow.
    std::erase_if(ticker->followers, [&](const Action &each) { return each == tick || !each.IsLive(); });
    ticker->followers.push_back(tick);
}

void SecondTicker::LeaveAll(const Target &object) {
    const ServiceRef<SecondTicker> ticker;
    if (!ticker)
        return;
    for (const Action &tick : ticker->followers) {
        if (tick.HasTarget(object))
            ticker->OnSecond.Remove(tick);
    }
}

Routine SecondTicker::Run() {
    while (true) {
        Tick();
        co_await Yielders::WaitForSeconds(1);
    }
}

void SecondTicker::Tick() {
    // An exception that got out of here would end the routine in Run, and with it all later ticks.
    try {
        OnSecond.Raise();
    } catch (...) {
        CaughtExceptionLogger::Error<SecondTicker>();
    }
}

void SecondTicker::Describe(TypeDescription<SecondTicker>) {}
DESCRIBED_TYPE(SecondTicker, "Norvex.SecondTicker")

}
