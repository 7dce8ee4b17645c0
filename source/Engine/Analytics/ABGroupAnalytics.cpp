/*
 * Reports the player's test groups on a configuration change, one event for each test. Earlier
 * groups aren't remembered, so an unchanged group is reported again.
 */
#include "Engine/Analytics/ABGroupAnalytics.h"

#include "Engine/Analytics/StandardEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/Client.h"

namespace Norvex {

void ABGroupAnalytics::OnConfigChange(const ConfigChangeEvent &) {
    if (const Dictionary groups = DictionaryAt(Services::Client()->Config(), AB_GROUPS_KEY))
        HandleConfigChange(groups);
}

void ABGroupAnalytics::HandleConfigChange(const Dictionary &groups) {
    for (const auto &[test, group] : groups) {
        ABGroupEvent event;
        event.TestID = test;
        // A group that isn't text is still reported, with an empty GroupID, so that its test
        // doesn't drop out.
        event.GroupID = group.IsText() ? std::string(group.AsText()) : "";
        Services::Event()->Dispatch(event);
    }
}

void ABGroupAnalytics::Describe(TypeDescription<ABGroupAnalytics> type) { type.Base<ConfigBootableObject>(); }
DESCRIBED_TYPE(ABGroupAnalytics, "Norvex.ABGroupAnalytics")

}
