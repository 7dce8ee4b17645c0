#pragma once

#include "GameServices/log/Logger.h"
#include "GameServices/popup/PopupFactory.h"
#include "GameServices/system/SystemServices.h"
#include "Hostside/Drawing/Texture.h"
#include "Hostside/Scene/Component.h"

#include <map>

namespace gs::popup {

// What FileCachePopupFactory and DLCPopupFactory have in common: how they read an event, and how they make its popup.
class BasePopupFactory : public Component, public PopupFactory {
public:
    std::vector<std::string> getFilesForEvent(const Dictionary &event) override;
    Popup *build(const std::string &eventId, const Dictionary &event) override;
    void memoryReport() override {}

protected:
    virtual void LoadFile(const std::string &address) = 0;

    // A weak reference, as the factory outlives the client and its services.
    Ref<system::SystemServices> system;
    const log::DefaultLogger logger = LoggerFactory::GetLogger("gs.popup.PopupFactory");
};

}
