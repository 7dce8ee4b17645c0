#include "Game/Campaigns/UnaskedOffers.h"

#include "Game/Events/CampaignEvents.h"
#include "Game/Events/PresenceEvents.h"
#include "Game/UI/Validators/ValidatorRules.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"

namespace Tarrowby {

using namespace Norvex;

UnaskedOffers::UnaskedOffers() {
    const auto events = Services::Event();
    events->AddEventHandler<CRMPopUpOpenedEvent>(this, &UnaskedOffers::OnOffer);
    events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &UnaskedOffers::BeginAnew);
    events->AddEventHandler<PlayerReturned>(this, &UnaskedOffers::BeginAnew);
}

void UnaskedOffers::Describe(TypeDescription<UnaskedOffers> type) { type.Constructor<>(); }
DESCRIBED_TYPE(UnaskedOffers, "Tarrowby.UnaskedOffers")

// Whether a popup may offer something unasked. If so, the offer counts as made, so this must be the popup's last
// condition.
RULE_VALIDATOR(UnaskedOfferTurnValidator, ServiceRule, UnaskedOffers &offers) { return offers.TakeTurn(); }

}
