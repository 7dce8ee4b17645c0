#pragma once

#include "Foundation/Types.h"
#include "GameServices/util/GSSceneObjectFactory.h"

namespace gs::util {

// Makes popup factories whose pictures the platform's downloader fetches. Every call makes a scene object that outlasts
// its scene.
class HostsideDLCSceneObjectFactory : public GSSceneObjectFactory {
public:
    static void Describe(TypeDescription<HostsideDLCSceneObjectFactory> type);
    popup::PopupFactory *GetPopupFactory() override;
};

// Makes popup factories for the web, whose pictures are cached as files.
class HostsideSceneObjectFactory : public GSSceneObjectFactory {
public:
    static void Describe(TypeDescription<HostsideSceneObjectFactory> type);
    popup::PopupFactory *GetPopupFactory() override;
};

}
