#pragma once

#include "Game/Leagues/LeaguesTeam.h"
#include "Game/Rewards/RewardTooltips.h"
#include "Game/UI/Sprites/ISpriteService.h"

#include "Engine/Analytics/ClickEvents.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class LeaguesBindable;

// A row of the standings. For a caller that has rewards for each rank it also shows those, in a tooltip.
class LeaguesTeamItem final : public Component, public Norvex::IButtonIdOverrider {
public:
    // The pictures of reward boxes, by their place in the list of colours.
    static constexpr int32_t GOLD = 0;
    static constexpr int32_t SILVER = 1;
    static constexpr int32_t BRONZE = 2;
    static constexpr int32_t PINK = 3;

    // Without a team it shows dashes. The tooltips may be none.
    void Initialize(std::string_view myTeamId, int32_t tier, const LeaguesTeam *itemData,
                    LeaguesBindable *leaguesBindable, Transform *rewardToolTipContainer,
                    GenericRewardTooltip *genericRewardTooltip);

    // Its name and icon, which may be known later than its score.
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
    // The better the zone, the better the box.
    int32_t GetImageIndexFromMotionZone(int32_t zone) const;
    std::string GetRewardBoxImageName(int32_t index) const;

    // --- Its rewards ---

    // Their pictures are kept by the standings, for all rows. False where there are no rewards.
    bool SetupRewards(const Norvex::RewardModels &newRewards, bool currentActive);
    void HandleTapRewardInfo();
    // Whether they were about to hide.
    bool HideRewards();
    Routine HideRewardTimer();
    // For a tooltip that all rows share: it takes the place of the row's own.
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
    // The row's own, and where it points and rests.
    Ref<GenericRewardTooltip> genericRewardTooltip;
    Ref<RectTransform> genericRewardTooltipTarget;
    Ref<Transform> rewardTooltipRevertAttachment;

    std::string clubId;
    Ref<Tarrowby::LeaguesBindable> leaguesBindable;
    Ref<Transform> rewardTooltipTargetAttachment;
    Ref<GenericRewardTooltip> sharedGenericRewardTooltip;
    Norvex::RewardModels rewards;
    // Pictures that are still to come.
    size_t rewardsCount = 0;
    Routine hideTimer;
};

}
