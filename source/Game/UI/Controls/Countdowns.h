#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/EventList.h"

namespace Hostside {
class Label;
}

// Labels that show how much time is left.
namespace Tarrowby {

// A countdown that turns red near the end. Its owner tells it the time left, every second.
class SimpleTimer final : public Component {
public:
    static constexpr Color DefaultColor = Color32(0, 118, 255);
    static constexpr Color LowTimeColor = Color32(228, 1, 11);

    void UpdateTimerS(int64_t timeLeftSeconds, int64_t timerDurationSeconds) {
        UpdateTimerMs(timeLeftSeconds * 1000, timerDurationSeconds * 1000);
    }
    void UpdateTimerMs(int64_t timeLeftMs, int64_t timerDurationMs);
    void SetDefaultTimeVisuals() { ShowLook(DefaultColor, defaultMaterial); }
    void SetLowTimeVisuals() { ShowLook(LowTimeColor, materialOnLowTime); }

    static void Describe(TypeDescription<SimpleTimer> type);

private:
    void ShowLook(const Color &color, const Ref<Material> &material);

    Ref<Label> textUi;
    Ref<Image> baseBarImage;
    Ref<Material> defaultMaterial;
    Ref<Material> materialOnLowTime;
};

// Shows a time that it asks for every second while it is bound. Designers wire updateTime to a function, which gets a
// Callback and calls it with the time.
class DefaultTimeUpdater final : public Norvex::AbstractBindableComponent {
public:
    using Callback = Delegate<void(int64_t milliseconds)>;

    void Bind() override;
    void Unbind() override;
    void Timer() { updateTime.Invoke(Value::Box(Callback(this, &DefaultTimeUpdater::UpdateTime))); }
    void UpdateTime(int64_t milliseconds);

    static void Describe(TypeDescription<DefaultTimeUpdater> type);

private:
    Ref<Label> timerText;
    EventList updateTime;
};

}
