#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/LiveEvents/IslandPass/BattlePassPopupConfigs.h"

namespace Hostside {
class Label;
}

namespace Tarrowby {

class BattlePassMainQuestModel;
class BattlePassUIController;

// The main popup of the pass, which lists the tiers with their rewards. The page that explains the pass also opens by
// itself the first time.
class BattlePassPopup final : public BaseAutoRotatingEventPopup<BattlePassPopupConfig>, public IPopUpDataSource {
public:
    static constexpr std::string_view PASTRY_PASS_FTUE_ID = "PastryPass_FTUE";
    static constexpr std::string_view PASTRY_PASS_INFO_ID = "PastryPass_Info";

    void ShowInfo();
    void HideInfo();
    void ShowPremiumInfo() const;
    void ToggleUnlockPremiumTextOnInfo(bool on) const;
    void TrackSubview(std::string_view id) const;

    void ShowView() override;
    void Close() override;
    void OnHideComplete() override;

    std::string GetPopupCd(std::string_view key) const override;

    static void Describe(TypeDescription<BattlePassPopup> type);

protected:
    bool Setup() override;
    // If the player has just claimed an airship, lets it take off.
    void OnPopupClosedEvent(Norvex::PopupClosedEvent &event) override;

private:
    // Triggers of the popup's animator.
    const NameHash aniExitSubview = "exit_popup";
    const NameHash aniShowInfo = "info_popup";
    const NameHash aniShowPremiumUnlock = "premium_unlock";
    const NameHash aniShowFtue = "ftue_popup";
    const NameHash aniShow = "Show";

    void Trigger(NameHash trigger) const;
    void OnSecond();
    void OnPurchaseComplete(bool success);

    // One for each layout of the screen.
    std::vector<Ref<BattlePassUIController>> uiControllers;
    Ref<Label> infoTimerText;
    // The part of the explanation that is about the paid track.
    Ref<SceneObject> unlockPremiumTextContainer;

    Ref<BattlePassMainQuestModel> battlePassModel;
};

}
