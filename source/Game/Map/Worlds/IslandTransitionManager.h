#pragma once

#include "Hostside/Scene/Component.h"

#include <map>

namespace Tarrowby {

class BaseIslandTransitionFlow;

// Runs one change of world at a time, with the flow that is meant for that pair of worlds, and tells when it begins and
// ends.
class IslandTransitionManager final : public Component {
public:
    // Begins a change of world. If another one still runs, it is given up, and its transitionComplete is never called.
    void DoIslandTransition(int32_t previousWorldType, int32_t newWorldType, Action transitionComplete = {});
    void CleanupTransitionRoutine();

    static void Describe(TypeDescription<IslandTransitionManager> type);

protected:
    void OnCreated() override;

private:
    BaseIslandTransitionFlow &FlowFor(int32_t previousWorldType, int32_t newWorldType) const;
    void OnIslandTransitionFlowComplete(int32_t previousWorldType, int32_t newWorldType);

    // Used between all worlds that have no flow of their own below.
    Ref<BaseIslandTransitionFlow> immediateIslandTransitionFlow;
    Ref<BaseIslandTransitionFlow> defaultToRainbowRunIslandTransitionFlow;
    Ref<BaseIslandTransitionFlow> rainbowRunToDefaultIslandTransitionFlow;

    std::map<std::pair<int32_t, int32_t>, Ref<BaseIslandTransitionFlow>> islandTransitionFlowDict;
    Ref<BaseIslandTransitionFlow> currentIslandTransitionFlow;
    Routine currentIslandTransitionRoutine;
    Action onTransitionComplete;
};

}
