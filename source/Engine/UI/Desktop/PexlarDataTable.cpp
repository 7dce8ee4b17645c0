/*
 * Fills table rows from items, matches the cells of a row to the titles, sorts by a pressed title
 * and turns rows into text for the clipboard. SetHeaderLabels shapes the table: it changes a row
 * template of its own, then the titles. ToggleSort and EndSort keep the sort state and hand the
 * list a comparison that reads it in CompareDataTableItem. A title's place in the header, a
 * label's place in a row and a field's place in an item are the same column number.
 */
#include "Engine/UI/Desktop/PexlarDataTable.h"

#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace Norvex {

std::string PexlarDataTableItem::ToString() const {
    std::string text;
    for (const std::shared_ptr<AbstractGenericDataField> &field : fields)
        text += field->ToString() + "\t";
    // Drops the last tab, and with it those of empty fields at the end: "a", "" and "" give
    // "a\t\t\t" and then "a". If there are only tabs, npos + 1 is 0 and everything goes.
    text.erase(text.find_last_not_of('\t') + 1);
    return text;
}

// --- Rows ---

void PexlarDataTableComponent::Describe(TypeDescription<PexlarDataTableComponent> type) {
    type.Base<DesktopRow>()
        .Fields<&PexlarDataTableComponent::textComponents, &PexlarDataTableComponent::maxLinesToShow>();
}
DESCRIBED_TYPE(PexlarDataTableComponent, "Norvex.PexlarDataTableComponent")

static RectTransform *CellOf(const Ref<Label> &text) { return text->GetRectTransform()->ParentRect(); }

// The order is that of the labels, so a place in the result is a column number. OnRowDoubleClicked
// counts on this.
std::vector<RectTransform *> PexlarDataTableComponent::ObjectsToResize() const {
    std::vector<RectTransform *> cells;
    for (const Ref<Label> &text : textComponents)
        cells.push_back(CellOf(text));
    return cells;
}

void PexlarDataTableComponent::EnsureCorrectComponentNum(int numTextComponentsToCreate) {
    for (int i = 0; i < numTextComponentsToCreate && !textComponents.empty(); ++i) {
        const RectTransform *last = CellOf(textComponents.back());
        SceneObject *cell = Instantiate(last->Host(), last->Parent());
        textComponents.emplace_back(cell->GetComponentInChildren<Label>(true));
    }
    // A negative number counts up to 0, so -2 removes two cells. One cell is kept, as later calls
    // need it to copy from.
    for (int i = numTextComponentsToCreate; i < 0 && textComponents.size() > 1; ++i) {
        DestroyImmediate(CellOf(textComponents.back())->Host());
        textComponents.pop_back();
    }
}

void PexlarDataTableComponent::SetData(const PexlarDataTableRow &newItem) {
    if (!newItem || newItem->fields.empty())
        return;
    const Color &usual = DesktopStyle::Current().colors.text;
    // Goes through the cells, not the fields: a cell without a field is emptied, so it keeps no
    // text of an earlier item, and fields without a cell are ignored.
    for (size_t i = 0; i < textComponents.size(); ++i) {
        Label &text = *textComponents[i];
        const AbstractGenericDataField *field = i < newItem->fields.size() ? newItem->fields[i].get() : nullptr;
        text.SetText(field ? field->ToString() : "");
        // White is the default of fields, and stands for the usual colour.
        if (field)
            text.SetColor(field->Options.MainColor == Color::White ? usual : field->Options.MainColor);
    }
}

// --- Table ---

DESCRIBED_ENUM(PexlarDataTable::SortDirection, "Norvex.PexlarDataTable.SortDirection",
               {"Ascending", PexlarDataTable::SortDirection::Ascending},
               {"Descending", PexlarDataTable::SortDirection::Descending},
               {"None", PexlarDataTable::SortDirection::None})

void PexlarDataTable::Describe(TypeDescription<PexlarDataTable> type) {
    type.Base<DesktopList>().Fields<&PexlarDataTable::allowColumnSort>().Methods<&PexlarDataTable::OnColumnClicked>();
}
DESCRIBED_TYPE(PexlarDataTable, "Norvex.PexlarDataTable")

void PexlarDataTable::OnCreated() { TakeOwnRow(); }

// Copies the shared row template, to change the number of its cells. May be called before the table is created.
void PexlarDataTable::TakeOwnRow() {
    // Both OnCreated and SetHeaderLabels come here; once the template is a child of the table,
    // nothing more is copied.
    if (RowTemplate() && !RowTemplate()->GetTransform()->IsChildOf(GetTransform())) {
        PexlarDataTableComponent *own =
            Instantiate(static_cast<PexlarDataTableComponent *>(RowTemplate()), GetTransform());
        own->Host()->SetActive(false);
        SetRowTemplate(own);
    }
}

