#pragma once

#include "Engine/UI/Desktop/PexlarConsoleLogger.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Selectable.h"
#include "LevelEditor/Configuration/PexlarCommonSettings.h"
#include "LevelEditor/Inspectors/PlainInspector.h"
#include "LevelEditor/LiveOps/PexlarTavroManager.h"

namespace LevelEditor {

// The base of the inspectors that run a tool on the live configuration. Beside its view stands a plain inspector with
// the settings, which also saves them.
//
// A tool lists its resources when it opens, and whenever the settings mean other ones. What it does with them then goes
// to the environment that they came from.
class ToolInspector : public AbstractInspectorController {
public:
    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override;
    void Refresh() override { FollowSettings(); }
    bool OnSave() override;
    // Something is being written: nobody closes the inspector before that is done.
    bool InWorkflow() const override { return settingsGroup && !settingsGroup->IsInteractable(); }

    // Lists the resources anew.
    virtual void OnRefreshTavroResources() = 0;
    // While the controls are off, other settings wait until they come on again.
    void SetElementsInteractable(bool is);
    bool IsInteractable() const { return interactable; }
    // To the tool's console.
    void LogMessage(std::string_view message, const Norvex::LogOptions &logOptions = {});

    static void Describe(TypeDescription<ToolInspector> type);

protected:
    using LogOptions = Norvex::LogOptions;
    using LogLevel = Kelvane::CommonSdk::LogLevel;

    void OnDestroyed() override;
    // The settings are there, and nothing has been listed yet.
    virtual void PrepareView() {}

    // None where the asset is of another type.
    template <typename Settings>
    Settings *SettingsAs() const {
        return dynamic_cast<Settings *>(assetToEdit.Get());
    }
    // Begins a listing: from here on everything goes to the settings' environment.
    PexlarTavroManager &SelectEnvironment();
    PexlarTavroManager &Manager() const { return *manager; }
    // For what changes resources: the settings stay as they are until the controls come on again.
    void LockSettings();
    // Asks before something is written, with the settings locked. What that will be is told in the console that comes
    // back, which the question shows. It begins with the environment.
    Norvex::PexlarConsoleLogger &Confirm(std::string_view title, std::string_view question, Action onOk);
    // Goes on while the user looks at another tab. One at a time.
    void Run(const Routine &newWork);
    // For answers that may come after the inspector has been closed.
    template <typename F>
    auto IfOpen(F answer) {
        return [self = Ref<ToolInspector>(this), answer](const auto &...result) {
            if (self)
                answer(result...);
        };
    }
    // "Info" with the mark of a success.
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
