/*
 * Declares the start and info popups of the bingo event, and the base that gives a popup typed
 * access to the event's model. The start popup builds on that base, while the info popup takes its
 * model from its config and checks the type itself.
 */
#pragma once

#include "Game/EventKit/Popups/PopupOfModel.h"
#include "Game/LiveEvents/Bingo/BingoPopupConfigs.h"
#include "Game/LiveEvents/Bingo/BingoV2GemModel.h"

namespace Hostside {
class Label;
}

namespace Tarrowby {

// The base class of Truffle Bingo's popups. They don't open without the event.
template <std::derived_from<EventPopupConfig> TConfig>
class BingoV2Popup : public EventPopupOf<BingoV2GemModel, TConfig> {
    using Base = EventPopupOf<BingoV2GemModel, TConfig>;

public:
    static void Describe(TypeDescription<BingoV2Popup> type) { type.template Base<Base>(); }

protected:
    // The base depends on a template parameter, so EventModel is found only through this.
    BingoV2GemModel *GemModel() const { return this->EventModel(); }
};

class BingoV2StartPopup final : public BingoV2Popup<BingoV2StartPopupConfig> {
public:
    // Leads to the main popup.
    void OnContinueButton();
    static void Describe(TypeDescription<BingoV2StartPopup> type);

protected:
    // Tells the model that the start popup was shown. It uses the model unchecked, relying on the
    // base's rule that there is an event.
    void Initialize() override { GemModel()->StartPopupShown(); }

private:
    Ref<ScriptableEventPopupConfig<>> mainPopupConfig;
};

class BingoV2InfoPopup final : public BasePopup<BingoV2InfoPopupConfig> {
public:
    static void Describe(TypeDescription<BingoV2InfoPopup> type);

protected:
    bool Setup() override;

private:
    static constexpr std::string_view pointInfoKey = "bingodrop_pointTooltip_1";

    Ref<Label> pointInfoText;
};

}
