#pragma once

#include "GameServices/dlc/DLC.h"
#include "GameServices/net/Network.h"
#include "GameServices/popup/BasePopupFactory.h"

#include <set>

namespace gs::popup {

// Downloads the pictures of popups ahead of time, as the package "crm", and loads them when a popup is built. They stay
// in memory until nobody uses them any more.
class DLCPopupFactory final : public BasePopupFactory {
public:
    static constexpr std::string_view DLC_ID = "crm";

    static void Describe(TypeDescription<DLCPopupFactory> type);

    PopupFactory &init(system::SystemServices &newSystem, cache::CacheManager &cache, dlc::DLC &newDlc,
                       net::Network &newNetwork) override;
    void updateFileCache(const std::vector<std::string> &files) override;
    // Whether all files are on the device, and none was unreadable.
    bool filesValid(const std::vector<std::string> &files) override;
    bool filesLoaded(const std::vector<std::string> &files) override;
    void unloadFile(const std::string &address) override;

    // Returns the name of a file in the package: its URL without scheme and host, and without escapes. Throws an
    // ArgumentError for a URL without a path.
    static std::string NameOf(std::string_view address);

protected:
    Object *LoadedFile(const std::string &address) override;
    void LoadFile(const std::string &address) override;

private:
    struct CachedTexture {
        Owned<Texture2D> texture;
        int32_t references = 0;
    };

    void OnFileLoaded(const std::string &address, const std::string &localAddress,
                      const net::NetworkResponse &response);

    Ref<dlc::DLC> dlc;
    Ref<net::Network> network;
    // The keys are the names of the files.
    std::map<std::string, CachedTexture, std::less<>> cachedTextures;
    std::set<std::string, std::less<>> unreadable;
};

}
