/*
 * Changes and compares the state of a live block. Modifiers and variants both carry hit points,
 * and modifiers come first when damage is dealt or hit points are added. Break takes its orders
 * from the context and writes goals and score back into it. AddVariant, AddModifier, AddHp and a
 * Break that is no dry run also drop the cached properties, which have to be computed again before
 * they are read.
 */
#include "MatchGame/Board/BlockModel.h"

#include "MatchGame/Board/BlockDefinition.h"
#include "MatchGame/Board/BreakContext.h"

#include <numeric>

namespace MatchGame {

namespace {

// Sets up the variant from `data`. Data fields that are missing there come from the definition.
template <typename Data>
void Load(Variant &variant, const VariantDefinition &definition, const Data &data) {
    // Comes first, so that the display flag and hit points from `data` have the last word. The hit
    // points are not limited to totalHp here.
    variant.SyncDefinition(definition);
    variant.SetDisplay(data.displayFlag);
    variant.hp = data.hp;
    for (const BlockDataField &field : data.dataFields)
        AddDataField(variant.dataFields, field.key, field.value);
    // Runs after the fields of `data` so that those win. With Delay 2 in `data`, and Delay 5 and
    // Interval 3 in the definition, the variant gets Delay 2 and Interval 3.
    for (const BlockDataField &field : definition.dataFields) {
        if (!HasDataField(variant.dataFields, field.key))
            variant.dataFields.push_back(field);
    }
}

template <typename Layers>
int32_t SumOfHp(const Layers &layers) {
    return std::accumulate(layers.begin(), layers.end(), 0,
                           [](int32_t sum, const auto &layer) { return sum + layer.hp; });
}

// Moves hit points from the amount to the variant, up to its totalHp.
void AddHpTo(Variant &variant, int32_t &amount) {
    // Above totalHp the difference below would be negative and take hit points away.
    if (variant.hp >= variant.totalHp)
        return;
    // With 1 of 3 hit points and an amount of 5, the variant takes 2 and leaves 3 for the next
    // one.
    const int32_t added = std::min(amount, variant.totalHp - variant.hp);
    variant.hp += added;
    amount -= added;
}

bool ResetHpOf(Variant &variant) {
    const bool wasBelow = variant.hp < variant.totalHp;
    variant.hp = variant.totalHp;
    return wasBelow;
}

}

// Adds a new variant each time, even if the block has one of the same definition. The returned
// reference points into the block's own list.
Variant &BlockModel::AddVariant(const VariantDefinition &definition, const BlockVariantData &data) {
    Variant &variant = variants.Add();
    Load(variant, definition, data);
    ResetCachedProperties();
    return variant;
}

ModifierVariant &BlockModel::AddModifier(const ModifierDefinition &definition, const ModifierData &data) {
    // The search ignores hit points, so a modifier that is used up is found too and its entry is
    // filled again. That way a block has at most one entry for each modifier name.
    ModifierVariant *modifier = std::find_if(modifiers.begin(), modifiers.end(), [&](const ModifierVariant &other) {
        return other.name == definition.Id();
    });
    if (modifier == modifiers.end())
        modifier = &modifiers.Add();
    modifier->name = definition.Id();
    // Load only adds or overwrites keys. Without this, old fields of a reused entry would remain
    // and keep out the definition's values.
    modifier->variant.dataFields.clear();
    Load(modifier->variant, *definition.Variant(), data);
    ResetCachedProperties();
    return *modifier;
}

// Modifiers without hit points can remain in the list, but count as absent here and in
// GetModifier.
bool BlockModel::HasModifier() const {
    return std::any_of(modifiers.begin(), modifiers.end(),
                       [](const ModifierVariant &modifier) { return modifier.variant.hp > 0; });
}

const ModifierVariant *BlockModel::GetModifier(NameId modifierName) const {
    for (const ModifierVariant &modifier : modifiers) {
        if (modifier.name == modifierName && modifier.variant.hp > 0)
            return &modifier;
    }
    return nullptr;
}

namespace {

// The first hit wins: modifiers, then variants, then the block itself. If a variant has GoalCount
// 3 and the block 5, the result is 3 with includeVariants and 5 without, as long as no modifier
// has the key.
const BlockDataField *FindField(const BlockModel &block, BlockDataField::Key key, bool includeVariants) {
    if (includeVariants) {
        for (const ModifierVariant &modifier : block.modifiers) {
            if (const BlockDataField *field = FindDataField(modifier.variant.dataFields, key))
                return field;
        }
        for (const Variant &variant : block.variants) {
            if (const BlockDataField *field = FindDataField(variant.dataFields, key))
                return field;
        }
    }
    return FindDataField(block.dataFields, key);
}

}

bool BlockModel::HasDataField(BlockDataField::Key fieldKey, bool includeVariants) const {
    return FindField(*this, fieldKey, includeVariants) != nullptr;
}
int32_t BlockModel::GetDataField(BlockDataField::Key fieldKey, bool includeVariants) const {
    // A missing field and a field of value 0 both give 0. HasDataField tells them apart.
    const BlockDataField *field = FindField(*this, fieldKey, includeVariants);
    return field ? field->value : 0;
}

void BlockModel::AddContainedBlock(const BlockModel &block) {
    // Only the id of the copy is kept. The copy is made in the memory that this block belongs to,
    // so this block has to live in a BoardMemory.
    const BlockId copy = BoardMemory::Of(this).CopyBlock(block).Id();
    containedBlocks.push_back(copy);
}

int32_t BlockModel::GetHp(bool includeModifiers) const {
    return SumOfHp(variants) + (includeModifiers ? GetModifierHP() : 0);
}

int32_t BlockModel::GetModifierHP() const {
    int32_t sum = 0;
    for (const ModifierVariant &modifier : modifiers)
        sum += modifier.variant.hp;
    return sum;
}

// Fills the modifiers first, if they are included, then the variants in their order. With an
// amount of 3, a modifier that lacks 1 and variants that lack 1 and 4, each of the three gets 1.
// What no layer can take is lost.
bool BlockModel::AddHp(int32_t amount, bool includeModifiers) {
    int32_t left = amount;
    if (includeModifiers) {
        for (ModifierVariant &modifier : modifiers)
            AddHpTo(modifier.variant, left);
    }
    for (Variant &variant : variants)
        AddHpTo(variant, left);
    // Nothing was taken, for instance because all layers are full, so the cached properties can
    // stay.
    if (left == amount)
        return false;
    ResetCachedProperties();
    return true;
}

bool BlockModel::ResetHp(bool includeModifiers) {
    bool changed = false;
    if (includeModifiers) {
        for (ModifierVariant &modifier : modifiers)
            changed |= ResetHpOf(modifier.variant);
    }
    for (Variant &variant : variants)
        changed |= ResetHpOf(variant);
    return changed;
}

// Deals damage to the modifiers and then to the variants, and works out the goals and score from
// what was removed. The result tells whether any layer was or, in a dry run, would be removed. A
// dry run ends before the goals and score of the block.
bool BlockModel::Break(BreakContext &context, const Properties &properties, bool dryRun) {
    using enum Properties::Key;
    // A local copy, so context.damage keeps the value that the caller set.
    int damage = context.damage;
    bool changed = false;
    bool hasModifierGoal = false;
    for (ModifierVariant &modifier : modifiers) {
        if (damage <= 0)
            break;
        // Used-up modifiers are passed over, so the damage goes on to the next layer.
        if (modifier.variant.hp < 1)
            continue;
        const int layers = modifier.variant.DecrementHp(damage, dryRun);
        changed |= layers > 0;
        if (dryRun || !context.collectGoals || layers == 0)
            continue;
        // If two layers come off and one remains, a modifier with CollectGoalEachStack yields 2
        // now. Others yield nothing until their hit points reach 0, and then 1.
        const bool countsLayers = properties.GetBoolFromModifierName(modifier.name, CollectGoalEachStack);
        if (countsLayers || modifier.variant.hp == 0) {
            context.AddModifierGoalToCollect(modifier, countsLayers ? layers : 1);
            hasModifierGoal = true;
        }
    }

    int variantLayers = 0;
    bool isGoalDisabled = false;
    for (Variant &variant : variants) {
        if (damage <= 0)
            break;
        const BreakContext::Instigator &instigator = context.instigator;
        // Colour matters only if both sides have one: an instigator of colour 2 misses a variant
        // of colour 1, but hits a variant without colour. skipInstigatorVariantCheck turns the
        // test off.
        const bool isHit = context.skipInstigatorVariantCheck || !instigator.hasColor || !variant.HasColor() ||
                           variant.index == instigator.variantIndex;
        if (variant.hp < 1 || !isHit)
            continue;
        variantLayers += variant.DecrementHp(damage, dryRun);
        context.variantDisplayFlag |= variant.displayFlag;
        // Only variants that were hit get here, so one that is missed can't disable the goal.
        isGoalDisabled |= properties.GetBoolFromVariantName(variant.name, DisableCollectGoal);
    }
    changed |= variantLayers > 0;
    if (dryRun)
        return changed;

    if (context.collectGoals) {
        // Has to be asked after both loops, when the damage has been dealt.
        const bool isBroken = IsBroken();
        const bool countsLayers = properties.GetBoolFromBlockName(name, CollectGoalEachStack);
        // If two layers come off and the block remains, this gives 2 with CollectGoalEachStack and
        // 0 without. A broken block gives 1 without it, and a disabled goal gives 0 in each case.
        context.numGoalsToCollect = isGoalDisabled ? 0 : countsLayers ? variantLayers : isBroken;
        const bool yieldsGoals = context.numGoalsToCollect > 0;
        if (yieldsGoals && properties.GetBoolFromBlockName(name, SetSecondaryGoals) &&
            HasDataField(BlockDataField::Key::GoalCount))
            context.numSecondaryGoalsToCollect = GetDataField(BlockDataField::Key::GoalCount, true);
        // Until here the flag said whether goals are wanted; from here on it says whether there
        // are any. A caller that uses the context for another block has to set it again.
        context.collectGoals = yieldsGoals || hasModifierGoal;
        context.numStatsToAdd = context.numGoalsToCollect;

        // Breaks of type Match get no score here. For others, only the first source that applies
        // counts: modifier goals, then ScoreOverride, then the target's BreakScore. Two modifier
        // goals with scores of 10 and 20 add 30, even if the block has a ScoreOverride.
        if (context.type != BreakContext::Type::Match && !context.disableScoring &&
            (isBroken || context.collectGoals)) {
            if (!context.modifierGoalsToCollect.empty()) {
                for (const BreakContext::ModifierGoalToCollect &goal : context.modifierGoalsToCollect)
                    context.score += properties.GetIntFromModifierName(goal.name, BreakScore);
            } else if (HasDataField(BlockDataField::Key::ScoreOverride)) {
                context.score += GetDataField(BlockDataField::Key::ScoreOverride, true);
            } else if (context.target) {
                // GetProperty is to read cached values, so they are computed first if an earlier
                // change has dropped them.
                if (!context.target->ArePropertiesCached())
                    properties.CacheProperties(*context.target);
                context.score += context.target->GetProperty(BreakScore);
            }
        }
    }
    // Stays behind the scoring, which may have just filled the cache of this block if it is the
    // target itself.
    ResetCachedProperties();
    return changed;
}

// Returns this block's first variant that matches any variant of the other block, or null if there
// is none or either block has no variants. The pointer leads into this block's list.
const Variant *BlockModel::MatchesVariant(const BlockModel &other) const {
    for (const Variant &variant : variants) {
        for (const Variant &otherVariant : other.variants) {
            if (variant.MatchesVariant(otherVariant))
                return &variant;
        }
    }
    return nullptr;
}

// The number and order of the variants count: the same two variants in reverse order are not equal
// unless they equal each other.
bool BlockModel::EqualsVariant(const BlockModel &other) const {
    return std::equal(variants.begin(), variants.end(), other.variants.begin(), other.variants.end(),
                      [](const Variant &a, const Variant &b) { return a.EqualsVariant(b); });
}

bool BlockModel::EqualsModifier(const BlockModel &other) const {
    return std::equal(modifiers.begin(), modifiers.end(), other.modifiers.begin(), other.modifiers.end(),
                      [](const ModifierVariant &a, const ModifierVariant &b) {
                          return a.name != b.name || a.variant.EqualsVariant(b.variant);
                      });
}

// Compares by position, so the same fields in another order are not equal.
bool BlockModel::EqualsDataFields(const BlockModel &other) const {
    return std::equal(dataFields.begin(), dataFields.end(), other.dataFields.begin(), other.dataFields.end());
}

bool BlockModel::EqualsContainedBlocks(const BlockModel &other) const {
    const ContainedBlocks own = GetContainedBlocks();
    const ContainedBlocks others = other.GetContainedBlocks();
    // Must come before the loop, which uses the indexes of one list for both.
    if (own.size() != others.size())
        return false;
    for (size_t i = 0; i < own.size(); i++) {
        const BlockModel &a = own[i];
        const BlockModel &b = others[i];
        // The contained blocks' key and cubeKey are not compared, nor are blocks that they contain
        // themselves.
        if (a.name != b.name || !a.EqualsVariant(b) || !a.EqualsModifier(b) || !a.EqualsDataFields(b))
            return false;
    }
    return true;
}

// Includes key and cubeKey, so two blocks that are alike but stand in different cells are not
// equal. The plain values come first, which spares the comparison of the lists for most unlike
// blocks.
bool BlockModel::Equals(const BlockModel &other) const {
    return cubeKey == other.cubeKey && key == other.key && name == other.name && EqualsVariant(other) &&
           EqualsModifier(other) && EqualsDataFields(other) && EqualsContainedBlocks(other) &&
           useOverrideBreakEffector == other.useOverrideBreakEffector &&
           overrideBreakEffector == other.overrideBreakEffector;
}

std::string BlockModel::ToString() const {
    return "(key:" + std::to_string(key) + " name:" + name.Text() + " cubeKey:" + std::to_string(cubeKey.x) + "," +
           std::to_string(cubeKey.y) + "," + std::to_string(cubeKey.z) +
           ") variantIndex:" + std::to_string(VariantIndex());
}

}
