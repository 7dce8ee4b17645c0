#pragma once

#include "LevelEditor/Soak/PexlarConfigSoakTester.h"

#include "Hostside/Scene/Component.h"

namespace Hostside {
class ToggleGroup;
}

namespace LevelEditor {

// The boosters for playing a level by hand in a soak test. While one is switched on, gestures on the board use it.
class PexlarIGBPanel final : public Component {
public:
    using IGBInfo = PexlarConfigSoakTester::SoakTesterInfo::IGBInfo;

    // Shows the boosters with these names, and returns those that the configuration knows.
    std::vector<IGBInfo> InitializePanel(const std::vector<std::string> &boosterNames);
    // Null while no booster is switched on.
    const IGBInfo *SelectedBooster() const;

    // --- Buttons ---
    void ForceShuffle() { ForceShuffleDelegate(); }
    void ChargePowers() { ChargePowersDelegate(); }
    void ExitCurrentGame() { ExitGameDelegate(); }

    // Called by the buttons. The soak test sets them.
    Action ForceShuffleDelegate;
    Action ChargePowersDelegate;
    Action ExitGameDelegate;

    static void Describe(TypeDescription<PexlarIGBPanel> type);

protected:
    void OnCreated() override;

private:
    // The template for the toggle of each booster.
    Ref<Transform> defaultButton;
    Ref<Transform> container;
    Ref<ToggleGroup> toggleGroup;
};

}
