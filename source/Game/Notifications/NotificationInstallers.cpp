#include "Game/Notifications/BaseNotification.h"
#include "Game/Notifications/NotificationService.h"
#include "Game/Notifications/NotificationSettings.h"
#include "Game/Notifications/NullNotificationService.h"
#include "Game/Notifications/Schedulers.h"

#include "Engine/Services/Configuration/EnvironmentData.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Foundation/Describe.h"
#include "NotificationsSdk/NotificationsInjector.h"

namespace Tarrowby {

using namespace Norvex;
using namespace Kelvane::NotificationsSdk;
using IGameNotificationService = Tarrowby::INotificationService;

// The base class is given the service and the settings along with their interfaces. This class
// adds what the service needs to be constructed: the client it sends through, and a configuration
// built from the two fields below.
class NotificationServiceInstaller final
    : public ServiceWithSettingsInstaller<NotificationService, NotificationSettings, IGameNotificationService,
                                          INotificationSettings> {
public:
    static void Describe(TypeDescription<NotificationServiceInstaller> type) {
        using Self = NotificationServiceInstaller;
        type.Base<ServiceWithSettingsInstaller>().Fields<&Self::androidChannels, &Self::defaultAndroidChannelName>();
    }

private:
    void BindDependencies() override {
        // The base class's own dependencies are bound first, and the client is added to them.
        ServiceWithSettingsInstaller::BindDependencies();
        Services().BindFromMethod<IClientNotificationService>([](const Type &) {
            // Init has to precede Service, which is why both sit in the same factory. The appId is
            // text and must be a whole number within the range of int32_t.
            HostsideNotificationsService::Init(Parse<int32_t>(ServiceRef<PlatformData>()->appId));
            return HostsideNotificationsService::Service();
        });
    }
    void SetConfigurationObject() override {
        // NotificationService names this configuration in its description and receives it in its
        // constructor. It is filed under the interface, not under the class.
        Services().SetServiceConfigurationObject<IGameNotificationService>(
            std::make_shared<NotificationService::Config>(
                NotificationService::Config{androidChannels, defaultAndroidChannelName}));
    }

    std::vector<ChannelInformation> androidChannels;
    std::string defaultAndroidChannelName;
};
DESCRIBED_TYPE(NotificationServiceInstaller, "Tarrowby.NotificationServiceInstaller")

class LocalNotificationsInstaller final : public AssetInstaller {
public:
    void InstallBindings() override {
        Services().Bind<INotifier, AndroidNotifier>();
        // The scheduler's class is a setting of this asset, so it can be exchanged without
        // touching the code. The field has no usable default, and Require gets its name to report.
        Services().Bind(Type::Of<IScheduler>(), Require(localSchedulerType, "localSchedulerType")).NonLazy();
        // This is the configuration type of DefaultScheduler, whichever class was chosen above.
        // Another scheduler must be able to work with it.
        const auto config = std::make_shared<DefaultScheduler::Config>();
        // The list is taken over in its order and without a filter, so an entry that appears twice
        // is passed on twice.
        for (const Ref<BaseNotification> &notification : availableLocalNotifications->notifications)
            config->Notifications.push_back(notification);
        Services().SetServiceConfigurationObject<IScheduler>(config);
    }
    static void Describe(TypeDescription<LocalNotificationsInstaller> type) {
        using Self = LocalNotificationsInstaller;
        type.Base<AssetInstaller>().Fields<&Self::localSchedulerType, &Self::availableLocalNotifications>();
    }

private:
    const Type *localSchedulerType = nullptr;
    // The asset that lists the notifications to schedule. It must be set, as InstallBindings reads
    // it without a check.
    Ref<NotificationList> availableLocalNotifications;
};
DESCRIBED_TYPE(LocalNotificationsInstaller, "Tarrowby.LocalNotificationsInstaller")

// For builds without notifications.
class NullNotificationServiceInstaller final : public AssetInstaller {
public:
    void InstallBindings() override {
        // Code that asks for the service still gets an object, so it needs no special case for
        // such builds.
        Services().Bind<IGameNotificationService, NullNotificationService>();
        Services().Bind<INotifier, NullNotifier>();
        // The settings are the real class even here, so code that reads or changes them goes on
        // working. The factory creates them, because they are a state handler that can be
        // persisted.
        Services().BindFromMethod<INotificationSettings>(
            [](const Type &) { return ServiceRef<IStateHandlerFactory>()->Create<NotificationSettings>(); });
    }
    static void Describe(TypeDescription<NullNotificationServiceInstaller> type) { type.Base<AssetInstaller>(); }
};
DESCRIBED_TYPE(NullNotificationServiceInstaller, "Tarrowby.NullNotificationServiceInstaller")

void NullNotificationService::Describe(TypeDescription<NullNotificationService> type) {
    type.Interface<IGameNotificationService>();
}
DESCRIBED_TYPE(NullNotificationService, "Tarrowby.NullNotificationService")

void NotificationSettings::Describe(TypeDescription<NotificationSettings> type) {
    type.Base<PersistableStateHandler>().Interface<INotificationSettings>();
}
DESCRIBED_TYPE(NotificationSettings, "Tarrowby.NotificationSettings")

}
