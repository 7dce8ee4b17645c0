#pragma once

#include "Engine/Services/BlockadeToken.h"
#include "Hostside/Scene/Component.h"

namespace Tarrowby {

class IslandManager;

// The base class of every change of world: reports the loading, and holds the player's input back meanwhile. Its object
// is active only while the change runs.
class BaseIslandTransitionFlow : public Component {
public:
    // Changes the world, and calls onComplete even if the flow's own steps fail.
    Routine DoIslandTransition(int32_t previousWorldType, int32_t newWorldType, Action onComplete);

    static void Describe(TypeDescription<BaseIslandTransitionFlow> type);

protected:
    virtual Routine ExecuteCustomTransition(int32_t previousWorldType, int32_t newWorldType) = 0;

    static Tarrowby::IslandManager &IslandManager();
    // Ends when the popups of the island that is shown are ready.
    Routine PreWarmPopups();
    static void ToggleMapHudPlayButton(bool isEnabled);

    // Lifts the blockade if the change is given up.
    void OnDisabled() override { activeInputBlockadeToken = nullptr; }

private:
    std::unique_ptr<Norvex::BlockadeToken> BuildInputBlockadeToken() const;
    void OnPopupPreWarmCompleteEvent() { popupsPreWarmComplete = true; }
    static void DispatchLoadingAnalytics();

    bool popupsPreWarmComplete = false;
    std::unique_ptr<Norvex::BlockadeToken> activeInputBlockadeToken;
};

// Shows the new world without any animation.
class ImmediateIslandTransitionFlow final : public BaseIslandTransitionFlow {
public:
    static void Describe(TypeDescription<ImmediateIslandTransitionFlow> type);

protected:
    Routine ExecuteCustomTransition(int32_t previousWorldType, int32_t newWorldType) override;

private:
    static void BuildWorldAndChoosePage(int32_t previousWorldType, int32_t newWorldType);
};

}
