/*
 * Asks all handlers by one event whether an offer may be shown now.
 */
#include "Game/Events/OfferQuestion.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

bool OfferQuestion::MayOffer() {
    OfferQuestion question;
    Norvex::Services::Event()->Dispatch(question);
    // With no objection MustWait stays false and the offer may come.
    return !question.MustWait;
}

DESCRIBED_TYPE(OfferQuestion, "Tarrowby.OfferQuestion")

}
