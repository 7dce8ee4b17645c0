#pragma once

#include "Engine/UI/Desktop/PexlarConsoleLogger.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Selectable.h"
#include "LevelEditor/Configuration/PexlarCommonSettings.h"
#include "LevelEditor/Inspectors/PlainInspector.h"
#include "LevelEditor/LiveOps/PexlarTavroManager.h"

namespace LevelEditor {

// The base class of the inspectors that run a tool on the live configuration. The settings beside the tool choose on
// which of the configuration's resources it works. OnRefreshTavroResources lists these at the start, and whenever the
// choice changes.
class ToolInspector : public AbstractInspectorController {
public:
    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override;
    void Refresh() override { FollowSettings(); }
    bool OnSave() override;
    // True while something is being written: the inspector can't be closed before that is done.
    bool InWorkflow() const override { return settingsGroup && !settingsGroup->IsInteractable(); }

    virtual void OnRefreshTavroResources() = 0;
    // Enables or disables the controls. Changed settings only take effect once the controls are enabled again.
    void SetElementsInteractable(bool is);
    bool IsInteractable() const { return interactable; }
    // Writes to the tool's console.
    void LogMessage(std::string_view message, const Norvex::LogOptions &logOptions = {});

    static void Describe(TypeDescription<ToolInspector> type);

protected:
    using LogOptions = Norvex::LogOptions;
    using LogLevel = Kelvane::CommonSdk::LogLevel;

    void OnDestroyed() override;
    // Called when the settings are available, before any resources are listed.
    virtual void PrepareView() {}

    // Null if the settings are of another type.
    template <typename Settings>
    Settings *SettingsAs() const {
        return dynamic_cast<Settings *>(assetToEdit.Get());
    }
    // Makes Manager() return the manager of the settings' environment. Called before resources are listed.
    PexlarTavroManager &SelectEnvironment();
    PexlarTavroManager &Manager() const { return *manager; }
    // Disables the controls and the settings, for work that changes resources. Enabling the controls also enables the
    // settings again.
    void LockSettings();
    // Asks the user before something is written, with the settings locked. Returns a console inside the question, to
    // which the caller writes what will be done. Its first line names the environment.
    Norvex::PexlarConsoleLogger &Confirm(std::string_view title, std::string_view question, Action onOk);
    // Runs the routine, which goes on while the user looks at another tab. Only one can run at a time.
    void Run(const Routine &newWork);
    // Wraps a callback for an answer that may come after the inspector has been closed: it does nothing then.
    template <typename F>
    auto IfOpen(F answer) {
        return [self = Ref<ToolInspector>(this), answer](const auto &...result) {
            if (self)
                answer(result...);
        };
    }
    static LogOptions Success() { return {.logLevel = LogLevel::Info, .success = true}; }

    Ref<Norvex::PexlarConsoleLogger> consoleLogger;
    std::vector<Ref<Selectable>> interactionElements;

private:
    void BindSettings();
    void FollowSettings();

    Ref<PlainInspector> settingsInspector;
    Ref<CanvasGroup> settingsGroup;

    std::shared_ptr<PexlarTavroManager> manager;
    size_t currentSettingsHash = 0;
    bool interactable = true;
    Routine work;
};

}
