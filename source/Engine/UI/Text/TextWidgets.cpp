#include "Engine/UI/Text/TextWidgets.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/FrameTime.h"

#include <cmath>
#include <deque>

namespace Norvex {

// LabelTextUpdater

void LabelTextUpdater::OnStart() {
    Observer::OnStart();
    if (Observable *target = GetTarget())
        UpdateFromTarget(*target);
}

void LabelTextUpdater::UpdateFromTarget(Observable &observable) {
    if (textComponent)
        textComponent->SetText(BuildString(observable));
}

std::string LabelTextUpdater::BuildString(Observable &observable) const {
    const Type &type = Type::OfObject(observable);
    void *object = dynamic_cast<void *>(&observable);
    // They outlive the arguments, which refer to them.
    std::deque<int64_t> numbers;
    std::deque<std::string> texts;
    std::vector<FormatArgument> arguments;
    for (const std::string &name : fields) {
        Value value;
        if (const Field *field = type.FindField(name))
            value = field->type->Get(field->In(type.Cast(object, *field->declarer)));
        if (const Property *property = value.IsNull() ? type.FindProperty(name) : nullptr)
            value = property->get(type.Cast(object, *property->declarer));
        ILogProvider *log = value.IsNull() ? Services::GetLogger<LabelTextUpdater>().Error() : nullptr;
        if (log)
            log->Log(Format("No field or property '{0}' found in target {1} by {2} on object '{3}'!", name,
                            type.FullName(), Type::OfObject(*this).FullName(), Name()));
        if (value.IsInteger())
            arguments.emplace_back(numbers.emplace_back(Convert<int64_t>(value)));
        else
            arguments.emplace_back(texts.emplace_back(value.IsNull() ? "" : Convert<std::string>(value)));
    }
    return FormatList(format, arguments);
}

void LabelTextUpdater::Describe(TypeDescription<LabelTextUpdater> type) {
    type.Base<Component>()
        .Field<&LabelTextUpdater::textComponent>("textComponent")
        .Field<&LabelTextUpdater::format>("format")
        .Field<&LabelTextUpdater::fields>("fields");
}

// TextSpinner

void TextSpinner::Choose(int newIndex) {
    const int count = constantList ? constantList->Count() : 0;
    if (count == 0)
        return;
    index = (newIndex + count) % count;
    text.Invoke(CurrentValue());
}

void TextSpinner::Describe(TypeDescription<TextSpinner> type) {
    type.Base<Component>()
        .Field<&TextSpinner::constantList>("constantList")
        .Field<&TextSpinner::text>("text")
        .Method<&TextSpinner::Forward>("Forward")
        .Method<&TextSpinner::Reverse>("Reverse");
}

// TweenedValueModel

TweenedValueModel::~TweenedValueModel() {
    EndLife();
    tweener.Stop();
}

void TweenedValueModel::SetUIValue(int32_t newValue) {
    uiValue = tweenToUIValue = newValue;
    NotifyListeners();
}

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
    const int32_t from = uiValue;
    const int32_t delta = tweenToUIValue - from;
    for (float elapsed = FrameTime::Delta(); uiValue != tweenToUIValue; elapsed += FrameTime::Delta()) {
        const float part = maxTweenTime > 0 ? elapsed / maxTweenTime : 1;
        uiValue = part > 1 ? tweenToUIValue : from + static_cast<int32_t>(std::nearbyint(part * delta));
        NotifyListeners();
        co_await NextFrame();
    }
}

// SettingsWidget

void SettingsWidget::DispatchChange(const std::string &name, bool isOn) {
    AppConfigEvent event;
    event.configID = name;
    event.configValue = isOn ? 100 : 0;
    if (const auto events = Services::Event())
        events->Dispatch(event);
}

void SettingsWidget::Describe(TypeDescription<SettingsWidget> type) {
    type.Base<Component>().Field<&SettingsWidget::onSettingChanged>("onSettingChanged");
}

DESCRIBED_TYPE(LabelTextUpdater, "Norvex.UI.LabelTextUpdater")
DESCRIBED_TYPE(TextSpinner, "Norvex.TextSpinner")
DESCRIBED_TYPE(SettingsWidget, "Norvex.SettingsWidget")

}
