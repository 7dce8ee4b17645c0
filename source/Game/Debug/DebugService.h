#pragma once

#include "Game/Debug/IDebugService.h"

#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Foundation/Asset.h"

namespace Tarrowby {

// Enables the debug tools on the devices of debugWhiteList, and on all if the configuration's root "debug" says so.
// Devices on that root's black list never get them.
class DebugService final : public Target, public IDebugService {
public:
    struct DebugServiceData {
        static void Describe(TypeDescription<DebugServiceData> type);

        WeakReference genericDebugButton;
        WeakReference genericDebugInputText;
        // Identifiers of devices: those of Device::UniqueId or of the identifier service.
        std::vector<std::string> debugWhiteList;
        // The path of the file with a new player's state.
        std::string baseStateWeakRef;
    };

    explicit DebugService(const DebugServiceData &data);

    // Devices that are on the white list until the program ends, even if the game restarts within it.
    static std::vector<std::string> &ListedForThisRun();

    bool Enabled() const override { return debugEnabled; }
    void SetEnabled(bool enabled) override;

    void Register(DebugCanvasView &view) override;
    bool Unregister(DebugCanvasView &view) override;
    void Register(SceneObject &object) override;
    bool Unregister(SceneObject &object) override;
    void Register(DebugHotKey &hotKey) override;
    bool Unregister(DebugHotKey &hotKey) override;
    const std::vector<Ref<DebugHotKey>> &HotKeys() const override { return debugHotKeys; }

    void LoadMainDebugCanvas() override;
    void SetMenu(DebugMenu *newMenu) override;
    DebugMenu *Menu() const override { return menu.Get(); }
    void CloseMenu() override;
    bool IsAnyMenuOpen() const override;
    // Calls back at once if there is a menu already.
    void OnDebugMenuCreated(const Action &handler);
    void RemoveOnDebugMenuCreated(const Action &handler) { debugMenuCreated.Remove(handler); }

    void CreateDebugButton(Transform &parent, Action clickAction, const std::string &buttonText,
                           Delegate<void(SceneObject *)> onCreated) override;
    void CreateDebugButton(Transform &parent, const EventList &clickEvent, const std::string &buttonText) override;
    void CreateDebugInputText(Transform &parent, Delegate<void(const std::string &)> textEditedAction,
                              const std::string &placeholderText) override;

    const std::vector<std::shared_ptr<BaseConfigRootWatcher>> &ConfigRootWatchers() const override {
        return configRootWatchers;
    }
    const std::vector<std::string> &ActiveTests() const override { return activeTests; }
    void SetActiveTests(std::vector<std::string> tests) override { activeTests = std::move(tests); }
    void DoGsReset() override;

    static void Describe(TypeDescription<DebugService> type);

private:
    void OnConfigChange(Norvex::ConfigChangeEvent &event);
    void Decide();
    bool MayShow() const;
    void Enable();
    void Disable();
    void Create(const WeakReference &model, Transform &parent, const Delegate<void(SceneObject &)> &onCreated);

    const DebugServiceData data;
    bool debugEnabled = false;
    bool mainCanvasLoaded = false;
    std::vector<Ref<DebugCanvasView>> debugCanvases;
    std::vector<Ref<SceneObject>> debugObjects;
    std::vector<Ref<DebugHotKey>> debugHotKeys;
    std::vector<std::shared_ptr<BaseConfigRootWatcher>> configRootWatchers;
    std::vector<std::string> activeTests;
    Ref<DebugMenu> menu;
    Signal<DebugService> debugMenuCreated;
};

class DebugServiceInstaller final : public Norvex::AbstractServiceInstaller<IDebugService, DebugService> {
public:
    static void Describe(TypeDescription<DebugServiceInstaller> type);

protected:
    void BindDependencies() override;
    void SetConfigurationObject() override;

private:
    DebugService::DebugServiceData data;
};

// Keeps its scene object active only while the debug tools are enabled.
class DebugObject final : public Component {
public:
    static void Describe(TypeDescription<DebugObject> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;
};

}
