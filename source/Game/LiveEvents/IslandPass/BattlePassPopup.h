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

// The window of the pass: its tiers, and what the player can claim there. How it works is a page of its own, which also
// greets him at the first opening.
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
    // The airship that the player has just claimed takes off.
    void OnPopupClosedEvent(Norvex::PopupClosedEvent &event) override;

private:
    // Triggers of its animator.
    const NameHash aniExitSubview = "exit_popup";
    const NameHash aniShowInfo = "info_popup";
    const NameHash aniShowPremiumUnlock = "premium_unlock";
    const NameHash aniShowFtue = "ftue_popup";
    const NameHash aniShow = "Show";

    void Trigger(NameHash trigger) const;
    void OnSecond();
    void OnPurchaseComplete(bool success);

    // One for each layout.
    std::vector<Ref<BattlePassUIController>> uiControllers;
    Ref<Label> infoTimerText;
    // What the page says of the paid track.
    Ref<SceneObject> unlockPremiumTextContainer;

    Ref<BattlePassMainQuestModel> battlePassModel;
};

}
