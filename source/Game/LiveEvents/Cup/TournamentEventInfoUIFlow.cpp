#include "Game/EventKit/Flow/EventInfoUIFlows.h"

#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Opens the cup's info popup at once, on top of other popups.
class TournamentEventInfoUIFlow final : public DefaultEventInfoUIFlow, public ITournamentInfoPopupFlow {
public:
    void SetInfoPopUpConfigId(const std::string &id) override;

    static void Describe(TypeDescription<TournamentEventInfoUIFlow> type) { type.Base<DefaultEventInfoUIFlow>(); }

protected:
    void SetNextPopup(const Config &config) override;
};

void TournamentEventInfoUIFlow::SetInfoPopUpConfigId(const std::string &id) {
    if (const auto config = InfoPopupConfig())
        config->ID = id;
}

// A refused popup, such as a second one of its kind, counts as skipped; otherwise the flow would wait forever.
void TournamentEventInfoUIFlow::SetNextPopup(const Config &config) {
    if (!popupService->DisplayImmediate(config))
        Norvex::Services::Event()->Dispatch(Norvex::PopupSkippedEvent(config));
}

DESCRIBED_TYPE(TournamentEventInfoUIFlow, "Tarrowby.TournamentEventInfoUIFlow")

}
