#pragma once

#include "LevelEditor/Board/ListViewBlockData.h"

namespace LevelEditor {
struct AssetTypeInfo;
}

// What the kinds of factories have in common: a list of entries, of which some have exactly one.
namespace LevelEditor::FactoryEntries {

using Factory = MatchGame::BlockModelFactoryDefinition;
using Entry = GenericBlockDataContainer::Entry;

// None for a factory of another kind.
template <typename Kind>
typename Kind::Settings *SettingsOf(Factory *factory) {
    auto *const known = dynamic_cast<MatchGame::BlockModelFactoryDefinitionOf<Kind> *>(factory);
    return known ? &known->prototype : nullptr;
}

// A row or choice for a factory or a type of them, with the picture of the type.
std::shared_ptr<Norvex::IconListItem> Choice(std::string name, const AssetTypeInfo *type, std::any data);

// Copies, except of factories.
std::vector<Entry> Of(Factory &factory);
void Set(Factory &factory, const std::vector<Entry> &entries);
// Whether there may be more or fewer.
bool IsList(Factory &factory);
// With the block that a spawner brings by default. None, and the user has been told why, without one.
std::optional<Entry> New(Factory &factory, int32_t weight);

}
