#pragma once

#include "LevelEditor/Board/Mechanics/RecordListInspectorController.h"

namespace LevelEditor {

// The spawners to which the blocks of a board refer by their places. The board's editor sees by the lists before and
// after a change which block meant which spawner.
class FactoriesConfigInspectorController final
    : public RecordListInspectorController<MatchGame::FactoriesConfigDefinition,
                                           &MatchGame::FactoriesConfigDefinition::factories> {
public:
    using Factories = std::vector<Ref<MatchGame::BlockModelFactoryDefinition>>;
    static constexpr std::string_view FIELD_SPAWNER_FACTORY = SpawnerChoices::FIELD_SPAWNER_FACTORY;

    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override;
    bool OnSave() override;
    // Where blocks refer to what has moved, the board is saved in place of the list alone, and saves it, too: it tells
    // whether it has done so.
    Delegate<bool()> SaveWithBoard;

    // By the names that they have now. Those of deleted ones stay.
    using Names = std::vector<std::string>;
    const Names &preSaveFactories() const { return namesBeforeSave; }
    // Those of the list in the file.
    Names NamesInFile() const;
    Names postSaveFactories() const { return NamesOf(Edited().factories); }

    // Blocks mean the same spawners as before; -1 is one that is gone. Whether any block has changed.
    static bool RelinkBlocks(MatchGame::BoardModel &board, const Names &before, const Names &after);
    // Whether it would change any.
    static bool MustRelink(MatchGame::BoardModel &board, const Names &before, const Names &after);

    static void Describe(TypeDescription<FactoriesConfigInspectorController> type);

protected:
    void OnCreated() override;

private:
    static Names NamesOf(const Factories &factories);
    void RememberSaved();
    void InitializeFactoriesDataListView(const Record &factory, ListViewGenericData &fields);
    void OnItemDataChanged(Record &factory, const ListViewGenericData &fields);

    SpawnerChoices availableSpawners;
    // What the file has.
    Factories saved;
    Names savedNames;
    Names namesBeforeSave;
};

}
