#pragma once

#include "MatchGame/Mechanics/Difficulty/Cascades/AbstractCascadesGenerator.h"
#include "MatchGame/Simulator/MechanicTuningData.h"

namespace MatchGame {

// Plants cascades for a player who is behind. A curve says how much of the goals may be left at each stage of the
// level, and how many cascades to plant. Where this generator is enabled, CascadesGenerator is off.
class CascadesGeneratorV2 final : public AbstractCascadesGenerator {
public:
    static constexpr std::string_view NAME = "CascadesGeneratorV2";

    // The result of the last evaluation of the curve.
    struct ActivationCurveOutput {
        // How many cascades to plant in each move.
        int32_t cascadesCount = 0;
        int32_t movesRemaining = 0;
        // How many pieces may be recoloured in each refill.
        int32_t maxCascadingPieces = CascadePlanter::UNLIMITED;
        // The percentage of the goals that should be left at this point of the level, according to the tuning data's
        // activationCurve; -1 if the curve was not used.
        int32_t interpolatedGoalPct = 0;

        void Reset() { cascadesCount = 0, maxCascadingPieces = CascadePlanter::UNLIMITED; }
        std::string ToString() const;
    };

    explicit CascadesGeneratorV2(const Settings &settings)
        : AbstractCascadesGenerator(settings, &TuningCooldowns::boosterCascadesV2) {}

    const ActivationCurveOutput &Output() const { return curve.activationCurveOutput; }
    Spawns CascadedSpawns() const override;
    std::vector<Spawns> AllSpawns() const override;
    std::optional<int32_t> SpawnBlockCooldown() const override;

    void Initialize() override;
    // Always returns false, even if it has recoloured blocks: no rule has seen these blocks yet, so none has to run
    // again.
    bool Apply(Queue &queue) override;
    std::string TuningDetails() const override;
    void CopyState(const Mechanic &source) override;

private:
    using Point = Tuning::CascadesGeneratorV2Data;
    struct Curve {
        const CascadesGeneratorV2TuningData *tuningData = nullptr;
        ActivationCurveOutput activationCurveOutput;
        // Still to be planted. Cascades that don't fit into a move carry over.
        int32_t cascadesRemaining = 0;
        // The section of the curve that last asked for cascades, as the index of its end point. -1 if there is none, or
        // if it was past the last point.
        int32_t lastCascadedCurve = -1;
    };

    std::span<const Point> Points() const;
    void Arm();
    static void Demand(ActivationCurveOutput &output, int32_t cascades);
    void EvaluateActivationCurve(int32_t movesPct, int32_t goalsPct);
    void PlantCascades();

    Curve curve;
};

}
