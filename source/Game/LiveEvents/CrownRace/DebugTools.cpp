/*
 * Builds a debug page that gives the running crown races a chosen last crown and crown count, and
 * that turns the process-wide test without goals on or off.
 */
#include "Game/LiveEvents/CrownRace/CrownRacePVPModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

CANVAS_TOOL(CrownRacePersonalGoalsDebugWidget) {
    using Race = CrownRacePVPModel;
    page.Title("Crown Race");
    const auto race = page.First<Race>("No crown race is running.");
    const std::vector<std::string> crownTypes{"gold", "silver", "bronze", "copper"};
    const DebugRow type = race.Choice("Crown", crownTypes);
    // The number field and Apply share this count, and their lambdas keep it alive after the page
    // has been built.
    const auto crowns = std::make_shared<int32_t>(0);
    race.Number("Gold crowns", [crowns] { return *crowns; }, [crowns](int32_t count) { *crowns = count; }, {.from = 0});
    race.Button("Apply", [=] {
        for (const Norvex::IModelManager *manager : Detail::ModelManagers())
            for (Race *running : manager->GetByType<Race>())
                running->DebugTestPersonalGoals(type.Text(), *crowns);
    });
    race.Button("Test No Goals", [] { Race::SetDebugTestNoGoals(!Race::DebugTestNoGoals()); },
                {.then = AfterEdit::Refresh,
                 .caption = [] { return Race::DebugTestNoGoals() ? "Test No Goals ON" : "Test No Goals OFF"; }});
}

}
