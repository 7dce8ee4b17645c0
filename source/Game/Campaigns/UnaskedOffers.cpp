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

// The last condition of each popup that offers something unasked. It uses up the player's turn, so it has to be checked
// last.
RULE_VALIDATOR(UnaskedOfferTurnValidator, ServiceRule, UnaskedOffers &offers) { return offers.TakeTurn(); }

}
