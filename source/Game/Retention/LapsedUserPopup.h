#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/Retention/LapsedUserUIController.h"
#include "Game/Retention/RetentionPopupConfigs.h"
#include "Game/UI/AutoRotatingPopup.h"

namespace Tarrowby {

class RequestPlayLevelPopupComponent;

// The popup for the gifts of the LapsedUserAchievementModel. Opening it earns the day's gift, and claiming only shows
// what was in it.
class LapsedUserPopup final : public AutoRotatingPopup<LapsedUserPopupConfig>, public IPopUpDataSource {
public:
    using State = LapsedUserUIController::State;

    State PopupState() const { return popupState; }

    void OnClaimButton();
    void OnContinueButton();
    void Close() override;
    std::string GetPopupCd(std::string_view) const override { return "Lapsed_User_System_Main"; }

    static void Describe(TypeDescription<LapsedUserPopup> type);

protected:
    bool Setup() override;
    void OnAndroidBackButton() override;

private:
    void Wire(bool wires);

    Ref<RequestPlayLevelPopupComponent> requestPlayLevelPopupComponent;
    std::vector<Ref<LapsedUserUIController>> uiControllers;

    State popupState = State::RewardEarned;
    bool hasGoneBack = false;
};

}
