/*
 * Builds one row per rated move: the move as text, its total quality, then its separate qualities
 * in the order in which they are stored.
 */
#include "LevelEditor/MoveAI/MoveQualityTable.h"

#include "Foundation/Format.h"

namespace LevelEditor::MoveQualityTable {

void SetupHeaders(Norvex::PexlarDataTable &table) {
    const std::vector<int> widths{112, 78, 136, 78, 98, 94, 78};
    // The labels after the total must follow the order of the stored quality values, since Show
    // adds those by position and without names.
    table.SetHeaderLabels({"Move", "Total Q", "Broken Block Q", "Goal Q", "Created Q", "Combo Q", "Diff Q"}, &widths);
}

void Show(Norvex::PexlarDataTable &table, const std::vector<MoveAI::MoveQualityInfo> &qualities) {
    std::vector<Norvex::PexlarDataTableRow> rows;
    for (const MoveAI::MoveQualityInfo &quality : qualities) {
        auto row = std::make_shared<Norvex::PexlarDataTableItem>();
        const auto &[from, to] = quality.move;
        row->fields.push_back(std::make_shared<Norvex::GenericDataField<std::string>>(
            Format("[{0},{1}] -> [{2},{3}]", from.x, from.y, to.x, to.y)));
        row->fields.push_back(std::make_shared<Norvex::GenericDataField<float>>(quality.TotalQuality()));
        for (const float value : quality.qualityValues)
            row->fields.push_back(std::make_shared<Norvex::GenericDataField<float>>(value));
        rows.push_back(std::move(row));
    }
    // Replaces the rows of an earlier call, so an empty list of qualities clears the table.
    table.DataSource()->Replace(std::move(rows));
}

}
