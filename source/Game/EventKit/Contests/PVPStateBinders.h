#pragma once

#include "Game/EventKit/Pvp/BasicPVPModel.h"
#include "Game/EventKit/Pvp/PVPComponents.h"

#include "Engine/UI/Text/TextWidgets.h"

namespace Hostside {
class Animator;
}
namespace Norvex {
class SlicedFilledImage;
}

// Components of competition popups, other than the ranking.
namespace Tarrowby {

// A bar with a text such as "3/5". It fills up from the progress that the player saw last.
class PVPEventProgressBar final : public LabelTextUpdater {
public:
    void Setup(const BasicPVPModel &model);
    // Calls back once the bar is filled.
    void Animate(Action onComplete);

    static void Describe(TypeDescription<PVPEventProgressBar> type);

protected:
    std::string BuildString(Norvex::Observable &observable) const override;

private:
    Routine CallWhenFilled(Action onComplete);

    Ref<Norvex::SlicedFilledImage> progressBar;
    // In seconds.
    float animationDuration = 1;
    // In how many steps the bar fills for each point of progress. More steps look smoother.
    int32_t gradientMultiplier = 1;

    std::shared_ptr<Norvex::TweenedValueModel> progressValueModel;
    int32_t lastProgress = 0;
    int32_t currentProgress = 0;
    int32_t totalProgress = 0;
};

// Fills the progress bars of a popup, and marks the progress as seen.
class PVPEventProgressBarStateBinder : public PVPPopupComponent, public IPVPAnimatingComponent {
public:
    void Setup(Norvex::IEventModel *const &model) override;
    Routine ProcessAnimations(Action onAnimComplete) override;
    void AnimationsComplete() override { SetupElements(); }
    void CancelAnimations() override;
    int32_t animPriority() const override { return animationPriority; }

    static void Describe(TypeDescription<PVPEventProgressBarStateBinder> type);

private:
    void SetupElements() const;

    std::vector<Ref<PVPEventProgressBar>> progressBars;
    int32_t animationPriority = 1;
};

// Shows the piece that players have to collect in this competition.
class PVPInfoStateBinder : public PVPPopupComponent {
public:
    void Setup(Norvex::IEventModel *const &model) override;
    static void Describe(TypeDescription<PVPInfoStateBinder> type);

private:
    Ref<Image> goalImage;
};

// The panel with the competition's offer. It slides away when the player scrolls the ranking. Its animator needs the
// triggers Entry, Show and Hide, the flag Shown, and the states IdleOn and IdleOff.
class PVPOffersStateBinder final : public PVPPopupComponent, public IPVPAnimatingComponent {
public:
    void Setup(Norvex::IEventModel *const &model) override;
    void Bind() override;
    Routine ProcessAnimations(Action onAnimComplete) override;
    void AnimationsComplete() override {}
    void CancelAnimations() override {}
    int32_t animPriority() const override { return animationPriority; }

    // Designers wire OnLeaderboardScroll to the list, OnBuyButton to the price, and OnOffersButton to the tab that
    // brings the panel back.
    void OnLeaderboardScroll();
    void OnBuyButton() { Slide("Hide", "Show"); }
    void OnOffersButton();

    static void Describe(TypeDescription<PVPOffersStateBinder> type);

private:
    void SetShown(bool isShown);
    void Slide(std::string_view trigger, std::string_view opposite);

    int32_t animationPriority = 3;
    Ref<Animator> animator;
    Ref<Label> buttonText;
    Ref<Label> titleText;
    bool shown = false;
    bool showing = false;
};

}
