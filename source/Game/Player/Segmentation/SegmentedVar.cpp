/*
 * Computes a segment number through a getter, lets a debug value replace it, and passes the result
 * to the client's identifiers or to a context dictionary. Value() decides between the two, so
 * pushes and contexts carry the override while DebugEnabled is set. Overrides are saved by Id in
 * the DebugOverrides() of the player's Segmentation component; the Execute functions do their work
 * once the player's state is ready.
 */
#include "Game/Player/Segmentation/SegmentedVar.h"

#include "Game/Player/Segmentation/Segmentation.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "Game/Player/User.h"

#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Foundation/Format.h"
#include "GameServices/Client.h"

namespace Tarrowby {

static const Segmentation &StoredOverrides() { return *StateSegmentationManager::User().GetComponent<Segmentation>(); }

template <typename T>
T SegmentedVar<T>::ActualValue() const {
    // A missing getter and a throwing one both give 0, so one failing variable can't stop a loop
    // over many.
    try {
        return getter ? getter() : 0;
    } catch (...) {
        Norvex::CaughtExceptionLogger::Error<StateSegmentationManager>();
        return 0;
    }
}

template <typename T>
void SegmentedVar<T>::SetActualValue(T value) const {
    try {
        if (setter)
            setter(value);
    } catch (...) {
        Norvex::CaughtExceptionLogger::Error<StateSegmentationManager>();
    }
}

template <typename T>
void SegmentedVar<T>::PushValue() {
    StateSegmentationManager::WhenUserStateReady(Delegate(this, &SegmentedVar::ExecutePush));
}

template <typename T>
void SegmentedVar<T>::ExecutePush() {
    // Without an override, this caches the actual value for a later EnableDebug(); with one,
    // DebugValue is assigned to itself.
    DebugValue = Value();
    Norvex::Services::Client()->SetIdentifier(Id,
                                              std::floating_point<T> ? ToText(DebugValue, "F2") : ToText(DebugValue));
}

template <typename T>
void SegmentedVar<T>::AddValueToContext(const Dictionary &context) const {
    if (!Id.empty())
        context.Set(Id, Value());
}

template <typename T>
void SegmentedVar<T>::InitDebugValue() {
    DebugValue = ActualValue();
    DebugEnabled = false;
}

// Pass false when resetting several variables, then apply the changes once, as the manager's
// ResetDebugValues() does.
template <typename T>
void SegmentedVar<T>::ResetDebugValue(bool applyChanges) {
    InitDebugValue();
    if (!StoredOverrides().StickyOverridesEnabled())
        return;
    RemoveFromState();
    if (applyChanges)
        StateSegmentationManager::User().ApplyChanges();
}

template <typename T>
void SegmentedVar<T>::SetDebugValueAndPushToState(T value) {
    DebugValue = value;
    if (!StoredOverrides().StickyOverridesEnabled())
        return;
    TryPushDebugValueToState();
    StateSegmentationManager::User().ApplyChanges();
}

template <typename T>
void SegmentedVar<T>::TryPullDebugValueFromState() {
    StateSegmentationManager::WhenUserStateReady(Delegate(this, &SegmentedVar::ExecutePullFromState));
}

template <typename T>
void SegmentedVar<T>::ExecutePullFromState() {
    const Dictionary overrides = StoredOverrides().DebugOverrides();
    // Without the Has() check, a variable with no saved entry would be overridden with the default
    // 0.
    if (Id.empty() || !overrides.Has(Id))
        return;
    DebugValue = ReadStored<T>(overrides, Id, 0, IfMissing::LeaveMissing);
    DebugEnabled = true;
}

template <typename T>
void SegmentedVar<T>::TryPushDebugValueToState() {
    StateSegmentationManager::WhenUserStateReady(Delegate(this, &SegmentedVar::ExecutePushToState));
}

template <typename T>
void SegmentedVar<T>::ExecutePushToState() {
    // DebugValue may be a mere cached value, so without DebugEnabled it must not be saved as an
    // override.
    if (!DebugEnabled || Id.empty())
        return;
    const Dictionary overrides = StoredOverrides().DebugOverrides();
    overrides.Set(Id, DebugValue);
    StoredOverrides().SetDebugOverrides(overrides);
}

template <typename T>
void SegmentedVar<T>::RemoveFromState() const {
    if (!Id.empty())
        StoredOverrides().DebugOverrides().Remove(Id);
}

// The member functions are defined in this source file, so a type that isn't listed here fails to
// link.
template class SegmentedVar<int32_t>;
template class SegmentedVar<int64_t>;
template class SegmentedVar<float>;
template class SegmentedVar<double>;

}
