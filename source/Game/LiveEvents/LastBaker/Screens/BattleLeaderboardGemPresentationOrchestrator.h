#pragma once

#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemRewardOverlay.h"

namespace Tarrowby {

class BattleLeaderboardGemMainPopup;
class BattleLeaderboardGemRainbowScrollController;

// Controls what the main popup shows: the relevant part of the ranking, then the crumbling of the rainbow, and at last
// the player's result.
class BattleLeaderboardGemPresentationOrchestrator final : public Component {
public:
    using PresentationContext = BattleLeaderboardGemPresentationContext;

    // Must be called before each presentation.
    void Initialize(IBattleLeaderboardGemModel &model) const;
    void Cleanup() const;
    // The future succeeds once the ranking has been loaded and the player's result, if there is one, is shown. Until
    // then the player's taps must be blocked.
    Kelvane::CommonSdk::FuturePtr<bool> PlayPresentation(PresentationContext context);

    static void Describe(TypeDescription<BattleLeaderboardGemPresentationOrchestrator> type);

private:
    using PageLoaded = Kelvane::CommonSdk::FuturePtr<bool>;
    using Crumble = void (BattleLeaderboardGemRainbowScrollController::*)(Action onComplete);

    static PresentationContext ApplyDebugOverrides(PresentationContext context);
    static int32_t ThresholdOfLastStep(const PresentationContext &context);

    // Shows the page of the ranking, and the buttons that lead to other pages.
    void Browse(const PageLoaded &page, const PresentationContext &context, Action onDone);
    // Waits for the ranking's page, lets the rainbow under the players crumble, then shows the player's result.
    void Judge(const PageLoaded &page, const PresentationContext &context, Crumble crumble, Action onOverlayComplete,
               Action onDone);

    void EliminatedRewardOverlayComplete();
    void SurvivedRewardOverlayComplete();
    void OnFinalShowOverlayComplete(const PresentationContext &context) const;
    void ShowAllButtons() const;

    void ShowErrorMessagePopup(const PresentationContext &context, const std::exception_ptr &error,
                               Action onComplete) const;
    static void LogPresentationWarningMessage(const PresentationContext &context, const std::string &message);

    Ref<BattleLeaderboardGemMainPopup> mainPopup;
    Ref<BattleLeaderboardGemRainbowScrollController> rainbowScrollController;
    Ref<BattleLeaderboardGemRewardOverlay> rewardOverlay;
};

}
