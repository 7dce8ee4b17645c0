#pragma once

#include "MatchGame/Mechanics/Difficulty/Cascades/AbstractCascadesGenerator.h"
#include "MatchGame/Simulator/MechanicTuningData.h"

namespace MatchGame {

// Gives the player cascades when the thresholds of an ActivationPoint are met, once in a level for each point. If its
// maxCascadingPieces is negative, such as -4, the point instead prevents matches of 4 or more pieces.
class CascadesGenerator final : public AbstractCascadesGenerator, public Mechanic::ITuningEnabledObserver {
public:
    struct Settings : CascadesGeneratorSettingsBase {
        // Replaces matchShapes when an activation point with indirectMatch creates a cascade.
        Ref<MatchShapesDefinition> indirectMatchShapes;
        Ref<ShapeSetSelector> indirectShapeSetSelector;
        static void Describe(TypeDescription<Settings> type);
    };
    // What is left to do for an activation point that was triggered in this level.
    struct ActivationPointApplyData {
        int32_t cascadesRemaining = 0;
        int32_t movesRemaining = 0;
        const ActivationPoint *activationPointData = nullptr;

        void Reset() { cascadesRemaining = 0; }
        std::string ToString() const;
    };

    explicit CascadesGenerator(const Settings &settings)
        : AbstractCascadesGenerator(settings, &TuningCooldowns::boosterCascades), settings(settings) {}

    const MatchShapesDefinition *IndirectMatchShapes() const { return points.indirectShapes; }
    Spawns CascadedSpawns() const override;
    std::vector<Spawns> AllSpawns() const override;
    std::optional<int32_t> SpawnBlockCooldown() const override;

    void Initialize() override;
    void Finalize(Queue &queue) override;
    // Always returns false, even if it has recoloured blocks: no rule has seen these blocks yet, so none has to run
    // again.
    bool Apply(Queue &queue) override;
    std::string TuningDetails() const override;
    void CopyState(const Mechanic &source) override;
    // Disables this generator when CascadesGeneratorV2 is in use.
    void OnTuningEnabled(const std::vector<std::string> &tuningEnabledSet) override;

private:
    struct Points {
        CascadesGeneratorTuningData *tuningData = nullptr;
        const MatchShapesDefinition *indirectShapes = nullptr;
        // Null until the first evaluation.
        const std::vector<ActivationPoint> *selectedActivationPointList = nullptr;
        std::vector<const ActivationPoint *> activatedData;
        std::vector<ActivationPointApplyData> activationPointApplyDataList;
    };

    int32_t GoalsLeft() const;
    void StartMove();
    void EvaluateActivationPoints();
    void Activate(const ActivationPoint &point, int32_t cascades);
    // Returns the first point whose cascadesRemaining is above 0; null if there is none.
    ActivationPointApplyData *Pending();
    // Plant makes blocks of the group match, Spoil keeps them from matching. Both return false if that is no longer
    // possible in the group.
    bool Plant(CascadePlanter::Group &group, ActivationPointApplyData &pending);
    bool Spoil(CascadePlanter::Group &group);

    const Settings &settings;
    Points points;
};

}
