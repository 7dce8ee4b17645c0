/*
 * Declares an inspector for a list of direction sequences, whose base class is told by a member
 * pointer which list of the asset it edits.
 */
#pragma once

#include "LevelEditor/Board/Mechanics/RecordListInspectorController.h"
#include "MatchGame/Mechanics/Movers/RotateBreaker.h"

namespace LevelEditor {

// Named here only for a reference parameter, so the full type is needed just in the source file.
class GenericDataEnumList;

// Edits the ways in which blocks turn: named sequences of directions.
class RotateBreakerConfigInspectorController final
    : public RecordListInspectorController<MatchGame::RotateBreakerConfigDefinition,
                                           &MatchGame::RotateBreakerConfigDefinition::sequenceList> {
public:
    static constexpr std::string_view DEFAULT_SEQUENCE_PREFIX = "sequence_";
    // The field names are keys as well as labels: a row is added under one and its value is read
    // back under the same one.
    static constexpr std::string_view FIELD_SEQUENCE_NAME = "Sequence Name";
    static constexpr std::string_view FIELD_SEQUENCE_DIRECTIONS = "Directions";

    static void Describe(TypeDescription<RotateBreakerConfigInspectorController> type);

protected:
    void OnCreated() override;

private:
    void InitializeSequenceListView(const Record &sequence, ListViewGenericData &fields) const;
    void OnItemDataChanged(Record &sequence, const ListViewGenericData &fields);
    static std::string GetItemName(int index, const Record &sequence);

    static void InitializeDirectionsEditor(const GenericDataEnumList &editor,
                                           const std::vector<std::string> &directions);
    static std::shared_ptr<Norvex::ListViewComboItemDescription> NewDirectionItem();
};

}
