#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// Maps experiments to the player's cohorts. During the first session, these are stored in the player's state.
class OfflineExperimentsConfig final : public Norvex::AbstractConfigRoot {
public:
    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<OfflineExperimentsConfig> type);
};

// Moves players out of cohort 2 of an experiment, into the cohort given here. Unlike OfflineExperimentsConfig, it does
// so in any session.
class OfflineExperimentsRemovalConfig final : public Norvex::AbstractConfigRoot {
public:
    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<OfflineExperimentsRemovalConfig> type);
};

}
