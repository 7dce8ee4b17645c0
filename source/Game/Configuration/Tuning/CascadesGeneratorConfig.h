#pragma once

#include "Game/Configuration/Tuning/TuningRoot.h"

#include "MatchGame/Simulator/MechanicTuningData.h"

// For which players new pieces are recoloured so that they cascade, and at how many remaining moves and goals.
// MechanicTuningData.h explains the values.
namespace Tarrowby {

struct CascadesEntryBase : LevelRangeTuningEntry {
    bool newMechanicsRequired = false;
    bool newMechanicsDisallowed = false;
    // The key of the portal that has to be open for the entry, or PORTAL_CLOSED if none may be; empty if this doesn't
    // matter.
    std::string openPortalKey;
    // The player's failed attempts at the level, and his wins in a row. A maximum of 0 means no limit.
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