void PexlarDataTable::SetHeaderLabels(const std::vector<std::string> &headers, const std::vector<int> *columnWidths) {
    TakeOwnRow();
    ResizableHeader &titles = *Ref<ResizableHeader>(Header());
    // Has to come before the titles are changed, as it compares the old ones with the new. ToText
    // also separates them with tabs.
    if (titles.ToText() != Join("\t", headers))
        EndSort();
    if (columnWidths)
        titles.SetDefaultWidths(std::vector<float>(columnWidths->begin(), columnWidths->end()));
    auto *row = static_cast<PexlarDataTableComponent *>(RowTemplate());
    if (const int missing = int(headers.size()) - (row ? row->CellCount() : 0); row && missing != 0) {
        row->EnsureCorrectComponentNum(missing);
        SetRowTemplate(row);
    }
    // The title cells must exist before RefreshHeaders counts and measures them, and before the
    // loop below writes their labels.
    titles.SetColumnCount(int(headers.size()));
    RefreshHeaders();
    for (size_t i = 0; i < headers.size(); ++i) {
        if (Label *text = titles.Cell(int(i))->GetComponentInChildren<Label>(true))
            text->SetText(headers[i]);
    }
}

void PexlarDataTable::RefreshHeaders() {
    Header()->Refresh();
    HorzScrollbarCallback(0);
}

void PexlarDataTable::HorzScrollbarCallback(float value) {
    // With columns 900 wide in a view of 600, the overflow is 300 and a value of 0.5 scrolls to
    // 150. Nothing moves if the columns fit.
    if (const float overflow = Header() ? Header()->ContentWidth() - ViewSize().x : 0; overflow > 0)
        SetSidewaysPosition(overflow * value);
}

// --- Sorting ---

void PexlarDataTable::OnColumnClicked() {
    const EventSystem *events = EventSystem::Current();
    if (!allowColumnSort || !events || !Header() || Header()->IsInResizeRegion())
        return;
    ToggleSort(events->SelectedObject());
    // Lets the arrow keys move through the rows.
    Focus();
}

void PexlarDataTable::ToggleSort(SceneObject *column) {
    if (!column)
        return;
    if (currentSortColumnObject == column) {
        // Steps through the enumerators as numbers, so their declared order matters: after None,
        // (2 + 1) % 3 is 0, and a fourth call sorts in ascending order again.
        currentSortDirection = SortDirection((int(currentSortDirection) + 1) % 3);
    } else {
        currentSortColumnObject = column;
        // The place among the siblings serves as the column number, because the header expects its
        // title cells before its other children.
        currentSortColumnIdx = column->GetTransform()->SiblingIndex();
        currentSortDirection = SortDirection::Ascending;
    }
    if (currentSortDirection == SortDirection::None)
        SetComparison({});
    else
        SetComparison(Delegate(this, &PexlarDataTable::CompareDataTableItem));

    if (sortIcon)
        sortIcon->Host()->SetActive(false);
    const Transform *icon = column->GetTransform()->Find("SortIcon");
    sortIcon = icon ? icon->GetComponent<Image>() : nullptr;
    if (!sortIcon)
        return;
    const bool isSorted = currentSortDirection != SortDirection::None;
    const float angle = currentSortDirection == SortDirection::Ascending ? 90 : -90;
    sortIcon->Host()->SetActive(isSorted);
    sortIcon->GetTransform()->SetLocalEulerAngles({0, 0, isSorted ? angle : 0});
}

void PexlarDataTable::EndSort() {
    // Forgetting the title makes the next press on it start with ascending order again.
    currentSortColumnObject = nullptr;
    currentSortColumnIdx = -1;
    currentSortDirection = SortDirection::None;
    SetComparison({});
    if (sortIcon)
        sortIcon->Host()->SetActive(false);
}

namespace {

// The value by which a cell is sorted. A column may mix numbers, words, and numbers with an addition, such as "12*" or
// "1,500.5 (30%)".
struct SortKey {
    explicit SortKey(const AbstractGenericDataField &field) : text(field.ToString()) {
        // Takes the leading characters that can belong to a number, without commas: "1,500.5
        // (30%)" gives 1500.5. from_chars reads as far as it can, so "2024-01-05" counts as 2024.
        // For a word it fails, and number stays empty.
        std::string digits = text.substr(0, text.find_first_not_of("-0123456789.,"));
        std::erase(digits, ',');
        double found = 0;
        if (std::from_chars(digits.data(), digits.data() + digits.size(), found).ec == std::errc())
            number = found;
        // A float is sorted by its value, not by what its text shows of it. NaN loses its text, so
        // CompareDataTableItem treats it as an empty cell.
        if (const auto *const decimal = dynamic_cast<const GenericDataField<float> *>(&field)) {
            number = decimal->Value;
            if (std::isnan(decimal->Value))
                text.clear();
        }
    }

