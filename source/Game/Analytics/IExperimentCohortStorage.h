#pragma once

namespace Tarrowby {

class IExperimentCohortStorage {
public:
    virtual ~IExperimentCohortStorage() = default;
    // The player is in an experiment.
    virtual bool ExperimentActive() const = 0;
};

}
