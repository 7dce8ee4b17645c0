#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// A variant of a piece that can be told by its name without being loaded.
struct VariantDefinitionNameReference {
    WeakReference variantReference;
    std::string VariantName;

    static void Describe(TypeDescription<VariantDefinitionNameReference> type) {
        type.Fields<&VariantDefinitionNameReference::variantReference, &VariantDefinitionNameReference::VariantName>();
    }
};

}
