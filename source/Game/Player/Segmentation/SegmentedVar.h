#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

namespace Tarrowby {

// One of the numbers by which players are sorted into segments, whatever its type. What touches the player's state
// waits until he has been built.
class ISegmentedVar {
public:
    virtual ~ISegmentedVar() = default;

    // Makes the value the client's identifier of that name.
    virtual void PushValue() = 0;
    virtual void AddValueToContext(const Dictionary &context) const = 0;

    // The value stays what it was when it was last pushed.
    virtual void EnableDebug() = 0;
    // Both end an override; the second also removes a sticky one from the state.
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
    // What the getter or the setter throws is logged, and the value is 0.
    T ActualValue() const;
    void SetActualValue(T value) const;
    bool CanSetActualValue() const { return setter != nullptr; }
    // Stores and applies it too, if overrides are sticky. The caller sets DebugEnabled.
    void SetDebugValueAndPushToState(T value);

    void PushValue() override;
    void AddValueToContext(const Dictionary &context) const override;
    void EnableDebug() override { DebugEnabled = true; }
    void InitDebugValue() override;
    void ResetDebugValue(bool applyChanges) override;
    void TryPullDebugValueFromState() override;
    void TryPushDebugValueToState() override;

    const std::string Id;
    // Without an override, the value that was pushed last.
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
