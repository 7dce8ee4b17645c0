#pragma once

#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/Leagues/Popups/LeaguesPopupConfigs.h"
#include "Game/Leagues/Tab/LeaguesBindable.h"

#include "Engine/UI/Motion/MotionController.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

// The popups at the end of a season. One of them tells the player how the season went for the team, and whether the
// team is promoted or demoted.
namespace Tarrowby {

class LeaguesLeaderboardBindable;
class LeaguesModel;

// The texts and the badge of a tier's popup. A copy of the badge flies to the standings as the popup closes.
class LeaguesTierPopupHelper final : public Component {
public:
    // Calls affirmative at a tap on the button. Setting an equal callback again doesn't add another.
    void SetListenerContinueOnClick(const Action &affirmative);
    // Without a tier the badge stays as it is.
    void Initialize(const LeaguesTierBasePopupConfig &config, const std::optional<LeaguesBindable::TierInfo> &tierInfo);
    void TweenTierIcon();

    // The standings to which the badge flies; if null, it doesn't.
    Ref<LeaguesLeaderboardBindable> leaderboardBindable;

    static void Describe(TypeDescription<LeaguesTierPopupHelper> type);

protected:
    void OnCreated() override { popup = GetComponent<GamePopup>(); }

private:
    void OnTierIconArrived();

    Ref<Label> title;
    Ref<Label> description;
    Ref<Label> teamName;
    Ref<Label> tier;
    Ref<Image> tierIcon;
    Ref<SceneObject> imageContainer;
    Ref<SceneObject> tweenTierIcon;
    Ref<Image> tweenTierIconBackground;
    Ref<Label> tweenTierIconNumber;
    Ref<Norvex::MotionController> tierIconTweener;
    Ref<Button> continueButton;
    // The titles' keys for teams that stay, are promoted and are demoted, in this order.
    std::vector<std::string> titleTranslateKey{"leagues_maintain_title", "leagues_promotion_title",
                                               "leagues_demotion_title"};
    std::vector<std::string> descriptionTranslateKey{"leagues_demotion_desc", "leagues_promotion_desc",
                                                     "leagues_demotion_desc"};
    std::vector<std::string> motionTierTranslateKey{"leagues_remain_tier", "leagues_promoted_tier",
                                                    "leagues_demoted_tier"};
    std::string yourTeamTranslateKey = "leagues_your_team";

    Ref<GamePopup> popup;
};

class LeaguesTierPopup : public BaseEventPopup<LeaguesTierBasePopupConfig> {
public:
    // Tells the model that the change of season is complete.
    void OnHideComplete() override;

    static void Describe(TypeDescription<LeaguesTierPopup> type);

protected:
    void OnCreated() override;
    void Initialize() override;
    Norvex::IEventModel *GetEventById(const std::string &id) const override;

    LeaguesModel *achieveModel() const;
    // Shows this tier's badge. Without the leagues' tab, no badge is shown.
    void ShowTier(int32_t tier);
    // The tier whose badge is seen first.
    virtual int32_t FirstTier() const { return Config().tier; }

    Ref<LeaguesTierPopupHelper> leaguesTierPopupHelper;
};

class LeaguesTierMaintainPopup final : public LeaguesTierPopup {
public:
    static void Describe(TypeDescription<LeaguesTierMaintainPopup> type);
};

// Opens with the old tier, which its animation changes for the new one.
class LeaguesTierChangePopup : public LeaguesTierPopup {
public:
    void TierChangeAnimEvent() { ShowTier(Config().tier); }
    void Close() override;

    static void Describe(TypeDescription<LeaguesTierChangePopup> type);
};
class LeaguesTierPromotePopup final : public LeaguesTierChangePopup {
public:
    static void Describe(TypeDescription<LeaguesTierPromotePopup> type);

protected:
    int32_t FirstTier() const override { return Config().tier - 1; }
};
class LeaguesTierDemotePopup final : public LeaguesTierChangePopup {
public:
    static void Describe(TypeDescription<LeaguesTierDemotePopup> type);

protected:
    int32_t FirstTier() const override { return Config().tier + 1; }
};

}
