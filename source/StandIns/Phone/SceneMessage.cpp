/*
 * Looks up a scene object by its name and calls a method on it, with the text as the only
 * argument.
 */
#include "StandIns/Phone/SceneMessage.h"

#include "Foundation/Types.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/SceneObject.h"

namespace StandIns {

void SceneMessage::Send(const std::string &objectName, const std::string &method, const std::string &argument) {
    const SceneObject *receiver = SceneObject::Find(objectName);
    if (!receiver)
        return;
    const Value arguments[] = {argument};
    for (Component *component : receiver->GetComponents<Component>()) {
        // The return ends the search: if two components have the method, only the first is called.
        if (Type::OfObject(*component).FindMethod(method))
            return Guarded([&] { Instance::Of(*component).Call(method, arguments); });
    }
}

}
