#pragma once

#include "Hostside/Canvas/EventSystem.h"

#include <set>
#include <string>

// These replace a canvas's own ray caster: touches find nothing there unless the game's flow is in certain states.
namespace Tarrowby {

// Takes touches only while the flow is in "Wait for Input" or another listed state, and input isn't blocked.
class BlockadeRaycaster final : public GraphicRaycaster {
public:
    void Raycast(const Vector2 &screen, std::vector<RaycastHit> &hits) override;

    static void Describe(TypeDescription<BlockadeRaycaster> type);

protected:
    void OnCreated() override;

private:
    std::vector<std::string> clickableStateList;
};

// Takes touches only in the required states of the flow; if there are none, in all states.
class GameControllerStateRaycaster final : public GraphicRaycaster {
public:
    void AddRequiredState(std::string_view name) { requiredStateSet.emplace(name); }
    void RemoveRequiredState(std::string_view name) { requiredStateSet.erase(std::string(name)); }
    void Raycast(const Vector2 &screen, std::vector<RaycastHit> &hits) override;

    static void Describe(TypeDescription<GameControllerStateRaycaster> type);

private:
    std::set<std::string> requiredStateSet;
};

}
