/*
 * Fills an inspector's list view with named direction sequences and takes edits back into the
 * records. OnCreated hooks the callbacks into the list. InitializeSequenceListView turns a record
 * into two rows, with the directions as enum names, and OnItemDataChanged turns these rows back
 * into enum keys and reports the change. Rows are found again by their field names, so both ways
 * must use the same constants.
 */
#include "LevelEditor/Board/Mechanics/RotateBreakerConfigInspectorController.h"

#include "LevelEditor/Fields/GenericDataListEditors.h"
#include "LevelEditor/Workbench/Sequences.h"
#include "LevelEditor/Workbench/SharedValues.h"

namespace LevelEditor {

using MatchGame::Directions;
using Names = std::vector<std::string>;
using ComboRow = std::shared_ptr<Norvex::ListViewComboItemDescription>;

void RotateBreakerConfigInspectorController::OnCreated() {
    using Self = RotateBreakerConfigInspectorController;
    RecordListInspectorController::OnCreated();
    KeepPlaces();
    List &view = *mainListView;
    // A new sequence has directions but no name, so GetItemName shows it by its place, such as
    // "sequence_2" at index 2.
    view.CreateItemInstDelegate = [] {
        return ElementOf({.name = "", .sequence = {Directions::Key::N, Directions::Key::S}});
    };
    ListedRecords::Edit(view, *this, &Self::InitializeSequenceListView, &Self::OnItemDataChanged);
    view.GetItemNameDelegate = [](int index, const Element &element) { return GetItemName(index, RecordIn(element)); };
}

std::string RotateBreakerConfigInspectorController::GetItemName(int index, const Record &sequence) {
    // A record with neither name nor directions reads as no selection. With directions only, index
    // 3 gives "sequence_3"; with the name "turn" it gives "turn (3)", which keeps equal names
    // apart.
    if (sequence.name.empty() && sequence.sequence.empty())
        return std::string(PexlarUtils::NULL_COMBO_SELECTION);
    return sequence.name.empty() ? std::string(DEFAULT_SEQUENCE_PREFIX) + std::to_string(index)
                                 : Format("{0} ({1})", sequence.name, index);
}

void RotateBreakerConfigInspectorController::InitializeSequenceListView(const Record &sequence,
                                                                        ListViewGenericData &fields) const {
    Names directions;
    for (const Directions::Key direction : sequence.sequence)
        directions.emplace_back(NameOf(direction));
    ConfigFields rows(boardInspectorConfig.Get(), "MechConfigRotateBreaker");
    rows.Add(FIELD_SEQUENCE_NAME, sequence.name);
    rows.Add(FIELD_SEQUENCE_DIRECTIONS, std::move(directions),
             {.NewComboItemInst = &RotateBreakerConfigInspectorController::NewDirectionItem});
    // This must directly follow the row for the directions, since it takes the last row added. The
    // callback is stored in that row's own options, so a shared pointer to the row would keep the
    // row alive for good; hence the weak one.
    rows.items.back()->Options.InitializeEditorCallback = [field = std::weak_ptr(rows.items.back())](auto &editor) {
        InitializeDirectionsEditor(dynamic_cast<const GenericDataEnumList &>(editor),
                                   dynamic_cast<const Norvex::GenericDataField<Names> &>(*field.lock()).Value);
    };
    rows.Show(fields);
}

void RotateBreakerConfigInspectorController::OnItemDataChanged(Record &sequence, const ListViewGenericData &fields) {
    TakeOver(fields, FIELD_SEQUENCE_NAME, sequence.name);
    // Without a value for this field the pointer is null and the directions stay as they are.
    // Otherwise the sequence is rebuilt as a whole, which carries over order, removals and
    // repeats.
    if (const Names *const directions = ValueIn<Names>(fields, FIELD_SEQUENCE_DIRECTIONS)) {
        sequence.sequence.clear();
        for (const std::string &direction : *directions)
            sequence.sequence.push_back(PexlarUtils::ToEnum<Directions::Key>(direction));
    }
    OnDataChanged();
}

// --- The directions ---

static ComboRow RowFor(std::string direction) {
    auto row = std::make_shared<Norvex::ListViewComboItemDescription>();
    row->SetComboDataField(std::make_shared<Norvex::GenericDataField<std::string>>(
        std::move(direction), "", &EnumType::Of<Directions::Key>(), nullptr));
    return row;
}

void RotateBreakerConfigInspectorController::InitializeDirectionsEditor(const GenericDataEnumList &editor,
                                                                        const Names &directions) {
    std::vector<ComboRow> rows;
    for (const std::string &direction : directions)
        rows.push_back(RowFor(direction));
    editor.EnumListCombo()->SetDataSource(std::make_shared<Norvex::ListViewCombo::Items>(std::move(rows)));
}

ComboRow RotateBreakerConfigInspectorController::NewDirectionItem() {
    return RowFor(std::string(NameOf(Directions::Key::N)));
}

void RotateBreakerConfigInspectorController::Describe(TypeDescription<RotateBreakerConfigInspectorController> type) {
    using Self = RotateBreakerConfigInspectorController;
    type.Base<AbstractInspectorController>().Fields<&Self::mainListView>();
}
DESCRIBED_TYPE(RotateBreakerConfigInspectorController, "LevelEditor.RotateBreakerConfigInspectorController")

}
