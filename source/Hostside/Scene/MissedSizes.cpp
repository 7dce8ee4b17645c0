#include "Hostside/Scene/MissedSizes.h"

#include "Foundation/ProcessState.h"

#include <unordered_set>

namespace Hostside {

static constinit ProcessWide<std::unordered_set<const Component *>> missing;

void MissedSizes::Add(const Component &component) { missing.Get().insert(&component); }

bool MissedSizes::Take(const Component &component) { return missing.Get().erase(&component) > 0; }

}
