#pragma once

#include "LevelEditor/Workbench/PexlarHotKeyManager.h"

namespace LevelEditor {

// The keys that work anywhere in the workbench: "Play", "Turn" and "Settings" in the context "Workbench". Don't add
// this component to the canvas or one of its parents: opening a dialog could then switch off these keys for good.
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
