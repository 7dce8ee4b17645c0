#pragma once

#include "Game/Retention/LapsedPlayerV2DailyPopupGift.h"
#include "Game/Retention/RetentionPopupConfigs.h"
#include "Game/Rewards/MajorRewardFlowPopupConfig.h"
#include "Game/UI/BasePopup.h"

namespace Tarrowby {

class SimpleTooltip;

// Shows a returning player's gifts in a row. The next gift is claimed here.
class LapsedPlayerV2DailyPagePopup final : public BasePopup<LapsedPlayerV2DailyPagePopupConfig> {
public:
    using Model = LapsedPlayerV2AchievementModel;

    static constexpr std::string_view bubbleKey = "lapsedv2_eventscreen_comeback";
    static constexpr std::string_view descriptionKey = "lapsedv2_eventscreen_newgift";

    // The model of the returning player's gifts; null if there are none for him.
    static Model *TryGetModel();

    void RefreshUI(const Model &model, bool refreshGiftSprites);
    void Claim();
    void ShowTooltip(const Vector3 &position);
    void OnRewardFlowComplete();
    void OnSecond();
    void Close() override;

    static void Describe(TypeDescription<LapsedPlayerV2DailyPagePopup> type);

protected:
    bool Setup() override;

private:
    Ref<Label> bubbleText;
    Ref<Label> descriptionText;
    Ref<SceneObject> timerObject;
    Ref<Label> timerText;
    Ref<SimpleTooltip> tooltip;
    std::vector<Ref<LapsedPlayerV2DailyPopupGift>> gifts;
    Ref<ScriptableMajorRewardFlowPopupConfig> scriptablePopupConfig;
    Ref<RewardContainerProvider> containerProvider;

    // The gift whose countdown is running, if any.
    Ref<LapsedPlayerV2DailyPopupGift> timerGift;
};

// Shows how long a returning player's gifts last, in the templates of other popups. Events of those popups call Setup
// and Cleanup.
class LapsedPlayerEventTimer final : public Component {
public:
    static bool ShowTimer(const LapsedPlayerV2AchievementModel &model);

    void Setup();
    void OnSecond();
    void Cleanup();

    static void Describe(TypeDescription<LapsedPlayerEventTimer> type);

private:
    Ref<Label> timerText;
};

}
