/*
 * Queues one popup, a copy of the configured template, if the event's model has a standardized
 * layer; without the layer it logs an error and queues nothing.
 */
#include "Game/EventKit/Flow/EventUIFlow.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Opens the popup of the daily tasks after a tap on their badge.
class DailySpecialsGemUiFlow final : public EventPopupUIFlow, public IDefaultPopupFlow {
public:
    static void Describe(TypeDescription<DailySpecialsGemUiFlow> type) {
        type.Base<EventPopupUIFlow>().Fields<&DailySpecialsGemUiFlow::mainPopupConfig>();
    }

protected:
    void CreateQueue() override {
        // The layer itself isn't used here; having one is just the condition for the popup.
        if (IStandardizedEventLayer::GetLayerFromModel(EventModel()))
            return EnqueueCopyOf(mainPopupConfig);
        Services::GetLogger<DailySpecialsGemUiFlow>().Error(
            "DailySpecialGemPvpUiFlow CreateQueue standardizedEventLayer is null!");
    }

private:
    PopupTemplate mainPopupConfig;
};
DESCRIBED_TYPE(DailySpecialsGemUiFlow, "Tarrowby.DailySpecialsGemUiFlow")

}
