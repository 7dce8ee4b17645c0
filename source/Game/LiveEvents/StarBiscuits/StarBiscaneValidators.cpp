#include "Game/EventKit/EventValidators.h"

namespace Tarrowby {

using namespace Norvex;

// Lets the guide of the event open once, even if the player has already begun the event.
class StarBiscanesPopupValidator final : public RunOncePerEventValidator {
public:
    static void Describe(TypeDescription<StarBiscanesPopupValidator> type) { type.Base<RunOncePerEventValidator>(); }
};
DESCRIBED_TYPE(StarBiscanesPopupValidator, "Tarrowby.StarBiscanesPopupValidator")

}
