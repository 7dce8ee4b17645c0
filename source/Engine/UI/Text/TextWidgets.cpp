/*
 * Steps through a list of texts, counts a displayed number towards its target over several frames,
 * and sends changed settings as events. The counting model keeps its displayed value and its
 * target apart from the real value, and one routine at a time moves the former towards the latter.
 */
#include "Engine/UI/Text/TextWidgets.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"

#include <cmath>

namespace Norvex {

void TextSpinner::Choose(int newIndex) {
    const int count = constantList ? constantList->Count() : 0;
    if (count == 0)
        return;
    // Wraps around at both ends. With 5 texts, -1 becomes 4 % 5 = 4, and 5 becomes 10 % 5 = 0.
    index = (newIndex + count) % count;
    text.Invoke(CurrentValue());
}

void TextSpinner::Describe(TypeDescription<TextSpinner> type) {
    type.Base<Component>()
        .Fields<&TextSpinner::constantList, &TextSpinner::text>()
        .Methods<&TextSpinner::Forward, &TextSpinner::Reverse>();
}

// The routine uses this object's members, so it must not outlive them.
TweenedValueModel::~TweenedValueModel() {
    EndLife();
    tweener.Stop();
}

// Setting the target too ends a count in progress, since its loop stops when both values are
// equal.
void TweenedValueModel::SetUIValue(int32_t newValue) {
    uiValue = tweenToUIValue = newValue;
    NotifyListeners();
}

// Amounts add up in the target: adding 10 twice during a count still ends 20 higher.
void TweenedValueModel::AddUIValue(int32_t amount) {
    tweener.Stop();
    tweenToUIValue += amount;
    const Routine count = TweenUIValue();
    if (const auto async = Services::Async())
        tweener = async->StartRoutine(count);
    else
        SetUIValue(tweenToUIValue);
}

void TweenedValueModel::Reset() {
    tweener.Stop();
    value = 0;
    SetUIValue(0);
}

Routine TweenedValueModel::TweenUIValue() {
    // Counting starts from the value on display, so an interrupted count goes on without a jump.
    const int32_t from = uiValue;
    const int32_t delta = tweenToUIValue - from;
    for (float elapsed = FrameTime::Delta(); uiValue != tweenToUIValue; elapsed += FrameTime::Delta()) {
        const float part = maxTweenTime > 0 ? elapsed / maxTweenTime : 1;
        // From 0 to 10 in 1 second, 0.26 seconds give 2.6, shown as 3. Past the time limit the
        // exact target is used, free of rounding.
        uiValue = part > 1 ? tweenToUIValue : from + static_cast<int32_t>(std::nearbyint(part * delta));
        NotifyListeners();
        co_await NextFrame();
    }
}

void SettingsWidget::DispatchChange(const std::string &name, bool isOn) {
    AppConfigEvent event;
    event.configID = name;
    event.configValue = isOn ? 100 : 0;
    // Without an event service the change is dropped.
    if (const auto events = Services::Event())
        events->Dispatch(event);
}

void SettingsWidget::Describe(TypeDescription<SettingsWidget> type) {
    type.Base<Component>().Fields<&SettingsWidget::onSettingChanged>();
}

void AppConfigEvent::Describe(TypeDescription<AppConfigEvent> type) { type.Interface<IGameEvent>(); }

DESCRIBED_TYPE(AppConfigEvent, "Norvex.AppConfigEvent")
DESCRIBED_TYPE(TextSpinner, "Norvex.TextSpinner")
DESCRIBED_TYPE(SettingsWidget, "Norvex.SettingsWidget")

}
