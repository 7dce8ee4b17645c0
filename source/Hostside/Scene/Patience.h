#pragma once

#include "Hostside/Frames/Routine.h"

namespace Hostside {

// Limits how long the game waits for the phone's operating system to answer. Time only counts while the game has the
// focus. It has none while the phone asks the player something, so he can take his time. Code should still heed an
// answer that comes too late, but open no popup for it.
//
//     const Patience patience;
//     co_await WaitUntil([&] { return isAnswered || patience.IsOver(); });
class Patience final : public IWaitable {
public:
    static constexpr float Usual = 5;

    explicit Patience(float seconds = Usual) : end(SecondsInFocus() + seconds) {}

    bool IsOver() const override { return SecondsInFocus() >= end; }

    // Calls the action once a Patience of so many seconds is over, for code that has no routine. To be able to stop it,
    // keep a copy of the returned routine.
    static const Routine &CallAfter(float seconds, Action action);

    // False while the phone asks the player something, or while he uses another app.
    static bool HasGameFocus();

private:
    friend class Stage;

    static float SecondsInFocus();
    static void OnFocus(bool hasFocus);

    float end;
};

}

using namespace Hostside;
