#pragma once

#include "Foundation/Asset.h"

namespace Norvex {

// The base of designers' definitions whose identity is the asset itself: two references mean the same thing when they
// are the same asset.
class DataId : public DataAsset {
public:
    static void Describe(TypeDescription<DataId> type);
};

}
