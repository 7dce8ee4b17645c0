#pragma once

#include "MatchGame/Board/NameId.h"

#include <array>
#include <memory>
#include <optional>
#include <vector>

namespace MatchGame {

class BlockDefinition;
class BlockModel;
class BoardDepthId;
class ModifierDefinition;
class VariantDefinition;
struct Property;

// The board's rule table: an integer for each property and each kind of block, variant and modifier, where 0 means
// false. Rules look up properties through the board (see BoardModel::GetInt), instead of knowing kinds.
class Properties {
public:
    enum class Key : int32_t {
        None,
        Movable,
        MovableObjectMovers,
        Matchable,
        PassThrough,
        Breakable,
        BreakableBreaker,
        BreakableBooster,
        BreakableSingle,
        BreakableTap,
        BreakableTrigger,
        BreakableFromOtherDepth,
        VariantAny,
        VariantRandom,
        Direction,
        Shuffleable,
        UseMasking,
        BreakNeighbors,
        BreakOtherDepth,
        BreakCadence,
        BreakAtEveryGridPos,
        ProtectOnBreak,
        Immortal,
        Comboable,
        HasModifier,
        InterceptDepth,
        CollectGoalEachStack,
        SetSecondaryGoals,
        DisableCollectGoal,
        SpecialBlock,
        BreakableLavaCake,
        DiagonalPriority,
        UniqueVariants,
        SpawnScore,
        BreakScore,
        IsBlocked,
        IsBlockedButInteractable,
        BreakableSeeker,
        BreakableRainbow,
        BreakableHider,
        BreakableLiquid,
        Harvestable,
        DisableTargeting,
        Unused,
        MultiHitter,
        IdleAnimsDisabled,
        BreakableTappable,
        ProtectOnInstigator,
        InterceptEmpty,
        BreakCadenceInstigatorBreakProtect,
        BreakCadenceMatchBreakProtect,
        IsTileBlocked,
        BreakWithInstigatorVariant
    };
    static constexpr size_t KeyCount = 53;
    using Row = std::array<int32_t, KeyCount>;

    Properties() = default;
    explicit Properties(const std::vector<Property> &list);
    Properties(const Properties &) = delete;
    Properties &operator=(const Properties &) = delete;

    bool HasProperty(Key key) const { return isDefined[static_cast<size_t>(key)]; }
    int32_t DefaultOf(Key key) const { return defaults[static_cast<size_t>(key)]; }

    // Returns the property's value for the named block, variant or modifier, otherwise its default; 0 if the board
    // doesn't have the property.
    int32_t GetIntFromBlockName(NameId name, Key key) const { return RowOf(name)[static_cast<size_t>(key)]; }
    int32_t GetIntFromVariantName(NameId name, Key key) const { return Find(variants, name, key); }
    int32_t GetIntFromModifierName(NameId name, Key key) const { return Find(modifiers, name, key); }
    bool GetBoolFromBlockName(NameId name, Key key) const { return GetIntFromBlockName(name, key) != 0; }
    bool GetBoolFromVariantName(NameId name, Key key) const { return GetIntFromVariantName(name, key) != 0; }
    bool GetBoolFromModifierName(NameId name, Key key) const { return GetIntFromModifierName(name, key) != 0; }

    // Sets a property of a kind of block for this level. Blocks keep the values that they have cached until they are
    // cached again.
    void AddProperty(NameId block, Key key, int32_t value);

    // Looks up all values of a block: a live modifier's come first, then a live variant's, then those of its kind.
    void CacheProperties(BlockModel &block) const;

private:
    struct Given {
        NameId name;
        Key key;
        int32_t value;
    };

    const Row &RowOf(NameId block) const {
        const size_t number = block.Number();
        return number < rowByName.size() && rowByName[number] ? *rowByName[number] : defaults;
    }
    Row &NewRowFor(NameId block);
    int32_t Find(const std::vector<Given> &given, NameId name, Key key) const;

    std::array<bool, KeyCount> isDefined{};
    Row defaults{};
    // Rows never change once a block may refer to them, and none is freed while the board lives.
    std::vector<std::unique_ptr<Row>> rows;
    std::vector<const Row *> rowByName;
    std::vector<Given> variants;
    std::vector<Given> modifiers;
};

struct BlockPropertyValue {
    Ref<BlockDefinition> block;
    int32_t value = 0;
    static void Describe(TypeDescription<BlockPropertyValue> type);
};
struct VariantPropertyValue {
    Ref<VariantDefinition> variant;
    int32_t value = 0;
    static void Describe(TypeDescription<VariantPropertyValue> type);
};
struct ModifierPropertyValue {
    Ref<ModifierDefinition> modifier;
    int32_t value = 0;
    static void Describe(TypeDescription<ModifierPropertyValue> type);
};
// A condition for blocks, such as "Movable is 1".
struct PropertyKeyValue {
    Properties::Key key = Properties::Key::None;
    int32_t value = 0;
    static void Describe(TypeDescription<PropertyKeyValue> type);
};

// One property as designers write it.
struct Property {
    std::string name;
    std::string description;
    Properties::Key key = Properties::Key::None;
    int32_t defaultValue = 0;
    std::vector<BlockPropertyValue> blocks;
    std::vector<VariantPropertyValue> variants;
    std::vector<ModifierPropertyValue> modifiers;
    static void Describe(TypeDescription<Property> type);

    // Sorts the lists by the names of their assets, which keeps them readable.
    void Sort();
};

class PropertiesDefinition : public DataAsset {
public:
    std::vector<Property> properties;

    std::shared_ptr<Properties> CreateProperties() const { return std::make_shared<Properties>(properties); }
    static void Describe(TypeDescription<PropertiesDefinition> type);
};

// Integers that apply to a board as a whole.
class Variables {
public:
    enum class Key : int32_t { AllowSwapWithNoBlock, RandomColorWeightThreshold };

    // A variable that the board doesn't have throws a MissingKeyError.
    int32_t GetInt(Key key) const;
    bool GetBool(Key key) const { return GetInt(key) != 0; }
    std::optional<int32_t> TryGetInt(Key key) const { return values[static_cast<size_t>(key)]; }
    void SetInt(Key key, int32_t value) { values[static_cast<size_t>(key)] = value; }

private:
    std::array<std::optional<int32_t>, 2> values;
};

struct Variable {
    std::string name;
    std::string description;
    Variables::Key key = Variables::Key::AllowSwapWithNoBlock;
    int32_t value = 0;
    static void Describe(TypeDescription<Variable> type);
};

class VariablesDefinition : public DataAsset {
public:
    std::vector<Variable> variables;

    Variables CreateVariables() const;
    static void Describe(TypeDescription<VariablesDefinition> type);
};

}
