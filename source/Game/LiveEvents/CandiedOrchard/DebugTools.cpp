/*
 * Adds a debug page with a row that tells whether the harvest model exists and is active, and a
 * button that tries a harvest and writes the outcome into the same row.
 */
#include "Game/LiveEvents/CandiedOrchard/HarvestSeasonMainQuestModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

CANVAS_TOOL(HarvestFestivalDebugWidget) {
    using Festival = HarvestSeasonMainQuestModel;
    page.Title("Harvest Festival");
    const DebugRow info = page.Text(
        [] {
            const Festival *const festival = FindFeature<Festival>();
            return !festival ? "null" : festival->IsActive() ? "active" : "inactive";
        },
        {.name = "infoText"});
    page.Button("Harvest", [info] {
        Festival *const festival = FindFeature<Festival>();
        // The model is looked up anew at each press, as it may be absent.
        if (!festival)
            return info.Show("null");
        if (festival->CurrentTaskState() == Festival::TaskState::PlayLevel)
            return info.Show("play level");
        info.Show(festival->HarvestReady(false) ? "harvested" : "still ripening");
    });
}

}
