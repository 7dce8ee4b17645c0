#pragma once

#include "Game/Leagues/ILeaguesTab.h"
#include "Game/Leagues/LeaguesTeam.h"
#include "Game/Rewards/RewardTooltips.h"
#include "Game/UI/Timers/TimeLeftDisplays.h"

#include "Engine/UI/Controls/Looks.h"
#include "Engine/UI/Motion/Tweener.h"
#include "Engine/UI/Screens/PopupWatch.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/LayoutGroup.h"
#include "Hostside/Canvas/ScrollView.h"

namespace Norvex {
class SoundDefinition;
}

namespace Tarrowby {

class LeaguesBindable;
class LeaguesDividerItem;
class LeaguesModel;
class LeaguesTeamItem;

// The standings of the group that the player's team is in, with lines that show which teams are promoted and which
// demoted.
//
// When the tab opens on a new season, the past one comes first: its standings, its rewards, a popup about the team's
// new tier; then the rows leave and those of the new group arrive. If this is interrupted, it starts again the next
// time, and nothing is paid twice.
class LeaguesLeaderboardBindable final : public Norvex::AbstractBindableComponent, public ILeaguesStandings {
public:
    // Whether the past season is to be shown first. The tab sets this before Setup.
    bool DetectedNewSeason = false;

    void Bind() override;
    void Unbind() override;
    void CleanUp() override;
    void Setup(bool showTabs);

    void SetupTier(int32_t tier);
    void SetupTeams();
    // The teams of the season on show, which the model keeps.
    LeaguesTeams AttemptLoadTeamsFromStorage();
    // Shows the team's name and icon on its row, if there is one.
    void ShowIdentity(const LeaguesTeam &team) const;
    void ScrollToMyTeam();
    void OnSyncRemoteToLocalDataComplete();
    void CreatePromoteDivider();
    void CreateDemoteDivider();

    // --- Buttons of the tab ---

    void TriggerEndMessagePromoteMessage();
    void TriggerBenefitPopupShow();

    // --- For the popups of the tiers, whose icon flies here ---

    Transform *GetTierIconTweenDestination() const;
    ClipPlayer *TierContainerAnimComponent() const { return tierContainerAnimComponent.Get(); }

    // The pictures of rewards, for all rows.
    std::map<std::string, Ref<Sprite>> &SpriteDict() { return spriteDict; }

    // --- The end of a season, step by step ---

    void PrepNewSeason();
    void OnSyncPrevSeasonComplete();
    void CheckNewSeason();
    void CliamRewardsComplete();
    bool ShowUnifiedRewards(Action onComplete);
    void OnRewardFlowComplete();
    void NewSeasonPopupClosed();

    void TriggerLeaderboardTweenOut();
    int32_t GetBottomVisibleItemIndex() const;
    void OnLeaderboardTweenOutComplete();
    void PrepForLeaderboardTweenIn();
    void TriggerLeaderboardTweenIn();
    void OnLeaderboardTweenInComplete();

    static void Describe(TypeDescription<LeaguesLeaderboardBindable> type);

protected:
    void OnCreated() override;

private:
    // Where the zones of the standings end.
    struct Limits {
        // The last rank that is promoted, and the last that is not demoted; -1 where there is none.
        int32_t promoteAfter = -1;
        int32_t demoteAfter = -1;
    };

    // Scrolls to the player's team again when the height of the list has changed, as after turning the screen.
    void OnLateUpdate() override;
    LeaguesBindable *Tab() const;
    LeaguesModel *Model() const;
    float ViewHeight() const;
    Limits FindLimits(int32_t lastRank) const;
    LeaguesTeams TeamsOnShow();
    void AddRow(const LeaguesTeam &team);
    void AddDivider(const Ref<LeaguesDividerItem> &from);
    void RegisterGuideImages();
    void OnNextFrame(void (LeaguesLeaderboardBindable::*step)());
    // Moves a row out of sight, or from there to its place. Rows leave from the bottom up, and arrive from the top
    // down.
    void MoveItem(Transform &item, bool isLeaving, bool isSeen, Action onEnd);

    Ref<Label> tierName;
    Ref<Label> tierRank;
    Ref<Image> tierIcon;
    Ref<Image> tierBacking;
    Ref<LeaguesTeamItem> teamTemplate;
    Ref<LeaguesDividerItem> promotionTemplate;
    Ref<LeaguesDividerItem> demotionTemplate;
    Ref<CanvasGroup> viewportCanvas;
    Ref<RectTransform> scrollContainer;
    Ref<ScrollView> scrollRect;
    // The list looks "empty" until the team has points, then "filled".
    Ref<Norvex::Looks> listLooks;
    Ref<VerticalLayoutGroup> _verticalLayoutGroup;
    Ref<Norvex::PlaneTweener> itemTweener;
    float itemAnimDelay = 0.1f;
    float teamScrollDuration = 1;
    Ref<Norvex::SoundDefinition> teamTweenOutSound;
    Ref<Norvex::SoundDefinition> teamTweenInSound;
    Ref<AchievementTimeLeft> timer;
    std::string endTimerPromoteMsgKey = "leagues_end_time_promote";
    float promoteMsgDuration = 3;
    Ref<Transform> rewardToolTipContainer;
    Ref<GenericRewardTooltip> genericRewardTooltip;
    Ref<ClipPlayer> tierContainerAnimComponent;

    // In the order of display.
    std::vector<Ref<LeaguesTeamItem>> teamItems;
    std::vector<Ref<LeaguesDividerItem>> teamDividerItems;
    std::vector<Ref<SceneObject>> destroyOnHide;
    std::map<std::string, Ref<Sprite>> spriteDict;
    // The tween with which each row moves. Its delay grows with each visible row, so that the rows move one after
    // another.
    std::shared_ptr<Norvex::Tween> itemTween;
    Routine scrolling;
    float lastHeight = 0;
    bool bound = false;
    // Notices that the popup about the tier has closed or was skipped.
    Norvex::PopupWatch tierPopupWatch;
};

}
