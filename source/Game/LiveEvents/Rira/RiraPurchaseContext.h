#pragma once

#include "Game/Store/PurchaseContextWithItemAndOverriddenReward.h"

namespace Tarrowby {

// Of a drink, or of all of them: what it grants is shown when the popup's animation is over.
class RiraPurchaseContext final : public PurchaseContextWithItemAndOverriddenReward {};

}
