/*
 * Gives factories of different types one common form: a vector of entries that can be read,
 * changed and written back. Visit finds the concrete type and hands its storage to a generic
 * lambda, which tells a single BlockData from a list at compile time. Of copies blocks out through
 * ToEntry, and Set copies them back through Take, so editing an entry's block changes the factory
 * only after Set.
 */
#include "LevelEditor/Board/FactoryEntries.h"

#include "Engine/UI/Desktop/DesktopStyle.h"
#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"

namespace LevelEditor::FactoryEntries {

using namespace MatchGame;
using Container = GenericBlockDataContainer;

namespace {

// Calls the action with the factory's list of entries, or with its only BlockData.
template <typename Action>
void Visit(Factory &factory, Action action) {
    // For a factory of another type the action isn't called: Of then returns no entries, Set
    // changes nothing and IsList returns false.
    if (auto *const sequence = SettingsOf<SequenceBlockModelFactory>(&factory))
        action(sequence->blocks);
    else if (auto *const objective = SettingsOf<ObjectiveBlockModelFactory>(&factory))
        action(objective->objectiveBlock);
    else if (auto *const random = SettingsOf<RandomBlockModelFactory>(&factory))
        action(random->blocks);
    else if (auto *const spawner = SettingsOf<SpawnerBlockModelFactory>(&factory))
        action(spawner->blocks);
    else if (auto *const interval = SettingsOf<IntervalBlockModelFactory>(&factory))
        action(interval->blocks);
    else if (auto *const list = SettingsOf<BlockModelFactoryList>(&factory))
        action(list->factories);
    else if (auto *const simple = SettingsOf<SimpleBlockModelFactory>(&factory))
        action(simple->block);
}

template <typename T>
Entry ToEntry(const T &data) {
    return std::make_shared<T>(data);
}
// Overload resolution prefers this to the template, so a nested factory is passed on as it is.
Entry ToEntry(const Container::Factory &factory) { return factory; }

// In both versions std::get throws if the entry holds another kind than the factory stores, so
// entries must match the factory they are set on.
void Take(const Entry &entry, Container::Factory &factory) { factory = std::get<Container::Factory>(entry); }
template <typename T>
void Take(const Entry &entry, T &data) {
    data = *std::get<std::shared_ptr<T>>(entry);
}

}

std::shared_ptr<Norvex::IconListItem> Choice(std::string name, const AssetTypeInfo *type, std::any data) {
    auto item =
        std::make_shared<Norvex::IconListItem>(std::move(name), type ? type->icon.Get() : nullptr, std::move(data));
    item->iconColor = Norvex::DesktopStyle::Current().colors.dimText;
    return item;
}

std::vector<Entry> Of(Factory &factory) {
    std::vector<Entry> entries;
    Visit(factory, [&]<typename T>(const T &data) {
        if constexpr (std::same_as<T, BlockData>)
            entries.push_back(ToEntry(data));
        else
            for (const auto &each : data)
                entries.push_back(ToEntry(each));
    });
    return entries;
}

void Set(Factory &factory, const std::vector<Entry> &entries) {
    Visit(factory, [&]<typename T>(T &data) {
        if constexpr (std::same_as<T, BlockData>) {
            // A factory with a single block ignores any other number of entries and keeps its
            // block.
            if (entries.size() == 1)
                Take(entries.front(), data);
        } else {
            // Surplus elements are dropped and missing ones are created, then each one is
            // overwritten in the order of the entries.
            data.resize(entries.size());
            for (size_t i = 0; i < entries.size(); i++)
                Take(entries[i], data[i]);
        }
    });
}

bool IsList(Factory &factory) {
    bool isList = false;
    Visit(factory, [&]<typename T>(const T &) { isList = !std::same_as<T, BlockData>; });
    return isList;
}

std::optional<Entry> New(Factory &factory, int32_t weight) {
    // Handled before the default block is fetched, as a list of factories doesn't need one. The
    // new entry refers to no factory yet.
    if (SettingsOf<BlockModelFactoryList>(&factory))
        return Container::Factory();
    const std::shared_ptr<BlockData> block = BoardEditingUtil::NewDefaultSpawnBlockData();
    if (!block)
        return std::nullopt;
    if (SettingsOf<IntervalBlockModelFactory>(&factory))
        return ToEntry(IntervalBlockModelFactory::BlockInterval{*block, 0, 1});
    // A sequence stores plain blocks, and this one was just created, so it needs no further copy.
    if (SettingsOf<SequenceBlockModelFactory>(&factory))
        return block;
    // Only this kind of entry uses the weight.
    return ToEntry(RandomBlockModelFactory::BlockWeight{.block = *block, .weight = weight});
}

}
