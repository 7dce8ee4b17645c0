#pragma once

#include "LevelEditor/Workbench/PexlarHotKeyManager.h"

namespace LevelEditor {

// The keys that work anywhere in the workbench: "Play", "Turn" and "Settings" in the context "Workbench". Lies beside
// the canvas, as dialogs switch off the contexts of the canvas and of objects above it.
class WorkbenchKeys final : public Component {
public:
    static constexpr std::string_view context = "Workbench";

    void HandleHotKey(const std::string &actionData);

    static void Describe(TypeDescription<WorkbenchKeys> type);

protected:
    void OnStart() override;

private:
    Ref<PexlarHotKeyMappingDefinition> keys;
};

}
