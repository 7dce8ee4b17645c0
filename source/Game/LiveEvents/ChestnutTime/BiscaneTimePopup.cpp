#include "Game/EventKit/Popups/CollectionProgressPopup.h"
#include "Game/LiveEvents/ChestnutTime/CollectionTimePopupThemeBinder.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using BiscaneTimePopupConfig = PlainEventPopupConfig<CanvasViewType::BISCANE_TIME>;

// Shows how many of the season's pieces the player has gathered. The more pieces a prize needs, the longer is its part
// of the meter.
class BiscaneTimePopup final : public CollectionProgressPopup<BiscaneTimePopupConfig> {
public:
    static void Describe(TypeDescription<BiscaneTimePopup> type) {
        type.Base<BasePopup>().Fields<&BiscaneTimePopup::themeBinder>();
    }

protected:
    void Initialize() override {
        BasePopup::Initialize();
        themeBinder->SetQuestModel(dynamic_cast<IQuestForPieces *>(Model()));
    }
    float GetSubQuestMeterOffset(const IQuestForPieces &, int32_t, int32_t totalAmountSofar,
                                 int32_t totalAmount) const override {
        return OffsetByAmount(totalAmountSofar, totalAmount);
    }

private:
    Ref<CollectionTimePopupThemeBinder> themeBinder;
};
DESCRIBED_TYPE(BiscaneTimePopup, "Tarrowby.BiscaneTimePopup")

}
