/*
 * Turns the designers' property lists into tables for quick lookup. Values of blocks become whole
 * rows, indexed by the number of the block's name, while those of variants and modifiers stay in
 * lists that are searched. CacheProperties joins them for one block: it points the block at the
 * shared row and copies that row only if a live variant or modifier has a value of its own. A
 * changed kind gets a new row, since blocks may still point at the old one.
 */
#include "MatchGame/Board/Properties.h"

#include "MatchGame/Board/BlockDefinition.h"
#include "MatchGame/Board/BlockModel.h"

#include "Foundation/Describe.h"

#include <algorithm>

namespace MatchGame {

Properties::Properties(const std::vector<Property> &list) {
    for (const Property &property : list) {
        const auto index = static_cast<size_t>(property.key);
        // A negative key turns into a huge index, so this one check covers both ends.
        if (index >= KeyCount)
            throw ArgumentError("No such property: " + std::to_string(index));
        isDefined[index] = true;
        defaults[index] = property.defaultValue;
    }
    // Needs a second pass: new rows start as copies of the defaults, which must all be set by
    // then.
    for (const Property &property : list) {
        for (const BlockPropertyValue &given : property.blocks)
            if (given.block)
                NewRowFor(given.block->Id())[static_cast<size_t>(property.key)] = given.value;
        for (const VariantPropertyValue &given : property.variants)
            if (given.variant)
                variants.push_back({given.variant->Id(), property.key, given.value});
        for (const ModifierPropertyValue &given : property.modifiers)
            if (given.modifier)
                modifiers.push_back({given.modifier->Id(), property.key, given.value});
    }
}

Properties::Row &Properties::NewRowFor(NameId block) {
    // Must come before the reference below is taken, since resizing could leave it dangling.
    if (rowByName.size() <= block.Number())
        rowByName.resize(block.Number() + 1);
    const Row *&row = rowByName[block.Number()];
    // Starts from the current row, so that values set earlier remain. Three values for one block
    // make three rows, of which the last has all of them.
    rows.push_back(std::make_unique<Row>(row ? *row : defaults));
    row = rows.back().get();
    return *rows.back();
}

int32_t Properties::Find(const std::vector<Given> &given, NameId name, Key key) const {
    // If there are several values, the last one counts.
    const auto found = std::find_if(given.rbegin(), given.rend(),
                                    [&](const Given &entry) { return entry.name == name && entry.key == key; });
    return found == given.rend() ? DefaultOf(key) : found->value;
}

void Properties::AddProperty(NameId block, Key key, int32_t value) {
    // Without this check, a property that the board lacks could read as something other than 0 for
    // this block.
    if (HasProperty(key))
        NewRowFor(block)[static_cast<size_t>(key)] = value;
}

void Properties::CacheProperties(BlockModel &block) const {
    block.propertyRow = &RowOf(block.name);
    block.ownProperties.clear();

    // Goes from the weakest layer to the strongest, so that the value of the strongest remains.
    auto apply = [&](const std::vector<Given> &given, NameId name) {
        for (const Given &entry : given) {
            if (entry.name != name)
                continue;
            // Only the first override copies the shared row. Copying again would lose the values
            // applied before.
            if (block.ownProperties.empty())
                block.ownProperties.Assign(*block.propertyRow);
            block.ownProperties[static_cast<size_t>(entry.key)] = entry.value;
        }
    };
    // Runs from the last variant to the first, so the first live one wins: if the kind gives 1,
    // variant 0 gives 0 and variant 1 gives 2, the result is 0. Modifiers follow in the same way
    // and override variants.
    if (!variants.empty())
        for (uint32_t i = block.variants.size(); i-- > 0;)
            if (block.variants[i].hp > 0)
                apply(variants, block.variants[i].name);
    if (!modifiers.empty())
        for (uint32_t i = block.modifiers.size(); i-- > 0;)
            if (block.modifiers[i].variant.hp > 0)
                apply(modifiers, block.modifiers[i].name);
}

namespace {

template <typename Values, typename Asset>
void SortByName(Values &values, Asset asset) {
    // Must be stable: of two entries for the same asset the last one counts, so their order has to
    // survive. Entries without an asset compare as an empty name and come first.
    std::stable_sort(values.begin(), values.end(), [&](const auto &a, const auto &b) {
        const std::string none;
        return (a.*asset ? (a.*asset)->Name() : none) < (b.*asset ? (b.*asset)->Name() : none);
    });
}

}

void Property::Sort() {
    SortByName(blocks, &BlockPropertyValue::block);
    SortByName(variants, &VariantPropertyValue::variant);
    SortByName(modifiers, &ModifierPropertyValue::modifier);
}

int32_t Variables::GetInt(Key key) const {
    if (const std::optional<int32_t> value = TryGetInt(key))
        return *value;
    throw MissingKeyError("Variable not found: " + NameOf(key));
}

Variables VariablesDefinition::CreateVariables() const {
    Variables created;
    // A key listed twice keeps its last value. One that isn't listed stays unset, so that GetInt
    // throws for it.
    for (const Variable &variable : variables)
        created.SetInt(variable.key, variable.value);
    return created;
}

void BlockPropertyValue::Describe(TypeDescription<BlockPropertyValue> type) {
    type.Fields<&BlockPropertyValue::block, &BlockPropertyValue::value>();
}
void VariantPropertyValue::Describe(TypeDescription<VariantPropertyValue> type) {
    type.Fields<&VariantPropertyValue::variant, &VariantPropertyValue::value>();
}
void ModifierPropertyValue::Describe(TypeDescription<ModifierPropertyValue> type) {
    type.Fields<&ModifierPropertyValue::modifier, &ModifierPropertyValue::value>();
}
void PropertyKeyValue::Describe(TypeDescription<PropertyKeyValue> type) {
    type.Fields<&PropertyKeyValue::key, &PropertyKeyValue::value>();
}
void Property::Describe(TypeDescription<Property> type) {
    type.Fields<&Property::name, &Property::description, &Property::key, &Property::defaultValue, &Property::blocks,
                &Property::variants, &Property::modifiers>();
}
void PropertiesDefinition::Describe(TypeDescription<PropertiesDefinition> type) {
    type.Base<DataAsset>().Fields<&PropertiesDefinition::properties>();
}
DESCRIBED_TYPE(PropertiesDefinition, "MatchGame.PropertiesDefinition")

void Variable::Describe(TypeDescription<Variable> type) {
    type.Fields<&Variable::name, &Variable::description, &Variable::key, &Variable::value>();
}
void VariablesDefinition::Describe(TypeDescription<VariablesDefinition> type) {
    type.Base<DataAsset>().Fields<&VariablesDefinition::variables>();
}
DESCRIBED_TYPE(VariablesDefinition, "MatchGame.VariablesDefinition")

}
