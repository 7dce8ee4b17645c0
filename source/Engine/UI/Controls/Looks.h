#pragma once

#include "Hostside/Scene/SceneObject.h"

#include <map>
#include <string>
#include <vector>

namespace Norvex {

// The named states of a piece, each with the objects that it shows. Those of the others are switched off.
//
//     "Looks": { "looks": { "open": [], "locked": ["Lock", "Veil"], "claimed": ["Tick", "Veil"] }, "look": "open" }
class Looks : public Component {
public:
    const std::string &Look() const { return look; }
    // An unknown name throws.
    void Show(std::string name);

    static void Describe(TypeDescription<Looks> type);

protected:
    void OnCreated() override { Show(look); }

private:
    std::map<std::string, std::vector<Ref<SceneObject>>> looks;
    std::string look;
};

// Shows "on" or "off", as the toggle beside it stands.
class ToggleLooks final : public Looks {
public:
    static void Describe(TypeDescription<ToggleLooks> type);

private:
    void OnCreated() override { OnLateUpdate(); }
    // A toggle may be set without telling anybody.
    void OnLateUpdate() override;
};

}
