#include "Foundation/Describe.h"
#include "Game/UI/Controls/Countdowns.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {
namespace {

// Gives the countdowns in the kit's demo their time: a minute, again and again.
class CountdownDemo final : public Component {
public:
    void TellTime(const Value &answer) {
        const int64_t left = length - int64_t(FrameTime::SinceStart() * 1000) % length;
        if (const auto *show = answer.Unbox<DefaultTimeUpdater::Callback>())
            (*show)(left);
        timer->UpdateTimerMs(left, length);
    }

    static void Describe(TypeDescription<CountdownDemo> type) {
        type.Base<Component>().Fields<&CountdownDemo::timer>().Methods<&CountdownDemo::TellTime>();
    }

private:
    static constexpr int64_t length = 60'000;

    // Binds the updater here, since this page becomes active only after the screen was bound.
    void OnEnabled() override { GetComponent<DefaultTimeUpdater>()->Bind(); }
    void OnDisabled() override {
        if (auto *updater = GetComponent<DefaultTimeUpdater>())
            updater->Unbind();
    }

    Ref<SimpleTimer> timer;
};

}

DESCRIBED_TYPE(CountdownDemo, "Tarrowby.CountdownDemo")

}
