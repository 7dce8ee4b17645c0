#pragma once

#include "Game/Leagues/ILeaguesTab.h"
#include "Game/Leagues/LeaguesServiceWrapper.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

class ClubsBindable;
class LeaguesLeaderboardBindable;
class LeaguesModel;
class LeaguesTeam;
struct AbstractAchievementEvent;

// The leagues' tab of the teams screen. The standings, the list of benefits and the widgets that talk to the service
// are on the same object; `animator` and `clubsComponents` belong to the whole screen.
class LeaguesBindable final : public Norvex::AbstractBindableComponent, public ILeaguesTab {
public:
    struct TierReward {
        std::string name;
        int32_t value = 0;
    };
    // How a tier is shown. Several tiers share a group's name, and are told apart by a number.
    struct TierInfo {
        std::string tierShortName;
        // Empty for the only tier of its group.
        std::string tierRank;
        // Group and rank: "Gold 2".
        std::string tierName;
        // The IRewardSource::Id of the tier's rewards, such as "LEAGUE_GOLD2".
        std::string tierRewardSource;
        Color tierColor = Color::White;
        Ref<Material> tierFontMaterial;
        std::vector<TierReward> tierRewards;
    };

    void Bind() override;
    void Unbind() override;

    // Shows the tab, or says which level opens it.
    void OnShowLeaguesTabClicked(bool showPostJoinTabs) override;
    void StartClubsWithLeaguesTab() { OnShowLeaguesTabClicked(true); }

    // Shows a message on the hub of the teams screen; without a hub, does nothing. Durations are seconds.
    void ShowMessage(std::string_view message, float duration);
    void ExceptionShowMessage(std::string_view exMsg) { ShowMessage(exMsg, 3); }
    void ShowOverlayMessage(std::string_view message, float duration);
    void CancelMessage();

    bool IsAnimatorStateName(std::string_view name) const;
    bool IsOnLeagueTab() const { return IsAnimatorStateName("League_Show"); }
    // Whether the tab is shown, or the animator has been told to show it.
    bool IsOpen() const;
    void SetAnimatorTrigger(std::string_view trigger);
    void AnimatorReset();

    // Nullopt for a tier that is not configured. Names are in the player's language.
    std::optional<TierInfo> CreateTierInfo(int32_t tier) const;
    // Returns the teams of the season that is shown.
    std::vector<std::shared_ptr<LeaguesTeam>> AttemptLoadTeamsFromStorage();
    static void OnAdHocButtonClickedForTracking(const Button &button);

    // Each may be null.
    Tarrowby::LeaguesModel *LeaguesModel() const;
    static Norvex::ServiceRef<Tarrowby::LeaguesServiceWrapper> LeaguesServiceWrapper() { return {}; }
    Tarrowby::LeaguesLeaderboardBindable *LeaguesLeaderboardBindable() const;
    Tarrowby::ClubsBindable *ClubsBindable() const;

    static void Describe(TypeDescription<LeaguesBindable> type);

protected:
    void OnCreated() override;

private:
    void OnAchievementEvent(AbstractAchievementEvent &event);
    void OnSeasonsUpdated();
    void ShowPip(bool show);

    Ref<Hostside::Animator> animator;
    Ref<Transform> clubsComponents;
    // By the number of the tier.
    std::vector<Color> tierColors;
    std::vector<Ref<Material>> tierFontMaterials;
    std::string minLevelLocalizationKey = "leagues_min_level";
    Ref<SceneObject> tabNotificationPip;

    mutable Ref<Tarrowby::LeaguesModel> leaguesModel;
};

}
