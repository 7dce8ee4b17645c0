/*
 * Gives the plain BaseEventBadge behaviour a type name of its own, without adding any.
 */
#include "Game/Map/Badges/ModelBadges.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

class Plus10MovesBadge final : public BaseEventBadge {
public:
    static void Describe(TypeDescription<Plus10MovesBadge> type) { type.Base<BaseEventBadge>(); }
};
DESCRIBED_TYPE(Plus10MovesBadge, "Tarrowby.Plus10MovesBadge")

}
