#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// A variant of a piece. Its name is stored here, too, so that it can be read without loading the variant.
struct VariantDefinitionNameReference {
    WeakReference variantReference;
    std::string VariantName;

    static void Describe(TypeDescription<VariantDefinitionNameReference> type) {
        type.Fields<&VariantDefinitionNameReference::variantReference, &VariantDefinitionNameReference::VariantName>();
    }
};

}
