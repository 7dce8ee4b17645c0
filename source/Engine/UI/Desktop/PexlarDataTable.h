#pragma once

#include "Engine/UI/Desktop/GenericDataField.h"
#include "Engine/UI/Desktop/ListViewCustom.h"
#include "Engine/UI/Desktop/ResizableHeader.h"

#include <any>
#include <string>

namespace Hostside {
class Image;
class Label;
}

namespace Norvex {

class PexlarDataTableItem {
public:
    // The item's key, and any data of the owner.
    std::string hash;
    std::any dataTag;
    // One field for each column.
    std::vector<std::shared_ptr<AbstractGenericDataField>> fields;

    // Returns the fields with tabs between them.
    std::string ToString() const;
};

using PexlarDataTableRow = std::shared_ptr<PexlarDataTableItem>;

class PexlarDataTableComponent final : public ListViewItem<PexlarDataTableRow> {
public:
    void SetData(const PexlarDataTableRow &newItem) override;
    std::vector<RectTransform *> ObjectsToResize() const override;

    int CellCount() const { return int(textComponents.size()); }
    // Adds this number of cells, or removes the last ones if it is negative.
    void EnsureCorrectComponentNum(int numTextComponentsToCreate);

    static void Describe(TypeDescription<PexlarDataTableComponent> type);

private:
    friend class PexlarDataTable;

    // Each label is in a cell of its own.
    std::vector<Ref<Label>> textComponents;
    int maxLinesToShow = 1;
};

// Rows of fields below a header. The lines between the column titles can be dragged, and a click on a title sorts by
// its column.
class PexlarDataTable : public ListViewCustom<PexlarDataTableComponent, PexlarDataTableRow> {
public:
    enum class SortDirection { Ascending, Descending, None };
    using RowDoubleClickAction = Delegate<void(PexlarDataTable &table, int row, int column)>;

    // Called with the cell that the user has double-clicked.
    RowDoubleClickAction rowDoubleClickAction;

    // Makes one column for each title. Columns without a given width keep theirs. New titles end sorting.
    void SetHeaderLabels(const std::vector<std::string> &headers, const std::vector<int> *columnWidths = nullptr);
    void RefreshHeaders();
    // Scrolls horizontally; the value goes from 0 to 1.
    void HorzScrollbarCallback(float value);

    bool AllowsColumnSort() const { return allowColumnSort; }
    void SetAllowColumnSort(bool does) { allowColumnSort = does; }
    // Sorts by the column whose title was just pressed.
    void OnColumnClicked();
    // Sorts by the column: at the first call in ascending order, at the second in descending order. The third call ends
    // sorting.
    void ToggleSort(SceneObject *column);
    int CurrentSortColumn() const { return currentSortColumnIdx; }
    SortDirection CurrentSortDirection() const { return currentSortDirection; }
    int CompareDataTableItem(const PexlarDataTableRow &x, const PexlarDataTableRow &y) const;

    // Copies the selected rows, or all rows if none is selected, to the clipboard, and returns the text. It begins with
    // the titles, unless a Command key is held.
    std::string CopyToClipboard() const;

    static void Describe(TypeDescription<PexlarDataTable> type);

protected:
    void OnCreated() override;
    float HeightOf(const PexlarDataTableRow &item) const override;
    void OnRowDoubleClicked(int index, PointerEvent &event) override;
    bool HandleKeys() override;

private:
    void TakeOwnRow();
    void EndSort();

    bool allowColumnSort = true;
    Ref<SceneObject> currentSortColumnObject;
    int currentSortColumnIdx = -1;
    SortDirection currentSortDirection = SortDirection::None;
    Ref<Image> sortIcon;
};

// A table that can also be copied as summaries: a few lines of text for each row, one line for each column.
class PexlarSummaryDataTable final : public PexlarDataTable {
public:
    struct SummaryColumn {
        // The dataType that marks the column with the level's name. Each summary begins with this name.
        static constexpr int levelName = 2;

        bool active = true;
        std::string headerStr;
        int dataType = 0;
    };

    const std::vector<SummaryColumn> *SummaryModeDef() const { return summary ? &*summary : nullptr; }
    void SetSummaryModeDef(std::vector<SummaryColumn> columns) { summary = std::move(columns); }

    std::string CopySingleToClipboard() const;

    static void Describe(TypeDescription<PexlarSummaryDataTable> type);

private:
    std::optional<std::vector<SummaryColumn>> summary;
};

}
