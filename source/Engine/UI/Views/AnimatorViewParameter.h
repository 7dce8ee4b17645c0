#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Animation/Animator.h"

#include <type_traits>
#include <variant>

namespace Norvex {

// monostate means: use the parameter's own value.
using AnimatorValue = std::variant<std::monostate, bool, int32_t, float>;

// An asset through which code and content set the animator parameter of the same name. Animators without this parameter
// ignore it.
//
//     { "type": "Norvex.TriggerAnimatorViewParameter", "name": "Break" }
class AnimatorViewParameter : public DataAsset {
public:
    NameHash AnimatorHash() const { return hash; }
    void SetName(std::string name) override;
    // Returns a copy that sets the same animator parameter, until SetName chooses another one.
    Owned<AnimatorViewParameter> Clone() const { return CopyOf(*this); }
    // A value of the wrong type is ignored, and the parameter's own value is used.
    virtual void ApplyTo(Animator &animator, const AnimatorValue &value = {}) const = 0;

    static void Describe(TypeDescription<AnimatorViewParameter> type);

private:
    NameHash hash = "";
};

class TriggerAnimatorViewParameter final : public AnimatorViewParameter {
public:
    void ApplyTo(Animator &animator, const AnimatorValue & = {}) const override { animator.SetTrigger(AnimatorHash()); }
    static void Describe(TypeDescription<TriggerAnimatorViewParameter> type);
};

// Sets a parameter of type T to the caller's value, or to the asset's if the caller gives none.
template <typename T>
class SetAnimatorViewParameter final : public AnimatorViewParameter {
public:
    T value{};

    void ApplyTo(Animator &animator, const AnimatorValue &given = {}) const override {
        const T *fitting = std::get_if<T>(&given);
        const T newValue = fitting ? *fitting : value;
        if constexpr (std::is_same_v<T, bool>)
            animator.SetBool(AnimatorHash(), newValue);
        else if constexpr (std::is_same_v<T, int32_t>)
            animator.SetInteger(AnimatorHash(), newValue);
        else
            animator.SetFloat(AnimatorHash(), newValue);
    }
    static void Describe(TypeDescription<SetAnimatorViewParameter> type) {
        type.template Base<AnimatorViewParameter>().template Field<&SetAnimatorViewParameter::value>("value");
    }
};
using BoolAnimatorViewParameter = SetAnimatorViewParameter<bool>;
using IntAnimatorViewParameter = SetAnimatorViewParameter<int32_t>;
using FloatAnimatorViewParameter = SetAnimatorViewParameter<float>;

}
