#pragma once

#include "Foundation/Types.h"
#include "GameServices/crm/v3/AssetManager.h"

namespace gs::dlc {
class DLC;
}
namespace gs::net {
class Network;
}

namespace gs::crm::v3 {

// Downloads the campaigns' files to the device with the DLC service.
class DLCAssetManager final : public AssetManager {
public:
    explicit DLCAssetManager(dlc::DLC &dlc) : dlc(dlc) {}

    void LoadAssets(const std::vector<std::string> &files) override;
    // Returns nullopt if the file isn't on the device.
    OptionalText resolvePath(const OptionalText &path) override;

    // Returns a manifest for the downloader, in which the files' names are whole URLs.
    static Dictionary GenerateManifestWith(const std::vector<std::string> &files);

    static void Describe(TypeDescription<DLCAssetManager> type);

private:
    dlc::DLC &dlc;
};

// For the web: requests the files early, so that the browser caches them.
class MemoryAssetManager final : public AssetManager {
public:
    explicit MemoryAssetManager(net::Network &network) : network(network) {}

    void LoadAssets(const std::vector<std::string> &addresses) override;
    OptionalText resolvePath(const OptionalText &path) override { return path; }

    static void Describe(TypeDescription<MemoryAssetManager> type);

private:
    net::Network &network;
};

}
