#include "Game/EventKit/EventValidators.h"

namespace Tarrowby {

using namespace Norvex;

// Also when the player has begun before there was room for the guide.
class StarBiscanesPopupValidator final : public RunOncePerEventValidator {
public:
    static void Describe(TypeDescription<StarBiscanesPopupValidator> type) { type.Base<RunOncePerEventValidator>(); }
};
DESCRIBED_TYPE(StarBiscanesPopupValidator, "Tarrowby.StarBiscanesPopupValidator")

}
