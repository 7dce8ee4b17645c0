#pragma once

#include "Engine/Utilities/Validators.h"

namespace BoardPowers {

using namespace Foundation;

// Changes a number that designers have set in a module.
class ModuleIntFieldModifier : public DataAsset {
public:
    virtual int32_t Apply(int32_t fieldValue) const = 0;
    static void Describe(TypeDescription<ModuleIntFieldModifier> type);

    // Applies the modifiers one after another, without null ones.
    static int32_t ApplyAll(const std::vector<Ref<ModuleIntFieldModifier>> &modifiers, int32_t fieldValue);
};

// Adds a number if all conditions are met.
class ValidatedModuleIntFieldIncrementer final : public ModuleIntFieldModifier {
public:
    int32_t Apply(int32_t fieldValue) const override;
    static void Describe(TypeDescription<ValidatedModuleIntFieldIncrementer> type);

    int32_t addend = 0;
    std::vector<Ref<Norvex::AssetValidator>> validators;
};

}
