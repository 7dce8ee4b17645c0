#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// A variant of a piece. VariantName tells its name without loading it.
struct VariantDefinitionNameReference {
    WeakReference variantReference;
    std::string VariantName;

    static void Describe(TypeDescription<VariantDefinitionNameReference> type) {
        type.Fields<&VariantDefinitionNameReference::variantReference, &VariantDefinitionNameReference::VariantName>();
    }
};

}
