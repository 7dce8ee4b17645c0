#pragma once

#include "Game/Configuration/Tuning/TuningRoot.h"

#include "MatchGame/Simulator/MechanicTuningData.h"

// Which players get generated cascades: by activation points, or by a curve. MechanicTuningData.h explains the values.
namespace Tarrowby {

struct CascadesEntryBase : LevelRangeTuningEntry {
    bool newMechanicsRequired = false;
    bool newMechanicsDisallowed = false;
    // The state of the portal for which the entry is meant; empty for every state.
    std::string openPortalKey;
    // Failed attempts at the level, and wins in a row. A maximum of 0 is none.
    int32_t minAttempts = 0;
    int32_t maxAttempts = 0;
    int32_t minConsecutiveWins = 0;
    int32_t maxConsecutiveWins = 0;

    int32_t spawnBlockCooldown = 0;
    int32_t igbCooldown = 0;
    std::vector<int32_t> desperateBuyCascades;

protected:
    void ReadAudience(const Norvex::ConfigReader &reader, Norvex::As textForm);
};

struct ActivationPointFromObject : MatchGame::ActivationPoint {
    void FromObject(const Value &value);
};
struct ConditionalActivationPointListFromObject : MatchGame::ConditionalActivationPointList {
    void FromObject(const Value &value);
};

struct CascadesGeneratorEntry : CascadesEntryBase {
    std::vector<ActivationPointFromObject> activationPointList;
    std::vector<ConditionalActivationPointListFromObject> conditionalActivationPointLists;
    // Days without a purchase after which a payer has lapsed.
    int32_t lapsedPayerDays = 0;
    bool postDBenabled = false;
    bool blockerHitCount = false;

    void FromObject(const Value &value);
};

class CascadesGeneratorConfig final : public TuningRoot<CascadesGeneratorEntry> {
public:
    static void Describe(TypeDescription<CascadesGeneratorConfig> type);
};

struct CascadesGeneratorV2Data : MatchGame::Tuning::CascadesGeneratorV2Data {
    void FromObject(const Value &value);
};

struct CascadesGeneratorV2Curve {
    bool capCascadingPieces = false;
    bool limitCascades = false;
    std::vector<CascadesGeneratorV2Data> activationCurve;

    void FromObject(const Value &value);
};

struct CascadesGeneratorV2Entry : CascadesEntryBase {
    // The curves, by the level's difficulty.
    std::vector<CascadesGeneratorV2Curve> data;

    void FromObject(const Value &value);
};

class CascadesGeneratorV2Config final : public TuningRoot<CascadesGeneratorV2Entry> {
public:
    static void Describe(TypeDescription<CascadesGeneratorV2Config> type);
};

}
