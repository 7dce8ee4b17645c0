#pragma once

#include "Game/UI/BasePopup.h"
#include "Game/UI/PopupConfigs.h"

namespace Hostside {
class Label;
}

namespace Tarrowby {

// The configuration of the TeamsFTUEPopup. Where a text is empty, the template's own text is shown.
struct TeamsFTUEPopupConfig : Norvex::GenericPopupConfig {
    TeamsFTUEPopupConfig() { type = CanvasViewType::TEAMS_FTUE_POPUP; }
    static void Describe(TypeDescription<TeamsFTUEPopupConfig> type);
};

// Tells of the teams, and leads to their page. The player's state counts how often it was shown.
class TeamsFTUEPopup final : public BasePopup<TeamsFTUEPopupConfig> {
public:
    void XClose();
    void Continue();

    static void ScrollToTeamsPage();
    static void DispatchFtueCloseEvent();

    static void Describe(TypeDescription<TeamsFTUEPopup> type);

protected:
    bool Setup() override;

private:
    Ref<Label> bannerText;
    Ref<Label> mainText;
    Ref<Label> affirmativeText;
};

}
