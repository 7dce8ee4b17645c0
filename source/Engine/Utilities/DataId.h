#pragma once

#include "Foundation/Asset.h"

namespace Norvex {

// Base class of definitions that are identified by the asset itself: two references are equal if they refer to the same
// asset.
class DataId : public DataAsset {
public:
    static void Describe(TypeDescription<DataId> type);
};

}
