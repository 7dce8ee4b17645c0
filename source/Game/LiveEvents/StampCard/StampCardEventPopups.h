#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Popups/EventPopup.h"

namespace Tarrowby {

class ModelBindableObjectManager;

using StampCardEventFTUEPopupConfig = PlainEventPopupConfig<CanvasViewType::STAMP_CARD_FTUE>;
using StampCardEventInfoPopupConfig = PlainEventPopupConfig<CanvasViewType::STAMP_CARD_INFO>;

// Shows the player the card that was dealt. The card stands in a slot of the popup.
class StampCardEventFTUEPopup final : public BaseEventPopup<StampCardEventFTUEPopupConfig>, public IPopUpDataSource {
public:
    void Display() override;
    void Close() override;

    std::string GetPopupCd(std::string_view) const override { return "StampCardEvent FTUEPopup"; }

    static void Describe(TypeDescription<StampCardEventFTUEPopup> type);

private:
    Ref<ModelBindableObjectManager> stampCardManager;
};

// Explains how the stamp card works.
class StampCardEventInfoPopup final : public BaseEventPopup<StampCardEventInfoPopupConfig>, public IPopUpDataSource {
public:
    void Display() override;
    void Close() override;

    std::string GetPopupCd(std::string_view) const override { return "StampCardEvent InfoPopup"; }

    static void Describe(TypeDescription<StampCardEventInfoPopup> type);

private:
    Ref<ModelBindableObjectManager> stampCardManager;
    // Must have the triggers "Stamp" and "Reset".
    Ref<Animator> stampAnimator;
};

}
