/*
 * Runs the phone's answers within the call, or after a delay that is set for their service.
 * Delayed answers wait in a map sorted by the time they are due, and a step in the update phase of
 * each frame runs those whose time has come.
 */
#include "StandIns/Phone/SlowAnswers.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"

#include <algorithm>

namespace StandIns {

namespace {

// Holds the phone's delayed answers until they are due, even if the game restarts itself in between.
class WaitingAnswers final : public Target {
public:
    WaitingAnswers() { FrameLoop::Current().AddStep(FramePhase::Update, Delegate(this, &WaitingAnswers::Run)); }
    ~WaitingAnswers() override { EndLife(); }

    void Add(float seconds, Action answer) {
        // An answer sent at 10 seconds with a delay of 2 is due at 12. Answers due at the same
        // time keep their order. A delay of Never gives an infinite key, which Run doesn't reach.
        answers.emplace(FrameTime::UnscaledSinceStart() + seconds, std::move(answer));
    }

private:
    void Run() {
        while (!answers.empty() && answers.begin()->first <= FrameTime::UnscaledSinceStart()) {
            // Taken out of the map before it runs, since the answer may itself add others. An
            // error in it doesn't hold up the next one.
            const Action answer = answers.extract(answers.begin()).mapped();
            Guarded([&] { answer(); });
        }
    }

    std::multimap<float, Action> answers;
};
constinit ProcessWide<WaitingAnswers> waitingAnswers;
constinit ProcessWide<SlowAnswers> theSlowAnswers;

}

SlowAnswers &SlowAnswers::Current() { return theSlowAnswers.Get(); }

void SlowAnswers::SetDelay(std::string_view service, float seconds) {
    if (!service.empty() && std::ranges::count(Services, service) == 0)
        throw ArgumentError(Format("The phone has no service \"{0}\"", service));
    delays[std::string(service)] = seconds;
}

float SlowAnswers::DelayOf(std::string_view service) const {
    // The service's own delay comes before the one under the empty name. If that is 2 and "age" is
    // set to 0, "age" still answers at once.
    for (const std::string_view name : {service, std::string_view()}) {
        if (const auto chosen = delays.find(name); chosen != delays.end())
            return chosen->second;
    }
    return 0;
}

void SlowAnswers::Send(std::string_view service, Action answer) {
    if (const float delay = Current().DelayOf(service); delay > 0)
        waitingAnswers.Get().Add(delay, std::move(answer));
    else
        answer();
}

void SlowAnswers::SendLater(std::string_view service, const Action &answer) {
    if (Current().DelayOf(service) > 0)
        Send(service, answer);
    else
        Norvex::Services::Async()->OnNextFrame(answer);
}

}
