#pragma once

#include "GameServices/dlc/DLC.h"

namespace gs::dlc {

// Calls the platform's downloader, whose answers come as messages: see HostsideDLCComponent.
class DLCAdapter {
public:
    virtual ~DLCAdapter() = default;

    virtual void Init() = 0;
    // The JSON describes the package, and may be missing.
    virtual void Start(const std::string &processedId, const OptionalText &json, int32_t priority,
                       bool forceUpdate) = 0;
    virtual OptionalText ResolvePath(const std::string &pathname, bool dlcPriority) = 0;
    virtual DLC::Listing GetDirectoryListing(const std::string &directory) = 0;
    virtual void SetFileDownloadPriority(const std::string &pathname, int32_t priority,
                                         const std::string &dlcId = std::string(DLC::DEFAULT_ID)) = 0;
    virtual void ApplicationDidEnterBackground() = 0;
    virtual void FetchManifest(const std::string &dlcId = std::string(DLC::DEFAULT_ID)) = 0;
};

}
