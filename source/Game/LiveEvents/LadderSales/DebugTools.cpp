/*
 * Adds a debug page that names the running ladder sale and lets a tester read or change the
 * player's step in it.
 */
#include "Game/LiveEvents/LadderSales/LadderSalesQuestModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

static LadderSalesQuestModel *RunningLadderSale() { return FindRunning<LadderSalesQuestModel>(); }

CANVAS_TOOL(LadderSalesDebugWidget) {
    page.Text([] {
        const LadderSalesQuestModel *sale = RunningLadderSale();
        return sale ? "Using " + sale->Id() : "Quest inactive";
    });
    page.Number(
        "Step",
        [] {
            const LadderSalesQuestModel *sale = RunningLadderSale();
            return sale ? sale->CurrentIndex() : 0;
        },
        [](int32_t step) {
            LadderSalesQuestModel *sale = RunningLadderSale();
            // Writes the state directly instead of through CollectCurrentLadderTier, so the
            // skipped bundles aren't tracked as collected.
            if (sale)
                sale->SetStateData("currentIndex", step);
            return sale != nullptr;
        },
        {.from = 0, .usable = [] { return RunningLadderSale() != nullptr; }});
}

}
