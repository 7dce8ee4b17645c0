#pragma once

#include "MatchGame/Simulator/TuningData.h"

#include "Foundation/Asset.h"
#include "Foundation/Signal.h"

namespace MatchGame {

namespace LevelDifficulty {
inline constexpr int32_t NORMAL = 0;
inline constexpr int32_t HARD = 1;
inline constexpr int32_t EXTREME = 2;
}

// One way to tune levels to their player.
class ILevelTuningAdapter {
public:
    virtual ~ILevelTuningAdapter() = default;
    // Returns null when there is nothing to tune in the level.
    virtual std::shared_ptr<TuningData> Apply(int32_t levelId) = 0;
    virtual bool Enabled() const = 0;
    virtual void SetEnabled(bool value) = 0;
};

class AbstractLevelTuningAdapter : public ILevelTuningAdapter {
public:
    bool Enabled() const override { return enabled; }
    void SetEnabled(bool value) override { enabled = value; }

protected:
    bool enabled = true;
};

class LevelTuningAdapterDefinition : public DataAsset {
public:
    virtual std::unique_ptr<ILevelTuningAdapter> CreateAdapter() const = 0;
    static void Describe(TypeDescription<LevelTuningAdapterDefinition> type);
};

// Boards use these records directly (BoardInit::tuningData), so each level gets new ones.
using TuningDataList = std::vector<std::shared_ptr<TuningData>>;

class ILevelTuningManager {
public:
    virtual ~ILevelTuningManager() = default;
    virtual const TuningDataList &CurrentTuningData() const = 0;
    virtual const TuningDataList &Apply(int32_t levelId) = 0;
    // Returns the adapter of exactly this class; null without one.
    virtual ILevelTuningAdapter *GetAdapter(const std::type_info &type) const = 0;
    // Returns the first adapter that is a T; null without one.
    template <typename T>
    T *GetAdapter() const {
        for (const std::unique_ptr<ILevelTuningAdapter> &adapter : Adapters()) {
            if (T *found = dynamic_cast<T *>(adapter.get()))
                return found;
        }
        return nullptr;
    }

protected:
    virtual const std::vector<std::unique_ptr<ILevelTuningAdapter>> &Adapters() const = 0;
};

// Asks every adapter, in order, for the tuning data of a level.
class LevelTuningManager : public ILevelTuningManager, public Target {
public:
    struct LevelTuningManagerData {
        std::vector<Ref<LevelTuningAdapterDefinition>> adapterDefinitions;
        static void Describe(TypeDescription<LevelTuningManagerData> type);
    };

    // Creates the adapters only when the app has been initialised, since they use its services. Until then, no level is
    // tuned.
    explicit LevelTuningManager(const LevelTuningManagerData &data);
    void InitializeAdapters();
    static void Describe(TypeDescription<LevelTuningManager> type);

    const TuningDataList &CurrentTuningData() const override { return tuningDataForLevel; }
    const TuningDataList &Apply(int32_t levelId) override;
    using ILevelTuningManager::GetAdapter;
    ILevelTuningAdapter *GetAdapter(const std::type_info &type) const override;

protected:
    const std::vector<std::unique_ptr<ILevelTuningAdapter>> &Adapters() const override { return adapters; }

private:
    LevelTuningManagerData data;
    std::vector<std::unique_ptr<ILevelTuningAdapter>> adapters;
    TuningDataList tuningDataForLevel;
};

// The dynamic difficulty controller of a board. CalculatePid does nothing yet: PID is always 0, so only tuning ranges
// that contain 0 can apply.
struct PIDHelper {
    double PID = 0;

    void InitPid(float alpha, float beta, int32_t initialMoves, double pidMax, double pidMin, double kp, double kd,
                 double ki) {
        PID = 0;
    }
    void CalculatePid(int32_t currentMove, float currentProgression, int32_t initialMoves, float targetCompletion) {}
};

// Reads a threshold from remote configuration. Missing keys keep their defaults.
void ReadThreshold(const Dictionary &source, CascadeThresholdData &threshold);
void ReadThreshold(const Dictionary &source, ColorWeightThresholdData &threshold);
void ReadThreshold(const Dictionary &source, HinderThresholdData &threshold);
void ReadThreshold(const Dictionary &source, BlockInjectionThresholdData &threshold);

// Returns the first range that contains the controller's output; null if there is none.
template <typename Threshold>
const Threshold *FindThreshold(const std::vector<Threshold> &thresholds, double pid) {
    const auto found = std::find_if(thresholds.begin(), thresholds.end(),
                                    [&](const Threshold &threshold) { return threshold.Contains(pid); });
    return found == thresholds.end() ? nullptr : &*found;
}

}
