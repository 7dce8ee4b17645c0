#pragma once

#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemRewardOverlay.h"

namespace Tarrowby {

class BattleLeaderboardGemMainPopup;
class BattleLeaderboardGemRainbowScrollController;

// Directs what the main popup shows: the part of the ranking that matters now, the crumbling of what is lost, and then
// how it has ended for the player.
class BattleLeaderboardGemPresentationOrchestrator final : public Component {
public:
    using PresentationContext = BattleLeaderboardGemPresentationContext;

    // Before each presentation.
    void Initialize(IBattleLeaderboardGemModel &model) const;
    void Cleanup() const;
    // Succeeds as soon as nothing must disturb it any more: all has been loaded, and the outcome, if there is one,
    // waits for the player.
    Kelvane::CommonSdk::FuturePtr<bool> PlayPresentation(PresentationContext context);

    static void Describe(TypeDescription<BattleLeaderboardGemPresentationOrchestrator> type);

private:
    using PageLoaded = Kelvane::CommonSdk::FuturePtr<bool>;
    using Crumble = void (BattleLeaderboardGemRainbowScrollController::*)(Action onComplete);

    static PresentationContext ApplyDebugOverrides(PresentationContext context);
    static int32_t ThresholdOfLastStep(const PresentationContext &context);

    // Shows the page, with the buttons.
    void Browse(const PageLoaded &page, const PresentationContext &context, Action onDone);
    // Shows the page, then what is lost of it, then the overlay.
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
