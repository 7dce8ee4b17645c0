#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemPopupConfigs.h"

namespace Tarrowby {

class BattleLeaderboardGemLeaderboardPanel;
class BattleLeaderboardGemPresentationOrchestrator;
class BattleLeaderboardGemRainbowScrollController;
class BattleLeaderboardGemTitleBar;

// The ranking of "The last baker". Whenever the popup opens, or one of the event's steps ends while it is open, it
// first shows the results that the player hasn't seen yet.
class BattleLeaderboardGemMainPopup final : public BaseEventPopup<BattleLeaderboardGemMainPopupConfig>,
                                            public IPopUpDataSource {
public:
    void OnShowComplete() override;
    void OnHideComplete() override;

    void ToggleTopAndBottomPageButtons(bool isOn) const;
    void ToggleInfoXPlayButtons(bool isOn) const;

    BattleLeaderboardGemPresentationState CalculatePresentationState() const;
    // The unclaimed reward to show with the player's result: the latest one for his final rank, else the latest one for
    // an elimination step. Nullopt if there is none.
    std::optional<BattleLeaderboardGemCustomRewardRecord> CalculateCustomRewardRecord() const;

    std::string GetPopupCd(std::string_view) const override { return "BattleLeaderboard MainPopup"; }

    static void Describe(TypeDescription<BattleLeaderboardGemMainPopup> type);

protected:
    bool Setup() override;

private:
    IBattleLeaderboardGemModel *Battle() const { return dynamic_cast<IBattleLeaderboardGemModel *>(Model()); }
    void Unfollow();
    void RefreshPresentationView();

    void OnTopButtonClicked() const;
    void OnBottomButtonClicked() const;
    void OnSkipToCurrentPlayerIconComponentClicked() const;
    void OnInfoButtonClicked() const;
    void OnStepMarkerButtonClicked() const;
    void OnCloseButtonClicked() { Close(); }
    void OnPlayButtonClicked();

    Ref<BattleLeaderboardGemTitleBar> titleBar;
    Ref<BattleLeaderboardGemPresentationOrchestrator> presentationOrchestrator;
    Ref<BattleLeaderboardGemRainbowScrollController> rainbowScrollController;
    Ref<BattleLeaderboardGemLeaderboardPanel> leaderboardPanel;
    Ref<SceneObject> topButtonObj, bottomButtonObj, infoButtonObj, xButtonObj, playButtonObj;
    // While this object is active, it catches all taps, so that the popup ignores them.
    Ref<SceneObject> inputBlocker;
};

}
