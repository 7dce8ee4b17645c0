/*
 * Shows a tab-separated report from the economy tester settings in a data table. OnGenerateReport
 * empties the table and asks the settings for a report, whose text comes back through a callback
 * to ShowReport, while messages go to LogMessage.
 */
#include "LevelEditor/Economy/EconTesterInspectorController.h"

#include "Engine/UI/Desktop/PexlarDataTable.h"
#include "Foundation/Text.h"
#include "LevelEditor/Economy/EconomyTesterSettings.h"

namespace LevelEditor {

using Inspector = EconTesterInspectorController;

void Inspector::PrepareView() { econTesterDataTable->rowDoubleClickAction = {this, &Inspector::OnDataTableOpenURL}; }

void Inspector::OnGenerateReport() {
    auto *const settings = SettingsAs<EconomyTesterSettings>();
    if (!settings)
        return;
    // Emptied before the report is made, so that no old rows remain if none comes back.
    econTesterDataTable->DataSource()->Clear();
    settings->GenerateReport(
        IfOpen([this](std::string_view report) { ShowReport(report); }),
        IfOpen([this](std::string_view message, const LogOptions &options) { LogMessage(message, options); }));
}

void Inspector::ShowReport(std::string_view report) {
    const std::vector<std::string> lines = Split(report, '\n');
    // A header alone has nothing to show, so the table stays empty.
    if (lines.size() < 2)
        return;
    std::vector<std::string> header = Split(lines.front(), '\t');
    std::vector<Norvex::PexlarDataTableRow> rows;
    for (const std::string &line : std::span(lines).subspan(1)) {
        // The header gets as many cells as the widest line has.
        header.resize(std::max(header.size(), Split(line, '\t').size()));
        if (Trim(line).empty())
            continue;
        const auto row = std::make_shared<Norvex::PexlarDataTableItem>();
        for (std::string &cell : Split(line, '\t'))
            row->fields.push_back(std::make_shared<Norvex::GenericDataField<std::string>>(std::move(cell)));
        rows.push_back(row);
    }
    econTesterDataTable->SetHeaderLabels(header);
    econTesterDataTable->DataSource()->Replace(std::move(rows));
}

void Inspector::Describe(TypeDescription<EconTesterInspectorController> type) {
    type.Base<ToolInspector>().Fields<&Inspector::econTesterDataTable>().Methods<&Inspector::OnGenerateReport>();
}
DESCRIBED_TYPE(EconTesterInspectorController, "LevelEditor.EconTesterInspectorController")

}
