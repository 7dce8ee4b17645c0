#pragma once

#include "Foundation/Asset.h"

namespace Tarrowby {

class IVazedUreradV2QuestModel;

// A component that shows one race of the sprint.
class IVazedUreradV2SprintMarker {
public:
    virtual ~IVazedUreradV2SprintMarker() = default;
    // The present one, with the pictures that the screens of the sprint share.
    virtual void SetupSimple(IVazedUreradV2QuestModel &model, DataAsset *sharedAssets) = 0;
};

}
