/*
 * Copies sections of the configuration into typed fields for the match engine. Each section wraps
 * its value in a ConfigReader and chains the reads, one for each key. GameplayConfig hands its
 * nested dictionary of shapes to a separate object, which it holds by shared pointer.
 */
#include "Engine/Services/Configuration/MatchConfig.h"

namespace Norvex {

void BlockConfig::FromObject(const Value &value) {
    // If the reader tests false, nothing is read and the fields keep their values, which in a new
    // object are the defaults from the header.
    if (const ConfigReader section{value})
        section.Read("modifierVariantOptionIndex", modifierVariantOptionIndex)
            .ReadAnew("nameVariantListOptionIndex", nameVariantListOptionIndex)
            .Read("altBreakViewEnable", altBreakViewEnable)
            .Read("enableBreakerSpawnAnimation", enableBreakerSpawnAnimation)
            .Read("breakerSpawnAnimationIndex", breakerSpawnAnimationIndex)
            .ReadSpeed("breakBlockAnimSpeed", breakBlockAnimSpeed)
            .ReadSpeed("bounceBlockAnimSpeed", bounceBlockAnimSpeed)
            .Read("breakParticleCustomSetup", breakParticleCustomSetup)
            .Read("fruitRollCornerTailUpdateDir", fruitRollCornerTailUpdateDir);
}

void DooberConfig::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("disableDoobersForPet", disableDoobersForPet)
        .Read("disableDoobersForGoals", disableDoobersForGoals)
        .Read("legacyPetDooberEnable", legacyPetDooberEnable)
        .Read("legacyGoalDooberEnable", legacyGoalDooberEnable);
}

void EffectConfig::FromObject(const Value &value) {
    const ConfigReader section(value);
    section.Read("rainbowComboBreakInParallel", rainbowComboBreakInParallel)
        .Read("defaultBrokenEffectDelay", defaultBrokenEffectDelay);
    // These reads are chained on the nested section, where the keys lack the prefix of the fields:
    // lineBreakerDelay fills rainbowComboLineBreakerDelay.
    section.Section("rainbowMatch")
        .Read("lineBreakerDelay", rainbowComboLineBreakerDelay)
        .Read("xBreakerDelay", rainbowComboXBreakerDelay)
        .Read("bombBreakerDelay", rainbowComboBombBreakerDelay)
        .Read("beeBreakerDelay", rainbowComboBeeBreakerDelay);
    // The order must match EffectorSpeedType, because the position decides the slot: line, at 0,
    // fills effectorSpeeds[1] from the key lineBreakerEffectorSpeed, and seeker, at 9, fills
    // effectorSpeeds[10], the last of the 11. Another name here needs a larger array.
    constexpr std::string_view breakers[] = {"line",  "bomb",     "x",     "rainbow", "cross",
                                             "eight", "bigCross", "xBomb", "bigBomb", "seeker"};
    const ConfigReader speeds = section.Section("effectorSpeed");
    for (size_t i = 0; i < std::size(breakers); ++i)
        speeds.ReadSpeed(std::string(breakers[i]) + "BreakerEffectorSpeed", effectorSpeeds[i + 1]);
    section.Read("enableSwapTrailAnimation", enableSwapTrailAnimation)
        .Read("comboEffectorOptionIndex", comboEffectorOptionIndex)
        .Read("enableDisplayCaseSpawnEffect", enableDisplayCaseSpawnEffect)
        .Read("breakEffectAnimOptionIndex", breakEffectAnimOptionIndex)
        .Read("seekerTargetEffectOption", seekerTargetEffectOption);
}

void GameplayConfig::FromObject(const Value &value) {
    const ConfigReader section(value);
    // Returning here also leaves customShapeForShapeEffector as it was, which is null in a new
    // object.
    if (!section)
        return;
    section.Read("tBombEnable", tBombEnable)
        .Read("enableRainbowLineMorphAltBlock", enableRainbowLineMorphAltBlock)
        .Read("enableRainbowXMorphAltBlock", enableRainbowXMorphAltBlock)
        .Read("enableRainbowBombMorphAltBlock", enableRainbowBombMorphAltBlock)
        .Read("enableRainbowSeekerMorphAltBlock", enableRainbowSeekerMorphAltBlock)
        .Read("populateDropDelay", populateDropDelay)
        .Read("cascadeMatchBreakDelay", cascadeMatchBreakDelay)
        .Read("userMatchBreakDelay", userMatchBreakDelay)
        .Read("matchSpawnEffectDefinitionIndex", matchSpawnEffectDefinitionIndex)
        .Read("skipShapeEffectorDirectionStep0", skipShapeEffectorDirectionStep0)
        .Read("populateV2", populateV2)
        .Read("enableDynamicGoalUpdate", enableDynamicGoalUpdate)
        .Read("enableDisplayCaseHitBounce", enableDisplayCaseHitBounce)
        .Read("enableFruitRollParallelEffect", enableFruitRollParallelEffect)
        .ReadSpeed("dropGravityMultiplier", dropGravityMultiplier)
        .ReadSpeed("dropTerminalMultiplier", dropTerminalMultiplier)
        .ReadSpeed("matchCombineTweenSpeedMultiplier", matchCombineTweenSpeedMultiplier)
        .Read("enableInnerMatchListCommandBatch", enableInnerMatchListCommandBatch)
        .Read("enableTileBasePopulate", enableTileBasePopulate);
    // Made even if the key is missing, so that from here on the pointer isn't null and the map is
    // just empty. Because the old object isn't refilled, its other owners keep their shapes.
    customShapeForShapeEffector = std::make_shared<CustomShapeForShapeEffector>();
    if (const Value *shapes = section.Find("customShapeForShapeEffector"))
        customShapeForShapeEffector->FromObject(*shapes);
    section.ReadAnew("triggerBlockerNameEffectorOption", triggerBlockerNameEffectorOption)
        .Read("enableCollectibleSpecialAnim", enableCollectibleSpecialAnim);
}

void GameplayConfig::CustomShapeForShapeEffector::FromObject(const Value &value) {
    if (!value.IsDictionary())
        return;
    for (const auto &[name, shape] : value.AsDictionary()) {
        // A malformed shape is skipped without losing the others.
        if (!shape.IsDictionary())
            continue;
        // Resets an existing entry first, so that no distance remains from an earlier shape of
        // that name. With {"wide": {"xDistance": 3, "yDistance": 1}}, the entry "wide" gets x 3
        // and y 1.
        Vector2Int &distances = customShapes[std::string(name)] = {};
        ConfigReader(shape).Read("xDistance", distances.x).Read("yDistance", distances.y);
    }
}

}
