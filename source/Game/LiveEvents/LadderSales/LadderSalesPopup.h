#pragma once

#include "Game/EventKit/Components/EventComponentDrivers.h"
#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/LiveEvents/LadderSales/LadderSalesTrack.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

struct LadderSalesPopupConfig : EventPopupConfig {
    LadderSalesPopupConfig() { type = CanvasViewType::LADDER_SALES; }
    // Whether there is a sale that may be shown to this player.
    bool Valid() const override;
    static void Describe(TypeDescription<LadderSalesPopupConfig> type);
};

// Shows a ladder sale on one of two tracks: that for three bundles, or that for six. Ignores taps while a bundle is
// being paid.
class LadderSalesPopup final : public BasePopup<LadderSalesPopupConfig> {
public:
    static void Describe(TypeDescription<LadderSalesPopup> type);

protected:
    bool Setup() override;
    void OnPopupClosedEvent(Norvex::PopupClosedEvent &event) override;

private:
    void EndVisit();
    void HandleBlockadeEvent();
    void OnSecond();
    void OnPaidLate();
    LadderSalesTrack &Track() const { return *(displayThreeTiersMode ? threeLadderSalesTrack : sixLadderSalesTrack); }

    Ref<LadderSalesTrack> threeLadderSalesTrack;
    Ref<LadderSalesTrack> sixLadderSalesTrack;
    Ref<EventModelComponentDriver> questModelComponentDriver;
    Ref<Hostside::CanvasGroup> inputGroup;

    Ref<LadderSalesQuestModel> ladderSalesQuestModel;
    // The sale's setting when the popup was set up.
    bool displayThreeTiersMode = false;
    Norvex::BusHandlers handlers;
};

}
