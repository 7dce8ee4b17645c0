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

// Has the files downloaded to the device.
class DLCAssetManager final : public AssetManager {
public:
    explicit DLCAssetManager(dlc::DLC &dlc) : dlc(dlc) {}

    void LoadAssets(const std::vector<std::string> &files) override;
    // None for a file that is not there.
    OptionalText resolvePath(const OptionalText &path) override;

    // The names are whole addresses.
    static Dictionary GenerateManifestWith(const std::vector<std::string> &files);

    static void Describe(TypeDescription<DLCAssetManager> type);

private:
    dlc::DLC &dlc;
};

// On the web: asks for each file once, and leaves the rest to the browser.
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
