/*
 * Adjusts a designer's number through a chain of modifiers, each of which receives the result of
 * the one before. The incrementer adds its addend only if its validators agree.
 */
#include "BoardPowers/Modules/IntFieldModifiers.h"

#include "Foundation/Describe.h"

#include <algorithm>

namespace BoardPowers {

int32_t ModuleIntFieldModifier::ApplyAll(const std::vector<Ref<ModuleIntFieldModifier>> &modifiers,
                                         int32_t fieldValue) {
    // The order can matter for modifiers that do more than add. With addends 2 and -1 and all
    // conditions met, 3 becomes 5 and then 4.
    for (const Ref<ModuleIntFieldModifier> &modifier : modifiers)
        fieldValue = modifier ? modifier->Apply(fieldValue) : fieldValue;
    return fieldValue;
}

void ModuleIntFieldModifier::Describe(TypeDescription<ModuleIntFieldModifier> type) { type.Base<DataAsset>(); }

int32_t ValidatedModuleIntFieldIncrementer::Apply(int32_t fieldValue) const {
    // An empty list passes, so an incrementer without validators adds its number unconditionally.
    // Null entries aren't skipped here, unlike in ApplyAll.
    const bool isValid = std::ranges::all_of(validators, [](const auto &validator) { return validator->IsValid(); });
    return isValid ? fieldValue + addend : fieldValue;
}

void ValidatedModuleIntFieldIncrementer::Describe(TypeDescription<ValidatedModuleIntFieldIncrementer> type) {
    type.Base<ModuleIntFieldModifier>()
        .Fields<&ValidatedModuleIntFieldIncrementer::addend, &ValidatedModuleIntFieldIncrementer::validators>();
}
DESCRIBED_TYPE(ValidatedModuleIntFieldIncrementer, "BoardPowers.ValidatedModuleIntFieldIncrementer")

}
