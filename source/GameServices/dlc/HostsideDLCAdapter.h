#pragma once

#include "Foundation/Types.h"
#include "GameServices/dlc/DLCAdapter.h"

namespace gs::dlc {

// The platform's downloader. It keeps its files in the DownloadFolder, and answers by messages to HostsideDLCComponent.
class INativeDownloader {
public:
    // The object with that component. Several clients have theirs qualified by their identifiers.
    static constexpr std::string_view ReceiverName = "gsHostsideDLC";
    // Stands in a message for a text that is none.
    static constexpr std::string_view NoText = "hostsideNullArg";

    virtual ~INativeDownloader() = default;

    virtual void start(const std::string &dlcId, const OptionalText &json, int32_t priority, bool forceUpdate) = 0;
    virtual void fetchManifest(const std::string &dlcId) = 0;
    virtual OptionalText resolvePath(const std::string &pathname, bool dlcPriority) = 0;
    // None where it has no answer.
    virtual std::shared_ptr<const std::vector<std::string>> getDirectoryListing(const std::string &directory) = 0;
    virtual void setFileDownloadPriority(const std::string &dlcId, const std::string &pathname, int32_t priority) = 0;
};

// The native class that makes it.
class IDLCFactory {
public:
    static constexpr std::string_view ClassName = "com.pelloq.dlc.DLCFactory";

    virtual ~IDLCFactory() = default;
    virtual std::shared_ptr<INativeDownloader> createInstance() = 0;
};

// Only passes on. In a program without a native side, nothing is ever downloaded.
class HostsideDLCAdapter final : public DLCAdapter {
public:
    static void Describe(TypeDescription<HostsideDLCAdapter> type);

    void Init() override;
    void Start(const std::string &processedId, const OptionalText &json, int32_t priority, bool forceUpdate) override;
    OptionalText ResolvePath(const std::string &pathname, bool dlcPriority) override;
    DLC::Listing GetDirectoryListing(const std::string &directory) override;
    void SetFileDownloadPriority(const std::string &pathname, int32_t priority, const std::string &dlcId) override;
    void ApplicationDidEnterBackground() override {}
    void FetchManifest(const std::string &dlcId) override;

private:
    std::shared_ptr<INativeDownloader> downloader;
};

}
