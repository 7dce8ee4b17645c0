#pragma once

#include "Hostside/Frames/Routine.h"

namespace Hostside {

// For how long the game waits for an answer of the phone: some seconds at most, but for the phone's owner as long as he
// likes. So it runs only while the game has the focus, which the phone's own questions take. What is answered later
// opens nothing by itself any more, but still counts.
//
//     const Patience patience;
//     co_await WaitUntil([&] { return isAnswered || patience.IsOver(); });
class Patience final : public IWaitable {
public:
    static constexpr float Usual = 5;

    // It begins now.
    explicit Patience(float seconds = Usual) : end(SecondsInFocus() + seconds) {}

    bool IsOver() const override { return SecondsInFocus() >= end; }

    // For code that has no routine. Who may want to stop it keeps a copy of what it returns.
    static const Routine &CallAfter(float seconds, Action action);

    // Else the phone asks its owner something, or he is elsewhere.
    static bool HasGameFocus();

private:
    friend class Stage;

    static float SecondsInFocus();
    static void OnFocus(bool hasFocus);

    float end;
};

}

using namespace Hostside;
