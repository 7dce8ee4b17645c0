#pragma once

#include "BoardPowers/IPowerManager.h"

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/Layout.h"

namespace Norvex {
class EventDefinition;
}

namespace Tarrowby {

// Moves the views of powers into their place on the level's screen, also for powers that are activated later.
class PowerViewPopulator final : public Target {
public:
    void Populate(BoardPowers::IPowerManager &newPowerManager);
    void AttachPowerView(BoardPowers::IActionablePower &power);
    void OnPowerActivated(BoardPowers::IActionablePower &power) { AttachPowerView(power); }
    void Dispose();

    static void Describe(TypeDescription<PowerViewPopulator> type);

    Ref<Transform> ViewParent;
    Ref<BoardPowers::PowerViewId> viewId;
    Ref<BoardPowers::PowerGroupId> powerGroup;
    // The event that tells the view the screen's orientation.
    Ref<Norvex::EventDefinition> orientation;
    // Takes part in the layout only while there is a view.
    Ref<LayoutElement> layoutElement;

private:
    // A Ref, because the manager may be destroyed before the screen.
    Ref<BoardPowers::IPowerManager> powerManager;
};

class PowerViewPopulatorComponent final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override { populator.Dispose(); }
    static void Describe(TypeDescription<PowerViewPopulatorComponent> type);

private:
    PowerViewPopulator populator;
};

}
