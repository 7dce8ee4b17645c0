#pragma once

#include "GameServices/popup/Popup.h"

namespace gs::cache {
class CacheManager;
}
namespace gs::dlc {
class DLC;
}
namespace gs::net {
class Network;
}

namespace gs::popup {

// Knows which pictures the popup of a campaign event needs, gets them onto the device ahead of time, and builds the
// popup once they are there.
class PopupFactory {
public:
    virtual ~PopupFactory() = default;

    // Returns itself.
    virtual PopupFactory &init(system::SystemServices &system, cache::CacheManager &cache, dlc::DLC &dlc,
                               net::Network &network) = 0;
    // The URLs of the event's pictures. One that is needed twice is listed twice.
    virtual std::vector<std::string> getFilesForEvent(const Dictionary &event) = 0;
    virtual void updateFileCache(const std::vector<std::string> &files) = 0;
    virtual bool filesValid(const std::vector<std::string> &files) = 0;
    // Null if the popup's files are not valid. The popup belongs to the scene.
    virtual Popup *build(const std::string &eventId, const Dictionary &event) = 0;
    virtual bool filesLoaded(const std::vector<std::string> &files) = 0;

    // A file such as a Texture2D; null if it is not loaded, or of another type.
    template <typename T>
    T *getLoadedFile(const std::string &address) {
        return dynamic_cast<T *>(LoadedFile(address));
    }
    // Called when a popup no longer needs the file.
    virtual void unloadFile(const std::string &address) = 0;
    virtual void memoryReport() = 0;

    Signal<PopupFactory, const PopupEventArgs &> AssetLoaded;
    Signal<PopupFactory, const PopupEventArgs &> AssetLoadFailed;

protected:
    virtual Object *LoadedFile(const std::string &address) = 0;

    void RaiseLoaded(const std::string &address) { AssetLoaded.Raise({Dictionary{{"asset", address}}}); }
    void RaiseLoadFailed(const std::string &address) { AssetLoadFailed.Raise({Dictionary{{"asset", address}}}); }
};

}
