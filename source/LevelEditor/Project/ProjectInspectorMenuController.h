#pragma once

#include "Hostside/Canvas/Selectable.h"

namespace LevelEditor {

// The buttons above a tab's tree. Some are disabled while search results are shown, others are visible only then.
class ProjectInspectorMenuController final : public Component {
public:
    void SetFilterModeEnable(bool enabled);

    static void Describe(TypeDescription<ProjectInspectorMenuController> type);

private:
    std::vector<Ref<Button>> filterModeOffList;
    std::vector<Ref<Button>> filterModeEnabledList;
};

}
