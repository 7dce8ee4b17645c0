#pragma once

#include "Foundation/Types.h"
#include "GameServices/util/GSSceneObjectFactory.h"

namespace gs::util {

// Makes popup factories that get their pictures from the platform's downloader. Each is a component of a new scene
// object, which outlasts its scene.
class HostsideDLCSceneObjectFactory : public GSSceneObjectFactory {
public:
    static void Describe(TypeDescription<HostsideDLCSceneObjectFactory> type);
    popup::PopupFactory *GetPopupFactory() override;
};

// Makes popup factories that fetch their pictures by themselves, and cache them as files. For platforms without a
// downloader, such as the web.
class HostsideSceneObjectFactory : public GSSceneObjectFactory {
public:
    static void Describe(TypeDescription<HostsideSceneObjectFactory> type);
    popup::PopupFactory *GetPopupFactory() override;
};

}
