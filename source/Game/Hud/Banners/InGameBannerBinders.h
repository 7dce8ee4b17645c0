#pragma once

#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

class SequencedTweener;

// On the template of a banner that is shown when a level begins.
class AbstractInGameBannerBinder : public Component {
public:
    // Calls back once, when it has gone again.
    virtual void Animate(const Action &onAnimComplete) = 0;
    virtual void SkipToEnd() = 0;
    // Without calling back.
    virtual void StopAnim() = 0;

    static void Describe(TypeDescription<AbstractInGameBannerBinder> type);
};

// Goes through the steps of its tweener. Skipping begins the last one.
class InGameBannerSequencedTweenerBinder : public AbstractInGameBannerBinder {
public:
    void Animate(const Action &onAnimComplete) override;
    void SkipToEnd() override;
    void StopAnim() override;

    static void Describe(TypeDescription<InGameBannerSequencedTweenerBinder> type);

protected:
    Ref<SequencedTweener> tweener;
};

// Its first step leads from one object beside it to another, and the second one back. The first tap sends it away.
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
