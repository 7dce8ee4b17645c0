#pragma once

#include "LevelEditor/Soak/PexlarConfigSoakTester.h"

#include "Hostside/Scene/Component.h"

namespace Hostside {
class ToggleGroup;
}

namespace LevelEditor {

// For a person who plays a level by hand in a soak test: the boosters that the level offers. While one of them is on,
// what is done on the board is meant for it.
class PexlarIGBPanel final : public Component {
public:
    using IGBInfo = PexlarConfigSoakTester::SoakTesterInfo::IGBInfo;

    // Shows the boosters of these names, and answers with those that the configuration knows.
    std::vector<IGBInfo> InitializePanel(const std::vector<std::string> &boosterNames);
    // None while all are off.
    const IGBInfo *SelectedBooster() const;

    // --- Buttons ---
    void ForceShuffle() { ForceShuffleDelegate(); }
    void ChargePowers() { ChargePowersDelegate(); }
    void ExitCurrentGame() { ExitGameDelegate(); }

    // Set by whoever plays.
    Action ForceShuffleDelegate;
    Action ChargePowersDelegate;
    Action ExitGameDelegate;

    static void Describe(TypeDescription<PexlarIGBPanel> type);

protected:
    void OnCreated() override;

private:
    // What each booster's toggle is a copy of.
    Ref<Transform> defaultButton;
    Ref<Transform> container;
    Ref<ToggleGroup> toggleGroup;
};

}
