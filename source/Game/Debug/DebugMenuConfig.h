#pragma once

#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Utilities/Validators.h"

namespace Tarrowby {

struct DebugMenuGroupNode {
    // Whether all of its conditions hold, if it has any.
    bool IsValid() const;

    static void Describe(TypeDescription<DebugMenuGroupNode> type);

    DebugMenuGroupTypes::Id groupId = DebugMenuGroupTypes::DEFAULT;
    std::vector<Ref<Norvex::AssetValidator>> groupValidators;
    std::vector<DebugMenuGroupTypes::Id> subGroups;
};

// What the debug canvas shows: see content/debug/Canvas.json.
class DebugMenuConfig final : public DataAsset {
public:
    static void Describe(TypeDescription<DebugMenuConfig> type);

    // In the order in which they are shown.
    std::vector<DebugMenuGroupNode> groupList;
    // The tools of all groups, in the order in which they are created.
    std::vector<std::shared_ptr<AbstractCanvasTool>> widgets;
};

}
