#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

namespace Tarrowby {

// One of the numbers by which players are sorted into segments, whatever its type. The functions that push or pull a
// value wait until the player's state is ready.
class ISegmentedVar {
public:
    virtual ~ISegmentedVar() = default;

    // Has the value sent along with all later requests to the backend.
    virtual void PushValue() = 0;
    virtual void AddValueToContext(const Dictionary &context) const = 0;

    // Overrides the variable, at first with its value at the last PushValue or reset, which may be out of date.
    virtual void EnableDebug() = 0;
    // Both make the variable return its actual value again. ResetDebugValue also deletes an override that is saved in
    // the player's state.
    virtual void InitDebugValue() = 0;
    virtual void ResetDebugValue(bool applyChanges) = 0;
    virtual void TryPullDebugValueFromState() = 0;
    virtual void TryPushDebugValueToState() = 0;
};

// A number that is worked out from the player's state, unless a developer overrides it. T is int32_t, int64_t, float or
// double.
template <typename T>
class SegmentedVar final : public ISegmentedVar, public Target {
public:
    using Getter = T (*)();
    using Setter = void (*)(T value);

    SegmentedVar(std::string id, Getter getter, Setter setter = nullptr)
        : Id(std::move(id)), getter(getter), setter(setter) {}

    T Value() const { return DebugEnabled ? DebugValue : ActualValue(); }
    // The value without an override; 0 if the getter throws. Exceptions of the getter and the setter are only logged.
    T ActualValue() const;
    void SetActualValue(T value) const;
    bool CanSetActualValue() const { return setter != nullptr; }
    // Overrides the value. If overrides are sticky, it is also saved in the player's state. The caller sets
    // DebugEnabled.
    void SetDebugValueAndPushToState(T value);

    void PushValue() override;
    void AddValueToContext(const Dictionary &context) const override;
    void EnableDebug() override { DebugEnabled = true; }
    void InitDebugValue() override;
    void ResetDebugValue(bool applyChanges) override;
    void TryPullDebugValueFromState() override;
    void TryPushDebugValueToState() override;

    const std::string Id;
    // The overriding value; without an override, the variable's value at the last PushValue or reset.
    T DebugValue = 0;
    bool DebugEnabled = false;

private:
    void ExecutePush();
    void ExecutePullFromState();
    void ExecutePushToState();
    void RemoveFromState() const;

    const Getter getter;
    const Setter setter;
};

}
