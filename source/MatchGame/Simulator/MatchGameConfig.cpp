/*
 * Reads two sections of the live configuration and copies them into the BoardConfiguration that
 * the rules use. FromObject takes in the raw value, skipping entries it can't use, and ApplyTo
 * passes the result on. MatchGameConfig takes its values over at once, while NewGameplayConfig
 * holds them back as long as a level is loaded, until Apply is called with a null value.
 */
#include "MatchGame/Simulator/MatchGameConfig.h"

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"

namespace MatchGame {

namespace {

// Inclusive: a maximum of 100 is accepted, 101 is ignored.
constexpr int32_t MaxAllowedMoveCount = 100;

// Skips entries that can't be converted.
template <typename Result>
std::map<std::string, Result> ReadMap(const Dictionary &dictionary) {
    std::map<std::string, Result> map;
    for (const auto &[key, value] : dictionary) {
        // Null is ruled out before the conversion, so such an entry is left out whatever
        // TryConvert would make of it.
        if (const std::optional<Result> converted = value.IsNull() ? std::nullopt : TryConvert<Result>(value))
            map.emplace(key, *converted);
    }
    return map;
}

std::map<NameId, bool> ByName(const std::map<std::string, bool> &overrides) {
    std::map<NameId, bool> result;
    for (const auto &[name, enabled] : overrides)
        result.emplace(NameId(name), enabled);
    return result;
}

}

// A value that isn't a dictionary changes nothing. Otherwise the move counts and the colour
// setting start again from their defaults, but a map of overrides that is missing from the content
// keeps its earlier entries.
void MatchGameConfig::FromObject(const Value &value) {
    if (!value.IsDictionary())
        return;
    const Dictionary content = value.AsDictionary();
    minMoveCount = DEFAULT_MIN_MOVECOUNT;
    maxMoveCount = DEFAULT_MAX_MOVECOUNT;
    // The defaults must be set before this, because ReadMoveCountRange overwrites only the limits
    // that it accepts.
    if (const Dictionary range = DictionaryAt(content, "moveCountRange"))
        ReadMoveCountRange(range);
    useRuntimeColorSystem = Lenient<bool>(content, "useRuntimeColorSystem").value_or(false);

    if (const Dictionary overrides = DictionaryAt(content, "propertyOverrides")) {
        // New overrides replace the old ones as a whole; they aren't merged.
        propertyOverrides.clear();
        for (const auto &[name, blocks] : overrides) {
            const std::optional<Properties::Key> key = ParseEnum<Properties::Key>(name);
            // Names that aren't a property key are skipped, and the others still count.
            if (key && blocks.IsDictionary())
                propertyOverrides[*key] = ReadMap<int32_t>(blocks.AsDictionary());
        }
    }
    if (const Dictionary overrides = DictionaryAt(content, "mechanicEnableOverrides"))
        mechanicEnableOverrides = ReadMap<bool>(overrides);
    if (const Dictionary overrides = DictionaryAt(content, "objectBlockerOverrides"))
        objectBlockerOverrides = ReadMap<bool>(overrides);
}

// Each limit is checked alone, then both together. With min 5 and max 200, min becomes 5 and max
// keeps its default, as 200 is above the limit.
void MatchGameConfig::ReadMoveCountRange(const Dictionary &range) {
    auto read = [&](std::string_view key) { return Lenient<int32_t>(range, key); };
    const std::optional<int32_t> min = read("min");
    const std::optional<int32_t> max = read("max");
    if (min && *min >= 1)
        minMoveCount = *min;
    if (max && *max <= MaxAllowedMoveCount)
        maxMoveCount = *max;
    // Equal limits are rejected too. With min 30 and max 20 both pass their own checks, but then
    // both return to their defaults, so a mixed pair is never kept. This also catches a min that
    // isn't below the default max.
    if (minMoveCount >= maxMoveCount) {
        minMoveCount = DEFAULT_MIN_MOVECOUNT;
        maxMoveCount = DEFAULT_MAX_MOVECOUNT;
    }
}

void MatchGameConfig::ApplyTo(BoardConfiguration &configuration) const {
    configuration.minMoveCount = minMoveCount;
    configuration.maxMoveCount = maxMoveCount;
    configuration.useRuntimeColorSystem = useRuntimeColorSystem;
    configuration.propertyOverrides = propertyOverrides;
    // The names become NameIds only here; the config itself keeps them as strings.
    configuration.mechanicEnableOverrides = ByName(mechanicEnableOverrides);
    configuration.objectBlockerOverrides = ByName(objectBlockerOverrides);
}

void NewGameplayConfig::FromObject(const Value &value) {
    FromObject(value, BoardServices::Current().CurrentLevel() != nullptr);
}

void NewGameplayConfig::FromObject(const Value &value, bool isLevelLoaded) {
    // Only the latest value waits. Without a level the waiting value is dropped, so an outdated
    // one can't be applied over the newer settings later.
    cachedFromObj = isLevelLoaded ? value : Value();
    if (!isLevelLoaded)
        Apply(value);
}

// Returns whether there was a dictionary to apply. A null value stands for the one that FromObject
// held back.
bool NewGameplayConfig::Apply(Value value) {
    if (value.IsNull())
        value.Swap(cachedFromObj);
    if (!value.IsDictionary())
        return false;
    const std::pair<std::string_view, bool *> fields[] = {
        {"enabled", &enabled},
        {"useForceEnableSeekerCombine", &useForceEnableSeekerCombine},
        {"forceEnableSeekerCombine", &forceEnableSeekerCombine},
        {"useForceEnableEnhanceRainbows", &useForceEnableEnhanceRainbows},
        {"forceEnableEnhanceRainbows", &forceEnableEnhanceRainbows},
        {"useForceEnableTappableBreakers", &useForceEnableTappableBreakers},
        {"forceEnableTappableBreakers", &forceEnableTappableBreakers},
        {"unprotectOnBreakerBreak", &unprotectOnBreakerBreak},
    };
    const Dictionary content = value.AsDictionary();
    for (const auto &[key, field] : fields)
        *field = Lenient<bool>(content, key).value_or(*field);
    return true;
}

void NewGameplayConfig::ApplyTo(BoardConfiguration &configuration) const {
    configuration.enableNewGameplay = enabled;
    configuration.unprotectOnBreakerBreak = unprotectOnBreakerBreak;
    // Removes entries of an earlier call, or a modifier that is no longer forced would stay so.
    configuration.forcedModifiers.clear();
    // An entry is made even to force a modifier off. With the "use" flag set and the other one
    // false, the entry is false; without the "use" flag there is no entry, and nothing is forced.
    if (useForceEnableSeekerCombine)
        configuration.forcedModifiers[GameplayModifierType::SeekerCombiner] = forceEnableSeekerCombine;
    if (useForceEnableEnhanceRainbows)
        configuration.forcedModifiers[GameplayModifierType::RainbowEnhancer] = forceEnableEnhanceRainbows;
    if (useForceEnableTappableBreakers)
        configuration.forcedModifiers[GameplayModifierType::TappableBreakers] = forceEnableTappableBreakers;
}

void MatchGameConfig::Describe(TypeDescription<MatchGameConfig> type) {
    type.Mark(Norvex::ConfigRootAttribute{"matchGame"});
}
void NewGameplayConfig::Describe(TypeDescription<NewGameplayConfig> type) {
    type.Mark(Norvex::ConfigRootAttribute{"newGameplay"});
}
DESCRIBED_TYPE(MatchGameConfig, "MatchGame.MatchGameConfig")
DESCRIBED_TYPE(MatchGameConfigHandler, "MatchGame.MatchGameConfigHandler")
DESCRIBED_TYPE(NewGameplayConfig, "MatchGame.NewGameplayConfig")
DESCRIBED_TYPE(NewGameplayConfigHandler, "MatchGame.NewGameplayConfigHandler")

}
