#pragma once

#include "Game/Configuration/AcceleratorConfig.h"

#include "Engine/Haptics/HapticsConfig.h"
#include "Engine/Services/Configuration/ConfigRoot.h"
#include "Engine/Services/Configuration/MatchConfig.h"
#include "Engine/UI/Motion/NewPetAnimationConfig.h"

#include <set>

namespace Tarrowby {

// The game's small settings. Among them are those with which the board is tuned: how fast pieces fall and break, and
// when special pieces go off.
class WendalSmallFeatureConfig final : public Norvex::AbstractConfigRoot,
                                       public Norvex::IBlockConfigProvider,
                                       public Norvex::IDooberConfigProvider,
                                       public Norvex::INewPetAnimationConfigProvider,
                                       public Norvex::IEffectConfigProvider,
                                       public Norvex::IHapticsConfigProvider,
                                       public Norvex::IGameplayConfigProvider {
public:
    // The speeds that the player may choose from.
    struct AnimationSpeed {
        // If the player chooses the speed `configSpeed`, the game runs at `actualSpeed` instead.
        struct optionsOverride {
            float configSpeed = 0;
            float actualSpeed = 1;

            void FromObject(const Value &value);
        };

        void FromObject(const Value &value);

        float defaultValue = 0;
        std::vector<float> options;
        std::vector<optionsOverride> optionsOverrideList;
    };
    struct NewPetAnimation {
        std::string key;
        bool active = false;

        void FromObject(const Value &value);
    };
    // The names of boosters that put a random special piece on the board instead of their usual one.
    struct PGBGeneric {
        std::set<std::string, std::less<>> genericPGBs;

        void FromObject(const Value &value);
    };

    // Null until the configuration has it.
    std::shared_ptr<const AnimationSpeed> animationSpeed;
    std::vector<NewPetAnimation> newPetAnimation;
    // The buttons of the popup for a player without lives, by name.
    std::vector<std::string> oolButtonsOrder;
    PGBGeneric pgbGeneric;

    // --- Launch and vibration ---
    int32_t gsNumFailuresToShowFirstReloadPopup = 0;
    int32_t gsNumFailuresToShowSecondReloadPopup = 0;
    bool vibrationDefaultValue = false;
    bool cleanUpOldEventState = false;

    // --- Accounts and friends ---
    bool enableCrossPlay = false;
    bool enableAutoLoginCrossPlay = false;
    bool allowDebugWithCrossPlay = false;
    int32_t autoLoginMaxAttempts = 0;
    int32_t autoCrossPlayLoginFailures = 0;
    int32_t saveProgressMinLevel = 0;
    bool switchAccountEnabled = false;
    bool chatServiceEnabled = false;
    bool inviteShareEnabled = false;
    bool friendsTabEnabled = false;
    bool useShortUrl = false;
    bool hideUnattributedFriends = false;
    bool removeFriendsEnabled = false;

    // Settings of the map. Those named "…ExecutionTime" are in seconds; below 0, the animations take as long as they
    // need.
    bool disableMapPan = false;
    bool playLevelButtonSkipMapIdleAnimations = false;
    bool playLevelButtonDifficulty = false;
    bool badgeShowSkipMapIdleAnimations = false;
    bool enableStandardBadgeViewOverrides = false;
    bool enableRainbowRunIslandTransitions = false;
    bool showDailyPageBannerCheckBoxes = true;
    float badgeTriggerExecutionTime = -1;
    float badgeSliderExecutionTime = -1;

    // --- In and after a level ---
    bool inLevelBannerEnabled = true;
    bool postFlowV2 = false;
    bool tapToSkipLevelWinFlow = false;
    bool enablePreGameScreenPostLevelFlow = true;
    int32_t avgSRCWinStreakHistoryLimit = 5;

    // --- Out of moves, out of lives, and the store ---
    bool oomBannerEnable = false;
    int32_t oomGoalRemainBannerPercent = 15;
    int32_t oomBannerOnlyDelay = 300;
    int32_t oomBannerGoalDelay = 300;
    bool grantRewardsForOOMAdWatchFail = false;
    bool enableOutOfLivesV1 = false;
    bool useCRMStore = false;
    float neutralPayerTypeValue = 0.99f;

    void FromObject(const Value &value) override;

    bool IsNewPetAnimationActive(std::string_view animationKey) const override;
    std::shared_ptr<const AcceleratorConfig> GetAcceleratorConfig() const { return acceleratorConfig; }
    std::shared_ptr<const Norvex::BlockConfig> GetBlockConfig() const override { return blockConfig; }
    std::shared_ptr<const Norvex::DooberConfig> GetDooberConfig() const override { return dooberConfig; }
    std::shared_ptr<const Norvex::EffectConfig> GetEffectConfig() const override { return effectConfig; }
    std::shared_ptr<const Norvex::GameplayConfig> GetGameplayConfig() const override { return gameplayConfig; }
    std::shared_ptr<const Norvex::HapticsConfig> GetHapticsConfig() const override { return hapticsConfig; }
    bool VibrationDefaultValue() const override { return vibrationDefaultValue; }

    static void Describe(TypeDescription<WendalSmallFeatureConfig> type);

private:
    std::shared_ptr<const AcceleratorConfig> acceleratorConfig;
    std::shared_ptr<const Norvex::BlockConfig> blockConfig;
    std::shared_ptr<const Norvex::DooberConfig> dooberConfig;
    std::shared_ptr<const Norvex::EffectConfig> effectConfig;
    std::shared_ptr<const Norvex::GameplayConfig> gameplayConfig;
    std::shared_ptr<const Norvex::HapticsConfig> hapticsConfig;
};

}
