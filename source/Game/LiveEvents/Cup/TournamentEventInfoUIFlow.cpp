#include "Game/EventKit/Flow/EventInfoUIFlows.h"

#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// At once, over what is open.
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

// One that is refused, such as a second of its kind, would keep the flow waiting for ever.
void TournamentEventInfoUIFlow::SetNextPopup(const Config &config) {
    if (!popupService->DisplayImmediate(config))
        Norvex::Services::Event()->Dispatch(Norvex::PopupSkippedEvent(config));
}

DESCRIBED_TYPE(TournamentEventInfoUIFlow, "Tarrowby.TournamentEventInfoUIFlow")

}
