#include "GameServices/util/HostsideSceneObjectFactory.h"

#include "Foundation/Describe.h"
#include "GameServices/di/TypeResolver.h"
#include "GameServices/popup/PopupFactory.h"
#include "Hostside/Scene/SceneObject.h"

namespace gs::util {

popup::PopupFactory *HostsideSceneObjectFactory::GetPopupFactory() {
    const Type &type = di::TypeResolver::Create({}).Resolve("gs.popup.FileCachePopupFactory");
    SceneObject *host = SceneObject::New(type.FullName());
    host->SurviveSceneLoads();
    return dynamic_cast<popup::PopupFactory *>(host->AddComponent(type));
}

void HostsideSceneObjectFactory::Describe(TypeDescription<HostsideSceneObjectFactory>) {}
DESCRIBED_TYPE(HostsideSceneObjectFactory, "gs.util.HostsideSceneObjectFactory")

}