    std::string text;
    std::optional<double> number;
};

int Compare(const SortKey &x, const SortKey &y) {
    // Equal numbers go on to the text comparison, which tells "12" from "12*".
    if (x.number && y.number && *x.number != *y.number)
        return *x.number < *y.number ? -1 : 1;
    // Numbers come before words.
    return x.number.has_value() != y.number.has_value() ? (x.number ? -1 : 1) : CompareCulture(x.text, y.text);
}

}

int PexlarDataTable::CompareDataTableItem(const PexlarDataTableRow &x, const PexlarDataTableRow &y) const {
    const auto column = size_t(currentSortColumnIdx);
    if (currentSortColumnIdx < 0 || currentSortDirection == SortDirection::None || column >= x->fields.size() ||
        column >= y->fields.size())
        return 0;
    const SortKey first(*x->fields[column]), second(*y->fields[column]);
    // Empty cells are last in both directions.
    if (first.text.empty() || second.text.empty())
        return int(first.text.empty()) - int(second.text.empty());
    // Descending order swaps the arguments. Empty cells were dealt with above, so the swap doesn't
    // bring them to the top.
    return currentSortDirection == SortDirection::Ascending ? Compare(first, second) : Compare(second, first);
}

// --- Rows ---

float PexlarDataTable::HeightOf(const PexlarDataTableRow &item) const {
    const auto *row = static_cast<const PexlarDataTableComponent *>(RowTemplate());
    const int most = row ? row->maxLinesToShow : 1;
    if (most == 1)
        return UsualHeight();
    int lines = 1;
    for (const std::shared_ptr<AbstractGenericDataField> &field : item->fields) {
        const std::string text = field->ToString();
        // Two line breaks make three lines; if maxLinesToShow is 2, the row still gets just two
        // usual heights.
        lines = std::max(lines, 1 + int(std::ranges::count(text, '\n')));
    }
    return UsualHeight() * float(std::min(lines, most));
}

void PexlarDataTable::OnRowDoubleClicked(int index, PointerEvent &event) {
    DesktopList::OnRowDoubleClicked(index, event);
    const PexlarDataTableComponent *row = GetItemComponent(index);
    if (!rowDoubleClickAction || !row)
        return;
    const std::vector<RectTransform *> cells = row->ObjectsToResize();
    const auto cell = std::ranges::find_if(cells, [&event](const RectTransform *place) {
        return place->ContainsScreenPoint(event.position, event.PressCamera());
    });
    if (cell != cells.end())
        rowDoubleClickAction(*this, index, int(cell - cells.begin()));
}

// --- Copying ---

bool PexlarDataTable::HandleKeys() {
    const bool isControlHeld = Input::IsHeld(KeyCode::LeftControl) || Input::IsHeld(KeyCode::RightControl);
    if (!isControlHeld || !Input::WentDown(KeyCode('c')))
        return false;
    CopyToClipboard();
    return true;
}

std::string PexlarDataTable::CopyToClipboard() const {
    std::string text;
    if (Header() && !Input::IsHeld(KeyCode::LeftCommand) && !Input::IsHeld(KeyCode::RightCommand))
        text = Header()->ToText() + "\n";
    for (const PexlarDataTableRow &item : SelectedItems().empty() ? DataSource()->Items() : SelectedItems())
        text += item->ToString() + "\n";
    Device::SetClipboard(text);
    return text;
}

void PexlarSummaryDataTable::Describe(TypeDescription<PexlarSummaryDataTable> type) { type.Base<PexlarDataTable>(); }
DESCRIBED_TYPE(PexlarSummaryDataTable, "Norvex.PexlarSummaryDataTable")

std::string PexlarSummaryDataTable::CopySingleToClipboard() const {
    std::string text;
    // Without a definition of the columns, the clipboard keeps its content.
    if (!summary)
        return text;
    for (const PexlarDataTableRow &item : *DataSource()) {
        std::string name, lines;
        size_t next = 0;
        for (const SummaryColumn &column : *summary) {
            if (!column.active)
                continue;
            // Counts active columns only, as inactive ones take up no field: if the second of
            // three columns is inactive, the third is read from field 1.
            const size_t index = next++;
            if (index >= item->fields.size())
                break;
            const std::string value = item->fields[index]->ToString();
            if (column.dataType == SummaryColumn::levelName)
                name = value;
            else if (value != "N/A")
                lines += "\t" + column.headerStr + ": " + value + "\n";
        }
        // Each line begins with a tab, so the first one continues the line of the name: "Boss"
        // with Kills 3 and Time 20 gives "Boss\tKills: 3\n\tTime: 20\n". The added line break
        // leaves a blank line between rows.
        text += name + lines + "\n";
    }
    Device::SetClipboard(text);
    return text;
}

}
