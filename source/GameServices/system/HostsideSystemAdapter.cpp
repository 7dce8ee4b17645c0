#include "GameServices/system/HostsideSystemAdapter.h"

#include "CommonSdk/Injection/HostCommonService.h"
#include "CommonSdk/Platform/PlatformIdentifiers.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "GameServices/system/HostsideSystemServices.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Device/Platform.h"

#include <ifaddrs.h>
#include <netpacket/packet.h>

namespace gs::system {

static constinit ProcessWide<std::shared_ptr<IDeeplinkActivity>> deeplinkActivity;

std::filesystem::path AndroidDataPath::GetPath(Paths dir) {
    const log::DefaultLogger logger = LoggerFactory::GetLogger<AndroidDataPath>();
    if (dir == Paths::FilesDir) {
        logger.Debug("Got internal path: {0}", Folders::PersistentData());
        return Folders::PersistentData();
    }
    if (dir != Paths::ExternalFilesDir)
        logger.Warn("{0}doesn't have a setted path", dir);
    return {};
}

void HostsideSystemAdapter::SetDeeplinkActivity(std::shared_ptr<IDeeplinkActivity> activity) {
    deeplinkActivity.Get() = std::move(activity);
}

void HostsideSystemAdapter::InitDeeplinks(HostsideSystemServicesComponent &component) {
    const std::shared_ptr<IDeeplinkActivity> activity = deeplinkActivity.Get();
    if (!activity)
        return;
    activity->SetGameObject(component.Name());
    for (const std::string &link : activity->TakeDeeplinks())
        component.DeeplinkCalled(link);
}

void HostsideSystemAdapter::GetAdvertisingIdentifierAsync(const environment::Environment &, DeviceInfo &,
                                                          const IdentifierCallback &callback) {
    using namespace Kelvane::CommonSdk;
    // A client can run without the common library, but then there is no advertising identifier.
    if (!HostCommonService::IsRunning())
        return;
    HostCommonService::Service().PlatformIdentifiersFactory()->GetPlatformIdentifiers()->Then(
        [callback](const PlatformIdentifiers &identifiers) {
            const std::string &id = identifiers.advertisingId.id;
            callback(id.empty() ? std::nullopt : OptionalText(id));
        });
}

OptionalText HostsideSystemAdapter::GetMACAddress() const {
    ifaddrs *first = nullptr;
    if (getifaddrs(&first) != 0)
        return std::nullopt;
    const std::unique_ptr<ifaddrs, void (*)(ifaddrs *)> interfaces(first, freeifaddrs);
    for (const ifaddrs *next = first; next; next = next->ifa_next) {
        if (!next->ifa_addr || next->ifa_addr->sa_family != AF_PACKET)
            continue;
        const auto &link = *reinterpret_cast<const sockaddr_ll *>(next->ifa_addr);
        const ByteView address(link.sll_addr, std::min<size_t>(link.sll_halen, sizeof link.sll_addr));
        if (std::ranges::any_of(address, std::identity()))
            return ToHex(address, LetterCase::Upper);
    }
    return std::nullopt;
}

OptionalText HostsideSystemAdapter::GetUserId() const { return Device::UniqueId(); }

bool HostsideSystemAdapter::IsMobilePlatform() const { return Hostside::Platform::IsMobile; }

bool HostsideSystemAdapter::CanStoreFiles() const { return IsMobilePlatform() || Hostside::Platform::IsStandalone; }

int64_t HostsideSystemAdapter::GetDriveAvailableFreeSpace() const {
    const int64_t free = Device::FreeSpace();
    if (free == 0 && Device::TotalSpace() == 0)
        LoggerFactory::GetLogger<HostsideSystemAdapter>().Error("Error fetching filesystem available disk space");
    return free;
}

std::vector<std::filesystem::path> HostsideSystemAdapter::AlternativePersistentDataPaths() const {
    std::vector folders{AndroidDataPath::GetPath(AndroidDataPath::Paths::FilesDir),
                        AndroidDataPath::GetPath(AndroidDataPath::Paths::ExternalFilesDir)};
    std::erase(folders, std::filesystem::path());
    return folders;
}

void HostsideSystemAdapter::Describe(TypeDescription<HostsideSystemAdapter>) {}
DESCRIBED_TYPE(HostsideSystemAdapter, "gs.system.HostsideSystemAdapter")

}
