#pragma once

#include "Engine/UI/Desktop/LogOptions.h"
#include "Foundation/Asset.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Canvas.h"
#include "LevelEditor/Configuration/IPexlarConfig.h"
#include "LevelEditor/Configuration/PexlarAbstractConfig.h"

namespace Norvex {
class DesktopNotification;
class NotificationsManager;
}

namespace Hostside {
class EventSystem;
}

namespace LevelEditor {

class BlockSnapshotTaker;
class GameBeside;
class IProjectInspectorManager;
class PexlarConfigMain;
struct RootDirectoryInfo;

// The workbench's configuration, and what its start has made.
class PexlarConfig : public DataAsset, public IPexlarConfig {
public:
    static constexpr std::string_view PROJECT_WORKSPACE = "content/pexlar/workspace";

    // The one in use, or none.
    static PexlarConfig *Instance();
    static void SetInstance(PexlarConfig *config);

    // The first asset of the list that is a T.
    template <std::derived_from<PexlarAbstractConfig> T>
    T *GetConfig() const {
        for (const Ref<PexlarAbstractConfig> &config : configDB) {
            if (T *const found = dynamic_cast<T *>(config.Get()))
                return found;
        }
        return nullptr;
    }
    PexlarConfigMain *MainConfig() const;
    // A service of the running game; none while no game runs.
    template <typename T>
    T *ResolveService() const {
        return static_cast<T *>(ResolveService(Type::Of<T>()));
    }
    void *ResolveService(const Type &service) const;

    // Without a window the message goes into the log, as its type says. 0 seconds: until somebody closes it.
    Norvex::DesktopNotification *ShowNotifyAutohide(std::string_view message, float hideDelay = 3,
                                                    Norvex::NotifySequence sequenceType = Norvex::NotifySequence::None,
                                                    Norvex::InfoType logType = Norvex::InfoType::None);
    void ShowNotify(std::string_view message) override { ShowNotifyAutohide(message); }
    Norvex::DesktopNotification *ShowNotifySticky(std::string_view message) { return ShowNotifyAutohide(message, 0); }

    std::optional<std::string> FindHookClass(std::string_view key) const override;
    std::vector<std::string> HookClassKeys() const override;
    const CustomGenericDataEditorInfo *FindDataEditor(std::string_view valueTypeName) const override;

    // Starts the game anew, or for the first time. The action comes when it has been prepared.
    void RestartProjectContext(Action completeCb = {}) const;

    // The assets that have a tab among the user's settings.
    int32_t GetNumValidUserSettings() const;

    Camera *GameContextCamera() const;
    EventSystem *GameContextEventSystem() const;
    Transform *GenericContextTransform() const;

    Signal<PexlarConfig> onOpenUserSettingsDialog;
    Signal<PexlarConfig> OnKeyMapSettingsChanged;
    Signal<PexlarConfig> OnSearchSubRootsSettingsChanged;
    void RaiseOpenUserSettingsDialog() { onOpenUserSettingsDialog.Raise(); }
    void RaiseKeyMapSettingsChanged() { OnKeyMapSettingsChanged.Raise(); }
    void RaiseSearchSubRootsSettingsChanged() { OnSearchSubRootsSettingsChanged.Raise(); }

    std::vector<Ref<PexlarAbstractConfig>> configDB;
    // Who has seen an older one is offered the notes once.
    int32_t releaseVersion = 1;
    std::string releaseNotesURL;

    // What the start and the project's tree put here.
    const RootDirectoryInfo *userSandboxFolder = nullptr;
    const RootDirectoryInfo *stagingFolder = nullptr;
    Ref<GameBeside> configInjector;
    Ref<Norvex::NotificationsManager> notificationsManager;
    Ref<CanvasScaler> canvasScaler;
    Ref<BlockSnapshotTaker> blockSnapshotTaker;
    Ref<IProjectInspectorManager> ProjectInspectorMgr;

    static void Describe(TypeDescription<PexlarConfig> type);
};

}
