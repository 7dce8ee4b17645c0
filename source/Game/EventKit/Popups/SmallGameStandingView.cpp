/*
 * Copies a small game's current standing into labels and a row of prizes, once a second or on
 * demand. The texts shown last are remembered, so that the animation and the prize's icons react
 * only to changes.
 */
#include "Game/EventKit/Popups/SmallGameStandingView.h"

#include "Game/EventKit/Popups/SimpleRewardHolderViewsContainer.h"

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void SmallGameStandingView::Refresh() {
    const auto *game = model ? model->Find<ISmallGame>() : nullptr;
    if (!game)
        return;
    const ISmallGame::Standing standing = game->CurrentStanding();
    held->SetText(standing.Held);
    // An empty shownHeld marks the first showing, which isn't animated. Later, going from "3" to
    // "4" stops a clip that is still playing and starts it afresh.
    if (!shownHeld.empty() && shownHeld != standing.Held && heldPop) {
        heldPop->Stop();
        heldPop->Play();
    }
    shownHeld = standing.Held;
    win->SetActive(standing.PerWin > 0);
    perWin->SetText("+" + ToText(standing.PerWin));
    ShowPrize(standing.NextPrize);
}

// Loads the icons only if the prize has changed.
void SmallGameStandingView::ShowPrize(const RewardModels &rewards) {
    std::string text;
    for (const RewardModel &reward : rewards)
        text += reward.ToString() + "\n";
    // The first call always passes, even without rewards, because nullopt differs from an empty
    // text. That is what hides an unused prize at the start.
    if (std::exchange(shownPrize, text) == text)
        return;
    prize->SetActive(!rewards.empty());
    if (rewards.empty())
        prizes->HideRewards();
    else
        prizes->DisplayUnopened(rewards);
}

void SmallGameStandingView::Describe(TypeDescription<SmallGameStandingView> type) {
    using Self = SmallGameStandingView;
    type.Base<BindableModelComponent<IEventModel *>>()
        .Fields<&Self::held, &Self::heldPop, &Self::perWin, &Self::win, &Self::prizes, &Self::prize>();
}
DESCRIBED_TYPE(SmallGameStandingView, "Tarrowby.SmallGameStandingView")

}
