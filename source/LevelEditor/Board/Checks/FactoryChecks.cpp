/*
 * Checks the settings of block factories and of some level configurations, and reads the colour of
 * a block. Problems go to AssertValidator, which returns true when its condition fails. The checks
 * mostly carry on after a failure, so one pass can report several problems. Random and spawner
 * factories share the check of weighted tables, which also holds the stricter rules for colour
 * tables.
 */
#include "LevelEditor/Board/Checks/PexlarProjectHelpers_LevelEditing.h"

#include "Foundation/Text.h"
#include "LevelEditor/Board/Checks/BoardContents.h"

namespace LevelEditor {

using namespace MatchGame;
using Editing = PexlarProjectHelpers_LevelEditing;

// A parent "Level5" and an asset "Drops" give "Level5:Drops". Without a parent the asset's name
// stands alone.
static std::string QualifiedName(const DataAsset &asset, const std::string &parentAssetName) {
    return parentAssetName.empty() ? asset.Name() : parentAssetName + ":" + asset.Name();
}

// Returns the colours whose weight is at least 1, but only for a colour table. For other factories
// the set stays empty. With checkZeroCount off, an empty block list is accepted.
Editing::VariantSet Editing::ValidateRandomBMFPrototype(const RandomBlockModelFactory::Settings &factory,
                                                        const std::string &qualifiedAssetName, bool checkZeroCount) {
    const std::string tag = "(RandomBMF: " + qualifiedAssetName + ")";
    AssertValidator(!checkZeroCount || !factory.blocks.empty(), tag + " Empty block list");

    // The qualified name is searched, so the parent's name can also mark a table as a colour
    // table.
    const bool isColorTable = Contains(qualifiedAssetName, DEFAULT_COLOR_TABLE);
    constexpr int32_t allColors = 6;
    const int32_t fewestColors = HouseRules::Current().boards.fewestColors;
    VariantSet colors, weighted;
    // With fewestColors at 6, entry i must have colour i. With 4, the colours only have to rise:
    // 0, 2, 3, 5 passes, while 0, 3, 2, 5 fails at the 2. Starting from -1 lets colour 0 come
    // first.
    bool isInOrder = true;
    int32_t previous = -1;
    for (int32_t i = 0; i < std::ssize(factory.blocks); ++i) {
        const RandomBlockModelFactory::BlockWeight &entry = factory.blocks[size_t(i)];
        if (AssertValidator(bool(entry.block.blockDefinition), tag + " NULL block definition"))
            continue;
        // Entries after the sixth, and those of ordinary tables, are checked for a missing
        // definition only.
        if (!isColorTable || i >= allColors)
            continue;
        AssertValidator(entry.block.enabled, Format("(RandomBMF: {0}) block {1} isn't enabled", qualifiedAssetName, i));
        if (AssertValidator(entry.block.blockDefinition->Name() == BLOCK_TYPE_NAME(), tag + " non-block type"))
            continue;
        // A block without variants counts as colour 0. One whose first variant isn't a definite
        // colour gets ANY_VARIANT_IDX instead.
        const int32_t color = entry.block.variants.empty() ? 0 : ColorOf(entry.block).value_or(ANY_VARIANT_IDX);
        // If a table may have fewer than all colours, some can be missing, but the rest must still be in order.
        isInOrder &= fewestColors >= allColors ? color == i : color > previous && color < allColors;
        previous = color;
        colors.insert(color);
        // A colour of weight 0 is present in the table, but is left out of the returned set.
        if (entry.weight >= 1)
            weighted.insert(color);
    }
    if (isColorTable) {
        // The set holds each colour once, so six entries with one colour repeated give 5, which is
        // too few if 6 are required.
        AssertValidator(
            std::ssize(colors) >= fewestColors,
            Format("(RandomBMF: {0}) ensure all {1} colors are set and enabled", qualifiedAssetName, fewestColors));
        AssertValidator(isInOrder, tag + " block color not in standard order");
    }
    return weighted;
}

// Equal limits are accepted. The interval is checked even if the block definition is missing, as
// it doesn't depend on it.
void Editing::ValidateIntervalBMFPrototype(const IntervalBlockModelFactory::Settings &factory,
                                           const std::string &qualifiedAssetName, bool checkZeroCount) {
    const std::string tag = "(IntervalBMF: " + qualifiedAssetName + ")";
    AssertValidator(!checkZeroCount || !factory.blocks.empty(), tag + " Empty block list");
    for (const IntervalBlockModelFactory::BlockInterval &entry : factory.blocks) {
        AssertValidator(bool(entry.block.blockDefinition), tag + " NULL block definition");
        AssertValidator(entry.intervalMax >= entry.intervalMin, tag + " min interval is greater than max");
    }
}

void Editing::ValidateRandomBMF(const DefinitionOf<RandomBlockModelFactory> &factory,
                                const std::string &parentAssetName) {
    ValidateRandomBMFPrototype(factory.prototype, QualifiedName(factory, parentAssetName), true);
}

void Editing::ValidateIntervalBMF(const DefinitionOf<IntervalBlockModelFactory> &factory,
                                  const std::string &parentAssetName) {
    ValidateIntervalBMFPrototype(factory.prototype, QualifiedName(factory, parentAssetName), true);
}

// Unlike a random factory, a spawner may have an empty block list, so checkZeroCount is off. It
// must name a fallback factory, though.
void Editing::ValidateSpawnerBMF(const DefinitionOf<SpawnerBlockModelFactory> &factory,
                                 const std::string &parentAssetName) {
    const std::string name = QualifiedName(factory, parentAssetName);
    ValidateRandomBMFPrototype(factory.prototype, name, false);
    AssertValidator(bool(factory.prototype.fallbackFactoryDefinition),
                    "(SpawnerBMF: " + name + ") NULL fallbackFactoryDefinition");
    AssertValidator(!TakesFrom(factory, factory), "(SpawnerBMF: " + name + ") takes its blocks from itself");
}

void Editing::ValidateBMFList(const DefinitionOf<BlockModelFactoryList> &factory, const std::string &parentAssetName) {
    const std::string tag = "(BMFList: " + QualifiedName(factory, parentAssetName) + ")";
    AssertValidator(!factory.prototype.factories.empty(), tag + " Empty factories list");
    AssertValidator(!TakesFrom(factory, factory), tag + " takes its blocks from itself");
}

// Each entry without a definition gives its own message, apart from the one for an empty list.
void Editing::ValidateSequenceBMF(const DefinitionOf<SequenceBlockModelFactory> &factory,
                                  const std::string &parentAssetName) {
    const std::string tag = "(SequenceBMF: " + QualifiedName(factory, parentAssetName) + ")";
    AssertValidator(!factory.prototype.blocks.empty(), tag + " Empty blocks list");
    for (const BlockData &block : factory.prototype.blocks)
        AssertValidator(bool(block.blockDefinition), tag + " NULL block definition");
}

void Editing::ValidateObjectiveBMF(const DefinitionOf<ObjectiveBlockModelFactory> &factory,
                                   const std::string &parentAssetName) {
    AssertValidator(bool(factory.prototype.objectiveBlock.blockDefinition),
                    "(ObjectiveBMF: " + QualifiedName(factory, parentAssetName) + ") Null block definition");
}

void Editing::ValidateSimpleBMF(const DefinitionOf<SimpleBlockModelFactory> &factory,
                                const std::string &parentAssetName) {
    AssertValidator(bool(factory.prototype.block.blockDefinition),
                    "(SimpleBMF: " + QualifiedName(factory, parentAssetName) + ") Null block definition");
}

void Editing::ValidateConveyorBeltDef(const ConveyorBeltConfigDefinition &config, const std::string &parentAssetName) {
    AssertValidator(!config.data.empty(),
                    "(ConveyorDef: " + QualifiedName(config, parentAssetName) + ") Empty data list");
}

void Editing::ValidateFactoriesDef(const FactoriesConfigDefinition &config, const std::string &parentAssetName) {
    AssertValidator(!config.factories.empty(),
                    "(FactoriesDef: " + QualifiedName(config, parentAssetName) + ") Empty factories list");
}

void Editing::ValidateGoalContainerDef(const GoalContainerConfigDefinition &config,
                                       const std::string &parentAssetName) {
    std::set<const BlockDetector *> listed;
    // Detectors are compared by address, and unset entries are passed over. For A, B, A the third
    // insertion fails and A is reported once.
    for (const Ref<BlockDetector> &detector : config.goalDetectors)
        AssertValidator(!detector || listed.insert(detector.Get()).second,
                        Format("(GoalContainerDef: {0}) {1} is listed twice", QualifiedName(config, parentAssetName),
                               detector ? detector->Name() : ""));
}

void Editing::ValidateRotateBreakerDef(const RotateBreakerConfigDefinition &config,
                                       const std::string &parentAssetName) {
    AssertValidator(!config.sequenceList.empty(),
                    "(RotateBreakerDef: " + QualifiedName(config, parentAssetName) + ") Empty sequenceList");
}

// --- Names and colours ---

bool Editing::IsValidBlockName(const std::string &blockName) {
    // The name that blocks in a colour table must have is refused here, just like an empty name.
    return !blockName.empty() && blockName != BLOCK_TYPE_NAME();
}

static bool IsNoColor(const VariantDefinition &variant) {
    return variant.Name() == VariantDefinition::ANY_VARIANT || variant.Name() == VariantDefinition::RANDOM_VARIANT;
}

// Only the first variant decides. There is no colour if the block has no variants, if the
// variant's name means any or random, or if its index is among OTHER_VARIANTS.
std::optional<int32_t> Editing::ColorOf(const BlockData &block) {
    if (block.variants.empty())
        return std::nullopt;
    const BlockVariantData &first = block.variants.front();
    const VariantDefinition *const variant = first.variantDefinition.Get();
    // The definition's index goes before the stored one unless it is negative. With 1 stored, a
    // definition with index 3 gives 3, and one with -1, or no definition, gives 1.
    const int32_t index = variant && variant->index >= 0 ? variant->index : first.variantIndex;
    if ((variant && IsNoColor(*variant)) || Includes(OTHER_VARIANTS, index))
        return std::nullopt;
    return index;
}

// Looks at the primary variant only, and a block without one isn't of any colour. The index is
// tested first, so the definition is read only if the index doesn't settle it. A random variant
// doesn't count by its name.
bool Editing::IsAnyColor(const BlockModel &block) {
    const Variant *const first = block.TryGetPrimaryVariant();
    return first && (first->index == ANY_VARIANT_IDX || first->Definition()->Name() == VariantDefinition::ANY_VARIANT);
}

}
