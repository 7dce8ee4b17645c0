#pragma once

#include "Foundation/Types.h"
#include "GameServices/util/GSSceneObjectFactory.h"

namespace gs::util {

// For the web: popups whose pictures are cached as files. Every call makes a scene object that outlasts its scene.
class HostsideSceneObjectFactory : public GSSceneObjectFactory {
public:
    static void Describe(TypeDescription<HostsideSceneObjectFactory> type);

    // An APIError in a program without the campaigns' popups.
    popup::PopupFactory *GetPopupFactory() override;
};

}
