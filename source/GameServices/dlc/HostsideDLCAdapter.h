#pragma once

#include "Foundation/Types.h"
#include "GameServices/dlc/DLCAdapter.h"

namespace gs::dlc {

// The platform's downloader. It keeps its files in the DownloadFolder, and answers by messages to HostsideDLCComponent.
class INativeDownloader {
public:
    // The name of the scene object with the HostsideDLCComponent. If there are several clients, their identifiers are
    // added to the name.
    static constexpr std::string_view ReceiverName = "gsHostsideDLC";
    // Stands for a missing text in a message.
    static constexpr std::string_view NoText = "hostsideNullArg";

    virtual ~INativeDownloader() = default;

    virtual void start(const std::string &dlcId, const OptionalText &json, int32_t priority, bool forceUpdate) = 0;
    virtual void fetchManifest(const std::string &dlcId) = 0;
    virtual OptionalText resolvePath(const std::string &pathname, bool dlcPriority) = 0;
    // Null if the downloader has no answer.
    virtual std::shared_ptr<const std::vector<std::string>> getDirectoryListing(const std::string &directory) = 0;
    virtual void setFileDownloadPriority(const std::string &dlcId, const std::string &pathname, int32_t priority) = 0;
};

// The native class that makes the downloader.
class IDLCFactory {
public:
    static constexpr std::string_view ClassName = "com.pelloq.dlc.DLCFactory";

    virtual ~IDLCFactory() = default;
    virtual std::shared_ptr<INativeDownloader> createInstance() = 0;
};

// Passes the calls on to the platform's downloader. In a program without an IDLCFactory, nothing is ever downloaded.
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
