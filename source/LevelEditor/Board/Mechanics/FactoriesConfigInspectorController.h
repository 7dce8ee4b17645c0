#pragma once

#include "LevelEditor/Board/Mechanics/RecordListInspectorController.h"

namespace LevelEditor {

// Edits the factories to which a board's blocks refer by index.
class FactoriesConfigInspectorController final
    : public RecordListInspectorController<MatchGame::FactoriesConfigDefinition,
                                           &MatchGame::FactoriesConfigDefinition::factories> {
public:
    using Factories = std::vector<Ref<MatchGame::BlockModelFactoryDefinition>>;
    static constexpr std::string_view FIELD_SPAWNER_FACTORY = SpawnerChoices::FIELD_SPAWNER_FACTORY;

    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override;
    // The factories in the file before the last save, and those that are being edited.
    const Factories &preSaveFactories() const { return beforeSave; }
    const Factories &postSaveFactories() const { return Edited().factories; }

    static void Describe(TypeDescription<FactoriesConfigInspectorController> type);

protected:
    void OnCreated() override;
    void AfterSave(bool isSaved) override;

private:
    void InitializeFactoriesDataListView(const Record &factory, ListViewGenericData &fields);
    void OnItemDataChanged(Record &factory, const ListViewGenericData &fields);

    SpawnerChoices availableSpawners;
    Factories inFile;
    Factories beforeSave;
};

}
