/*
 * Fills the loss warning with one of two views: the ranking rainbow for a player at risk of
 * elimination, otherwise the win streak's bar. Initialize hides both, reads the event's model and
 * hands over to ShowRainbow or ShowStreak, which turn on their own container and set the
 * description. OnDestroyed cleans up the rainbow controller.
 */
#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"
#include "Game/EventKit/Level/LossAversionView.h"
#include "Game/EventKit/Streaks/StandardizedMultiplierProgressionBarView.h"
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemRainbowScrollController.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Pictures/RenderToSprite.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// If the player's rank would put him out, shows how many ranks he lacks. Otherwise shows the streak that a loss would
// end.
class BattleLeaderboardGemLossAversionView final : public LossAversionView {
public:
    void Initialize(const LossAversionViewData &data) override {
        LossAversionView::Initialize(data);
        // Both containers go off first, so that at most one shows afterwards, and neither does if
        // the event's model isn't a battle leaderboard.
        rainbowScrollControllerParent->SetActive(false);
        multiplierProgressionViewParent->SetActive(false);
        auto *model = dynamic_cast<IBattleLeaderboardGemModel *>(data.LossAversionEventComponent->EventModel());
        if (!model)
            return;
        const auto *elimination = model->GetComponent<IBattleLeaderboardGemElimination>();
        int32_t distance = 0;
        // The sign is turned around for the text: a distance of -3 is passed on as 3 places.
        if (elimination && elimination->IsAtRiskOfElimination(distance))
            ShowRainbow(*model, -distance);
        else
            ShowStreak(*model);
    }

    static void Describe(TypeDescription<BattleLeaderboardGemLossAversionView> type) {
        using Self = BattleLeaderboardGemLossAversionView;
        type.Base<LossAversionView>()
            .Fields<&Self::multiplierProgressionViewParent, &Self::progressionBarView,
                    &Self::rainbowScrollControllerParent, &Self::rainbowScrollController, &Self::renderToSprite>();
    }

protected:
    void OnDestroyed() override {
        LossAversionView::OnDestroyed();
        // Cleanup is called even if the streak was shown and the rainbow was never initialized.
        if (rainbowScrollController)
            rainbowScrollController->Cleanup();
    }

private:
    void ShowRainbow(IBattleLeaderboardGemModel &model, int32_t places) const {
        if (renderToSprite)
            renderToSprite->Bind();
        rainbowScrollControllerParent->SetActive(true);
        // The controller has to get its model before it is asked for the current page.
        rainbowScrollController->Initialize(model);
        rainbowScrollController->ShowCurrentPage();
        // A single place has its own text: 1 picks the key that ends in "_1", while 3 picks the
        // one that ends in "_x". The number is passed in both cases.
        SetDescription(Services::Translation()->Translate(places == 1 ? "battleLeaderboard_peril_body_2_1"
                                                                      : "battleLeaderboard_peril_body_2_x",
                                                          places, model.TranslatedTitle()));
    }
    void ShowStreak(const IBattleLeaderboardGemModel &model) const {
        multiplierProgressionViewParent->SetActive(true);
        // Without a streak component the bar is left alone, but its container stays on and the
        // description is still set. The bar needs its streak before it can animate the loss.
        if (auto *streak = model.GetComponent<MultiplierWinStreakProgressCoordinator>()) {
            progressionBarView->Initialize(*streak);
            progressionBarView->AnimatePossibleProgressionLoss();
        }
        SetDescription(Services::Translation()->Translate("battleLeaderboard_peril_body_1", model.TranslatedTitle()));
    }

    Ref<SceneObject> multiplierProgressionViewParent;
    Ref<StandardizedMultiplierProgressionBarView> progressionBarView;
    Ref<SceneObject> rainbowScrollControllerParent;
    Ref<BattleLeaderboardGemRainbowScrollController> rainbowScrollController;
    // Draws the rainbow into a picture. Needed only if designers have placed the rainbow in the world, otherwise null.
    Ref<RenderToSpriteBase> renderToSprite;
};
DESCRIBED_TYPE(BattleLeaderboardGemLossAversionView, "Tarrowby.BattleLeaderboardGemLossAversionView")

}
