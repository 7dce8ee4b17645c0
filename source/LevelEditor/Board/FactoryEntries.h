#pragma once

#include "LevelEditor/Board/ListViewBlockData.h"

namespace LevelEditor {
struct AssetTypeInfo;
}

// Reads and writes the entries of block model factories of any type: the blocks that they make, or other factories.
// Factories of some types always have exactly one entry.
namespace LevelEditor::FactoryEntries {

using Factory = MatchGame::BlockModelFactoryDefinition;
using Entry = GenericBlockDataContainer::Entry;

// Returns the settings of a factory of the type Kind, or null for a factory of another type.
template <typename Kind>
typename Kind::Settings *SettingsOf(Factory *factory) {
    auto *const known = dynamic_cast<MatchGame::BlockModelFactoryDefinitionOf<Kind> *>(factory);
    return known ? &known->prototype : nullptr;
}

// Creates a list item for a factory or a type of factories, with the picture of the type.
std::shared_ptr<Norvex::IconListItem> Choice(std::string name, const AssetTypeInfo *type, std::any data);

// Returns copies of the factory's entries. If an entry is itself a factory, that factory isn't copied.
std::vector<Entry> Of(Factory &factory);
void Set(Factory &factory, const std::vector<Entry> &entries);
// False if there is always exactly one entry.
bool IsList(Factory &factory);
// Creates an entry with the default block of spawners. If there is no such block, tells the user and returns nullopt.
std::optional<Entry> New(Factory &factory, int32_t weight);

}
