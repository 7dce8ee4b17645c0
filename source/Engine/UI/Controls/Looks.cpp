/*
 * Keeps just the objects listed under the chosen name active. The toggle variant compares the look
 * with its toggle on each late update, and calls Show only when they differ.
 */
#include "Engine/UI/Controls/Looks.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Toggle.h"

#include <algorithm>

namespace Norvex {

void Looks::Describe(TypeDescription<Looks> type) {
    type.Base<Component>().Fields<&Looks::looks, &Looks::look>().Methods<&Looks::Show>();
}
DESCRIBED_TYPE(Looks, "Norvex.Looks")

void Looks::Show(std::string name) {
    const auto wanted = looks.find(name);
    // Fails before anything is changed, so an unknown name leaves the old look in place.
    if (wanted == looks.end())
        throw ArgumentError(Name() + " has no look \"" + name + "\"");
    look = std::move(name);
    for (const auto &[other, objects] : looks) {
        for (const Ref<SceneObject> &object : objects) {
            // An object in several looks is set once for each, with the same result: for "locked",
            // Veil stays on even when reached through "claimed".
            if (object)
                object->SetActive(std::ranges::count(wanted->second, object) > 0);
        }
    }
}

void ToggleLooks::Describe(TypeDescription<ToggleLooks> type) { type.Base<Looks>(); }
DESCRIBED_TYPE(ToggleLooks, "Norvex.ToggleLooks")

void ToggleLooks::OnLateUpdate() {
    if (const char *wanted = Require(GetComponent<Toggle>(), "toggle").IsOn() ? "on" : "off"; Look() != wanted)
        Show(wanted);
}

}
