#pragma once

#include "Hostside/Scene/Component.h"

#include <string>

namespace Norvex {

// Gives its scene object an id that stays the same from run to run.
class DataIdBehavior : public Component {
public:
    const std::string &GuidString() const { return id; }
    static void Describe(TypeDescription<DataIdBehavior> type);

private:
    std::string id;
};

// Tell an editor what a field contains: an id of a DataIdBehavior, a sorting layer, or an index into a list of another
// class.
struct DataIdAttribute {};
struct SortingLayerAttribute {};
struct IndexSelector {
    // The index if nothing is selected.
    static constexpr int32_t nullIndex = -1;

    const Type *handlerType = nullptr;
    std::string listMemberName;
};

}
