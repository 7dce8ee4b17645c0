/*
 * A debug page reads the event's tier and score into a small form, lets the score be changed, and
 * hands it to the model only when the menu closes. Building the page fills the fields that the
 * sliders and the closing step share, so it must come first. The model is given a callback that
 * looks up the bar on the map, shows it and starts its animation.
 */
#include "Game/EventKit/ProgressBar/ProgressBarManager.h"
#include "Game/LiveEvents/Collection/CollectionV2EventIslandProgressBarViewController.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"
#include "Game/UI/RegisteredUIComponent.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"

namespace Tarrowby {

// Lets testers choose how many pieces the player has in his tier. The event gets them when the menu closes.
class CollectionV2Widget final : public AbstractDebugMenuWidget {
public:
    void BindOrGenerateUI(DebugForm &page) override;

    static void Describe(TypeDescription<CollectionV2Widget> type) {
        type.Base<AbstractDebugMenuWidget>().Mark(DebugMenuWidgetAttribute{"Gem/CollectionV2"});
    }

protected:
    void OnDebugMenuClosed() override;

private:
    // Lets the bar on the map animate the new pieces.
    static void RefreshProgressBar();

    Ref<CollectionV2GemModel> model;
    int32_t tier = 0, score = 0;
    bool isMoved = false;
};
DESCRIBED_TYPE(CollectionV2Widget, "Tarrowby.CollectionV2Widget")

void CollectionV2Widget::BindOrGenerateUI(DebugForm &page) {
    model = FindFeature<CollectionV2GemModel>();
    const auto rewards = model ? &model->GemEventSequentialRewards() : nullptr;
    if (!rewards || !rewards->CurrentRewardTier) {
        // The model is cleared too, since a null model is what keeps OnDebugMenuClosed from
        // writing to an event without a current tier.
        model = nullptr;
        page.Text("No active CollectionV2 config found.");
        return;
    }
    page.Text("Adjust tier and score below to update event when debug menu is closed. Currently tier adjustments are "
              "disabled until the functionality can be fully built.");
    // Tiers count from 0, so with five tiers the caption runs from 0/4 to 4/4.
    const int32_t lastTier = int32_t(rewards->OrderedLinkedList.size()) - 1;
    const int32_t target = rewards->TargetScoreInTier();
    tier = rewards->CurrentRewardTier->TierIndex;
    score = rewards->CurrentScoreInTier();
    // Binding again reads the values afresh and drops a score that was chosen but not yet applied.
    isMoved = false;
    // Without a setter the slider only shows the tier, so the tier passed on later is the one read
    // above.
    page.Slider("Tier", [this] { return tier; }, nullptr,
                {.from = 0, .to = double(lastTier), .caption = [this, lastTier] {
                     return Format("Tier: {0}/{1}", tier, lastTier);
                 }});
    page.Slider(
        "Score", [this] { return score; },
        [this](int32_t wanted) {
            score = wanted;
            isMoved = true;
        },
        {.from = 0,
         .to = double(target),
         .usable = [target] { return target > 0; },
         .caption = [this, target] { return Format("Score: {0}/{1}", score, target); }});
    page.Button("Reset to current values", {.then = AfterEdit::Rebuild});
}

void CollectionV2Widget::OnDebugMenuClosed() {
    // An untouched slider must not write back the score read at binding, which may be outdated by
    // now.
    if (model && isMoved)
        model->DebugSetTierAndScore(tier, score, &RefreshProgressBar);
}

void CollectionV2Widget::RefreshProgressBar() {
    const Norvex::ServiceRef<Norvex::IUserInterfaceService> screens;
    const Component *map =
        screens ? screens->ComponentRegistry().Get(UIComponentRegistryKey::MapHudNavPageHome) : nullptr;
    const auto *bars = map ? map->GetComponent<ProgressBarManager>() : nullptr;
    auto *bar = dynamic_cast<CollectionV2EventIslandProgressBarViewController *>(
        bars ? bars->TryGetActiveViewController() : nullptr);
    // Each lookup may yield null, as when another event's bar is active; then there is nothing to
    // animate.
    if (!bar)
        return;
    bar->Show();
    bar->TryPlayAnimation();
}

}
