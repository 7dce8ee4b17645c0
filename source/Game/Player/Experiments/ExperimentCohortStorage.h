#pragma once

#include "Engine/State/StorageModule.h"
#include "Foundation/Signal.h"

#include <string>
#include <vector>

// Experiments that the device itself runs: a random draw puts each new player into a group for good. Players past the
// first level never join. Analytics are told of the group once in each run.
namespace Tarrowby {

// Draws the player's group: test, control (of the same size), or holdout for everybody else. The parent's dictionary
// keeps it as a number, a Cohort.
class ExperimentCohortStorage final : public Norvex::StorageModule, public Target {
public:
    // cohortProbability is the probability of each of the two groups.
    ExperimentCohortStorage(std::string stateKey, std::string trackingId, float cohortProbability,
                            StorageModule *parentModule)
        : StorageModule(std::nullopt, parentModule), userStateId(std::move(stateKey)),
          trackingId(std::move(trackingId)), cohortProbability(cohortProbability) {}

    void Attach() override;
    void Detach() override;

    // Whether the player is in the test group. The first call chooses a new player's group by a random draw.
    bool ExperimentActive();
    // Chooses a random group at each call, without storing it. Returns whether it is the test group. If not,
    // IsInControlGroup tells whether it is the control group.
    bool IsInExperimentGroup();
    bool IsInControlGroup = false;
    void SendTracking();

    static void Describe(TypeDescription<ExperimentCohortStorage> type);

private:
    enum Cohort : int32_t { Holdout, Control, Test };

    const std::string userStateId;
    const std::string trackingId;
    const float cohortProbability;
    bool hasSentTracking = false;
};

// A group for players whose random number, from 0 to 1, is at least cohortRangeStart and below cohortRangeEnd.
struct CohortDefinition {
    std::string groupId;
    float cohortRangeStart = 0;
    float cohortRangeEnd = 0;
};

// Several groups with names. The player gets into the first one whose range holds the draw. If there is none, he draws
// again the next time.
class ExperimentMultiCohortStorage final : public Norvex::StorageModule, public Target {
public:
    ExperimentMultiCohortStorage(const std::string &stateKey, std::string trackingId,
                                 std::vector<CohortDefinition> cohorts, StorageModule *parentModule)
        : StorageModule(stateKey, parentModule), userStateId(stateKey), trackingId(std::move(trackingId)),
          cohorts(std::move(cohorts)) {}

    void Attach() override;
    void Detach() override;

    bool IsGroupActive(const std::string &groupId);
    void SendTracking();

    static void Describe(TypeDescription<ExperimentMultiCohortStorage> type);

private:
    // Empty if no group is stored.
    std::string Group() const { return TryGetRelativeValue<std::string>(userStateId).value_or(""); }

    const std::string userStateId;
    const std::string trackingId;
    const std::vector<CohortDefinition> cohorts;
    bool hasSentTracking = false;
};

class AgeGateCohortStorage {};

}
