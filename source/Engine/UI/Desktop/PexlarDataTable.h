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
    // Its identity for its owner, and what lies behind it.
    std::string hash;
    std::any dataTag;
    // One for each column.
    std::vector<std::shared_ptr<AbstractGenericDataField>> fields;

    // With tabs between the fields, and none at the end.
    std::string ToString() const;
};

using PexlarDataTableRow = std::shared_ptr<PexlarDataTableItem>;

class PexlarDataTableComponent final : public ListViewItem<PexlarDataTableRow> {
public:
    void SetData(const PexlarDataTableRow &newItem) override;
    std::vector<RectTransform *> ObjectsToResize() const override;

    int CellCount() const { return int(textComponents.size()); }
    // Adds as many cells, or takes away the last ones.
    void EnsureCorrectComponentNum(int numTextComponentsToCreate);

    static void Describe(TypeDescription<PexlarDataTableComponent> type);

private:
    friend class PexlarDataTable;

    // Each stands in a cell of its own.
    std::vector<Ref<Label>> textComponents;
    int maxLinesToShow = 1;
};

// Rows of fields below a header: the lines between the titles can be dragged, and a click on one sorts by its column.
class PexlarDataTable : public ListViewCustom<PexlarDataTableComponent, PexlarDataTableRow> {
public:
    enum class SortDirection { Ascending, Descending, None };
    using RowDoubleClickAction = Delegate<void(PexlarDataTable &table, int row, int column)>;

    // Where the user double-clicks a cell.
    RowDoubleClickAction rowDoubleClickAction;

    // One column for each. Widths that are left out stay as they are. Under other titles no sort stays.
    void SetHeaderLabels(const std::vector<std::string> &headers, const std::vector<int> *columnWidths = nullptr);
    void RefreshHeaders();
    // Scrolls sideways; the value goes from 0 to 1.
    void HorzScrollbarCallback(float value);

    bool AllowsColumnSort() const { return allowColumnSort; }
    void SetAllowColumnSort(bool does) { allowColumnSort = does; }
    // Of the title that was just pressed.
    void OnColumnClicked();
    // The first time upwards, then downwards, then not at all.
    void ToggleSort(SceneObject *column);
    int CurrentSortColumn() const { return currentSortColumnIdx; }
    SortDirection CurrentSortDirection() const { return currentSortDirection; }
    int CompareDataTableItem(const PexlarDataTableRow &x, const PexlarDataTableRow &y) const;

    // The selected rows, or all, below the titles; a Command key leaves those out. The clipboard gets it too.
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

// A table that can also tell of each row in a few lines, one for each column.
class PexlarSummaryDataTable final : public PexlarDataTable {
public:
    struct SummaryColumn {
        // Of the level's name, which heads the lines.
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
