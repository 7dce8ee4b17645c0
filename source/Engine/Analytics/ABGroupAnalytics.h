#pragma once

#include "Engine/Services/Bootable.h"

namespace Norvex {

// Reports the player's groups in experiments to analytics, whenever the live configuration changes them:
//
//     "abGroups": {"bigger-chests": "test"}
class ABGroupAnalytics : public ConfigBootableObject {
public:
    static constexpr std::string_view AB_GROUPS_KEY = "abGroups";

    static void Describe(TypeDescription<ABGroupAnalytics> type);

protected:
    void OnConfigChange(const ConfigChangeEvent &event) override;
    // `groups` maps the name of each experiment to the player's group.
    virtual void HandleConfigChange(const Dictionary &groups);
};

}
