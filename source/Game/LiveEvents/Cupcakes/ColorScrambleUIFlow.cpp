/*
 * Queues the standard popups while the event's model exists and is active, and a server error
 * otherwise.
 */
#include "Game/EventKit/Flow/EventUIFlow.h"
#include "Game/LiveEvents/Cupcakes/IColorScrambleGemModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

class ColorScrambleUIFlow final : public StandardizedPopupUiFlow {
public:
    static void Describe(TypeDescription<ColorScrambleUIFlow> type) { type.Base<StandardizedPopupUiFlow>(); }

private:
    void CreateQueue() override {
        // The null test must stay first, as ModelAs can come back without a model.
        if (const auto model = ModelAs<IColorScrambleGemModel>(); model && model->IsActive())
            StandardizedPopupUiFlow::CreateQueue();
        else
            EnqueueServerError();
    }
};
DESCRIBED_TYPE(ColorScrambleUIFlow, "Tarrowby.ColorScrambleUIFlow")

}
