#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Game/UI/Sprites/ImageExtensions.h"
#include "Hostside/Scene/SceneObject.h"

namespace Hostside {
class Label;
}

namespace Tarrowby {

// Makes a reward sparkle if the live configuration wants that.
class RewardHolderViewABTester final : public Component {
public:
    // Switches the effect on or off. Coins have one of their own, which replaces the usual one.
    void ToggleRewardVFX(bool activate, bool isCoin);
    void DisableVFX();

    static void Describe(TypeDescription<RewardHolderViewABTester> type);

private:
    Ref<SceneObject> rewardVFXObj;
    Ref<SceneObject> coinRewardVFXObj;
};

// One reward: its icon, and a pip that says how much or how long.
class RewardHolderView final : public Component {
public:
    enum class RewardType : int32_t { Common, Coin, Timed, Airship, NoValue };
    enum class RewardTextFormat : int32_t { RewardFormatter, GenericRewardToolTipRewardTable };

    // A reward that is ready to be shown.
    struct ViewData {
        RewardHolderView::RewardType RewardType = RewardType::Common;
        Ref<Sprite> RewardSprite;
        std::string ValueText;

        static void Describe(TypeDescription<ViewData> type);
    };

    static RewardType RewardModelToRewardType(const Norvex::RewardModel *reward);
    static std::string GetRewardPipText(const Norvex::RewardModel &reward, RewardType type, RewardTextFormat format);

    // Hides the view if the reward is null or has no icon. Otherwise only prepares the view, without displaying it.
    void UpdateViewData(const Norvex::RewardModel *reward, RewardTextFormat textFormat, bool pipEnabled);
    void UpdateViewData(const Norvex::RewardModel *reward, bool pipEnabled) {
        UpdateViewData(reward, RewardTextFormat::RewardFormatter, pipEnabled);
    }
    void UpdateViewData(const ViewData &viewData);
    void UpdatePip(bool pipEnabled, RewardType type, const std::string &valueText);
    // Shows the sprite, and cancels an icon that is still loading.
    void SetIconSprite(Sprite *sprite);
    void SetRewardAndPipMaterial(Material *material);

    void Display() { Host()->SetActive(true); }
    void Dismiss() { Host()->SetActive(false); }

    static void Describe(TypeDescription<RewardHolderView> type);

private:
    struct PipContainer {
        Ref<SceneObject> pipContainer;
        Ref<Image> pipImage;
        Ref<Label> pipText;

        static void Describe(TypeDescription<PipContainer> type);
    };

    // In the order of the reward types.
    std::array<const PipContainer *, 3> Pips() const {
        return {&commonPipContainer, &coinPipContainer, &timedPipContainer};
    }

    Ref<Image> rewardImage;
    PipContainer commonPipContainer;
    PipContainer coinPipContainer;
    PipContainer timedPipContainer;
    Ref<RewardHolderViewABTester> rewardHolderViewAbTester;

    LatestSprite icon;
};

// Turns a reward's id into its type, and its quantity into the text for a tooltip, without asking the reward service.
class GenericRewardToolTipRewardTable {
public:
    static RewardHolderView::RewardType GetType(std::string_view rewardId);
    // For a timed reward the value is in minutes.
    static std::string GetRewardValueTextFromRewardType(RewardHolderView::RewardType type, int32_t value);
};

}
