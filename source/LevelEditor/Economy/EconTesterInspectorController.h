#pragma once

#include "LevelEditor/LiveOps/ToolInspector.h"

namespace Norvex {
class PexlarDataTable;
}

namespace LevelEditor {

// Makes the reports of the economy tester, and shows them as tables.
class EconTesterInspectorController final : public ToolInspector {
public:
    void OnGenerateReport();
    // Resources are only loaded for a report.
    void OnRefreshTavroResources() override {}

    static void Describe(TypeDescription<EconTesterInspectorController> type);

protected:
    void PrepareView() override;

private:
    void ShowReport(std::string_view report);

    Ref<Norvex::PexlarDataTable> econTesterDataTable;
};

}
