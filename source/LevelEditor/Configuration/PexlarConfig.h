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

// The workbench's configuration, and the objects that its start has created.
class PexlarConfig : public DataAsset, public IPexlarConfig {
public:
    static constexpr std::string_view PROJECT_WORKSPACE = "content/pexlar/workspace";

    // The configuration in use, or null.
    static PexlarConfig *Instance();
    static void SetInstance(PexlarConfig *config);

    // The first asset of configDB that is a T; null if there is none.
    template <std::derived_from<PexlarAbstractConfig> T>
    T *GetConfig() const {
        for (const Ref<PexlarAbstractConfig> &config : configDB) {
            if (T *const found = dynamic_cast<T *>(config.Get()))
                return found;
        }
        return nullptr;
    }
    PexlarConfigMain *MainConfig() const;
    // A service of the running game; null while no game runs.
    template <typename T>
    T *ResolveService() const {
        return static_cast<T *>(ResolveService(Type::Of<T>()));
    }
    void *ResolveService(const Type &service) const;

    // Shows the message. Without a window it is logged at the level of logType, and not at all for None. With a
    // hideDelay of 0 it stays until somebody closes it.
    Norvex::DesktopNotification *ShowNotifyAutohide(std::string_view message, float hideDelay = 3,
                                                    Norvex::NotifySequence sequenceType = Norvex::NotifySequence::None,
                                                    Norvex::InfoType logType = Norvex::InfoType::None);
    void ShowNotify(std::string_view message) override { ShowNotifyAutohide(message); }
    Norvex::DesktopNotification *ShowNotifySticky(std::string_view message) { return ShowNotifyAutohide(message, 0); }

    std::optional<std::string> FindHookClass(std::string_view key) const override;
    std::vector<std::string> HookClassKeys() const override;
    const CustomGenericDataEditorInfo *FindDataEditor(std::string_view valueTypeName) const override;

    // Starts the game or restarts it. completeCb is called when the game is ready.
    void RestartProjectContext(Action completeCb = {}) const;

    // The number of assets with a tab in the dialog for user settings.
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
    // Users who have seen an older version are offered the notes once.
    int32_t releaseVersion = 1;
    std::string releaseNotesURL;

    // These folders are set when the workbench starts, and again whenever the project's tree is loaded.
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
