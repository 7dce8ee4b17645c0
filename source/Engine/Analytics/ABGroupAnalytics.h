#pragma once

#include "Engine/Services/Bootable.h"

namespace Norvex {

// Tells analytics which groups the live configuration has put the player into, whenever that changes:
//
//     "abGroups": {"bigger-chests": "test"}
class ABGroupAnalytics : public ConfigBootableObject {
public:
    static constexpr std::string_view AB_GROUPS_KEY = "abGroups";

    static void Describe(TypeDescription<ABGroupAnalytics> type);

protected:
    void OnConfigChange(const ConfigChangeEvent &event) override;
    // May be none.
    virtual void HandleConfigChange(const Dictionary &groups);
};

}
