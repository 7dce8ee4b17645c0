#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"
#include "Foundation/Geometry.h"

#include <array>
#include <memory>

// Sections of the live configuration that tune the match-three engine. A configuration class of the game holds them,
// and implements the provider interfaces. Each change creates new sections; the old ones keep their values.
namespace Norvex {

class BlockConfig : public IFromObject {
public:
    int32_t modifierVariantOptionIndex = -1;
    std::map<std::string, int32_t> nameVariantListOptionIndex;
    bool altBreakViewEnable = false;
    bool enableBreakerSpawnAnimation = false;
    int32_t breakerSpawnAnimationIndex = 0;
    float breakBlockAnimSpeed = 1;
    float bounceBlockAnimSpeed = 1;
    bool breakParticleCustomSetup = false;
    bool fruitRollCornerTailUpdateDir = true;

    void FromObject(const Value &value) override;
};

// Settings for doobers, the reward pieces that fly off the board.
class DooberConfig : public IFromObject {
public:
    bool disableDoobersForPet = false;
    bool disableDoobersForGoals = false;
    bool legacyPetDooberEnable = false;
    bool legacyGoalDooberEnable = false;

    void FromObject(const Value &value) override;
};

class EffectConfig : public IFromObject {
public:
    bool rainbowComboBreakInParallel = false;
    uint32_t defaultBrokenEffectDelay = 0;
    uint32_t rainbowComboLineBreakerDelay = 0;
    uint32_t rainbowComboXBreakerDelay = 0;
    uint32_t rainbowComboBombBreakerDelay = 0;
    uint32_t rainbowComboBeeBreakerDelay = 0;
    bool enableSwapTrailAnimation = false;
    uint32_t comboEffectorOptionIndex = 0;
    bool enableDisplayCaseSpawnEffect = false;
    int32_t breakEffectAnimOptionIndex = 0;
    // Speed factors, with an EffectorSpeedFloatGetter::EffectorSpeedType as the index. The first one is for effects
    // without a type, and stays 1.
    std::array<float, 11> effectorSpeeds{1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1};
    int32_t seekerTargetEffectOption = 0;

    void FromObject(const Value &value) override;
};

class GameplayConfig : public IFromObject {
public:
    class CustomShapeForShapeEffector : public IFromObject {
    public:
        // How many cells each custom shape reaches from its centre, by the name of the shape.
        std::map<std::string, Vector2Int> customShapes;

        void FromObject(const Value &value) override;
    };

    bool tBombEnable = false;
    bool enableRainbowLineMorphAltBlock = false;
    bool enableRainbowXMorphAltBlock = false;
    bool enableRainbowBombMorphAltBlock = false;
    bool enableRainbowSeekerMorphAltBlock = false;
    uint32_t populateDropDelay = 0;
    uint32_t cascadeMatchBreakDelay = 0;
    uint32_t userMatchBreakDelay = 0;
    int32_t matchSpawnEffectDefinitionIndex = 0;
    bool skipShapeEffectorDirectionStep0 = false;
    bool populateV2 = false;
    bool enableDynamicGoalUpdate = false;
    bool enableDisplayCaseHitBounce = false;
    bool enableFruitRollParallelEffect = false;
    float dropGravityMultiplier = 1;
    float dropTerminalMultiplier = 1;
    float matchCombineTweenSpeedMultiplier = 1;
    bool enableInnerMatchListCommandBatch = false;
    bool enableTileBasePopulate = false;
    // Null until the section is read.
    std::shared_ptr<CustomShapeForShapeEffector> customShapeForShapeEffector;
    std::map<std::string, int32_t> triggerBlockerNameEffectorOption;
    bool enableCollectibleSpecialAnim = false;

    void FromObject(const Value &value) override;
};

// Each of the following providers returns null until its section has been in the configuration.
class IBlockConfigProvider {
public:
    virtual ~IBlockConfigProvider() = default;
    virtual std::shared_ptr<const BlockConfig> GetBlockConfig() const = 0;
};
class IDooberConfigProvider {
public:
    virtual ~IDooberConfigProvider() = default;
    virtual std::shared_ptr<const DooberConfig> GetDooberConfig() const = 0;
};
class IEffectConfigProvider {
public:
    virtual ~IEffectConfigProvider() = default;
    virtual std::shared_ptr<const EffectConfig> GetEffectConfig() const = 0;
};
class IGameplayConfigProvider {
public:
    virtual ~IGameplayConfigProvider() = default;
    virtual std::shared_ptr<const GameplayConfig> GetGameplayConfig() const = 0;
};

}
