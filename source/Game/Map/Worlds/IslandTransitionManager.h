#pragma once

#include "Hostside/Scene/Component.h"

#include <map>

namespace Tarrowby {

class BaseIslandTransitionFlow;

// Runs one change of world at a time, with the flow that is meant for that pair of worlds, and tells when it begins and
// ends.
class IslandTransitionManager final : public Component {
public:
    // A change that still runs is given up: nobody hears of its end.
    void DoIslandTransition(int32_t previousWorldType, int32_t newWorldType, Action transitionComplete = {});
    void CleanupTransitionRoutine();

    static void Describe(TypeDescription<IslandTransitionManager> type);

protected:
    void OnCreated() override;

private:
    BaseIslandTransitionFlow &FlowFor(int32_t previousWorldType, int32_t newWorldType) const;
    void OnIslandTransitionFlowComplete(int32_t previousWorldType, int32_t newWorldType);

    // For every pair without a flow of its own.
    Ref<BaseIslandTransitionFlow> immediateIslandTransitionFlow;
    Ref<BaseIslandTransitionFlow> defaultToRainbowRunIslandTransitionFlow;
    Ref<BaseIslandTransitionFlow> rainbowRunToDefaultIslandTransitionFlow;

    std::map<std::pair<int32_t, int32_t>, Ref<BaseIslandTransitionFlow>> islandTransitionFlowDict;
    Ref<BaseIslandTransitionFlow> currentIslandTransitionFlow;
    Routine currentIslandTransitionRoutine;
    Action onTransitionComplete;
};

}
