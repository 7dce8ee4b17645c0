#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// The player's cohort in each experiment. It is stored in the player's state during the first session, and ignored
// later.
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
