#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/HudEvents.h"
#include "Game/GameFixture.h"
#include "Game/Haptics/HapticsReintegrationService.h"
#include "StandIns/Phone/Vibrator.h"

#include "Engine/Haptics/VibrationService.h"
#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Sound/SoundService.h"

namespace Tarrowby {
namespace {

class HapticsTest : public GameTest {
protected:
    HapticsTest() { phone.isPresent = true; }

    StandIns::Vibrator &phone = StandIns::Vibrator::Current();
    Norvex::SoundSettings &settings = Norvex::Services::Sound()->Settings();
};

TEST_F(HapticsTest, ADefinitionPlaysItsPatternItsFallbackOrNothing) {
    struct Case {
        bool isWanted, isAdvanced;
        std::string file;
        bool ignoresConfig, isEmpty;
        std::vector<std::string> felt;
    };
    // The fourth and fifth rows differ only in ignoresConfig. Without advanced haptics the first
    // of them stays silent, and the other plays the fallback. The last row gets the fallback too,
    // because its file is missing.
    const Case cases[] = {{true, true, "match.ahap", true, false, {"match.ahap"}},
                          {false, true, "match.ahap", true, false, {}},
                          {true, true, "match.ahap", true, true, {}},
                          {true, false, "match.ahap", false, false, {}},
                          {true, false, "match.ahap", true, false, {"0 50 50 50 ms"}},
                          {true, true, "missing.ahap", true, false, {"0 50 50 50 ms"}}};
    Norvex::VibrationService service;
    for (const Case &c : cases) {
        SCOPED_TRACE(&c - cases);
        settings.SetVibrationOn(c.isWanted);
        service.EnableAdvancedHaptics(c.isAdvanced);
        Norvex::VibrationDefinition definition;
        definition.HapticId = Norvex::Haptics::PreloadAhapFile(c.file);
        definition.Fallback = Norvex::VibrationService::FallbackVibration::Nope;
        definition.IgnoreHapticConfig = c.ignoresConfig;
        definition.VibrationFileAsEmpty = c.isEmpty;
        service.Play(&definition);
        // The exchange empties the log, so each row is compared with its own calls only.
        EXPECT_EQ(std::exchange(phone.calls, {}), c.felt);
    }
}

TEST_F(HapticsTest, UntilThePlayerChoosesTheLiveConfigurationDoes) {
    const auto configure = [](bool isOn) {
        Norvex::Services::Config()->Get<WendalSmallFeatureConfig>()->vibrationDefaultValue = isOn;
        // The new default takes effect through this event, so it has to be sent before the setting
        // is read.
        Norvex::Services::Event()->Dispatch<Norvex::ConfigChangeEvent>();
        return Norvex::Services::Sound()->VibrationOn();
    };
    EXPECT_TRUE(configure(true));
    EXPECT_FALSE(configure(false));
    // Once the player has chosen, a live default of off no longer changes anything.
    settings.SetVibrationOn(true);
    EXPECT_TRUE(configure(false));
}

TEST_F(HapticsTest, VibrationIsSwitchedOnUntilThePlayerHasSeenTheSettings) {
    auto &service = *Norvex::ServiceRef<HapticsReintegrationService>();
    // The second round shows that launching alone doesn't use up the tutorial: vibration is
    // switched on once more.
    for (int launch = 0; launch < 2; ++launch) {
        settings.SetVibrationOn(false);
        service.Launch();
        EXPECT_TRUE(settings.VibrationOn());
        EXPECT_TRUE(service.TutorialIsActive());
    }
    // Closing the HUD ends the tutorial, and the next launch leaves the player's off as it is.
    Norvex::Services::Event()->Dispatch<LevelHudClosedEvent>();
    EXPECT_FALSE(service.TutorialIsActive());
    settings.SetVibrationOn(false);
    service.Launch();
    EXPECT_FALSE(settings.VibrationOn());
}

TEST_F(HapticsTest, APlayerWhoHasItOnIsShownNothing) {
    settings.SetVibrationOn(true);
    Norvex::ServiceRef<HapticsReintegrationService>()->Launch();
    EXPECT_FALSE(Norvex::ServiceRef<HapticsReintegrationService>()->TutorialIsPending());
}

}
}
