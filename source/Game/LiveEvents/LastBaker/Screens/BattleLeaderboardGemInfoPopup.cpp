/*
 * Fills the popup that explains the event, choosing between a normal and a final version by
 * whether the model is in its last step. Setup first lets the base class prepare, then narrows the
 * model to this event's interface and passes it to the title bar and the prize panel. If either of
 * the first two steps fails, it returns false before touching the views. The title bar is
 * initialized in Setup and cleaned up once the popup has been hidden.
 */
#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/EventKit/Streaks/StandardizedMultiplierProgressionBarView.h"
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemGrandPrizePanel.h"
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemPopupConfigs.h"
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemTitleBar.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Explains the rules of "The last baker", which are different in its last step.
class BattleLeaderboardGemInfoPopup final : public BaseEventPopup<BattleLeaderboardGemInfoPopupConfig>,
                                            public IPopUpDataSource {
public:
    void OnHideComplete() override {
        BasePopup::OnHideComplete();
        // The counterpart of titleBar->Initialize in Setup. It waits for the end of hiding, so the
        // title bar isn't cleaned up while the popup is still closing.
        titleBar->Cleanup();
    }
    std::string GetPopupCd(std::string_view) const override { return "BattleLeaderboard InfoPopup"; }

    static void Describe(TypeDescription<BattleLeaderboardGemInfoPopup> type) {
        using Self = BattleLeaderboardGemInfoPopup;
        type.Base<BasePopup>()
            .Fields<&Self::titleBar, &Self::progressionBarView, &Self::containerOneImage, &Self::containerOneLabel,
                    &Self::containerOneSprite, &Self::containerOneSpriteFinal, &Self::containerTwoObj,
                    &Self::containerTwoFinalDayObj, &Self::grandPrizePanel>();
    }

protected:
    bool Setup() override {
        if (!BasePopup::Setup())
            return false;
        auto *model = dynamic_cast<IBattleLeaderboardGemModel *>(Model());
        if (!model)
            return false;
        titleBar->Initialize(*model);
        // The streak component is optional: without it the progression bar is left as it is, and
        // the rest of the popup is still filled.
        if (auto *streak = model->GetComponent<MultiplierWinStreakProgressCoordinator>())
            progressionBarView->InitializeAndAnimateInfo(*streak);
        // Read once, so that the picture, the text and the two containers below agree on the
        // version.
        const bool isLast = model->IsLastStep();
        containerOneImage->SetSprite((isLast ? containerOneSpriteFinal : containerOneSprite).Get());
        containerOneLabel->SetText(Services::Translation()->Translate(isLast ? "battleLeaderboard_info_final_2"
                                                                             : "battleLeaderboard_info_base_2"));
        // Exactly one of the two containers is active, whichever was active before.
        containerTwoFinalDayObj->SetActive(isLast);
        containerTwoObj->SetActive(!isLast);
        // The panel asks the model for the last step itself, so it needs no flag from here.
        grandPrizePanel->Initialize(*model);
        return true;
    }

private:
    Ref<BattleLeaderboardGemTitleBar> titleBar;
    Ref<StandardizedMultiplierProgressionBarView> progressionBarView;
    Ref<Image> containerOneImage;
    Ref<Label> containerOneLabel;
    // One of these two goes into containerOneImage: the second in the last step, the first
    // otherwise.
    Ref<Sprite> containerOneSprite, containerOneSpriteFinal;
    Ref<SceneObject> containerTwoObj, containerTwoFinalDayObj;
    Ref<BattleLeaderboardGemGrandPrizePanel> grandPrizePanel;
};
DESCRIBED_TYPE(BattleLeaderboardGemInfoPopup, "Tarrowby.BattleLeaderboardGemInfoPopup")

}
