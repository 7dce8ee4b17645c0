#pragma once

#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

class SequencedTweener;

// Moves a banner that is shown when a level begins. Part of the banner's template.
class AbstractInGameBannerBinder : public Component {
public:
    // Calls back once, when the banner has gone again.
    virtual void Animate(const Action &onAnimComplete) = 0;
    virtual void SkipToEnd() = 0;
    // Stops the animation without calling back.
    virtual void StopAnim() = 0;

    static void Describe(TypeDescription<AbstractInGameBannerBinder> type);
};

// Plays the steps of its tweener. Skipping begins the last step.
class InGameBannerSequencedTweenerBinder : public AbstractInGameBannerBinder {
public:
    void Animate(const Action &onAnimComplete) override;
    void SkipToEnd() override;
    void StopAnim() override;

    static void Describe(TypeDescription<InGameBannerSequencedTweenerBinder> type);

protected:
    Ref<SequencedTweener> tweener;
};

// Moves the banner from the place of one sibling object to that of another, and back. The first tap sends the banner
// away.
class DropDownInGameBannerBinder : public InGameBannerSequencedTweenerBinder, public IPointerDownHandler {
public:
    void Animate(const Action &onAnimComplete) override;
    void OnPointerDown(PointerEvent &event) override;

    static void Describe(TypeDescription<DropDownInGameBannerBinder> type);

private:
    void AimAtAnchors() const;

    std::string startPositionName = "startPos";
    std::string endPositionName = "endPos";

    bool canClick = false;
};

}
