/*
 * Evaluates conditions that can be nested: the combiners ask the validators they refer to, down to
 * leaves that answer from a stored field, the build or the platform. The Describe methods name
 * each class's base and fields. Since those fields are private and have no setters, their
 * descriptions are what lets asset files fill them.
 */
#include "Engine/Utilities/Validators.h"

#include "Foundation/Describe.h"
#include "Hostside/Device/Platform.h"

#include <algorithm>

namespace Norvex {

static bool IsAssetValid(const Ref<AssetValidator> &validator) { return validator->IsValid(); }

// Asks in list order, which matters because a check may use up a condition: in {false, once}, the
// second is never asked and stays unused.
bool AndValidatorCombiner::IsValid() { return std::ranges::all_of(validators, IsAssetValid); }
bool OrValidatorCombiner::IsValid() { return std::ranges::any_of(validators, IsAssetValid); }

// Decided when this file is compiled, so the switch has to be set for this file, not just for its
// callers.
bool DebugBuildValidator::IsValid() {
#ifdef DEVELOPMENT_BUILD
    return true;
#else
    return false;
#endif
}
bool InEditorValidator::IsValid() { return Platform::IsEditor; }

void AssetValidator::Describe(TypeDescription<AssetValidator> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(AssetValidator, "Norvex.AssetValidator")

void ConstantValidator::Describe(TypeDescription<ConstantValidator> type) {
    // A file that leaves the field out gets the initial false.
    type.Base<AssetValidator>().Fields<&ConstantValidator::value>();
}
DESCRIBED_TYPE(ConstantValidator, "Norvex.ConstantValidator")

void DebugBuildValidator::Describe(TypeDescription<DebugBuildValidator> type) { type.Base<AssetValidator>(); }
DESCRIBED_TYPE(DebugBuildValidator, "Norvex.DebugBuildValidator")

void InEditorValidator::Describe(TypeDescription<InEditorValidator> type) { type.Base<AssetValidator>(); }
DESCRIBED_TYPE(InEditorValidator, "Norvex.InEditorValidator")

void EnvironmentValidator::Describe(TypeDescription<EnvironmentValidator> type) {
    type.Base<AssetValidator>().Fields<&EnvironmentValidator::expectedEnvironment>();
}
DESCRIBED_TYPE(EnvironmentValidator, "Norvex.EnvironmentValidator")

void InverseValidator::Describe(TypeDescription<InverseValidator> type) {
    type.Base<AssetValidator>().Fields<&InverseValidator::validator>();
}
DESCRIBED_TYPE(InverseValidator, "Norvex.InverseValidator")

void AndValidatorCombiner::Describe(TypeDescription<AndValidatorCombiner> type) {
    type.Base<AssetValidator>().Fields<&AndValidatorCombiner::validators>();
}
DESCRIBED_TYPE(AndValidatorCombiner, "Norvex.AndValidatorCombiner")

void OrValidatorCombiner::Describe(TypeDescription<OrValidatorCombiner> type) {
    type.Base<AssetValidator>().Fields<&OrValidatorCombiner::validators>();
}
DESCRIBED_TYPE(OrValidatorCombiner, "Norvex.OrValidatorCombiner")

}
