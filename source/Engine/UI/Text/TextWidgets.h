#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Engine/UI/Binding/Observer.h"
#include "Engine/Utilities/Constants.h"
#include "Hostside/Frames/Routine.h"
#include "Hostside/Scene/EventList.h"
#include "Hostside/Text/Label.h"

// Components that show numbers and texts.
namespace Norvex {

// Cycles through a list of texts.
class TextSpinner final : public Component {
public:
    void Forward() { Choose(index + 1); }
    void Reverse() { Choose(index - 1); }
    // Invokes `text` with the chosen text, unless the list is empty.
    void UpdateText() { Choose(index); }
    const std::string &CurrentValue() const { return constantList->Items().at(index); }

    static void Describe(TypeDescription<TextSpinner> type);

protected:
    void OnStart() override { UpdateText(); }

private:
    void Choose(int newIndex);

    Ref<StringConstantList> constantList;
    int index = 0;
    // Called with the chosen text.
    EventList text;
};

// A number whose displayed value counts up or down to a new value within a given time.
class TweenedValueModel : public Observable {
public:
    explicit TweenedValueModel(int32_t initialValue = 0, float maxTweenTime = 1)
        : value(initialValue), maxTweenTime(maxTweenTime) {}
    ~TweenedValueModel() override;

    // The real value. Listeners are not notified of its changes.
    int32_t GetValue() const { return value; }
    void SetValue(int32_t newValue) { value = newValue; }
    void AddValue(int32_t amount) { value += amount; }

    // The displayed value.
    int32_t GetUIValue() const { return uiValue; }
    // Changes the displayed value at once.
    void SetUIValue(int32_t newValue);
    // Adds to the final value, towards which the displayed value then counts.
    void AddUIValue(int32_t amount);
    void Reset();

protected:
    virtual Routine TweenUIValue();

private:
    int32_t value;
    float maxTweenTime;
    int32_t uiValue = 0;
    int32_t tweenToUIValue = 0;
    Routine tweener;
};

// Sent when the player or a developer has changed a setting.
struct AppConfigEvent : GameEvent<AppConfigEvent> {
    static void Describe(TypeDescription<AppConfigEvent> type);

    std::string configID;
    int32_t configValue = 0;
};

class PopupWidget : public CoreBehaviour {};

// Base class of the switches on the settings screen.
class SettingsWidget : public PopupWidget {
public:
    static void Describe(TypeDescription<SettingsWidget> type);

protected:
    // Sends an event with the value 100 for on, 0 for off.
    static void DispatchChange(const std::string &name, bool isOn);

    EventList onSettingChanged;
};

}
