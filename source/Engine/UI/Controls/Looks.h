#pragma once

#include "Hostside/Scene/SceneObject.h"

#include <map>
#include <string>
#include <vector>

namespace Norvex {

// Named looks of an object, with the scene objects that are visible in each. Objects of the other looks are switched
// off.
//
//     "Looks": { "looks": { "open": [], "locked": ["Lock", "Veil"], "claimed": ["Tick", "Veil"] }, "look": "open" }
class Looks : public Component {
public:
    const std::string &Look() const { return look; }
    // Throws if the name is unknown.
    void Show(std::string name);

    static void Describe(TypeDescription<Looks> type);

protected:
    void OnCreated() override { Show(look); }

private:
    std::map<std::string, std::vector<Ref<SceneObject>>> looks;
    std::string look;
};

// Shows the look "on" or "off", depending on the toggle on the same object.
class ToggleLooks final : public Looks {
public:
    static void Describe(TypeDescription<ToggleLooks> type);

private:
    void OnCreated() override { OnLateUpdate(); }
    // Checked in each frame, since a toggle may be set without an event.
    void OnLateUpdate() override;
};

}
