#pragma once

#include "Engine/State/StorageModule.h"
#include "Foundation/Signal.h"

#include <string>
#include <vector>

// Experiments that the device itself runs: a new player is put into a group once, by a random draw, and stays in it.
// Players who are past the first level never join. Analytics are told of the group once in each run.
namespace Tarrowby {

// A test group and a control group of the same size; the rest are holdouts. The group is a number in the parent's
// dictionary.
class ExperimentCohortStorage final : public Norvex::StorageModule, public Target {
public:
    // The probability of each of the two groups.
    ExperimentCohortStorage(std::string stateKey, std::string trackingId, float cohortProbability,
                            StorageModule *parentModule)
        : StorageModule(std::nullopt, parentModule), userStateId(std::move(stateKey)),
          trackingId(std::move(trackingId)), cohortProbability(cohortProbability) {}

    void Attach() override;
    void Detach() override;

    // Whether the player is in the test group. The first question draws.
    bool ExperimentActive();
    // A new draw, which is not stored. One that is not for the test group may be for the control group.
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

// For draws from the start up to, but without, the end. All draws are from 0 to 1.
struct CohortDefinition {
    std::string groupId;
    float cohortRangeStart = 0;
    float cohortRangeEnd = 0;
};

// Several groups with names. The first whose range holds the draw gets the player; without one he draws again the next
// time.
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
    // Empty where none is stored.
    std::string Group() const { return TryGetRelativeValue<std::string>(userStateId).value_or(""); }

    const std::string userStateId;
    const std::string trackingId;
    const std::vector<CohortDefinition> cohorts;
    bool hasSentTracking = false;
};

class AgeGateCohortStorage {};

}
