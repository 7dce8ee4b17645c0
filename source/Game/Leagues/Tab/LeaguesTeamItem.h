#pragma once

#include "Game/Leagues/LeaguesTeam.h"
#include "Game/Rewards/RewardTooltips.h"
#include "Game/UI/Sprites/ISpriteService.h"

#include "Engine/Analytics/ClickEvents.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class LeaguesBindable;

// A row of the standings. After SetupRewards, it also shows rewards in a tooltip.
class LeaguesTeamItem final : public Component, public Norvex::IButtonIdOverrider {
public:
    // The colours of reward boxes, as indices in giftBoxColors.
    static constexpr int32_t GOLD = 0;
    static constexpr int32_t SILVER = 1;
    static constexpr int32_t BRONZE = 2;
    static constexpr int32_t PINK = 3;

    // Shows the team of itemData, or dashes if that is null. The tooltips may be null.
    void Initialize(std::string_view myTeamId, int32_t tier, const LeaguesTeam *itemData,
                    LeaguesBindable *leaguesBindable, Transform *rewardToolTipContainer,
                    GenericRewardTooltip *genericRewardTooltip);

    // Shows the team's name and icon, which may be known later than its score.
    void ShowIdentity(const LeaguesTeam &team);

    const std::string &ClubID() const { return clubId; }
    Tarrowby::LeaguesBindable *LeaguesBindable() const { return leaguesBindable.Get(); }
    std::optional<std::string> IdOverride() const override;
    Hostside::Button *Button() const { return GetComponent<Hostside::Button>(); }
    Image *RibbonBgImg() const { return ribbonImg.Get(); }
    Image *TeamBgImg() const { return teamBgImg.Get(); }

    // --- Pictures. An unknown or empty key leaves the old one. ---

    void LoadSprite(const std::string &key, Image *image);
    void LoadTeamIcon(const std::string &key) { LoadSprite(key, teamIconImg.Get()); }
    void LoadRewardBoxIcon(const std::string &key) { LoadSprite(key, rewardBoxImg.Get()); }
    // Returns the box for one of LeaguesTeam's zones, as an index in giftBoxColors: gold for promotion, silver for
    // staying, bronze for demotion.
    int32_t GetImageIndexFromMotionZone(int32_t zone) const;
    std::string GetRewardBoxImageName(int32_t index) const;

    // --- Rewards ---

    // Shows the button for the rewards, and loads their pictures. Returns false if there are no rewards.
    bool SetupRewards(const Norvex::RewardModels &newRewards, bool currentActive);
    void HandleTapRewardInfo();
    // Stops hideTimer, but hides nothing. Returns whether the timer was running.
    bool HideRewards();
    Routine HideRewardTimer();
    // Moves the tooltip that all rows share to where the row's own would be.
    void SharedRewardTooltipStartShowTween();
    void SharedRewardTooltipHideTweenComplete() {}

    static void Describe(TypeDescription<LeaguesTeamItem> type);

protected:
    void OnDestroyed() override;

private:
    void LocalPlayerSetup();
    void LoadRewardIcon(const std::string &rewardName);
    std::map<std::string, Ref<Sprite>> *SpriteDict() const;
    void GenericRewardTooltipUpdateViewData();
    void RewardTooltipStartShowTween();
    void RewardTooltipHideTweenComplete();

    Ref<Label> rankText;
    Ref<Label> teamScoreText;
    Ref<Label> teamNameText;
    Ref<Image> teamIconImg;
    Ref<Image> ribbonImg;
    Ref<Image> teamBgImg;
    Ref<Image> myTeamBgImg;
    Ref<Image> rewardBoxImg;
    std::vector<std::string> giftBoxColors{"gold", "silver", "bronze", "pink"};
    std::string giftBox = "giftbox";
    std::string close = "close";
    Ref<Hostside::Button> rewardPreviewButton;
    float hideRewardDelay = 3;
    // The row's own tooltip, the target that it points to, and the parent to which it returns.
    Ref<GenericRewardTooltip> genericRewardTooltip;
    Ref<RectTransform> genericRewardTooltipTarget;
    Ref<Transform> rewardTooltipRevertAttachment;

    std::string clubId;
    Ref<Tarrowby::LeaguesBindable> leaguesBindable;
    Ref<Transform> rewardTooltipTargetAttachment;
    Ref<GenericRewardTooltip> sharedGenericRewardTooltip;
    Norvex::RewardModels rewards;
    // How many pictures are still loading.
    size_t rewardsCount = 0;
    Routine hideTimer;
};

}
