/*
 * Holds the process-wide configuration and gives tools one place to reach the main settings, the
 * services, the notifications and the game beside the workbench. Lookups go through MainConfig and
 * requests to the game through configInjector. Either may be absent, and the methods then return
 * null or an empty result, or do nothing.
 */
#include "LevelEditor/Configuration/PexlarConfig.h"

#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Desktop/NotificationsManager.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Foundation/ProcessState.h"
#include "LevelEditor/Configuration/GameBeside.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"

namespace LevelEditor {

// The Ref is constant-initialised, so it can be used while the static objects of other files are
// still being set up.
static constinit ProcessWide<Ref<PexlarConfig>> active;

PexlarConfig *PexlarConfig::Instance() { return active.Get().Get(); }
void PexlarConfig::SetInstance(PexlarConfig *config) { active.Get() = config; }
IPexlarConfig *IPexlarConfig::Current() { return PexlarConfig::Instance(); }

PexlarConfigMain *PexlarConfig::MainConfig() const { return GetConfig<PexlarConfigMain>(); }

void *PexlarConfig::ResolveService(const Type &service) const {
    // The container is asked only while a project context exists; before that, each service
    // resolves to null.
    if (!Norvex::RootProjectContext::Instance())
        return nullptr;
    const Norvex::ServiceObject found = Norvex::Services::Container().Resolve(service);
    // The caller gets a bare pointer, which doesn't keep the service alive.
    return found ? found.As(service).get() : nullptr;
}

Norvex::DesktopNotification *PexlarConfig::ShowNotifyAutohide(std::string_view message, float hideDelay,
                                                              Norvex::NotifySequence sequenceType,
                                                              Norvex::InfoType logType) {
    // Without a manager the message goes to the log and null is returned, so callers must check
    // the result before they use the notification.
    if (notificationsManager)
        return notificationsManager->ShowNotifyAutohide(message, hideDelay, sequenceType, logType);
    auto &logger = Norvex::Services::GetLogger<PexlarConfig>();
    // Only these three types are logged, and a message of another type is dropped here.
    if (logType == Norvex::InfoType::Error)
        logger.Error("{0}", message);
    else if (logType == Norvex::InfoType::Warning)
        logger.Warn("{0}", message);
    else if (logType == Norvex::InfoType::Normal)
        logger.Info("{0}", message);
    return nullptr;
}

std::optional<std::string> PexlarConfig::FindHookClass(std::string_view key) const {
    const PexlarConfigMain *const main = MainConfig();
    const auto *const found = main ? main->namespaces.FindNamespace(key) : nullptr;
    // The full name is returned as a text of its own; nullopt means that there is no main
    // configuration or no such key.
    return found ? std::optional(found->FullNamespace()) : std::nullopt;
}

std::vector<std::string> PexlarConfig::HookClassKeys() const { return PexlarConfigMain::AvailableNamespaces(true); }

const CustomGenericDataEditorInfo *PexlarConfig::FindDataEditor(std::string_view valueTypeName) const {
    const PexlarConfigMain *const main = MainConfig();
    if (!main)
        return nullptr;
    const auto &known = main->uiSettings.customGenericDataEditors;
    // If two editors name the same type, the first in the list is used.
    const auto found = std::ranges::find(known, valueTypeName, &CustomGenericDataEditorInfo::valueTypeName);
    // The pointer leads into the vector itself, so a change to that vector can invalidate it.
    return found == known.end() ? nullptr : &*found;
}

void PexlarConfig::RestartProjectContext(Action completeCb) const {
    // The routine runs on configInjector, because this asset is no component. Without an injector
    // nothing starts, and completeCb isn't called.
    if (configInjector)
        configInjector->StartRoutine(configInjector->RestartProjectContext(std::move(completeCb)));
}

int32_t PexlarConfig::GetNumValidUserSettings() const {
    // Null entries are skipped, and so are assets without a heading, which have no tab.
    return int32_t(std::ranges::count_if(configDB, [](const Ref<PexlarAbstractConfig> &config) {
        return config && !config->userSettingsInfo.tabHeading.empty();
    }));
}

Camera *PexlarConfig::GameContextCamera() const {
    // The camera set for the game's view comes first. The main camera is the fallback, and is
    // asked for only while a project context exists.
    if (configInjector && configInjector->gameContextCamera)
        return configInjector->gameContextCamera.Get();
    return Norvex::RootProjectContext::Instance() ? Norvex::ICameraService::Main() : nullptr;
}
EventSystem *PexlarConfig::GameContextEventSystem() const {
    return configInjector ? configInjector->GameContextEventSystem() : nullptr;
}
Transform *PexlarConfig::GenericContextTransform() const {
    return configInjector ? configInjector->GenericContextTransform() : nullptr;
}

void PexlarConfig::Describe(TypeDescription<PexlarConfig> type) {
    type.Base<DataAsset>()
        .Fields<&PexlarConfig::configDB, &PexlarConfig::releaseVersion, &PexlarConfig::releaseNotesURL>();
}
DESCRIBED_TYPE(PexlarConfig, "LevelEditor.PexlarConfig")

}
