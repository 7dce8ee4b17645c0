/*
 * Chooses which popup opens for the event: an error without a valid model or time, the standard
 * queue before the draw is ready, and after that either the drawing or the results.
 */
#include "Game/EventKit/Flow/EventUIFlow.h"
#include "Game/LiveEvents/WaffleDraw/KenoPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

class KenoPopupUIFlow final : public StandardizedPopupUiFlow {
public:
    static void Describe(TypeDescription<KenoPopupUIFlow> type) { type.Base<StandardizedPopupUiFlow>(); }

private:
    void CreateQueue() override {
        const auto model = ModelAs<IKenoGemModel>();
        if (!model || !model->TimeValid())
            EnqueueServerError();
        else if (!model->ReadyForDrawing())
            StandardizedPopupUiFlow::CreateQueue();
        else if (model->SkipToRewards())
            EnqueueEnding(std::make_shared<KenoEventResultsPopupConfig>());
        else
            EnqueueEnding(std::make_shared<KenoDrawingPopupConfig>());
    }

    void EnqueueEnding(const std::shared_ptr<EventPopupConfig> &config) {
        config->ID = EventModel()->Id();
        config->usePooling = false;
        Enqueue(config);
    }
};
DESCRIBED_TYPE(KenoPopupUIFlow, "Tarrowby.KenoPopupUIFlow")

}
