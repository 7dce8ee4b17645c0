/*
 * Declares an inspector for a list of block references, with one editable field for each entry.
 */
#pragma once

#include "LevelEditor/Board/Mechanics/RecordListInspectorController.h"
#include "MatchGame/Mechanics/Matching/Shuffle.h"

namespace LevelEditor {

// Edits the list of blocks that no shuffle moves.
class ShuffleConfigInspectorController final
    : public RecordListInspectorController<MatchGame::ShuffleConfigDefinition,
                                           &MatchGame::ShuffleConfigDefinition::noShuffleList> {
public:
    // The row is added and read back under this same name.
    static constexpr std::string_view FIELD_BLOCK_DEFINITION = "Block Def";

    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override;

    static void Describe(TypeDescription<ShuffleConfigInspectorController> type);

protected:
    void OnCreated() override;

private:
    void InitializeBlockListView(const Record &block, ListViewGenericData &fields) const;
    void OnItemDataChanged(Record &block, const ListViewGenericData &fields);

    // Empty until Initialize builds it from the configuration, and used by the list's callbacks
    // from then on.
    std::optional<BlockDefinitionChoices> blockDefList;
};

}
