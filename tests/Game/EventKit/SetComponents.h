#pragma once

#include "Engine/Utilities/ComponentHolder.h"
#include "Foundation/SetField.h"

namespace Tarrowby {

// Sets the components that designers list in an event's file.
inline void SetComponents(Norvex::AssetComponentHolder &holder, std::vector<Ref<DataAsset>> components) {
    FieldOf<std::vector<Ref<DataAsset>>>(&holder, "componentDefinitions") = std::move(components);
}

}
