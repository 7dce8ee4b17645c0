#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Animation/Animator.h"

#include <type_traits>
#include <variant>

namespace Norvex {

// None stands for the parameter's own value.
using AnimatorValue = std::variant<std::monostate, bool, int32_t, float>;

// A parameter of animators as an asset, so that code and content can name it: it sets the parameter that has the name
// of the asset. Animators without such a parameter ignore it.
//
//     { "type": "Norvex.TriggerAnimatorViewParameter", "name": "Break" }
class AnimatorViewParameter : public DataAsset {
public:
    NameHash AnimatorHash() const { return hash; }
    void SetName(std::string name) override;
    // With another name, the copy sets another parameter.
    Owned<AnimatorViewParameter> Clone() const { return CopyOf(*this); }
    // A value of another kind than the parameter's counts as none.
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

// Sets a value; its own, unless another one is given.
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
