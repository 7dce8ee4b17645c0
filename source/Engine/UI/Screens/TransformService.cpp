/*
 * Keeps a map from usages to transforms, where one usage belongs to one transform at a time.
 */
#include "Engine/UI/Screens/TransformService.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Norvex {

void TransformService::Register(const Usage &usage, Transform &transform) {
    // Makes an empty entry for a new usage. An entry whose reference is null counts as free too.
    Ref<Transform> &element = elements[usage];
    if (element)
        throw ArgumentError(std::visit(
            [](const auto &key) { return Format("TransformUsage type {0} already registered.", key); }, usage));
    element = &transform;
}

void TransformService::Unregister(const Usage &usage, const Transform &transform) {
    // Get returns null for an unknown usage, which never equals the address.
    if (Get(usage) == &transform)
        elements.erase(usage);
}

Transform *TransformService::Get(const Usage &usage) const {
    const auto found = elements.find(usage);
    return found == elements.end() ? nullptr : found->second.Get();
}

void TransformService::Describe(TypeDescription<TransformService>) {}
DESCRIBED_TYPE(TransformService, "Norvex.TransformService")

}
