/*
 * Answers a request for a popup factory with a new scene object that carries the factory as a
 * component. Both classes use the same template and differ in the component type they pass.
 * Nothing is cached, so each call leaves one more object that survives scene loads; keep the
 * returned pointer instead of asking again.
 */
#include "GameServices/util/HostsideSceneObjectFactory.h"

#include "Foundation/Describe.h"
#include "GameServices/popup/DLCPopupFactory.h"
#include "GameServices/popup/FileCachePopupFactory.h"
#include "Hostside/Scene/SceneObject.h"

namespace gs::util {

// Creates a component of type T on a new scene object, which has the class's name and outlasts its scene.
template <typename T>
static T *Get() {
    SceneObject *host = SceneObject::New(Type::Of<T>().FullName());
    host->SurviveSceneLoads();
    return host->AddComponent<T>();
}

popup::PopupFactory *HostsideDLCSceneObjectFactory::GetPopupFactory() { return Get<popup::DLCPopupFactory>(); }
popup::PopupFactory *HostsideSceneObjectFactory::GetPopupFactory() { return Get<popup::FileCachePopupFactory>(); }

// Describes the constructor without arguments; the type's text name is given separately below.
void HostsideDLCSceneObjectFactory::Describe(TypeDescription<HostsideDLCSceneObjectFactory> type) {
    type.Constructor<>();
}
void HostsideSceneObjectFactory::Describe(TypeDescription<HostsideSceneObjectFactory> type) { type.Constructor<>(); }
DESCRIBED_TYPE(HostsideDLCSceneObjectFactory, "gs.util.HostsideDLCSceneObjectFactory")
DESCRIBED_TYPE(HostsideSceneObjectFactory, "gs.util.HostsideSceneObjectFactory")

}
