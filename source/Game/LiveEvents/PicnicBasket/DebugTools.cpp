#include "Game/LiveEvents/PicnicBasket/BuildABundleQuestModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

// Shows how often the player has looked at things for sale without buying, which is what brings this sale.
CANVAS_TOOL(BuildABundleDebugWidget) {
    using Sale = BuildABundleQuestModel;
    const auto sale = page.Of<Sale>(&FindRunning<Sale>);
    const auto hasSale = [] { return FindRunning<Sale>() != nullptr; };
    sale.Text("Looked at the store: {0}",
              [](const Sale &model) { return Format("{0}/{1}", model.ThresholdCount(), model.SaleThreshold()); },
              {.name = "thresholdCountIndicator"});
    sale.Button("Increase Threshold", [](Sale &model) { model.SetThresholdCount(model.ThresholdCount() + 1); },
                {.usable = hasSale, .then = AfterEdit::Refresh});
    sale.Button("Reset Threshold", [](Sale &model) { model.SetThresholdCount(0); },
                {.usable = hasSale, .then = AfterEdit::Refresh});
}

}
