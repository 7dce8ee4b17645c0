#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// Puts a player into cohorts, by the names of the experiments, during the first session. The cohorts are kept in the
// player's state.
class OfflineExperimentsConfig final : public Norvex::AbstractConfigRoot {
public:
    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<OfflineExperimentsConfig> type);
};

// Moves the players of cohort 2 into the cohort that this configuration names, in any session.
class OfflineExperimentsRemovalConfig final : public Norvex::AbstractConfigRoot {
public:
    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<OfflineExperimentsRemovalConfig> type);
};

}
