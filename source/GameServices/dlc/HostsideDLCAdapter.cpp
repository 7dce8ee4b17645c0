/*
 * Forwards calls to the native downloader that Init obtains from the factory class. Before Init,
 * or where there is no such class, downloader is null: commands then do nothing and queries give
 * empty results.
 */
#include "GameServices/dlc/HostsideDLCAdapter.h"

#include "Foundation/Describe.h"

namespace gs::dlc {

void HostsideDLCAdapter::Init() {
    // The factory is looked up by name, so the program needs no link to it and may lack it.
    const Type *type = Type::Find(IDLCFactory::ClassName);
    downloader = type ? type->Create<IDLCFactory>()->createInstance() : nullptr;
}

void HostsideDLCAdapter::Start(const std::string &processedId, const OptionalText &json, int32_t priority,
                               bool forceUpdate) {
    if (downloader)
        downloader->start(processedId, json, priority, forceUpdate);
}

OptionalText HostsideDLCAdapter::ResolvePath(const std::string &pathname, bool dlcPriority) {
    return downloader ? downloader->resolvePath(pathname, dlcPriority) : std::nullopt;
}

// Gives an empty list, not nullopt, both without a downloader and when it has no answer.
DLC::Listing HostsideDLCAdapter::GetDirectoryListing(const std::string &directory) {
    const auto answer = downloader ? downloader->getDirectoryListing(directory) : nullptr;
    return answer ? *answer : std::vector<std::string>();
}

void HostsideDLCAdapter::SetFileDownloadPriority(const std::string &pathname, int32_t priority,
                                                 const std::string &dlcId) {
    if (downloader)
        downloader->setFileDownloadPriority(dlcId, pathname, priority);
}

void HostsideDLCAdapter::FetchManifest(const std::string &dlcId) {
    if (downloader)
        downloader->fetchManifest(dlcId);
}

void HostsideDLCAdapter::Describe(TypeDescription<HostsideDLCAdapter> type) { type.Constructor<>(); }
DESCRIBED_TYPE(HostsideDLCAdapter, "gs.dlc.HostsideDLCAdapter")

}
