#pragma once

#include "LevelEditor/Board/BoardEditingUtil.h"
#include "MatchGame/Board/RandomBlockModelFactory.h"

namespace LevelEditor {

class BMFInspectorController;

// Edits the field that only spawners have: another factory, which creates the remaining blocks if the weights add up to
// less than the spawner's maxWeight.
class SpawnerBMFAuxDataEditor final : public Component {
public:
    using Spawner = MatchGame::BlockModelFactoryDefinitionOf<MatchGame::SpawnerBlockModelFactory>;

    static constexpr std::string_view FIELD_SPAWNER_FACTORY = "Fallback Factory";
    static constexpr std::string_view FIELD_MAX_WEIGHT = "Max Weight";

    // Changes `model` in place. `definition` is the edited asset: the factories in its file are offered, besides the
    // shared ones.
    void Initialize(BMFInspectorController *parentInspector, const MatchGame::BlockModelFactoryDefinition &definition,
                    Spawner *model, Action dirtyAction);
    void UpdateWeightPctText();

    static void Describe(TypeDescription<SpawnerBMFAuxDataEditor> type);

protected:
    void OnCreated() override;

private:
    void OnDataChanged();

    Ref<ListViewGenericData> listViewGenericData;
    Ref<Label> weightPctText;
    Ref<Label> dynamicWeightPctText;

    Ref<Spawner> bmfAsset;
    Action dirtyAction;
    BoardEditingUtil::SpawnersByName availableSpawners;
};

}
